#pragma once
// XUtility are the helpers of live events and mini games: waits, texts of times and numbers, places on the screen. The
// everyday ones are in CommonUtils.

#include "framework/helpers/CommonUtils.h"
#include "framework/text/Enum.h"

namespace engine {
class Camera;
class Skeleton;
}  // namespace engine

namespace XUtility {

constexpr std::int64_t Second = 1000, Min = 60 * Second, Hour = 60 * Min, DayTime = 24 * Hour;  // milliseconds

// --- Waits ---
// Delays of 0 and less are over before the call returns. The forms with a callback run on the CoroutineManager.

Task<> WaitSecondsIEnumerator(float seconds, Callback<void()> callback);
void WaitSeconds(float seconds, Callback<void()> callback);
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

std::string GetTimeString(std::int64_t stamp);              // in UTC: "2024-05-06 07:08:09 PM"
std::string GetTimeStampStr(std::int64_t seconds);          // in UTC: "2024-05-06 19:08:09"
enum class ShowTimeStrLevel { Second, Minute, Hour, Day };  // the largest unit that a duration shows
std::string FormatLongToTimeStr(std::int64_t duration, ShowTimeStrLevel level);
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
Rect GetWorldRect(Ref<Node> node);  // as if it weren't turned
Rect GetCameraWorldRect(Ref<Camera> camera);
// Shrinks and moves a node so that it stands inside the screen, less the margins. Gives the move.
Vec3 SetRectTransformInScreen(Ref<Node> node, float top, float bottom, float left, float right);

}  // namespace XUtility
