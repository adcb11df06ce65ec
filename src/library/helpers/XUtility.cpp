/*
 * Chains small waits into tasks and answers questions about animations, texts and places.
 * PlayAnimation shows the pattern: it builds PlayAnimationAsync, lets AddCallBack run the callback
 * once that is over, and hands the whole to WrapErrors to be started. Both skeleton calls go
 * through StartSkeleton, whose optional length tells the task form whether there is anything to
 * wait for. The functions keep no state of their own between calls.
 */
#include "library/helpers/XUtility.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/core/Format.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Layout.h"
#include "framework/text/StringUtils.h"
#include "framework/time/CoroutineManager.h"

namespace XUtility {

// --- Waits ---

Task<> WaitSecondsIEnumerator(float seconds, Callback<void()> callback) {
  co_await WaitSeconds(seconds);
  callback();
}

void WaitFrames(int frames, Callback<void()> callback) {
  if (frames < 1)
    callback();
  else
    CoroutineManager::Instance().StartCoroutine(CommonUtils::DelayWorkFrame(frames, std::move(callback)));
}

Task<> WaitSeconds(float seconds) {
  if (seconds > 0) co_await Seconds(seconds);
}

Task<> WaitFrames(int frames) {
  for (; frames > 0; --frames) co_await EndOfFrame();
}

TaskHandle WrapErrors(Task<> task) { return Tasks::Start(nullptr, std::move(task)); }

Task<> AddCallBack(Task<> task, Callback<void()> action) {
  co_await task;
  action();
}

Task<bool> AddBoolCallBack(Task<bool> task, Callback<void(bool)> action) {
  const bool result = co_await task;
  action(result);
  co_return result;
}

// --- Animations ---

bool HasState(Ref<Animator> animator, std::string_view stateName) { return CommonUtils::HasAnim(animator, stateName); }

void PlayAnimation(Ref<Animator> animator, std::string stateName, Callback<void()> finishCallback) {
  WrapErrors(AddCallBack(PlayAnimationAsync(animator, std::move(stateName)), std::move(finishCallback)));
}

Task<> PlayAnimationAsync(Ref<Animator> animator, std::string stateName) {
  if (!HasState(animator, stateName) || !animator->GetNode()->ActiveInScene()) co_return;
  // The wait below lasts the state's length at normal speed. With a speed of 2 left from before,
  // the state would be over after half of it.
  animator->speed = 1;
  animator->Play(stateName);
  co_await WaitSeconds(animator->Length(stateName));
}

namespace {
// The animation's seconds, or none when there was nothing to begin.
std::optional<float> StartSkeleton(Ref<Skeleton> figure, std::string_view animation, bool loop,
                                   bool ignoreRepeatPlaying) {
  // An animation that is set again would begin anew, so a repeat is left alone. The task form then
  // ends without a wait, although the animation is still running.
  if (!figure || (ignoreRepeatPlaying && figure->Current() && figure->Current()->name == animation))
    return std::nullopt;
  return figure->Set(animation, loop).end;
}
}  // namespace

void PlaySkeletonAnimation(Ref<Skeleton> figure, std::string_view animation, bool loop, bool ignoreRepeatPlaying) {
  StartSkeleton(figure, animation, loop, ignoreRepeatPlaying);
}

Task<> PlaySkeletonAnimationAsync(Ref<Skeleton> figure, std::string animation, bool loop, bool ignoreRepeatPlaying) {
  const auto seconds = StartSkeleton(figure, animation, loop, ignoreRepeatPlaying);
  // For a loop this is one round: the task ends while the animation goes on.
  if (seconds) co_await WaitSeconds(*seconds);
}

// --- Texts ---

std::string SplitNumberStr(std::string_view number, std::string_view separator, int interval) {
  const auto pieces = StringUtils::Split(number, '.');
  std::string grouped;
  for (std::size_t i = 0; i < pieces[0].size(); ++i) {
    grouped += pieces[0][i];
    // With "1234567" and the interval 3, 6 digits are left at the "2" and 3 at the "5", so a
    // separator follows each of them: "12,345,67". The interval is a divisor and must not be 0.
    const auto behind = static_cast<int>(pieces[0].size() - i);  // digits from this one on
    if (behind % interval == 0) grouped += separator;
  }
  return pieces.size() > 1 ? grouped.append(".").append(pieces[1]) : grouped;
}

std::vector<TextPart> GetNumParts(std::string_view text) {
  std::vector<TextPart> parts;
  auto add = [&](bool isNumber, char c) {
    if (parts.empty() || parts.back().isNumber != isNumber) {
      // A number's last point belongs to the text behind it.
      const bool point = !parts.empty() && parts.back().isNumber && parts.back().text.back() == '.';
      if (point) parts.back().text.pop_back();
      parts.push_back({isNumber, point ? "." : ""});
    }
    parts.back().text += c;
  };
  for (const char c : text) {
    const bool inNumber = !parts.empty() && parts.back().isNumber;
    if (c == ',' && inNumber) continue;
    // A point can join a number but not begin one, so a number keeps at least one digit when its
    // last point is taken away. "5.a" is "5." at first; the "a" turns it into "5" and ".a".
    add((c >= '0' && c <= '9') || (c == '.' && inNumber), c);
  }
  // No character follows here to make add() split off the point, so "5." at the end of the text
  // becomes "5" and "." by hand.
  if (!parts.empty() && parts.back().isNumber && parts.back().text.back() == '.') {
    parts.back().text.pop_back();
    parts.push_back({false, "."});
  }
  return parts;
}

// --- Random choice ---

bool RateCheck(int rate, int maxRate) { return Random::Range(0, maxRate) < rate; }

// --- Places ---

bool Near(const Vec3& a, const Vec3& b, float threshold) {
  const auto way = a - b;
  return std::abs(way.x) < threshold && std::abs(way.y) < threshold && std::abs(way.z) < threshold;
}

bool IsPointInPolygon(Vec2 point, const std::vector<Vec2>& polygon) {
  bool inside = false;
  // The closing edge, from the last corner to the first, is tested first. For an empty polygon the
  // index wraps round and at() throws.
  auto last = polygon.at(polygon.size() - 1);
  for (auto corner : polygon) {
    // Counts the edges to the right of the point; an odd number means inside. A corner at the
    // point's own height counts as above, so two edges that meet there aren't mistaken for two
    // crossings of one line. Level edges fail the first test, which keeps the division from 0. For
    // (1, 1) in a square from 0 to 2, just the edge at x = 2 counts.
    if ((last.y < point.y) != (corner.y < point.y) &&
        point.x < corner.x + (point.y - corner.y) / (last.y - corner.y) * (last.x - corner.x))
      inside = !inside;
    last = corner;
  }
  return inside;
}

Rect GetCameraWorldRect(Ref<Camera> camera) {
  return Rect::Between(camera->ToWorld({0, 0}), camera->ToWorld(Screen::Size()));
}

}  // namespace XUtility
