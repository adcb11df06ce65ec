#pragma once
// EventBus sends small values to whoever takes their type, at once and inside the call.
//   EventBus::Register<EventMiniGameLevelWin>({this, &Chapter::OnWin});
//   EventBus::Send(EventMiniGameLevelWin{});
// A handler stands once for a type, however often it is registered. Main thread only.

#include "framework/Singleton.h"

class EventBus {
 public:
  template <class T> using Handler = Callback<void(const T&)>;

  template <class T> static void Register(Handler<T> handler) {
    if (handlers_<T>.Has(handler)) return;
    if (!handlers_<T>) AtReset([] { handlers_<T>.Clear(); });
    handlers_<T> += std::move(handler);
  }
  template <class T> static void UnRegister(const Handler<T>& handler) { handlers_<T> -= handler; }
  template <class T> static void Send(const T& event) { handlers_<T>(event); }

 private:
  template <class T> inline static Event<const T&> handlers_;
};
