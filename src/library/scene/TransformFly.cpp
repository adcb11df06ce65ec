#include "library/scene/TransformFly.h"

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "framework/time/CoroutineManager.h"

// --- FlyUnit ---

Vec2 FlyUnit::bezier(float t, Vec2 a, Vec2 b, Vec2 c) {
  t = std::clamp(t, 0.f, 1.f);
  return Lerp(Lerp(a, b, t), Lerp(b, c, t), t);
}

namespace {
// A target that is destroyed on the way leaves its last place.
Task<> Fly(Vec2 source, Ref<Node> target, Vec2 end, Vec2 control, Ref<Node> node, float seconds, float delay,
           Callback<void()> onArrive) {
  if (delay > 0) co_await Seconds(delay);
  const double start = Clock::Time();
  for (float flown = 0; node && flown < seconds;) {
    co_await EndOfFrame();
    flown = static_cast<float>(Clock::Time() - start);
    if (target) end = target->Position();
    if (node) node->SetPosition({FlyUnit::bezier(flown / seconds, source, control, end), node->Position().z});
  }
  if (seconds > 0) co_await EndOfFrame();  // it is seen at its target
  if (!node) co_return;
  Tweens::Pause(node.get());
  onArrive();
}
}  // namespace

void FlyUnit::Start(Vec2 source, Ref<Node> target, Vec2 control, Ref<Node> node, float seconds, float delay,
                    Callback<void()> onArrive) {
  const Vec2 end = target ? Vec2(target->Position()) : source;
  CoroutineManager::Instance().StartCoroutine(
      Fly(source, target, end, control, node, seconds, delay, std::move(onArrive)));
}

void FlyUnit::Start(Vec2 source, Vec2 target, Vec2 control, Ref<Node> node, float seconds, float delay,
                    Callback<void()> onArrive) {
  CoroutineManager::Instance().StartCoroutine(
      Fly(source, nullptr, target, control, node, seconds, delay, std::move(onArrive)));
}

// --- TransformFly ---

namespace TransformFly {

Vec2 getControlType(ControlType type, Vec2 source, Vec2 target) {
  const auto way = target - source;
  if (type == ControlType::Custom) {
    const float x = source.x + Random::Range(way.x, way.x / 2);
    return {x, source.y - Random::Range(way.y / 3, way.y / 2)};
  }
  const auto middle = source + way / 2;
  const Vec2 side{way.y, -way.x};
  const auto bend = side - middle;
  const float length = bend.Length();
  if (length == 0 || (type == ControlType::Left && length <= 1)) return side;
  return type == ControlType::Right ? middle - bend / length : middle + bend / length;
}

namespace {

Task<> DelayCall(float delay, Callback<void(int)> call, int value) {
  if (delay >= 0) co_await Seconds(delay);
  call(value);
}

struct Target {
  Ref<Node> node;
  Vec2 place;
};

void Launch(Ref<Node> node, const Vec3& source, const Target& target, Vec2 control, Ref<Node> effect,
            const FlyData& data, float seconds, int number, Callback<void(int)> onArrive, float callbackDelay) {
  if (!node) node = Node::Create();  // the way is flown without a picture too
  node->SetPosition(source);
  node->SetActive(true);
  if (effect) effect->Clone(node.get())->SetLocalPosition({});
  if (data.scaleAnimate) ScaleTo(node.get(), data.scaleTo, seconds);
  Callback<void()> arrive = [=] {
    node->Destroy();
    CoroutineManager::Instance().StartCoroutine(DelayCall(callbackDelay, onArrive, number));
  };
  if (target.node)
    FlyUnit::Start(source, target.node, control, node, seconds, 0, arrive);
  else
    FlyUnit::Start(source, target.place, control, node, seconds, 0, arrive);
}

float LaunchCopies(const Vec3& source, const Target& target, Ref<Node> original, Ref<Node> effect, Ref<Node> parent,
                   const FlyData& data, const Callback<void(int)>& onArrive, float callbackDelay) {
  const auto control = getControlType(data.controlType, source, target.place);
  for (int i = 0; i < data.objCount; ++i) {
    Ref<Node> copy = original ? original->Clone(parent.get()) : nullptr;
    if (copy) copy->SetLocalRotation({});
    Launch(copy, source, target, control, effect, data, data.duration + 0.1f * static_cast<float>(i), i, onArrive,
           callbackDelay);
  }
  return static_cast<float>(data.objCount) * 0.1f + data.duration;
}

}  // namespace

float FlyToTargetTransform(const Vec3& source, Ref<Node> target, Ref<Node> original, Ref<Node> effect, Ref<Node> parent,
                           const FlyData& data, Callback<void(int)> onArrive, float callbackDelay) {
  const Target end{target, target ? target->Position() : source};
  return LaunchCopies(source, end, original, effect, parent, data, onArrive, callbackDelay);
}

float FlyToTargetPos(const Vec3& source, const Vec3& target, Ref<Node> original, Ref<Node> effect, Ref<Node> parent,
                     const FlyData& data, Callback<void(int)> onArrive, float callbackDelay) {
  return LaunchCopies(source, {nullptr, target}, original, effect, parent, data, onArrive, callbackDelay);
}

float FlyToTargetPosByOne(const Vec3& source, const Vec3& target, Ref<Node> node, Ref<Node> effect, const FlyData& data,
                          Callback<void(int)> onArrive, float callbackDelay) {
  Launch(node, source, {nullptr, target}, getControlType(data.controlType, source, target), effect, data, data.duration,
         0, std::move(onArrive), callbackDelay);
  return data.duration;
}

}  // namespace TransformFly
