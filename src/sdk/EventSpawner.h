#pragma once
// EventSpawner sends events that come from other threads on the main thread, in the next frame and in their order.
//   EventSpawner::Instance().TriggerInMainThread(AdsCloseEvent{});

#include <deque>
#include <mutex>

#include "framework/EventBus.h"
#include "framework/Singleton.h"

// The first use is on the main thread.
class EventSpawner : public Manager<EventSpawner> {
 public:
  template <class T> void TriggerInMainThread(T event) {
    std::lock_guard lock(mutex_);
    events_.push_back([event = std::move(event)] { EventBus::Send(event); });
  }

 protected:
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

  std::mutex mutex_;
  std::deque<std::function<void()>> events_;
};
