#pragma once
// The small helpers that no feature has needed so far. Those in use are in framework/helpers/CommonUtils.h.

#include "framework/helpers/CommonUtils.h"

namespace engine {
class Button;
class Image;
class ScrollArea;
class Slider;
}  // namespace engine

namespace CommonUtils {

// --- Clocks and days ---

std::int64_t GetCurTime();
std::int64_t GetUTCTime();
std::int64_t ConvertDateTimeToTimeStamp(const CalendarTime& local);
CalendarTime ConvertFromUnixTimestamp(std::int64_t stamp);  // in local time
std::int64_t GetTomorrow(int fromDay);                      // the start of a day: 0 is today's, 1 tomorrow's
std::int64_t GetTomorrow(std::int64_t stamp, int fromDay, int addHour);
std::int64_t GetTomorrowTimestamp2(std::int64_t stamp);  // the same

// "05:09", "01:00:00", "1d" or "1d 01h".
std::string DisplayTimeStr(int seconds);
// The time left until a moment of the server's clock, or the closing text when it has come.
std::string CountDown(std::int64_t endSeconds, bool& isCountEnd, const std::string& finishStr);
std::string ConvertDateNumber(int number);  // two digits at least

// --- Waits ---

TaskHandle WaitSeconds(double seconds, Callback<void()> finishCallback, bool realTime = false);
TaskHandle WaitNFrame(int frames, Callback<void()> finishCallback);
Tween DelayedCall(double seconds, Callback<void()> callback, bool ignoreTimeScale = true);
void TransformDelayWork(Ref<Node> node, double seconds, Callback<void()> action);  // and scales the node to 1 meanwhile

// --- Animations ---

float GetAnimTime(Ref<Animator> animator, std::string_view clip);  // 1 when it is missing
// The same without a task to start. When another state begins meanwhile, only a forced callback still comes.
TaskHandle PlayAnimation(Ref<Animator> animator, std::string stateName, Callback<void()> finishCallback = {},
                         bool forceCallback = false);

void ResetSpineAnim(Ref<Node> node, float time = 0);  // the figure begins anew, once, at a time of its animation

void TweenOpen(Ref<Node> node);
void TweenOpen(Ref<Node> node, bool adjustPad);  // smaller on a tablet
void TweenClose(Ref<Node> node, Callback<void()> callback);
void TweenBuyBoost(Ref<Node> node);

// Values that count up in 30 steps a second.
Task<> DoProgressJump(Ref<Slider> slider, float from, float to, float seconds, Callback<void()> callBack = {});
Task<> DoNumberJump(Callback<void(const std::string&)> setText, int from, int to, float seconds,
                    std::string prefix = {}, std::string suffix = {}, Callback<void()> action = {});

// --- Questions to the player ---

void OpenCommon1ConfirmWindow(const NoticeUIData& data);  // with one button

// --- Scene ---

void AddChild(Ref<Node> parent, Ref<Node> node, bool resetState = true);  // reset: at the parent's place and size
void AddChildTo(Ref<Node> parent, Ref<Node> node);
void DestroyAllChildren(Ref<Node> parent);                    // the children go with the end of the frame
Ref<Node> FindObject(Ref<Node> node, std::string_view name);  // a missing child is logged
void PlayOneShotParticle(Ref<Node> parent, std::string_view path, double secondsToLive);

template <class T> Ref<T> GetOrCreateComponent(Ref<Node> node) { return node ? node->GetOrAdd<T>() : nullptr; }
template <class T> Ref<T> GetComponent(Ref<Node> node) { return GetOrCreateComponent<T>(node); }
template <class T> Ref<T> Find(Ref<Node> node, std::string_view name) {
  auto child = FindObject(node, name);
  return child ? child->Get<T>() : nullptr;
}
template <class T> Ref<T> FindOrCreate(Ref<Node> node, std::string_view name) {
  return GetOrCreateComponent<T>(FindObject(node, name));
}
// The children "Item1", "Item2" ... that exist and have the component.
template <class T> std::vector<Ref<T>> FindChildren(Ref<Node> node, std::string_view prefixKey, int startIdx) {
  std::vector<Ref<T>> found;
  for (int i = startIdx; node && i <= static_cast<int>(node->Children().size()); ++i)
    if (auto child = node->Find(std::string(prefixKey) + std::to_string(i)))
      if (auto component = child->Get<T>()) found.push_back(component);
  return found;
}

// --- Controls and pictures ---

void AddClickListener(Ref<Button> button, Callback<void()> action);
void AddEventTrigger(Ref<Node> node, PointerEvent::Kind kind, Callback<void(PointerEvent&)> action);
void UpdateIconImage(Ref<Image> icon);

bool IsTouchUGUI();  // the first finger is over something that takes touches
Vec2 ScreenToCanvasPos(Ref<Node> parent, Vec2 screen);
Vec2 WorldToCanvasPos(Ref<Node> parent, const Vec3& world);

// Brings a part of the target to the middle of the view: 0 its left edge, 0.5 its centre, 1 its right edge.
void HorizontallyAlign(Ref<ScrollArea> scroll, Ref<Node> target, float alignment);
float CalculateHorizontalNormalizedPosition(Ref<ScrollArea> scroll, Ref<Node> target, float alignment);
// Brings a cell of a vertical grid into view, at once or in a number of frames at 60 a second.
void ScrollVertically2Cell(Ref<ScrollArea> scroll, int cell, int cellCount, int columns, int frames,
                           float viewportHeight);

// --- The screen's shape ---

bool IsWideScreenDevice();  // nearly square
bool IsPad();
constexpr bool IsFullScreenIOS() { return false; }
float Px2Dp(float px);
float Dp2Px(float dp);
float GetSafeAreaOffset();

// --- Ids and texts ---

constexpr bool IsIdValid(int id) { return id > 0; }

std::string FirstCharToUpper(std::string_view text);  // throws std::invalid_argument for an empty text
std::string NumString(int id, int number, std::string_view prefix);
int StringToInt(std::string_view text);

// --- Rewards ---

// "101_50|102_20_30" as a map from id to count, where the smaller of two counts holds. Throws std::invalid_argument
// when a piece is no number.
OrderedMap<int, int> RewardStringToData(std::string_view text, char betweenRewards, char betweenNumbers);

// --- Random choice ---

int RandomIndexByProbability(const std::vector<int>& weights);  // logs an error when there is nothing to choose
std::vector<int>& ListRandom(std::vector<int>& list);           // shuffles so that the last never stays last
std::vector<int> RandomOrder(std::size_t count);                // 0 to count - 1, by a generator of its own
// Distinct numbers of [min, max), in no order worth relying on. Throws std::out_of_range when there are too few.
std::vector<int> GenerateRandom(int count, int min, int max);

// An element by its weight, or a default one when nothing has any.
template <class List, class Weight> auto RandomOneByWeight(const List& data, Weight getWeight) {
  std::vector<int> weights;
  for (auto& element : data) weights.push_back(getWeight(element));
  const int index = RandomIndexByWeight(weights);
  using Element = std::remove_cvref_t<decltype(*data.begin())>;
  return index < 0 ? Element() : *std::next(data.begin(), index);
}
template <class T> std::vector<T> RandomSortList(const std::vector<T>& list) {
  std::vector<T> sorted;
  for (const int index : RandomOrder(list.size())) sorted.push_back(list[static_cast<std::size_t>(index)]);
  return sorted;
}

// --- Maps and lists ---

template <class Map> void AddValue(Map& map, const typename Map::key_type& key, typename Map::mapped_type value) {
  map[key] = map[key] + value;
}
template <class Map> void DicSafeSet(Map& map, const typename Map::key_type& key, typename Map::mapped_type value) {
  map[key] = std::move(value);
}
template <class List> void Swap(List& list, int a, int b) {
  std::swap(list.at(static_cast<std::size_t>(a)), list.at(static_cast<std::size_t>(b)));
}

}  // namespace CommonUtils
