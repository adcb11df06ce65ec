// Single flights and effects. Those of amounts are in RewardFlights.cpp.
#include "economy/flights/FlyGameObjectManager.h"

#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/flights/Flyer.h"
#include "engine/core/Random.h"
#include "framework/pool/GamePool.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIRoot.h"

namespace {

constexpr int kLandingSound = 21;

Vec3 Flat(Vec3 place) { return {place.x, place.y, 0}; }
// Without a target the flight goes to the world's origin, so that it still lands.
Vec3 PlaceOf(const Ref<Node>& node) { return node ? node->Position() : Vec3(); }

Task<> GiveBackLater(std::string pool, Ref<Node> effect, double seconds) {
  co_await Seconds(seconds);
  GamePool::ObjectPoolManager::Instance().DeSpawn(pool, effect);
}

void Swing(Flyer flyer, Vec3 to, const CurveFlight& how, Callback<void()> landed) {
  // No picture: report the landing at once, since callers wait for it. The other flights do the
  // same.
  if (!flyer) return landed();
  auto from = Flat(flyer->Position());
  // Up to 0.5 sideways and 0.2 up or down, so icons sent from one place don't cover each other. A
  // path through a given place keeps its exact start.
  if (!how.through) from += {Random::Range(-0.5f, 0.5f), Random::Range(-0.2f, 0.2f)};
  const Vec3 control = how.through ? Vec3(*how.through) : from + how.swing;
  flyer->SetPosition(from);
  // Scale 0 hides it during the delay. It grows before it moves, so by default it lands 0.3 + 0.8
  // = 1.1 seconds after the delay.
  flyer->SetLocalScale(0);
  if (how.trail) flyer.AddTrail();
  Sequence motion(flyer.Get());
  motion.Append(ScaleTo(flyer.Get(), how.scale, how.growSeconds).SetEase(Ease::OutBack))
      .Append(MoveAlong(flyer.Get(), CurveThrough(from, control, Flat(to)), how.seconds).SetEase(Ease::InQuart))
      .SetDelay(how.delay);
  // The motion is built on flyer.Get(), so the flyer can be moved away only now.
  std::move(flyer).Launch(motion, landed);
}

// The item is gone when it has landed; its smoke stays a moment longer.
Task<> Drop(Flyer item, Tween motion, Callback<void()> landed) {
  // The coroutine owns the flyer, so the item stays in use until the smoke has had its time.
  co_await motion.Wait();
  if (item) item->Find("Icon")->SetActive(false);
  Guarded("landing", landed);
  co_await Seconds(0.5);
  if (!item) co_return;
  // The object is used again, so the icon and the smoke go back to how the next flight expects
  // them.
  item->Find("Icon")->SetActive(true);
  item->Find("vfx_Smoke")->SetActive(false);
}

}  // namespace

// --- Single flights ---

void FlyGameObjectManager::FlyObject(int id, Vec3 from, Vec3 to, const Flight& how, Landed landed) {
  Flyer item(ObjectPoolName::MergeItem, id, from);
  if (!item) return landed();
  item->SetLocalScale(how.fromScale);
  if (how.trail) item.AddTrail();
  if (how.glow) item.AddGlow();
  Sequence motion(item.Get());
  motion.Append(MoveToWorld(item.Get(), to, how.seconds).SetEase(how.ease))
      .Join(ScaleTo(item.Get(), how.toScale, how.seconds))
      .SetDelay(how.delay);
  std::move(item).Launch(motion, landed);
}

void FlyGameObjectManager::FlyObject(int id, Vec3 from, Ref<Node> to, const Flight& how, Landed landed) {
  // The target's place is read once; a target that moves later isn't followed.
  FlyObject(id, from, PlaceOf(to), how, landed);
}

void FlyGameObjectManager::FlyObject(Ref<Node> original, Vec3 from, Vec3 to, const CurveFlight& how, Landed landed) {
  Swing(Flyer(original, from), to, how, landed);
}

void FlyGameObjectManager::FlyIcon(int id, Vec3 from, Vec3 to, const CurveFlight& how, Landed landed) {
  Swing(Flyer(ObjectPoolName::ResourceItem, id, from), to, how, landed);
}

void FlyGameObjectManager::FlyObjectUpStraight(Ref<Node> original, Vec3 from, Vec3 to, const LiftFlight& how,
                                               Landed landed) {
  Flyer copy(original, Flat(from));
  if (!copy) return landed();
  copy->SetLocalScale(how.scale);
  if (how.trail) copy.AddTrail();
  const auto top = Flat(from) + how.lift;
  auto curve = CurveThrough(top, top, Flat(to));
  // The lift has already brought the copy to the curve's first point.
  curve.erase(curve.begin());
  Sequence motion(copy.Get());
  // The last step lets the copy rest at its target: 0.8 seconds of flight give 0.6 of rest, and
  // flights under 0.2 give none.
  motion.Append(MoveToWorld(copy.Get(), top, how.liftSeconds).SetEase(Ease::Linear))
      .Append(MoveAlong(copy.Get(), curve, how.seconds).SetEase(Ease::InQuart))
      .Append(ScaleTo(copy.Get(), 1, std::max(0.0, how.seconds - 0.2)))
      .SetDelay(how.delay);
  std::move(copy).Launch(motion, landed);
}

void FlyGameObjectManager::FlyFromCell(int index, int id, Vec3 from, Ref<Node> to, double seconds, Landed landed) {
  Flyer item(ObjectPoolName::MergeItem, id, from);
  if (!item) return landed();
  item->SetLocalScale(0.8f);
  const auto curve = CurveThrough(from, from + FlyTargets::Instance().liftFromCell(index), PlaceOf(to));
  // The two halves of the scaling fill the whole time; Insert at 0 lays the path over them, so it
  // lands after `seconds`, not twice that.
  Sequence motion(item.Get());
  motion.Append(ScaleTo(item.Get(), 1.5f, seconds / 2).SetEase(Ease::Linear))
      .Append(ScaleTo(item.Get(), 0.9f, seconds / 2).SetEase(Ease::Linear))
      .Insert(0, MoveAlong(item.Get(), curve, seconds).SetEase(Ease::InCubic));
  std::move(item).Launch(motion, landed);
}

void FlyGameObjectManager::DropObject(int id, Vec3 from, Vec3 to, float scale, Landed landed) {
  Flyer item(ObjectPoolName::MergeItem, id, from);
  if (!item) return landed();
  // It touches down short of its cell and slides the rest: the further it has come, the further it slides.
  const auto& root = *EffectRoot();
  const auto start = root.ToLocal(from), end = root.ToLocal(to);
  const float distance = (end - start).Length(), force = std::clamp(distance / 80 + 3, 5.f, 10.f);
  // A distance of 400 gives a force of 8: it touches down 60 / 3 = 20 short and slides for 0.24
  // seconds. The limits keep this between 10 short with 0.15 seconds and 60 short with 0.3
  // seconds. With no distance there is no direction to divide by.
  const auto down = distance > 1e-5f ? end - (end - start) / distance * (60 / (11 - force)) : end;
  const auto top = (start + down) / 2 + Vec3(0, 80);
  const double slide = force * 0.03;
  item->SetLocalScale(0);
  Sequence motion(item.Get());
  // It hops for 0.5 seconds, swelling to 1.6 times its scale halfway and landing slightly wide;
  // smoke and slide begin at 0.5.
  motion.Insert(0, MoveAlong(item.Get(), {from, root.ToWorld(top), root.ToWorld(down)}, 0.5))
      .Insert(0, ScaleTo(item.Get(), scale * 1.6f, 0.25))
      .Insert(0.25, ScaleTo(item.Get(), {scale * 1.1f, scale, scale}, 0.25))
      .InsertCallback(0.5, [smoke = item->Find("vfx_Smoke")] { smoke->SetActive(true); })
      .Insert(0.5, MoveToWorld(item.Get(), to, slide))
      .Insert(0.5, ScaleTo(item.Get(), scale, slide))
      .SetEase(Ease::InQuad);
  Run(Drop(std::move(item), motion, landed));
}

void FlyGameObjectManager::PerformFly(int id, int count, Vec3 from, Vec3 to, Landed landed) {
  if (count < 1) return landed();
  // They set out 0.05 seconds apart. The first lands after 0.3 + 0.5 = 0.8 seconds, a tenth at
  // 1.25.
  for (int i = 0; i < std::min(count, kMostIcons); ++i)
    FlyIcon(id, from, to, {.seconds = 0.5, .delay = i * 0.05}, [=, this] {
      PlayHintStarsEffect(to, i);
      ShakeManager::Instance().ShakeLight();
      if (i == 0) landed();
    });
}

// --- Effects ---

Node* FlyGameObjectManager::EffectRoot() { return UIRoot::Instance().EffectRoot(); }

Ref<Node> FlyGameObjectManager::SpawnGameObject(Node* parent, std::string_view pool) {
  auto spawned = GamePool::ObjectPoolManager::Instance().Spawn(pool);
  if (spawned) spawned->SetParent(parent, Node::Reset);
  return spawned;
}

Ref<Node> FlyGameObjectManager::PlayEffect(std::string_view pool, Vec3 at, double seconds) {
  auto effect = SpawnGameObject(EffectRoot(), pool);
  if (!effect) return nullptr;
  effect->SetPosition(at);
  // The pool's name is copied, as the view may not outlive the wait.
  Run(GiveBackLater(std::string(pool), effect, seconds));
  return effect;
}

void FlyGameObjectManager::PlayHintStarsEffect(Vec3 at, int landing) {
  // Semitones above the sound's own E, up the pentatonic scale that all sounds share.
  constexpr std::array<float, kMostIcons> kScale{0, 3, 5, 8, 10, 12, 15, 17, 20, 22};
  // Twelve semitones double the pitch: landing 5 plays at 2, and landing 9 and beyond at about
  // 3.56.
  const float pitch = std::exp2(kScale[static_cast<std::size_t>(std::clamp(landing, 0, kMostIcons - 1))] / 12);
  AudioManager::Instance().PlaySound(GlobalConfigManager::Instance().GetSoundName(kLandingSound), false, 0.7f, pitch);
  PlayEffect(ObjectPoolName::CommonHintStars, at, 0.5);
}

Ref<Node> FlyGameObjectManager::PlayNumEffect(Vec3 at, const ResData& amount) {
  // The node goes back to its pool after 2 seconds, so callers mustn't keep it longer.
  auto number = PlayEffect(ObjectPoolName::CommonNum, at, 2);
  if (number) number->Find("Root/UIAdd")->Get<Text>()->SetText("+" + CommonRewardItem::CountText(amount));
  return number;
}
