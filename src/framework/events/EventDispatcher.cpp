/*
 * Delivers named events to their listeners, at once or from a queue that any thread may fill.
 * Listeners and queue live in one shared Bus outside the manager, so raising an event needs no
 * instance. Each step locks the bus briefly, and deliveries work on a copy of the listeners.
 */
#include "framework/events/EventDispatcher.h"

#include "framework/events/QueuedEvents.h"

namespace {

using Listeners = Event<const BaseEvent&>;

// Never destroyed, since another thread may raise an event while the game ends.
struct Bus {
  std::mutex mutex;  // held for single steps, never while a listener runs or ends: what it holds may raise an event
  std::map<std::string, Listeners, std::less<>> listeners;
  std::deque<std::unique_ptr<BaseEvent>> queue;
};
Bus& bus = *new Bus;

Listeners ListenersOf(std::string_view type) {
  std::lock_guard lock(bus.mutex);
  auto found = bus.listeners.find(type);
  return found == bus.listeners.end() ? Listeners() : found->second;
}

}  // namespace

void EventDispatcher::AddEventListener(std::string_view type, Listener listener) {
  if (!listener) return;
  // Declared before the lock and so destroyed after it is released. Listeners that the change
  // below lets go of are still held by this copy and can't end under the mutex.
  const auto outlivesTheLock = ListenersOf(type);
  std::lock_guard lock(bus.mutex);
  bus.listeners[std::string(type)] += std::move(listener);
}

void EventDispatcher::RemoveEventListener(std::string_view type, const Listener& listener) {
  const auto outlivesTheLock = ListenersOf(type);
  std::lock_guard lock(bus.mutex);
  auto found = bus.listeners.find(type);
  if (found == bus.listeners.end()) return;
  found->second -= listener;
  if (!found->second) bus.listeners.erase(found);
}

void EventDispatcher::ClearEvent() {
  // Takes the listeners out under the lock and destroys them after it, being declared first.
  decltype(bus.listeners) gone;
  std::lock_guard lock(bus.mutex);
  gone.swap(bus.listeners);
}

bool EventDispatcher::Queue(std::unique_ptr<BaseEvent> event) {
  std::lock_guard lock(bus.mutex);
  // RemoveEventListener erases emptied entries, so an entry here means somebody listens.
  if (!bus.listeners.contains(event->type)) return false;
  bus.queue.push_back(std::move(event));
  return true;
}

bool EventDispatcher::DispatchEvent(std::string_view type, Args datas) {
  return Queue(std::make_unique<BaseEvent>(type, std::move(datas)));
}

bool EventDispatcher::DispatchEventImmediately(std::string_view type, Args datas) {
  return SendEventImmediately(BaseEvent(type, std::move(datas)));
}

bool EventDispatcher::SendEventImmediately(const BaseEvent& event) {
  const auto listeners = ListenersOf(event.type);
  listeners(event);
  return static_cast<bool>(listeners);
}

void EventDispatcher::Update() { QueuedEvents::Deliver(); }

// Only a snapshot: another thread may queue an event as soon as the lock is released.
bool QueuedEvents::Any() {
  std::lock_guard lock(bus.mutex);
  return !bus.queue.empty();
}

// Empties the queue, including what listeners raise meanwhile. An error of a listener leaves the
// loop; its event is already gone, and the rest stay queued for the next call.
void QueuedEvents::Deliver() {
  while (true) {
    std::unique_ptr<BaseEvent> event;
    {
      std::lock_guard lock(bus.mutex);
      if (bus.queue.empty()) return;
      event = std::move(bus.queue.front());
      bus.queue.pop_front();
    }
    // Listeners are looked up now, not when the event was raised: one removed in between hears
    // nothing, and one added in between hears it.
    ListenersOf(event->type)(*event);
  }
}

void EventDispatcher::OnDestroy() {
  ClearEvent();
  // As in ClearEvent, the events and their datas are destroyed after the lock is released.
  decltype(bus.queue) gone;
  std::lock_guard lock(bus.mutex);
  gone.swap(bus.queue);
}

// The one instantiation that the header's extern template refers to; without it the program would
// not link.
template class Manager<EventDispatcher>;
