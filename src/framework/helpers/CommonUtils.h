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
struct Sprite;
}  // namespace engine
struct NoticeUIData;

namespace CommonUtils {

// --- Clocks and days ---
// Stamps and durations are milliseconds, stamps from 1970 in UTC. Days begin at 00:00 UTC.

std::int64_t GetTimeStamp();
bool IsSameDayWithToday(std::int64_t stamp);  // on the player's own calendar
int GetTotalDays(std::int64_t duration);
std::int64_t GetTomorrowTimestamp(std::int64_t stamp);  // the start of the next day, in seconds

// Short: "00:00:59", "1d 1h" or "1d". Full: "00:00:59" or "1d 01:00".
std::string FormatLongToTimeStr(std::int64_t duration, bool usingFullFormat = false);

// --- Waits ---
// A task does nothing until it is started, on a component of the caller's or with CoroutineManager::StartCoroutine.

Task<> DelayWork(float seconds, Callback<void()> action);
Task<> DelayWorkFrame(int frames, Callback<void()> action);

// --- Animations ---

bool HasAnim(Ref<Animator> animator, std::string_view clip);
// Plays a state, waits for its length, goes on with the end state (unless it is empty) and calls back. With sound, the
// state "disappear" is heard.
Task<> PlayAnimation(Ref<Animator> animator, std::string playAnimName, std::string endAnimName, Callback<void()> onEnd,
                     bool isPlaySound = false);
// True when the state has played to its end and no other one took its place.
Task<bool> PlayToEnd(Ref<Animator> animator, std::string stateName);
Task<> PlayAnimationAsync(Ref<Animator> animator, std::string stateName);

// --- Questions to the player ---

void OpenCommonConfirmWindow(const NoticeUIData& data);
inline void ShowTipAtTouchPosition(std::string_view) {}  // tips at the finger are switched off

// --- Scene ---

void SetVisible(Ref<Node> node, bool visible);
void ClearChildGameObject(Ref<Node> parent);  // no child is left when this returns
void AnchorPosY(Ref<Node> node, float y);

// --- Controls and pictures ---

void SetShieldButTime(Ref<Node> node, float seconds);  // how long its button rests after a click
void SetGray(Ref<Node> node, bool gray);
std::shared_ptr<Sprite> LoadDecoItemIconSprite(int areaId, std::string_view iconName);
std::shared_ptr<Sprite> LoadAreaIconSprite(std::string_view iconName);

// --- The screen's shape ---

bool IsLE_16_10();       // as a tablet, upright or not
float GetScreenRatio();  // of the long side to the short one
// A notch covers the screen's top.
bool IsNotch();
float HalfNotch(float layoutHeight);  // half its height, in units of a layout of that height
float SafeAreaOffset();
float LowerInset();  // the strip that the phone keeps for itself below, in layout units
// Moves a node below the notch. One that fills the screen fills what is left between notch and lower inset instead, and
// shrinks if that is less than the layout's height.
void NotchAdapte(Ref<Node> node);
void NotchAdapte(Ref<Node> node, float offset);

// --- Ids and texts ---

bool IsEmail(std::string_view text);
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

// --- Random choice ---

int RandomIndexByWeight(const std::vector<int>& weights);  // -1 without any weight

// --- Maps and lists ---

template <class Map> typename Map::mapped_type GetValue(const Map& map, const typename Map::key_type& key) {
  auto found = map.find(key);
  return found == map.end() ? typename Map::mapped_type() : found->second;
}
// Adds the entries that the first map lacks.
template <class Map> void Merge(Map& first, const Map& second) {
  for (auto& [key, value] : second)
    if (!first.contains(key)) first[key] = value;
}

}  // namespace CommonUtils
