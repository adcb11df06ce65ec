/*
 * Keeps the repeating calls in one list, sorted by id because Add appends rising ids, and runs
 * those that are due on Update. Cancelling only empties an entry's call; Update removes the entry
 * after its loop, so cancelling from inside a call shifts no index.
 */
#include "engine/scene/Repeats.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/scene/Engine.h"

namespace engine {

namespace {
struct Repeat {
  int id;
  Ref<Component> owner;
  double due, interval;
  Callback<void()> call;
};
std::vector<Repeat> repeats;
int lastId = 0;

// The binary search needs the rising ids. A cancelled entry that is still in the list counts as
// missing, and id 0 is never found, since ids start at 1.
Repeat* Find(int id) {
  auto found = std::ranges::lower_bound(repeats, id, {}, &Repeat::id);
  return found != repeats.end() && found->id == id && found->call ? &*found : nullptr;
}
}  // namespace

RepeatHandle Repeats::Add(Component* owner, double first, double interval, Callback<void()> call) {
  repeats.push_back({++lastId, owner, Clock::Time() + first, interval, std::move(call)});
  RepeatHandle handle;
  handle.id_ = lastId;
  return handle;
}

void Repeats::Cancel(int id) {
  if (auto* repeat = Find(id)) repeat->call = {};
}

void Repeats::CancelAll(const Component* owner) {
  for (auto& repeat : repeats)
    if (repeat.owner.get() == owner) repeat.call = {};
}

bool Repeats::Running(int id) {
  auto* repeat = Find(id);
  return repeat && repeat->owner;
}

void Repeats::Update(double now) {
  now += 1e-6;  // frames add up with rounding
  // The calls may add, cancel and destroy. What they add waits for the next pass.
  for (std::size_t i = 0, count = repeats.size(); i < count && i < repeats.size(); ++i) {
    if (!repeats[i].call || repeats[i].due > now || !repeats[i].owner) continue;
    // A call that is late by several intervals runs once and keeps its rhythm.
    auto& repeat = repeats[i];
    // Due at 1 with interval 1 and run at 1.2, it is next due at 2, not 2.2.
    repeat.due += repeat.interval;
    if (repeat.due <= now) repeat.due = now + repeat.interval;
    // The call is copied because it may add a repeat, which can move the list and leave the
    // reference pointing at freed memory.
    auto call = repeat.call;
    Guarded("repeating call", [&] { call(); });
  }
  std::erase_if(repeats, [](auto& repeat) { return !repeat.call || !repeat.owner; });
}

void Repeats::Clear() { repeats.clear(); }

void RepeatHandle::Cancel() { Repeats::Cancel(std::exchange(id_, 0)); }
bool RepeatHandle::Running() const { return Repeats::Running(id_); }

RepeatHandle Component::Every(double seconds, Callback<void()> call, double first) {
  return Repeats::Add(this, first, seconds, std::move(call));
}
void Component::CancelRepeats() { Repeats::CancelAll(this); }

}  // namespace engine
