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
    if (Of<T>::Instance().handlers.Has(handler)) return;
    Of<T>::Instance().handlers += std::move(handler);
  }
  template <class T> static void UnRegister(const Handler<T>& handler) { Of<T>::Instance().handlers -= handler; }
  template <class T> static void Send(const T& event) { Of<T>::Instance().handlers(event); }

 private:
  template <class T> struct Of : Singleton<Of<T>> { Event<const T&> handlers; };
};
