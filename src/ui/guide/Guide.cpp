/*
 * Chooses the steps of a guide, shows them and notes them as finished. Trigger looks for a due
 * step by position and parameter, makes it current_ and starts a coroutine, which waits for the
 * step's target and then opens the portrait window, or points at the target if the step is weak.
 * FinishCurrent compares a deed with current_, and SetFinished stores the id and triggers what
 * follows, so one call may run on into the next step. KeepShown reads current_ without a test, so
 * Withdraw must stop it before current_ changes.
 */
#include "ui/guide/Guide.h"

#include "app/DebugSwitches.h"
#include "app/SceneFsm.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Input.h"
#include "framework/text/StringExtension.h"
#include "framework/text/StringUtils.h"
#include "net/GameBIManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

using Global::Guide;
using StringExtension::IsEmptyString;

namespace {

constexpr double kWait = 0.3, kWeakWait = 0.5;  // seconds before a step shows
constexpr double kPatience = 2;                 // seconds that a step without its target holds anything up
constexpr int kOnBoard = 0, kOnShootMouse = 4;  // "GuideType"

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

const Guide* StepWithId(int id) {
  for (auto* step : GlobalConfigManager::Instance().GetGuides())
    if (step->Id == id) return step;
  return nullptr;
}

void Report(const std::string& name) {
  if (IsEmptyString(name)) return;
  if (const auto event = GameBIManager::TryParseGameEventType(name)) GameBIManager::Instance().SendGameEvent(*event);
}

// The windows that a step closes, unless it is about them.
std::vector<std::string_view> WindowsToClose(const Guide& step) {
  using namespace UINameConst;
  using enum GuideTargetType;
  const auto type = GuideSubSystem::TargetOf(step);
  std::vector windows{UIPopupBattlePassRefresh, UIPopupBattlePassIIRefresh, UIPopupBattlePassIIIRefresh};
  if (type != CloseItemInfo && type != InfoDes)
    windows.insert(windows.end(), {UIPopupMergeInformation, UIPopupMergeInformationExplain});
  if (type != MergeBoardGuideBag && type != MergeBoardGuideBagTag) windows.push_back(UIPopupMergePackage);
  if (type != GetFreeReward) windows.insert(windows.end(), {UIStore, UIStoreGame});
  if (step.TriggerPosition == static_cast<int>(GuideTriggerPosition::EnterHome))
    windows.push_back(UIPopupGameTabulation);
  return windows;
}

bool IsOnScreen(const Ref<Node>& node) {
  if (!node || !node->ActiveInScene()) return false;
  const auto screen = Screen::Size();
  // Only the centre counts, so a target half outside still passes while its centre is inside.
  return Rect{0, 0, screen.x, screen.y}.Contains(Input::PositionOf(node.get(), node->LocalRect().Center()));
}

// Whether a window that has nothing to do with the step would take a touch on its target.
bool IsCovered(const Guide& step, const Ref<Node>& target) {
  const auto home = target ? target->GetInParents<UIWindow>() : nullptr;
  const auto place = target ? Input::PositionOf(target.get(), target->LocalRect().Center()) : Screen::Size() / 2;
  // Show closes these windows, so they don't count as cover.
  const auto closed = WindowsToClose(step);
  for (auto* hit : Input::HitAll(place)) {
    const auto window = hit->GetInParents<UIWindow>();
    // If the portrait window counted, a step could take itself for covered as soon as it showed.
    if (!window || window == home || window->WindowName() == UINameConst::UIGuidePortrait) continue;
    if (std::ranges::count(closed, window->WindowName())) continue;
    if (home ? window->GetCanvas().order > home->GetCanvas().order
             : window->WindowLayer() >= UIWindowLayer::Normal && window->WindowName() != UINameConst::UIDecorationMain)
      return true;
  }
  return false;
}

}  // namespace

// --- Targets ---

void GuideSubSystem::RegisterTarget(GuideTargetType type, Ref<Node> target, GuideTarget more) {
  auto& targets = targets_[type];
  // The list belongs to the type, not to the parameter, and is replaced at each call, even by an
  // empty one and even when the older target stays.
  targets.moveTo = std::move(more.moveTo);
  if (more.isReplace || !targets.byParam.contains(more.param))
    targets.byParam[more.param] = {target, std::move(more.topLayers)};
}

const GuideSubSystem::Registered* GuideSubSystem::FindRegistered(GuideTargetType type, const std::string& param) const {
  const auto targets = targets_.find(type);
  if (targets == targets_.end()) return nullptr;
  const auto found = targets->second.byParam.find(param);
  return found == targets->second.byParam.end() ? nullptr : &found->second;
}

Ref<Node> GuideSubSystem::GetTarget(GuideTargetType type, const std::string& param) const {
  auto* registered = FindRegistered(type, param);
  return registered ? registered->target : nullptr;
}

std::vector<Ref<Node>> GuideSubSystem::GetTopLayers(GuideTargetType type, const std::string& param) const {
  auto* registered = FindRegistered(type, param);
  return registered ? registered->topLayers : std::vector<Ref<Node>>();
}

std::vector<Ref<Node>> GuideSubSystem::GetMoveTarget(GuideTargetType type) const {
  const auto targets = targets_.find(type);
  return targets == targets_.end() ? std::vector<Ref<Node>>() : targets->second.moveTo;
}

// --- Steps ---

bool GuideSubSystem::Trigger(GuideTriggerPosition position, const std::string& param, const std::string& targetParam) {
  const bool isCurrent = current_ && current_->TriggerPosition == static_cast<int>(position) &&
                         (param.empty() || current_->TriggerParam == param);
  if (!isCurrent) return Trigger(Match(position, param), targetParam);
  // A current step that isn't hidden isn't started again and keeps its targetParam_. After
  // HideCurrent it comes back, with the old parameter if none is given.
  return !isHidden_ || Trigger(current_, targetParam.empty() ? targetParam_ : targetParam);
}

bool GuideSubSystem::Trigger(const Guide* step, const std::string& targetParam) {
  if (!step) return false;
  Withdraw();
  targetParam_ = targetParam;
  isHidden_ = false;
  // Showing a hidden step again must not report or lock it a second time.
  if (current_ != step) {
    current_ = step;
    Log::Note("Begin GuideId:{0}", step->Id);
    Report(step->TiggerBi);
    merge_ = {step->MergeStartIndex, step->MergeEndIndex};
    isLocked_ = step->LockTime > 0;
  }
  // A step for EnterASMR starts no coroutine: it finishes at once if kFirstStep is finished, and
  // otherwise triggers StoryEnd.
  if (TargetOf(*step) != GuideTargetType::EnterASMR)
    showing_ = Run(step->IsWeak ? PointWeakly() : KeepShown());
  else if (isFinished(kFirstStep))
    FinishCurrent(false);
  else
    Trigger(GuideTriggerPosition::StoryEnd, "10100100000");
  return true;
}

void GuideSubSystem::FinishCurrent(GuideTargetType deed, const std::string& param, bool isSkip) {
  if (!current_) return;
  // On a locked step the first deed only starts the countdown. With a LockTime of 2 and a deed at
  // second 5, deeds count from second 7 on.
  if (isLocked_) return (void)Run(Unlock(current_));
  if (deed != TargetOf(*current_)) return;
  if (!IsEmptyString(param) && !IsEmptyString(current_->FinishParam) && param != current_->FinishParam) return;
  Withdraw();
  // Emptied before SetFinished, which may make the next step current.
  auto* step = std::exchange(current_, nullptr);
  Report(step->FinishBi);
  SetFinished(step);
  if (!isSkip) return;
  for (int id : step->SkipGuides) {
    auto* skipped = StepWithId(id);
    if (!skipped) continue;
    Report(skipped->FinishBi);
    // SetFinished may just have started the very step to be skipped. If step 1 leads to 2 and
    // skips 2, then 2 has become current_ and is closed before it is noted as finished.
    if (current_ == skipped) CloseCurrent(false);
    SetFinished(skipped);
  }
  allowed_ = {};
}

void GuideSubSystem::FinishCurrent(bool isSkip) {
  if (!current_) return;
  FinishCurrent(TargetOf(*current_), {}, isSkip);
  CheckBoard();
}

Task<> GuideSubSystem::Unlock(const Guide* step) {
  co_await Seconds(step->LockTime);
  // Withdraw doesn't stop this countdown, so another step may be current by now.
  if (current_ == step) isLocked_ = false;
}

void GuideSubSystem::ForceFinished(int id) {
  auto* step = StepWithId(id);
  if (step && step == current_) CloseCurrent(false);
  SetFinished(step);
}

void GuideSubSystem::SetFinished(const Guide* step) {
  if (!step) return;
  Log::Note("GuideSubSystem finish guide id = {0}.", step->Id);
  // Noted and saved before anything is triggered, because the search for the next step asks
  // isFinished.
  finished_.push_back(step->Id);
  if (step->SaveFlag) Save(step);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::GuideFinish, {step});
  Trigger(GuideTriggerPosition::GuideEnd, std::to_string(step->Id));
  auto* next = step->NextGuideid > 0 ? StepWithId(step->NextGuideid) : nullptr;
  // Comes after the GuideEnd trigger, so it replaces a step started there. Only the full board is
  // tested, not IsDue.
  if (next && !(next->CheckEmptyGrid && GuideHooks::Instance().isBoardFull())) Trigger(next);
}

void GuideSubSystem::Save(const Guide* step) {
  if (!step) return;
  auto& saved = Home().guideFinished;
  // Set before the recursion, so two steps that list each other end it: 5 saves 7, and 7 finds 5
  // there.
  saved.Set(step->Id, step->Id);
  for (int id : step->SaveGuideIds)
    if (!saved.Contains(id)) Save(StepWithId(id));
}

void GuideSubSystem::HideCurrent() {
  // current_ stays, so that the same trigger can bring the step back.
  isHidden_ = true;
  Withdraw();
}

void GuideSubSystem::CloseCurrent(bool isInit) {
  if (isInit) allowed_ = {};
  isHidden_ = isLocked_ = false;
  Withdraw();
  // The step isn't noted as finished, so it may be matched again.
  current_ = nullptr;
  Home().isBackGame = false;
}

void GuideSubSystem::CleanGuideList(const std::vector<int>& ids) {
  for (int id : ids) {
    Home().guideFinished.Remove(id);
    std::erase(finished_, id);
  }
}

void GuideSubSystem::CleanGuide() {
  finished_.clear();
  targets_.clear();
}

// --- Questions ---

std::vector<const Guide*> GuideSubSystem::StepsAt(GuideTriggerPosition position, const std::string& param) const {
  if (!isOn) return {};
  auto steps = GlobalConfigManager::Instance().GetGuidesByPosition(static_cast<int>(position));
  const bool isShooting = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIShootMouseMain);
  const bool isOnBoard = SceneFsm::Instance().GetHeadingSceneType() == StatusType::Game;
  std::erase_if(steps, [&](const Guide* step) {
    // Shooting goes before the board, and elsewhere steps of any GuideType pass.
    if ((isShooting || isOnBoard) && step->GuideType != (isShooting ? kOnShootMouse : kOnBoard)) return true;
    return !IsEmptyString(param) && step->TriggerParam != param;
  });
  return steps;
}

bool GuideSubSystem::IsDue(const Guide& step) const {
  return !isFinished(step.Id) && (step.PreGuideId < 1 || isFinished(step.PreGuideId));
}

const Guide* GuideSubSystem::Match(GuideTriggerPosition position, const std::string& param) const {
  for (auto* step : StepsAt(position, param)) {
    // StepsAt lets any TriggerParam pass for an empty parameter, but here a step with a
    // TriggerParam needs that very one.
    if ((!IsEmptyString(step->TriggerParam) && step->TriggerParam != param) || !IsDue(*step)) continue;
    if (!step->PreFinish) return step;
    const auto all = GlobalConfigManager::Instance().GetGuides();
    const auto place = std::ranges::find(all, step);
    // PreFinish looks at the row above in the table: the step at index 5 needs the one at index 4
    // finished. If it isn't, the search goes on.
    if (place - all.begin() < 2 || isFinished(place[-1]->Id)) return step;  // the second row never waits for the first
  }
  return nullptr;
}

bool GuideSubSystem::isFinished(int id) const {
  // With guides off every step counts as finished, so nothing waits for one.
  if (!isOn || DebugSwitches::Instance().isFBVersion) return true;
  return std::ranges::count(finished_, id) > 0 || Home().guideFinished.Contains(id);
}

bool GuideSubSystem::isFinished(GuideTriggerPosition position, const std::string& param) const {
  // No step at this position also gives true.
  return std::ranges::all_of(StepsAt(position, param), [this](const Guide* step) { return isFinished(step->Id); });
}

std::vector<std::string> GuideSubSystem::GetActionParams(GuideTriggerPosition position) const {
  std::vector<std::string> params;
  for (auto* step : StepsAt(position, {}))
    if (!IsEmptyString(step->FinishParam) && IsDue(*step)) params.push_back(step->FinishParam);
  return params;
}

int GuideSubSystem::GetIntActionParams() const { return StringUtils::ReadWhole<int>(GetActionParams()).value_or(-1); }

bool GuideSubSystem::IsActionParams(const std::string& param) const {
  return !IsEmptyString(param) && GetActionParams() == param;
}

// --- On the screen ---

// Takes the current step from the screen.
void GuideSubSystem::Withdraw() {
  showing_.Stop();
  isStranded_ = false;
  UIManager::Instance().CloseWindow(UINameConst::UIGuidePortrait);
  if (isPointing_) {
    isPointing_ = false;
    GuideHooks::Instance().pointAt(nullptr);
  }
  if (current_) Home().isBackGame = false;
}

bool GuideSubSystem::HasTarget() const {
  return IsTargetTypeGuide(GuideTargetType::None) || IsOnScreen(CurrentTarget());
}

bool GuideSubSystem::CanShow() const {
  return HasTarget() && !IsStoryShowing() && !IsMovieShowing() && !IsCovered(*current_, CurrentTarget());
}

Task<> GuideSubSystem::KeepShown() {
  co_await EndOfFrame();  // whoever has triggered the step may yet register its target
  for (;;) {
    co_await WaitUntilItCanShow();
    if (!current_->IsImmedShow) {
      // Holds input during the pause only; WaitUntilItCanShow doesn't return while there is a
      // block.
      const InputBlock block;
      co_await Seconds(current_->WaitTime > 0 ? current_->WaitTime : kWait);
    }
    GuideHooks::Instance().restoreInput();
    // The pause may have changed things, such as the target, so the wait starts over.
    if (!CanShow()) continue;
    const auto target = CurrentTarget();
    const auto moveTo = GetMoveTarget(TargetOf(*current_));
    Show();
    // A change of target or of moveTo closes the window and begins the loop again, which shows the
    // step at its new place.
    do co_await NextFrame();
    while (CanShow() && CurrentTarget() == target && GetMoveTarget(TargetOf(*current_)) == moveTo);
    UIManager::Instance().CloseWindow(UINameConst::UIGuidePortrait);
    // What was to be sped up has got ready by itself.
    const bool isSpeedUp =
        IsTargetTypeGuide(GuideTargetType::BoxSpeedUp) || IsTargetTypeGuide(GuideTargetType::CdProductSpeedUp);
    // FinishCurrent may stop this very coroutine through Withdraw, so nothing may follow it.
    if (isSpeedUp && target && !target->ActiveInScene()) co_return FinishCurrent(true);
  }
}

Task<> GuideSubSystem::WaitUntilItCanShow() {
  for (double seen = Clock::Time(); InputBlock::Any() || !CanShow();) {
    // seen is the last moment with a target. If the target goes at second 10, the step is stranded
    // after second 12 and allowed_ returns to its defaults; a story or an input block alone
    // doesn't count.
    if (HasTarget()) seen = Clock::Time();
    isStranded_ = Clock::Time() - seen > kPatience;
    if (isStranded_) allowed_ = {};
    co_await NextFrame();
  }
  isStranded_ = false;
}

void GuideSubSystem::Show() {
  auto& windows = UIManager::Instance();
  if (!windows.OpenWindow(UINameConst::UIGuidePortrait, {current_, targetParam_})) return;
  allowed_ = {current_->CanBackHome, current_->CanProduct, !current_->MaskEnterGame};
  for (auto window : WindowsToClose(*current_)) windows.CloseWindow(window, true);
  Home().isBackGame = current_->BackGame;
}

Task<> GuideSubSystem::PointWeakly() {
  co_await Seconds(kWeakWait);
  // Looked up once: a target registered later isn't pointed at, though the step stays current.
  const auto target = CurrentTarget();
  isPointing_ = static_cast<bool>(target);
  if (target) GuideHooks::Instance().pointAt(target.get());
}

template class Manager<GuideSubSystem>;
