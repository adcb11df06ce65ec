/*
 * Keeps listeners by event name and a queue of raised events. DispatchEvent queues for Update,
 * while the immediate calls deliver before they return. The mutex covers the map and the queue,
 * but no listener is called under it.
 */
#include "framework/EventDispatcher.h"

void EventDispatcher::AddEventListener(std::string_view type, Listener listener) {
  if (!listener) return;
  std::lock_guard lock(mutex_);
  listeners_[std::string(type)] += std::move(listener);
}

void EventDispatcher::RemoveEventListener(std::string_view type, const Listener& listener) {
  std::lock_guard lock(mutex_);
  auto found = listeners_.find(type);
  if (found == listeners_.end()) return;
  found->second -= listener;
  // Queue takes a name's entry as proof that somebody listens, so an entry without listeners must
  // not remain.
  if (!found->second) listeners_.erase(found);
}

void EventDispatcher::ClearEvent() {
  std::lock_guard lock(mutex_);
  listeners_.clear();
}

EventDispatcher::Listeners EventDispatcher::Find(std::string_view type) {
  std::lock_guard lock(mutex_);
  auto found = listeners_.find(type);
  // Returns a copy, so that listeners can be added or removed while a delivery walks it.
  return found == listeners_.end() ? Listeners() : found->second;
}

bool EventDispatcher::Queue(std::unique_ptr<BaseEvent> event) {
  std::lock_guard lock(mutex_);
  // An event without listeners is dropped here and false returned; a listener added later won't
  // hear it.
  if (!listeners_.contains(event->type)) return false;
  queue_.push_back(std::move(event));
  return true;
}

bool EventDispatcher::DispatchEvent(std::string_view type, Args datas) {
  return Queue(std::make_unique<BaseEvent>(type, std::move(datas)));
}

bool EventDispatcher::DispatchEventImmediately(std::string_view type, Args datas) {
  return SendEventImmediately(BaseEvent(type, std::move(datas)));
}

bool EventDispatcher::SendEventImmediately(const BaseEvent& event) {
  const auto listeners = Find(event.type);
  listeners(event);
  // Answers from the copy taken before the delivery, whatever the listeners have changed since.
  return static_cast<bool>(listeners);
}

// What listeners raise meanwhile is delivered in the same frame. An error ends the step; the rest waits for the next
// one.
void EventDispatcher::Update() {
  while (true) {
    std::unique_ptr<BaseEvent> event;
    {
      std::lock_guard lock(mutex_);
      if (queue_.empty()) return;
      event = std::move(queue_.front());
      // The event leaves the queue before its delivery, so one whose listener throws is not
      // delivered again.
      queue_.pop_front();
    }
    Find(event->type)(*event);
  }
}
