/*
 * Owns the node of one flight from its start to its landing. A Flyer takes the node from a pool or
 * clones it, hangs trail and glow below it, and gives all three back in its destructor. Launch
 * moves the Flyer into a coroutine that waits for the tween, so the node lives as long as its
 * motion.
 */
#include "economy/flights/Flyer.h"

#include "app/UserData.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "engine/ui/Image.h"
#include "framework/pool/GamePool.h"

namespace {

Task<> Accompany(std::unique_ptr<Flyer> flyer, Tween motion, Callback<void()> landed) {
  co_await motion.Wait();
  // The node goes back before the callback runs, so landed() never finds the icon still in the
  // air.
  flyer.reset();
  landed();
}

void GiveBack(std::string_view pool, const Ref<Node>& node) {
  if (node) GamePool::ObjectPoolManager::Instance().DeSpawn(pool, node);
}

}  // namespace

Flyer::Flyer(std::string_view pool, int id, Vec3 at)
    : node_(FlyGameObjectManager::SpawnGameObject(FlyGameObjectManager::EffectRoot(), pool)), pool_(pool) {
  if (!node_) return;
  node_->SetPosition(at);
  node_->Find("Icon")->Get<Image>()->SetSprite(UserData::GetResourceIcon(id, UserData::Big));
}

Flyer::Flyer(const Ref<Node>& original, Vec3 at) {
  if (!original) return;
  node_ = original->Clone(FlyGameObjectManager::EffectRoot());
  node_->SetLayout({.size = original->Size()});
  node_->SetPosition(at);
  node_->SetActive(true);
}

// The emptied refs keep the moved-from Flyer from giving the same nodes back a second time.
Flyer::Flyer(Flyer&& other) noexcept
    : node_(std::exchange(other.node_, nullptr)),
      trail_(std::exchange(other.trail_, nullptr)),
      glow_(std::exchange(other.glow_, nullptr)),
      pool_(other.pool_) {}

Flyer::~Flyer() {
  // Trail and glow were spawned below the node, so they leave it before it is pooled or destroyed.
  GiveBack(ObjectPoolName::CommonTrail, trail_);
  GiveBack(ObjectPoolName::CommonBgEffect, glow_);
  if (!pool_.empty())
    GiveBack(pool_, node_);
  else if (node_)
    node_->Destroy();
}

void Flyer::AddTrail() {
  trail_ = FlyGameObjectManager::SpawnGameObject(Get(), ObjectPoolName::CommonTrail);
  if (trail_) trail_->SetFirst();
}

void Flyer::AddGlow() {
  glow_ = FlyGameObjectManager::SpawnGameObject(Get(), ObjectPoolName::CommonBgEffect);
  if (glow_) glow_->SetFirst();
}

void Flyer::Launch(Tween motion, Callback<void()> landed) && {
  FlyGameObjectManager::Instance().Run(Accompany(std::make_unique<Flyer>(std::move(*this)), motion, landed));
}

std::vector<Vec3> CurveThrough(Vec3 from, Vec3 control, Vec3 to) {
  const auto way = to - control;
  // Otherwise a fourth point lies one unit past control: for control (0, 0) and to (3, 4) it is
  // (0.6, 0.8). Within one unit it would reach or pass the target, and a distance of zero can't be
  // divided by.
  if (way.Length() <= 1) return {from, control, to};
  return {from, control, control + way / way.Length(), to};
}
