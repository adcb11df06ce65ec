/*
 * Keeps hooked objects in one list for each kind of call and walks that list when the engine's
 * update arrives. Hooking appends, unhooking blanks the entry, and the blanks are swept out at the
 * end of a pass, so lists may change while they are being served. SimpleUpdater hooks itself in
 * when it is made, and can add relays on nodes whose late updates call back into it.
 */
#include "library/elements/UpdateScheduler.h"

#include "library/elements/Relays.h"

namespace {

template <class T> void HookInto(std::vector<Ref<T>>& list, T* object) {
  // An object that is already listed keeps its one entry and its place.
  if (!std::ranges::count(list, Ref<T>(object))) list.emplace_back(object);
}

// Leaves a hole, so that a running pass skips nobody.
template <class T> void Unhook(std::vector<Ref<T>>& list, T* object) {
  std::ranges::replace(list, Ref<T>(object), Ref<T>());
}

template <class T> void Serve(std::vector<Ref<T>>& list, void (T::*call)()) {
  // Index and size are read anew each turn: a call may hook an object and make the vector move, or
  // clear the list, which ends the pass.
  for (std::size_t i = 0; i < list.size(); ++i)
    if (auto* object = list[i].get()) Guarded("UpdateScheduler", [&] { (object->*call)(); });
  std::erase(list, nullptr);
}

}  // namespace

void UpdateScheduler::HookUpdate(IUpdateable* object) { HookInto(frames_, object); }
void UpdateScheduler::HookSecondUpdate(IUpdateable* object) { HookInto(second_.list, object); }
void UpdateScheduler::HookHalfSecondUpdate(IUpdateable* object) { HookInto(halfSecond_.list, object); }
void UpdateScheduler::HookLateUpdate(ILateUpdateable* object) { HookInto(late_, object); }
void UpdateScheduler::HookFixedUpdate(IFixedUpdateable* object) { HookInto(fixed_, object); }

void UpdateScheduler::UnhookUpdate(IUpdateable* object) {
  for (auto* list : {&frames_, &second_.list, &halfSecond_.list}) Unhook(*list, object);
}
void UpdateScheduler::UnhookLateUpdate(ILateUpdateable* object) { Unhook(late_, object); }
void UpdateScheduler::UnhookFixedUpdate(IFixedUpdateable* object) { Unhook(fixed_, object); }

void UpdateScheduler::DetachFromListener() {
  for (auto* list : {&frames_, &second_.list, &halfSecond_.list}) list->clear();
  late_.clear();
  fixed_.clear();
}

void UpdateScheduler::Update() {
  Serve(frames_, &IUpdateable::Update);
  for (auto* beat : {&second_, &halfSecond_}) {
    // due starts at 0, so the first beat comes in the first frame with a time above 0. If the
    // one-second beat runs at 10.3, the next comes in the first frame after 11.3.
    if (Clock::Time() <= beat->due) continue;
    beat->due = Clock::Time() + beat->seconds;
    Serve(beat->list, &IUpdateable::Update);
  }
}

void UpdateScheduler::LateUpdate() { Serve(late_, &ILateUpdateable::LateUpdate); }
void UpdateScheduler::FixedUpdate() { Serve(fixed_, &IFixedUpdateable::FixedUpdate); }

// --- SimpleUpdater ---

SimpleUpdater::SimpleUpdater() {
  UpdateScheduler::Instance().HookUpdate(this);
  UpdateScheduler::Instance().HookLateUpdate(this);
}

void SimpleUpdater::BindingNewLateUpdateAction(Action action, Ref<Node> node) {
  // Each call adds a further relay and leaves earlier ones running, whereas
  // BindingLateUpdateAction replaces its action.
  auto* relay = node->Add<NewMachineSimpleUpdater>();
  relay->AddLateUpdateAction({this, [this, action] { action(*this); }});
  relays_.emplace_back(relay);
}

void SimpleUpdater::StopUpdater() {
  // The list is emptied before the relays go, so stopping again finds none. A relay may already
  // have gone with its node.
  for (auto& relay : std::exchange(relays_, {}))
    if (relay) relay->Destroy();
  UpdateScheduler::Instance().UnhookUpdate(this);
  UpdateScheduler::Instance().UnhookLateUpdate(this);
}

void SimpleUpdater::Update() {
  // Added before the action runs, so the action sees a total that includes this frame.
  seconds_ += Clock::Delta();
  update_(*this);
}
