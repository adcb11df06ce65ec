#pragma once
// EventSpawner sends events that come from other threads on the main thread, in the next frame and in their order.
//   EventSpawner::TriggerInMainThread(AdsCloseEvent{});

#include <deque>
#include <mutex>

#include "framework/Singleton.h"
#include "framework/events/EventBus.h"

// It runs from the start of the game. What another thread sends while there is no game is dropped.
class EventSpawner : public Manager<EventSpawner> {
 public:
  template <class T> static void TriggerInMainThread(T event) {
    std::lock_guard lock(mutex_);
    events_.push_back([event = std::move(event)] { EventBus::Send(event); });
  }

 protected:
  void Awake() override {
    while (Take()) {
    }
  }
  void Update() override {
    // What a listener adds is sent in this frame too.
    while (auto send = Take()) Guarded("event", send);
  }

 private:
  std::function<void()> Take() {
    std::lock_guard lock(mutex_);
    if (events_.empty()) return {};
    auto first = std::move(events_.front());
    events_.pop_front();
    return first;
  }

  // Never destroyed, since another thread may send while the program ends.
  inline static auto& mutex_ = *new std::mutex;
  inline static auto& events_ = *new std::deque<std::function<void()>>;
};
