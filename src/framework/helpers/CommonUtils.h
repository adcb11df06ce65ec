#pragma once
// CommonUtils are the small helpers that features share. Missing nodes, components and entries are no errors: a helper
// then does nothing and answers none, 0 or false.

#include "engine/animation/Tween.h"
#include "engine/core/Args.h"
#include "engine/scene/Input.h"
#include "framework/OrderedMap.h"
#include "framework/ResData.h"
#include "framework/helpers/IListExtensions.h"

namespace engine {
class Animator;
class Button;
class Image;
class ScrollArea;
class Slider;
struct Sprite;
}  // namespace engine
struct NoticeUIData;

namespace CommonUtils {

// --- Clocks and days ---
// Stamps and durations are milliseconds, stamps from 1970 in UTC. Days begin at 00:00 UTC.

std::int64_t GetTimeStamp();
std::int64_t GetCurTime();
std::int64_t GetUTCTime();
std::int64_t ConvertDateTimeToTimeStamp(const CalendarTime& local);
CalendarTime ConvertFromUnixTimestamp(std::int64_t stamp);  // in local time
bool IsSameDayWithToday(std::int64_t stamp);                // on the player's own calendar
int GetTotalDays(std::int64_t duration);
std::int64_t GetTomorrow(int fromDay);  // the start of a day: 0 is today's, 1 tomorrow's
std::int64_t GetTomorrow(std::int64_t stamp, int fromDay, int addHour);
std::int64_t GetTomorrowTimestamp(std::int64_t stamp);   // the start of the next day, in seconds
std::int64_t GetTomorrowTimestamp2(std::int64_t stamp);  // the same

// "05:09", "01:00:00", "1d" or "1d 01h".
std::string DisplayTimeStr(int seconds);
// The time left until a moment of the server's clock, or the closing text when it has come.
std::string CountDown(std::int64_t endSeconds, bool& isCountEnd, const std::string& finishStr);
// Short: "00:00:59", "1d 1h" or "1d". Full: "00:00:59" or "1d 01:00".
std::string FormatLongToTimeStr(std::int64_t duration, bool usingFullFormat = false);
std::string ConvertDateNumber(int number);  // two digits at least

// --- Waits ---
// A task does nothing until it is started, on a component of the caller's or with CoroutineManager::StartCoroutine.
// What runs by itself gives a handle that can stop it. Time is game time unless told.

Task<> DelayWork(float seconds, Callback<void()> action);
Task<> DelayWorkFrame(int frames, Callback<void()> action);
TaskHandle WaitSeconds(double seconds, Callback<void()> finishCallback, bool realTime = false);
TaskHandle WaitNFrame(int frames, Callback<void()> finishCallback);
Tween DelayedCall(double seconds, Callback<void()> callback, bool ignoreTimeScale = true);
void TransformDelayWork(Ref<Node> node, double seconds, Callback<void()> action);  // and scales the node to 1 meanwhile

// --- Animations ---

float GetAnimTime(Ref<Animator> animator, std::string_view clip);  // 1 when it is missing
bool HasAnim(Ref<Animator> animator, std::string_view clip);
// Plays a state, waits for its length, goes on with the end state (unless it is empty) and calls back. With sound, the
// state "disappear" is heard.
Task<> PlayAnimation(Ref<Animator> animator, std::string playAnimName, std::string endAnimName, Callback<void()> onEnd,
                     bool isPlaySound = false);
// The same without a task to start. When another state begins meanwhile, only a forced callback still comes.
TaskHandle PlayAnimation(Ref<Animator> animator, std::string stateName, Callback<void()> finishCallback = {},
                         bool forceCallback = false);
Task<> PlayAnimationAsync(Ref<Animator> animator, std::string stateName);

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

void OpenCommonConfirmWindow(const NoticeUIData& data);
void OpenCommon1ConfirmWindow(const NoticeUIData& data);  // with one button
inline void ShowTipAtTouchPosition(std::string_view) {}   // tips at the finger are switched off

// --- Scene ---

void AddChild(Ref<Node> parent, Ref<Node> node, bool resetState = true);  // reset: at the parent's place and size
void AddChildTo(Ref<Node> parent, Ref<Node> node);
void SetVisible(Ref<Node> node, bool visible);
void ClearChildGameObject(Ref<Node> parent);                  // no child is left when this returns
void DestroyAllChildren(Ref<Node> parent);                    // the children go with the end of the frame
Ref<Node> FindObject(Ref<Node> node, std::string_view name);  // a missing child is logged
void AnchorPosY(Ref<Node> node, float y);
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
void SetShieldButTime(Ref<Node> node, float seconds);  // how long its button rests after a click
void SetGray(Ref<Node> node, bool gray);
void UpdateIconImage(Ref<Image> icon);
std::shared_ptr<Sprite> LoadDecoItemIconSprite(int areaId, std::string_view iconName);
std::shared_ptr<Sprite> LoadAreaIconSprite(std::string_view iconName);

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
bool IsLE_16_10();          // as a tablet, upright or not
float GetScreenRatio();     // of the long side to the short one
bool IsPad();
constexpr bool IsFullScreenIOS() { return false; }
float Px2Dp(float px);
float Dp2Px(float dp);
// A notch covers the screen's top.
bool IsNotch();
float SafeAreaOffset();
float GetSafeAreaOffset();
float LowerInset();  // the strip that the phone keeps for itself below, in layout units
// Moves a node below the notch. One that fills the screen fills what is left between notch and lower inset instead, and
// shrinks if that is less than the layout's height.
void NotchAdapte(Ref<Node> node);
void NotchAdapte(Ref<Node> node, float offset);

// --- Ids and texts ---

constexpr bool IsIdValid(int id) { return id > 0; }

bool IsEmail(std::string_view text);
std::string FirstCharToUpper(std::string_view text);  // throws std::invalid_argument for an empty text
std::string NumString(int id, int number, std::string_view prefix);
int StringToInt(std::string_view text);
std::vector<int> StringToIntList(std::string_view text);

// --- Rewards ---

// One reward for each id with the count at its place; throws std::out_of_range when there are fewer counts.
std::vector<ResData> FormatReward(const std::vector<int>& ids, const std::vector<int>& counts);
// One reward for each entry of a map from id to count.
template <class Map>
requires requires { typename Map::mapped_type; }
std::vector<ResData> FormatReward(const Map& rewards) {
  std::vector<int> ids, counts;
  for (auto& [id, count] : rewards) {
    ids.push_back(id);
    counts.push_back(count);
  }
  return FormatReward(ids, counts);
}
// "101_50|102_20_30" as a map from id to count, where the smaller of two counts holds. Throws std::invalid_argument
// when a piece is no number.
OrderedMap<int, int> RewardStringToData(std::string_view text, char betweenRewards, char betweenNumbers);

// --- Random choice ---

int RandomIndexByWeight(const std::vector<int>& weights);       // -1 without any weight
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
template <class Map> typename Map::mapped_type GetValue(const Map& map, const typename Map::key_type& key) {
  auto found = map.find(key);
  return found == map.end() ? typename Map::mapped_type() : found->second;
}
// Adds the entries that the first map lacks.
template <class Map> void Merge(Map& first, const Map& second) {
  for (auto& [key, value] : second)
    if (!first.contains(key)) first[key] = value;
}
template <class List> void Swap(List& list, int a, int b) {
  std::swap(list.at(static_cast<std::size_t>(a)), list.at(static_cast<std::size_t>(b)));
}

}  // namespace CommonUtils
