/*
 * Hands out clip libraries from a cache and plays short effects from object pools. A name must be
 * on a fixed list before the cache or ResourcesManager is asked. PlayEffect and PlaySmoke both end
 * in Play, which borrows a pooled object, shows it for two seconds and gives it back.
 */
#include "decoration/map/RuntimeAnimatorManager.h"

#include "assets/ResourcesManager.h"
#include "framework/pool/GamePool.h"

std::shared_ptr<AnimationClips> RuntimeAnimatorManager::GetRuntimeAnimator(std::string_view name) {
  static constexpr std::string_view kNames[] = {"CommonMapAppear", "CommonMapDisappear", "Floor_Common",
                                                "Appear_01",       "DisappearPlant_01",  "Common_click"};
  const auto known = std::ranges::find(kNames, name);
  if (known == std::end(kNames)) return nullptr;
  // The key views the static list, not the caller's text, which may be gone before the map is. A
  // load that gave null is tried again at the next request.
  auto& clips = loaded_[*known];
  if (!clips)
    clips = ResourcesManager::Instance().LoadResource<AnimationClips>(Format("Decoration/Animations/{0}", {name}));
  return clips;
}

void RuntimeEffectManager::PlayEffect(const Node& place, std::string_view effectName) {
  using namespace ObjectPoolName;
  // A pool's last path part is its effect name. Without a slash, rfind gives npos, and adding 1
  // wraps to 0, so the whole name counts.
  for (auto pool : {vexLeaf01, vexLeaf02, vexSmoke, vexFlower, vexClean})
    if (pool.substr(pool.rfind('/') + 1) == effectName) Run(Play(pool, place.Position()));
}

void RuntimeEffectManager::PlaySmoke(Vec3 middle, float width) {
  constexpr float kOwnWidth = 2;
  // The smoke is 2 wide at scale 1, so a width of 3 gives a scale of 1.5.
  Run(Play(ObjectPoolName::vexSmoke, middle, width / kOwnWidth));
}

Task<> RuntimeEffectManager::Play(std::string_view pool, Vec3 position, float scale) {
  constexpr int kCopies = 2;
  constexpr double kSeconds = 2;
  GamePool::ObjectPoolManager::Instance().CreatePool(pool, kCopies);
  const auto effect = GamePool::ObjectPoolManager::Instance().Spawn(pool);
  if (!effect) co_return;
  // It stays off while it is moved and scaled, so that it doesn't show at the place of its last
  // use.
  effect->SetActive(false);
  effect->SetParent(GetNode(), Node::Reset);
  effect->SetPosition(position);
  effect->SetLocalScale(scale);
  effect->SetActive(true);
  co_await Seconds(kSeconds);
  GamePool::ObjectPoolManager::Instance().DeSpawn(pool, effect);
}
