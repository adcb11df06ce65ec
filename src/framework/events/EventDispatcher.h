#pragma once
// EventDispatcher is the game's bus of named events. Any thread may raise one for the next frame; the main thread may
// also have it delivered at once.
//   EventDispatcher::Instance().AddEventListener(EventEnum::ORDER_REFRESH, {this, &OrderBar::Refresh});
//   EventDispatcher::Instance().DispatchEvent(EventEnum::ORDER_REFRESH, {index});
// Listeners hear events in the order of their adding; whoever is added twice hears twice. An event that nobody listens
// to when it is raised is dropped, and raising answers false. Other threads raise through the class, without Instance:
//   EventDispatcher::DispatchEvent(EventEnum::ORDER_REFRESH);

#include <string>

#include "engine/core/Args.h"
#include "framework/Singleton.h"
#include "framework/events/EventEnum.h"

struct BaseEvent {
  explicit BaseEvent(std::string_view type, Args datas = {}) : type(type), datas(std::move(datas)) {}
  virtual ~BaseEvent() = default;

  std::string type;
  Args datas;
};

class EventDispatcher : public Manager<EventDispatcher> {
 public:
  using Listener = Callback<void(const BaseEvent&)>;

  void AddEventListener(std::string_view type, Listener listener);
  void RemoveEventListener(std::string_view type, const Listener& listener);  // one of its equals
  void ClearEvent();                                                          // everybody stops listening

  static bool DispatchEvent(std::string_view type, Args datas = {});
  static bool DispatchEvent(const BaseEvent& event) { return DispatchEvent(event.type, event.datas); }
  // An error of a listener ends the delivery and reaches the caller.
  bool DispatchEventImmediately(std::string_view type, Args datas = {});

  // Events with a class of their own, whose default object tells their name. A listener gets none when an event of
  // that name was raised without the class.
  template <class T> using TypedListener = Callback<void(const T*)>;
  template <class T> void AddEvent(TypedListener<T> listener) {
    if (listener) AddEventListener(T().type, Typed<T>{std::move(listener)});
  }
  template <class T> void RemoveEvent(TypedListener<T> listener) {
    RemoveEventListener(T().type, Typed<T>{std::move(listener)});
  }
  template <class T> static bool SendEvent(T event) { return Queue(std::make_unique<T>(std::move(event))); }
  bool SendEventImmediately(const BaseEvent& event);

 protected:
  void Update() override;
  void OnDestroy() override;

 private:
  template <class T> struct Typed {
    TypedListener<T> listener;
    void operator()(const BaseEvent& event) const { listener(dynamic_cast<const T*>(&event)); }
    bool operator==(const Typed&) const = default;
    bool Alive() const { return listener.Alive(); }
  };
  static bool Queue(std::unique_ptr<BaseEvent> event);
};
extern template class Manager<EventDispatcher>;
