#pragma once
// Helpers of waits, animations, texts and places that no feature has needed so far.

#include "framework/helpers/XUtility.h"
#include "framework/text/Enum.h"
#include "library/helpers/CommonUtils.h"
#include "library/helpers/IListExtensions.h"

namespace engine {
class Camera;
class Skeleton;
}  // namespace engine

namespace XUtility {

constexpr std::int64_t Second = 1000, Min = 60 * Second, Hour = 60 * Min, DayTime = 24 * Hour;  // milliseconds

// --- Waits ---
// Delays of 0 and less are over before the call returns. The forms with a callback run on the CoroutineManager.

Task<> WaitSecondsIEnumerator(float seconds, Callback<void()> callback);
void WaitFrames(int frames, Callback<void()> callback);
Task<> WaitSeconds(float seconds);
Task<> WaitFrames(int frames);  // counts ends of frames

TaskHandle WrapErrors(Task<> task);  // starts it and lets its errors reach the log
// Both call the action after the task, unless that fails.
Task<> AddCallBack(Task<> task, Callback<void()> action);
Task<bool> AddBoolCallBack(Task<bool> task, Callback<void(bool)> action);

// --- Animations ---

bool HasState(Ref<Animator> animator, std::string_view stateName);
// Calls back after the state's length, whatever has become of it; at once when it can't be played.
void PlayAnimation(Ref<Animator> animator, std::string stateName, Callback<void()> finishCallback = {});
Task<> PlayAnimationAsync(Ref<Animator> animator, std::string stateName);

// The pose shows at once. With `ignoreRepeatPlaying` an animation that plays already goes on.
void PlaySkeletonAnimation(Ref<Skeleton> figure, std::string_view animation, bool loop = false,
                           bool ignoreRepeatPlaying = false);
Task<> PlaySkeletonAnimationAsync(Ref<Skeleton> figure, std::string animation, bool loop = false,
                                  bool ignoreRepeatPlaying = false);

// --- Texts ---

// "1234567.89" as "12,345,67.89": the first group is one digit shorter than the interval.
std::string SplitNumberStr(std::string_view number, std::string_view separator, int interval);
struct TextPart {
  bool isNumber;
  std::string text;
  bool operator==(const TextPart&) const = default;
};
std::vector<TextPart> GetNumParts(std::string_view text);  // "x1,234.5" is "x" and the number "1234.5"
template <class List> std::string ListToString(const List& list) {
  std::string text = "{";
  for (auto& element : list) text += ToText(element) + ",";
  return text + "}";
}

// --- Random choice ---

bool RateCheck(int rate, int maxRate);
template <class T> T GetRandomEnumValue() { return static_cast<T>(IListExtensions::Random(NamesOf<T>()).first); }
template <class T> void Shuffle(std::vector<T>& list) {
  for (auto& entry : list)
    std::swap(entry, list[static_cast<std::size_t>(Random::Range(0, static_cast<int>(list.size())))]);
}
// --- Places ---

bool Near(const Vec3& a, const Vec3& b, float threshold);  // on each axis
bool IsPointInPolygon(Vec2 point, const std::vector<Vec2>& polygon);
Rect GetCameraWorldRect(Ref<Camera> camera);

}  // namespace XUtility
