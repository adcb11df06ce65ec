/*
 * Runs the frames of a scene and looks after the lists of components that are called in them.
 * Enlist puts a component into the lists, Run calls it behind Guarded, and it drops out once it is
 * hidden or proves to have no such callback. Destroying a component only marks and queues it;
 * RemoveDestroyed clears the lists and frees the memory as the last act of Step. Pause, focus and
 * quitting reach the components through Each.
 */
#include "engine/scene/Engine.h"

#include <cxxabi.h>

#include <algorithm>

#include "engine/animation/Animators.h"
#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/io/Http.h"
#include "engine/scene/Input.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Repeats.h"
#include "engine/scene/Scene.h"

namespace engine {

namespace {
std::uint64_t layoutVersion = 1;
bool paused = false, focused = true, quitting = false;
// Game time that no fixed step has used up yet; it carries over to the next frame.
double fixedRest = 0;
}  // namespace

void LogError(std::string_view place, std::exception_ptr error) {
  try {
    // Rethrowing gives the error its type back. Whatever doesn't derive from std::exception ends
    // in the last catch.
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    Log::Error("{0}: {1}", place, known.what());
  } catch (...) {
    Log::Error("{0}: an unknown error", place);
  }
}

// --- Scene ---

Scene& Scene::Get() {
  static auto& scene = *new Scene;  // never destroyed, so that static objects may still reach it at exit
  return scene;
}

// A list is passed over if the component lacks the callback or is in it already. With skips_ 1 and
// listed_ 4 the union is 5, so only list 1, of bit 2, takes it.
void Scene::Enlist(Component* component) {
  if (!component->started_) starting.push_back(component);
  for (int list = 0; list < 3; ++list) {
    const auto bit = static_cast<std::uint8_t>(1 << list);
    if ((component->skips_ | component->listed_) & bit) continue;
    component->listed_ |= bit;
    lists[list].push_back(component);
  }
}

// The count is fixed beforehand: what a callback enlists lands behind it and is first called in
// the next run. The base callbacks set their bit in skips_, so one call is enough to find out that
// there is no override.
void Scene::Run(int list, void (Component::*callback)(), std::string_view place) {
  auto& all = lists[list];
  const auto bit = static_cast<std::uint8_t>(1 << list);
  const auto count = all.size();
  std::size_t kept = 0;
  for (std::size_t i = 0; i < count; ++i) {
    auto* component = all[i];
    if (component->shown_) Guarded(place, [&] { (component->*callback)(); });
    // Asked again, because the callback may have hidden its own component. Clearing the bit lets
    // Enlist take it in anew.
    if (component->shown_ && !(component->skips_ & bit))
      all[kept++] = component;
    else
      component->listed_ &= static_cast<std::uint8_t>(~bit);
  }
  // Closes the gap but spares the newcomers. Of 5 listed, 2 leave and 1 is added meanwhile: places
  // 3 and 4 go, and the newcomer moves from 5 to 3.
  all.erase(all.begin() + static_cast<std::ptrdiff_t>(kept), all.begin() + static_cast<std::ptrdiff_t>(count));
}

void Scene::Update() {
  // The size is read at every turn, so a component enlisted by another's Start is started in the
  // same pass.
  for (std::size_t i = 0; i < starting.size(); ++i) {
    auto* component = starting[i];
    // The same component may be queued twice if it was shown twice. A hidden one is dropped
    // unstarted, and the next Enlist queues it again.
    if (component->started_ || !component->shown_) continue;
    component->started_ = true;
    Guarded(component->node_->Name(), [&] { component->Start(); });
  }
  starting.clear();
  Run(0, &Component::Update, "update");
}

void Scene::LateUpdate() { Run(1, &Component::LateUpdate, "late update"); }
void Scene::FixedUpdate() { Run(2, &Component::FixedUpdate, "fixed update"); }

void Scene::RemoveDestroyed() {
  if (destroyed.empty() && destroyedComponents.empty()) return;
  auto gone = [](Component* component) { return component->destroyed_; };
  std::erase_if(starting, gone);
  // The lists hold bare pointers, so these must go before anything is deleted.
  for (auto& list : lists) std::erase_if(list, gone);
  for (auto* component : std::exchange(destroyedComponents, {})) {
    if (component->node_->destroyed_) continue;  // freed with its node
    if (component->awake_) Guarded(component->node_->Name(), [&] { component->OnDestroy(); });
    std::erase(component->node_->components_, component);
    delete component;
  }
  // A node that was destroyed by its parent's end, and by itself before, is freed with the parent.
  auto nodes = std::exchange(destroyed, {});
  std::erase_if(nodes, [](Node* node) { return node->parent_ && node->parent_->destroyed_; });
  for (auto* node : nodes) {
    std::erase(node->parent_ ? node->parent_->children_ : roots, node);
    NodeTree::Free(node);
  }
}

// --- Component ---

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (!awake_ || !node_->ActiveInScene()) return;
  if (enabled) {
    NodeTree::Show(this);
  } else if (shown_) {
    // Cleared before the call, so the component counts as hidden even if OnDisable throws.
    shown_ = false;
    Guarded(node_->Name(), [&] { OnDisable(); });
  }
  Engine::LayoutChanged();
}

void Component::Destroy() {
  if (destroyed_) return;
  NodeTree::Hide(this);
  destroyed_ = true;
  Expire();
  Scene::Get().destroyedComponents.push_back(this);
  Engine::LayoutChanged();
}

// --- Engine ---

void Engine::Step(double seconds) {
  auto& scene = Scene::Get();
  Clock::Advance(seconds);
  // With a FixedDelta of 0.02, a frame of 0.05 runs two fixed steps and leaves 0.01; a short frame
  // may run none.
  for (fixedRest += Clock::Delta(); fixedRest >= Clock::FixedDelta; fixedRest -= Clock::FixedDelta) scene.FixedUpdate();
  Input::Update();
  Http::Update();
  scene.Update();
  Repeats::Update(Clock::Time());
  Tasks::Update(Clock::Time(), Clock::RealTime());
  Tweens::Update(Clock::Delta(), Clock::UnscaledDelta());
  Animators::Update(Clock::Delta(), Clock::UnscaledDelta());
  scene.LateUpdate();
  Layout::Update();
  Tasks::EndFrame();
  scene.RemoveDestroyed();
}

const std::vector<Node*>& Engine::Roots() { return Scene::Get().roots; }

Ref<Node> Engine::Find(std::string_view path) {
  // "A/B/C" looks for a root A and asks it for "B/C". Roots of the same name are tried in turn
  // until one has the rest.
  const auto end = path.find('/');
  const auto name = path.substr(0, end);
  for (auto* root : Roots())
    if (Ref<Node> alive = root; alive && root->Name() == name)
      if (auto found = end == path.npos ? alive : root->Find(path.substr(end + 1))) return found;
  return nullptr;
}

void Engine::ChangeScene() {
  for (auto* root : std::vector(Roots()))
    if (!root->keepAcrossScenes_) root->Destroy();
  onSceneChanged();
}

void Engine::Pause(bool pause) {
  if (paused == pause) return;
  paused = pause;
  Scene::Get().Each([&](Component* component) { component->OnPause(pause); });
}

void Engine::Focus(bool focus) {
  if (focused == focus) return;
  focused = focus;
  Scene::Get().Each([&](Component* component) { component->OnFocus(focus); });
}

bool Engine::Paused() { return paused; }
bool Engine::Focused() { return focused; }
void Engine::Quit() { quitting = true; }
bool Engine::Quitting() { return quitting; }

// Only nodes must be active here; a disabled component on an active node fits too.
Component* Engine::FindActive(bool (*fits)(Component*)) {
  for (auto* root : Roots())
    for (auto* component : root->AllBelow<Component>(false))
      if (fits(component)) return component;
  return nullptr;
}

void Engine::Shutdown() {
  auto& scene = Scene::Get();
  // What ends may bring a manager back to life once more, to tell it something. That one ends in the next round.
  for (int round = 0; round < 3 && !scene.roots.empty(); ++round) {
    scene.Each([](Component* component) { component->OnQuit(); });
    Tasks::StopEvery();
    for (auto* root : std::vector(scene.roots)) root->Destroy();
    scene.RemoveDestroyed();
  }
  Tasks::StopEvery();
  Tweens::KillAll();
  Repeats::Clear();
  Input::Reset();
  Http::Reset();
  // The flags outlive the scene, so they are set back for whoever steps the engine next in this
  // process.
  paused = quitting = false;
  focused = true;
}

std::uint64_t Engine::LayoutVersion() { return layoutVersion; }
void Engine::LayoutChanged() { ++layoutVersion; }

// Gathers everything first and holds it by Ref, since a visit may destroy components that are
// still to come.
template <class F> void Scene::Each(F visit) {
  std::vector<Ref<Component>> all;
  for (auto* root : roots)
    for (auto* component : root->AllBelow<Component>()) all.emplace_back(component);
  for (auto& component : all)
    if (component) Guarded(component->GetNode()->Name(), [&] { visit(component.get()); });
}

}  // namespace engine
