/*
 * Moves values over time and strings such movements together. Run puts a shared state on the
 * running list and returns a handle whose setters change that same state. Once a frame
 * Tweens::Update advances the listed states: the time becomes a round and a part of it, the part
 * is eased, and the step callback gets the result. A sequence is a tween whose eased part is a
 * moment on its own timeline, from which it drives the tweens inserted into it; those leave the
 * running list.
 */
#include "engine/animation/Tween.h"

#include <algorithm>
#include <numbers>
#include <optional>

#include "engine/scene/Engine.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

float Bounce(float t) {
  // Four arcs of one parabola, each shifted to its own middle and lifted so that it meets the next
  // at 1. The first reaches 1 at t = 1 / 2.75, the second dips to 0.75, and the last ends at 1 for
  // t = 1.
  constexpr float n = 7.5625f, d = 2.75f;
  auto hop = [&](float middle, float height) { return n * (t - middle / d) * (t - middle / d) + height; };
  return t < 1 / d      ? hop(0, 0)
         : t < 2 / d    ? hop(1.5f, 0.75f)
         : t < 2.5f / d ? hop(2.25f, 0.9375f)
                        : hop(2.625f, 0.984375f);
}

// The "in" half of each family; "out" and "in and out" are made of it.
float In(int family, float t) {
  constexpr float pi = std::numbers::pi_v<float>;
  // The cases follow the order of the families in Ease, so the two must change together.
  switch (family) {
    case 0: return 1 - std::cos(t * pi / 2);
    case 1: return t * t;
    case 2: return t * t * t;
    case 3: return t * t * t * t;
    case 4: return t * t * t * t * t;
    // The power is still about 0.001 at t = 0, so both ends are pinned to reach exactly 0 and 1.
    case 5: return t <= 0 ? 0 : t >= 1 ? 1 : std::pow(2.0f, 10 * (t - 1));
    case 6: return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
    case 7: return t <= 0 ? 0 : t >= 1 ? 1 : -std::pow(2.0f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * pi / 0.3f);
    // Pulls back before it goes forward: t = 0.5 gives about -0.09.
    case 8: return t * t * (2.70158f * t - 1.70158f);
    // Bounce is written as the "out" half, so it is turned round here to fit the others.
    default: return 1 - Bounce(1 - t);
  }
}

}  // namespace

float Apply(Ease ease, float t) {
  if (ease == Ease::Unset) ease = Ease::OutQuad;
  if (ease == Ease::Linear) return t;
  if (ease >= Ease::Flash) {
    // There and back: the value flashes to its end once in the middle and again at the end.
    const float back = t < 0.5f ? t * 2 : 2 - t * 2;
    switch (ease) {
      case Ease::InFlash: return back * t;
      case Ease::OutFlash: return back * (1 - t);
      case Ease::InOutFlash: return back * (t < 0.5f ? t * 2 : 2 - t * 2);
      default: return back;
    }
  }
  // Relies on Ease listing in, out and in-out for each family from InSine on, with the flashes
  // last. OutCubic has index 7, so family 2 and remainder 1: at t = 0.5 that is 1 - 0.125 = 0.875.
  const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine), family = index / 3;
  switch (index % 3) {
    case 0: return In(family, t);
    case 1: return 1 - In(family, 1 - t);
    default: return t < 0.5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
  }
}

// Shared by the handles, the running list and the sequence that holds the tween, so it lives as
// long as one of them needs it.
struct Tween::State {
  Ref<Object> target;
  // Tells a tween that never had a target from one whose target has been destroyed; only the
  // latter is orphaned.
  bool hasTarget = false;
  double duration = 0, delay = 0, time = 0;
  int loops = 1;
  Loop loop = Restart;
  Ease ease = Ease::Unset;
  Callback<float(float)> curve;
  bool unscaled = false, paused = false, ended = false, begun = false;
  bool driven = false;  // by a sequence
  Callback<void(float)> step;
  Callback<void()> onUpdate, onComplete;
  Signal end;

  struct Part {
    double at;
    std::shared_ptr<State> tween;
    Callback<void()> call;
    bool done = false;
  };
  std::vector<Part> parts;  // of a sequence
  // lastStart is where the last appended tween begins, for Join. played is the moment shown last,
  // by which PlayTo notices that time went back.
  double lastStart = 0, played = 0;

  bool Orphaned() const { return hasTarget && !target; }
  // A negative count loops without end. The huge number stands for that and still works in sums
  // and comparisons.
  double Length() const { return loops < 0 ? 1e18 : duration * loops; }

  void Show(float part) {
    float eased = curve ? curve(part) : Apply(ease, part);
    // Makes the end exact whatever the easing's rounding. Flashes end back at 0 and a custom curve
    // may end anywhere, so both keep their own value.
    if (part >= 1 && !curve && ease < Ease::Flash) eased = 1;
    if (step) step(eased);
    if (!parts.empty()) PlayTo(eased * duration);
  }

  // Moves a sequence to a moment: whatever begins or ends up to there does so in order.
  void PlayTo(double moment) {
    // Time has gone back, as when a loop starts over, so the parts may play again.
    if (moment < played)
      for (auto& part : parts) part.done = false;
    for (std::size_t i = 0; i < parts.size() && !ended; ++i) {
      // The small tolerance lets a part count as reached although the moment, a rounded part times
      // the duration, falls just short of it.
      if (parts[i].done || parts[i].at > moment + 1e-9) continue;
      if (auto tween = parts[i].tween) {
        if (!tween->Orphaned()) tween->ShowAt(std::max(0.0, moment - parts[i].at));
        if (moment + 1e-9 < parts[i].at + tween->delay + tween->Length()) continue;
        // The tween is marked here in the sequence but not finished itself, so it keeps its step
        // and can play again in the next loop.
        parts[i].done = true;
        if (tween->onComplete && !tween->Orphaned()) tween->onComplete();
      } else {
        parts[i].done = true;
        parts[i].call();
      }
    }
    played = moment;
  }

  // Takes a moment that includes the delay. With a duration of 2 and Yoyo, moment 2.5 is 1.25
  // rounds: round 1 is odd, so the part 0.25 turns into 0.75. At the end of an even number of Yoyo
  // loops the part is 0, back at the start. A duration of 0 goes straight to the end without
  // dividing.
  void ShowAt(double moment) {
    moment -= delay;
    if (moment < 0) return;
    double part = 1;
    if (duration > 0 && moment < Length()) {
      const double rounds = moment / duration;
      const auto round = static_cast<std::int64_t>(rounds);
      part = rounds - static_cast<double>(round);
      if (loop == Yoyo && round % 2) part = 1 - part;
    } else if (loop == Yoyo && loops % 2 == 0) {
      part = 0;
    }
    Show(static_cast<float>(part));
    if (onUpdate) onUpdate();
  }

  void Finish(bool completed) {
    if (ended) return;
    // Set before the callback, so that a Kill from within onComplete returns at once.
    ended = true;
    if (completed && onComplete && !Orphaned()) Guarded("end of a tween", [&] { onComplete(); });
    step = {};
    parts.clear();
    // Wakes whoever waits after a kill as well as after a regular end, so Wait doesn't tell the
    // two apart.
    end.Complete();
  }

  void Advance(double seconds) {
    // A destroyed target ends the tween quietly, without onComplete; so does an exception from a
    // callback below, once it is logged.
    if (Orphaned()) return Finish(false);
    time += seconds;
    if (time < delay) return;
    try {
      ShowAt(time);
    } catch (...) {
      LogError("tween", std::current_exception());
      return Finish(false);
    }
    if (time >= delay + Length()) Finish(true);
  }

  void Complete() {
    if (ended) return;
    if (!Orphaned()) Guarded("tween", [&] { ShowAt(delay + (loops < 0 ? duration : Length())); });
    Finish(true);
  }
};

namespace {
// Keeps tweens alive that nobody holds a handle to.
std::vector<std::shared_ptr<Tween::State>> running;
}

Tween Tween::Run(Object* target, double seconds, Callback<void(float)> step) {
  auto state = std::make_shared<State>();
  state->target = target;
  state->hasTarget = target != nullptr;
  state->duration = seconds;
  state->step = std::move(step);
  // Listed at once, before the caller has chained its setters; they still count, as they write to
  // this same state.
  running.push_back(state);
  return Tween(state);
}

Tween& Tween::SetEase(Ease ease) {
  state_->ease = ease;
  return *this;
}
Tween& Tween::SetEase(Callback<float(float)> curve) {
  state_->curve = std::move(curve);
  return *this;
}
Tween& Tween::SetDelay(double seconds) {
  state_->delay = seconds;
  return *this;
}
Tween& Tween::SetLoops(int count, Loop loop) {
  state_->loops = count;
  state_->loop = loop;
  return *this;
}
Tween& Tween::IgnoreTimeScale() {
  state_->unscaled = true;
  return *this;
}
Tween& Tween::OnUpdate(Callback<void()> call) {
  state_->onUpdate = std::move(call);
  return *this;
}
Tween& Tween::OnComplete(Callback<void()> call) {
  state_->onComplete = std::move(call);
  return *this;
}

void Tween::Kill(bool complete) {
  if (!state_) return;
  if (complete)
    state_->Complete();
  else
    state_->Finish(false);
}
void Tween::Pause() {
  if (state_) state_->paused = true;
}
void Tween::Resume() {
  if (state_) state_->paused = false;
}
// A paused tween, or one still waiting out its delay, counts as running.
bool Tween::Running() const { return state_ && !state_->ended && !state_->Orphaned(); }
double Tween::Duration() const { return state_ ? state_->delay + state_->Length() : 0; }

namespace {
// Takes the signal by value, since a coroutine can outlive the call and a reference might dangle.
Task<> WaitFor(Signal end) { co_await end; }
}  // namespace
Task<> Tween::Wait() const { return state_ && !state_->ended ? WaitFor(state_->end) : Task<>(); }

// --- Sequence ---

Sequence::Sequence(Object* target) : Tween(Run(target, 0, {})) { state_->ease = Ease::Linear; }

// Reads the tween's length now, so its delay and loops must be set before. A tween of 2 seconds
// with a delay of 0.5, inserted at 1, stretches the sequence to at least 3.5.
Sequence& Sequence::Insert(double at, Tween tween) {
  tween.state_->driven = true;
  state_->parts.push_back({at, tween.state_, {}});
  state_->duration = std::max(state_->duration, at + tween.Duration());
  return *this;
}
Sequence& Sequence::Append(Tween tween) {
  // Taken before the sequence grows. After appending 2 seconds and then 1, lastStart is 2; joining
  // 3 seconds begins there too and makes the whole 5 long.
  state_->lastStart = state_->duration;
  return Insert(state_->duration, std::move(tween));
}
Sequence& Sequence::Join(Tween tween) { return Insert(state_->lastStart, std::move(tween)); }
Sequence& Sequence::AppendInterval(double seconds) {
  // Leaves lastStart alone, so a Join after the pause still begins with the last appended tween.
  state_->duration += seconds;
  return *this;
}
Sequence& Sequence::InsertCallback(double at, Callback<void()> call) {
  state_->parts.push_back({at, nullptr, std::move(call)});
  state_->duration = std::max(state_->duration, at);
  return *this;
}
Sequence& Sequence::AppendCallback(Callback<void()> call) { return InsertCallback(state_->duration, std::move(call)); }

// --- Tweens ---

namespace {
// Goes by index and holds its own pointer to the state, since a callback run by the visit may
// start tweens and so move the vector's storage.
template <class F> void EachOf(const Object* target, F visit) {
  for (std::size_t i = 0; i < running.size(); ++i)
    if (auto state = running[i]; state->hasTarget && state->target.get() == target) visit(*state);
}
}  // namespace

void Tweens::Kill(const Object* target, bool complete) {
  if (target) EachOf(target, [&](auto& state) { complete ? state.Complete() : state.Finish(false); });
}
void Tweens::KillAll(bool complete) {
  // Runs over a copy, as onComplete may start new tweens; those are not in the copy and stay.
  for (auto& state : std::vector(running)) complete && !state->driven ? state->Complete() : state->Finish(false);
}
void Tweens::Pause(const Object* target) {
  EachOf(target, [](auto& state) { state.paused = true; });
}
void Tweens::Resume(const Object* target) {
  EachOf(target, [](auto& state) { state.paused = false; });
}

Tween Tweens::Delay(double seconds, Callback<void()> call, bool ignoreTimeScale) {
  // Without a target, Tweens::Kill can't reach it; the returned handle or KillAll can.
  auto tween = Tween::Run(nullptr, seconds, {}).OnComplete(std::move(call));
  return ignoreTimeScale ? tween.IgnoreTimeScale() : tween;
}

void Tweens::Update(double delta, double unscaledDelta) {
  // Tweens that begin in this pass take their first step in the next frame.
  for (std::size_t i = 0, count = running.size(); i < count; ++i) {
    auto state = running[i];
    if (!state->ended && !state->driven && !state->paused) state->Advance(state->unscaled ? unscaledDelta : delta);
  }
  // Removed only after the pass, so that the indices above stay valid while callbacks run.
  std::erase_if(running, [](auto& state) { return state->ended || state->driven; });
}

// --- Values ---

Tween TweenFloat(Object* target, float from, float to, double seconds, Callback<void(float)> step) {
  // Passes the exact end value, which the interpolation might miss by rounding.
  return Tween::Run(target, seconds, [=](float part) { step(part == 1 ? to : Lerp(from, to, part)); });
}
Tween TweenColor(Object* target, Color from, Color to, double seconds, Callback<void(Color)> step) {
  return Tween::Run(target, seconds, [=](float part) { step(part == 1 ? to : Lerp(from, to, part)); });
}

namespace {
// Starts from wherever the node is when the tween's own time begins.
template <class T, class Get, class Set> Tween From(Node* node, T to, double seconds, Get get, Set set) {
  // The first value read is kept, so later loops set out from the same place. The node must not be
  // null: held is read unchecked, as a tween whose target is gone is stopped before its step.
  return Tween::Run(node, seconds, [=, held = Ref<Node>(node), from = std::optional<T>()](float part) mutable {
    if (!from) from = get(*held);
    set(*held, part == 1 ? to : Lerp(*from, to, part));
  });
}
}  // namespace

Tween MoveTo(Node* node, Vec3 to, double seconds) {
  return From(
      node, to, seconds, [](Node& n) { return n.LocalPosition(); }, [](Node& n, Vec3 p) { n.SetLocalPosition(p); });
}
Tween MoveToWorld(Node* node, Vec3 to, double seconds) {
  return From(
      node, to, seconds, [](Node& n) { return n.Position(); }, [](Node& n, Vec3 p) { n.SetPosition(p); });
}
Tween MoveToAnchored(Node* node, Vec2 to, double seconds) {
  return From(
      node, to, seconds, [](Node& n) { return n.AnchoredPosition(); },
      [](Node& n, Vec2 p) { n.SetAnchoredPosition(p); });
}
Tween ScaleTo(Node* node, Vec3 to, double seconds) {
  return From(
      node, to, seconds, [](Node& n) { return n.LocalScale(); }, [](Node& n, Vec3 s) { n.SetLocalScale(s); });
}
Tween ScaleTo(Node* node, float to, double seconds) { return ScaleTo(node, Vec3(to, to, to), seconds); }
// Blends each angle by itself: a turn from 10 to 350 passes through all the angles between them.
Tween RotateTo(Node* node, Vec3 to, double seconds) {
  return From(
      node, to, seconds, [](Node& n) { return n.LocalRotation().Euler(); },
      [](Node& n, Vec3 r) { n.SetLocalRotation(Quat::FromEuler(r)); });
}

namespace {
// The Catmull-Rom curve through the points, as ten straight steps from each to the next.
std::vector<Vec3> Smooth(const std::vector<Vec3>& points) {
  const auto last = static_cast<int>(points.size()) - 1;
  // The curve needs a neighbour on either side of each stretch, so at the ends the outermost point
  // is used twice.
  auto point = [&](int i) { return points[static_cast<std::size_t>(std::clamp(i, 0, last))]; };
  std::vector<Vec3> curve;
  for (int i = 0; i < last; ++i) {
    const auto a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
    for (int step = 0; step < 10; ++step) {
      const float t = static_cast<float>(step) / 10;
      // At t = 0 this is exactly b, so the curve passes through the given points. Four points make
      // 30 values here, and the last point added below makes 31.
      curve.push_back(b + (c - a + (a * 2 - b * 5 + c * 4 - d + (b * 3 - a - c * 3 + d) * t) * t) * (t / 2));
    }
  }
  if (last >= 0) curve.push_back(points.back());
  return curve;
}
}  // namespace

// The part is one of the curve's length, so that the easing alone decides the speed.
Tween MoveAlong(Node* node, std::vector<Vec3> points, double seconds) {
  auto curve = Smooth(points);
  float length = 0;
  for (std::size_t i = 1; i < curve.size(); ++i) length += (curve[i] - curve[i - 1]).Length();
  return Tween::Run(node, seconds, [held = Ref<Node>(node), curve = std::move(curve), length](float part) {
    // Walks the stretches until the way is used up. With stretches of 1 and 3 and a part of 0.5,
    // the way is 2: 1 is spent on the first, and the node stands a third along the second.
    float way = part * length;
    for (std::size_t i = 1; i < curve.size() && part < 1; ++i) {
      const float step = (curve[i] - curve[i - 1]).Length();
      // Stretches without length, from doubled points, are passed over, which also avoids dividing
      // by 0.
      if (step > 0 && way < step) return held->SetPosition(Lerp(curve[i - 1], curve[i], way / step));
      way -= step;
    }
    // Reached for a part of 1 or more, so an easing that overshoots rests on the last point, and
    // also when rounding leaves some way over.
    if (!curve.empty()) held->SetPosition(curve.back());
  });
}

}  // namespace engine
