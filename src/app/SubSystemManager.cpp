/*
 * Groups own the subsystems, and the three lists hold plain pointers to the same objects, sorted
 * out once by dynamic_cast as each is added. So Start and Release walk group by group, while
 * frames and pauses follow the order of adding across all groups.
 */
#include "app/SubSystemManager.h"

bool SubSystemManager::AddGroup(std::string name) {
  if (std::ranges::find(groups_, name, &Group::name) != groups_.end()) {
    Log::Error("SubSystemManager AddGroup failed, manager has already contains group of name: {0}", name);
    return false;
  }
  current_ = groups_.size();
  groups_.push_back({std::move(name), {}});
  return true;
}

bool SubSystemManager::UseGroup(const std::string& name) {
  // An empty name leaves current_ as it is and fails only before the first group.
  if (name.empty()) return !groups_.empty();
  const auto found = std::ranges::find(groups_, name, &Group::name);
  if (found == groups_.end()) return AddGroup(name);
  current_ = static_cast<std::size_t>(found - groups_.begin());
  return true;
}

SubSystem* SubSystemManager::Add(std::unique_ptr<SubSystem> system) {
  auto* added = system.get();
  // Init runs before the system is global or stored, so an exception here leaves nothing
  // registered, and the unique_ptr destroys the system.
  if (auto* initable = dynamic_cast<IInitable*>(added)) initable->Init();
  if (auto* global = dynamic_cast<IGlobal*>(added)) global->ToGlobal();
  groups_[current_].subSystems.push_back(std::move(system));
  if (auto* updatable = dynamic_cast<IUpdatable*>(added)) updateList_.push_back(updatable);
  if (auto* late = dynamic_cast<ILateUpdatable*>(added)) lateUpdateList_.push_back(late);
  if (auto* pausable = dynamic_cast<IOnApplicationPause*>(added)) appPauseList_.push_back(pausable);
  return added;
}

void SubSystemManager::Start() {
  for (auto& group : groups_)
    for (auto& system : group.subSystems)
      if (auto* starting = dynamic_cast<IStart*>(system.get())) starting->Start();
}

void SubSystemManager::Update(float seconds) {
  for (auto* system : updateList_) system->Update(seconds);
}

void SubSystemManager::LateUpdate(float seconds) {
  for (auto* system : lateUpdateList_) system->LateUpdate(seconds);
}

void SubSystemManager::OnApplicationPause(bool paused) {
  for (auto* system : appPauseList_) system->OnApplicationPause(paused);
}

void SubSystemManager::Release() {
  for (auto group = groups_.rbegin(); group != groups_.rend(); ++group)
    for (auto system = group->subSystems.rbegin(); system != group->subSystems.rend(); ++system)
      if (auto* initable = dynamic_cast<IInitable*>(system->get())) initable->Release();
  // The lists go before their objects do, or their pointers would dangle.
  updateList_.clear();
  lateUpdateList_.clear();
  appPauseList_.clear();
  while (!groups_.empty()) {
    // Popped one by one, because a vector doesn't promise to destroy its elements in reverse
    // order.
    auto& systems = groups_.back().subSystems;
    while (!systems.empty()) systems.pop_back();
    groups_.pop_back();
  }
}
