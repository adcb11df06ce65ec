/*
 * Shows the popups that are due, one at a time, at four moments. Features register tests under
 * names that a fixed table knows. A walk asks those tests in the table's order, and one that
 * succeeds leaves its window paths in open_, which is polled until none of them is open. One-off
 * popups wait in custom_ and go ahead of the next name. The single handle running_ holds either a
 * walk or a lone run through custom_, so starting a walk stops whichever was under way, while
 * custom_ and open_ carry over to it.
 */
#include "ui/popups/AutoPopUIManager.h"

#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

using Names = std::vector<std::string>;

Names Join(std::initializer_list<Names> lists) {
  Names all;
  for (auto& list : lists) all.insert(all.end(), list.begin(), list.end());
  return all;
}

// Twelve names, pass by pass: the four tests of BattlePass_1, from
// "BattlePass_1.BattlePassModel.CanShowRefresh" on, come before the first of BattlePassII. A walk
// asks them in this order.
Names BattlePasses() {
  Names names;
  for (const std::string pass : {"BattlePass_1", "BattlePassII", "BattlePassIII"})
    for (auto* test : {".BattlePassModel.CanShowRefresh", ".BattlePassModel.CheckActivityEnd",
                       ".UIPopupBattlePassRefreshController.CanShow", ".BattlePassModel.CanShow"})
      names.push_back(pass + test);
  return names;
}

struct Moment {
  int limit;  // of popups in one walk
  Names order;
};

// By AutoType.
const std::array<Moment, 4>& Moments() {
  static const Names catSwimming{"UIPopupCatSwimmingEndController.CanShowUI", "UICatSwimmingStartController.CanShowUI"};
  static const Names firstEvents{"CoinCollectModel.CanShowUnCollectRewardsUI", "CoinCollectModel.CanShowMainPopup",
                                 "UIPopupFishPondCleanupStartController.CanShowUI"};
  static const Names atHome =
      Join({{"UIPopupCatSwimmingEndController.CanShowUI", "CatSwimmingLeaderBoardModel.CanShowUnCollectRewardsUI",
             "ConchMusicLeaderBoardModel.CanShowUnCollectRewardsUI", "UICatSwimmingStartController.CanShowUI"},
            firstEvents,
            BattlePasses(),
            {"IcebreakingPackModel.CanShowUI",
             "UIPopupNewbieGiftController.CanShowUIBackHome",
             "UIDailyBonusController.CanShowUI",
             "PigBankModel.CanShow",
             "UINewDailyGiftController.CanShowUI",
             "UIDailyRVController.CanShowUI",
             "MultipleGiftModel.CanShowUI",
             "GiftBagSendOneModel.CanShowUnCollectRewardsUI",
             "UIPopupGiftBagSendOneController.CanShowUI",
             "CardBookActivityModel.CanShowStart",
             "CoinCompetitionModel.CanShowUnCollectRewardsUI",
             "CoinCompetitionModel.CanShowUI",
             "CityRacingModel.CanShowUnCollectRewardsUI",
             "CityRacingModel.CanShowPreheatPopupEachDay",
             "CityRacingModel.CanAutoShowStartPopup",
             "ConchMusicModel.CanShowUnCollectRewardsUI",
             "UIConchMusicMainController.CanShowUI",
             "GiftBagLinkModel.CanShowUnCollectRewardsUI",
             "UIGiftBagLinkController.CanShowUI",
             "TreasureHuntModel.CanShowUI",
             "ShootMouseModel.CanShowUI",
             "SummerWatermelonModel.CanShowUnCollectRewardsUI",
             "SummerWatermelonModel.CanShowStartView",
             "SummerWatermelonModel.CanShowPackagePopupEachDay"}});
  // The entries must stand in the order of the enum, since Walk indexes them with its value:
  // BackHome is 3 and gets the last, with up to three popups. The lists are copied in here, so
  // those above must be built first.
  static const std::array<Moment, 4> moments{{
      {1, atHome},
      {1, Join({Names{"EnergyTorrentModel.CanShowUI", "LimitTimeOrderModel.CanShowJoin"}, catSwimming,
                Names{"LimitOrderLineModel.CanShowJoin", "CrazeOrderModel.CanShowJoin"}})},
      {2, Join({Names{"IcebreakingPackModel.CanShowUI", "UINewDailyGiftController.CanShowUI"},
                BattlePasses(),
                catSwimming,
                firstEvents,
                {"CardBookActivityModel.CanShowStart", "CoinCompetitionModel.CanShowUI",
                 "UIConchMusicMainController.CanShowUI", "ShootMouseModel.CanShowUI"}})},
      {3, Join({{"UIPopupRateUsController.CanShowUI"}, atHome})},
  }};
  return moments;
}

// Walk looks up only names from the orders, so a test under any other name would never be asked.
// Add refuses such a name.
bool HasPlace(std::string_view name) {
  return std::ranges::any_of(Moments(), [&](auto& moment) { return std::ranges::count(moment.order, name) > 0; });
}

// A popup's button may have sent the player to the board.
bool HasLeftHome(AutoType walk) {
  // Login, LevelUp and BackHome walks end once the scene machine heads for Game. An EnterGame walk
  // goes on even then.
  return walk != AutoType::EnterGame && SceneFsm::Instance().GetHeadingSceneType() == StatusType::Game;
}

bool IsPlayerBusy() { return Tutorial().IsShowingGuide() || SceneHooks::Instance().plot.InPlotScene(); }

}  // namespace

void AutoPopUIManager::Add(std::string_view name, Callback<bool()> test, const Windows& windows) {
  // The paths are copied into strings because the caller's views need not outlive the call, while
  // the test is kept for later walks.
  Add(name, [test, paths = Paths(windows.begin(), windows.end())]() -> std::optional<Paths> {
    const bool hasOpened = test();
    if (!hasOpened) return std::nullopt;
    return paths;
  });
}

void AutoPopUIManager::Add(std::string_view name, Callback<std::optional<Paths>()> test) {
  if (!HasPlace(name)) return Log::Error("The popup {0} has no place in any order", name);
  // A second test under the same name replaces the first.
  popUps_[std::string(name)] = std::move(test);
}

Task<> AutoPopUIManager::AutoPopUILogic(AutoType type, Callback<void()> action) {
  running_.Stop();
  // The local copy is awaited because Walk empties running_ before it calls the action.
  const auto walk = running_ = Run(Walk(type, std::move(action)));
  co_await walk;
}

void AutoPopUIManager::PopCustomUI(Callback<void()> open, const Windows& windows) {
  custom_.emplace_back([open, paths = Paths(windows.begin(), windows.end())]() -> std::optional<Paths> {
    open();
    return paths;
  });
  // A task that is already running finds the new entry by itself, since both kinds of run look at
  // custom_ again after each popup.
  if (!running_.Running()) running_ = Run(ShowCustomPopUps());
}

// The registered tests stay. The action of a stopped walk isn't called, and windows still on the
// screen are no longer waited for.
void AutoPopUIManager::Clear() {
  running_.Stop();
  custom_.clear();
  open_.clear();
}

Task<> AutoPopUIManager::Walk(AutoType type, Callback<void()> action) {
  co_await EndOfFrame();  // by now this is the walk that runs, and what its tests push waits for it
  // A walk that was stopped may have left its popup on the screen, and open_ still names it.
  co_await UntilClosed();
  auto& moment = Moments()[static_cast<std::size_t>(type)];
  int shown = 0;
  for (auto& name : moment.order) {
    co_await ShowCustomPopUps();
    // Checked after the one-off popups, since these may have started a guide or a change of scene.
    // They don't count towards the limit: at BackHome the walk stops before a fourth name is
    // shown, however many came between.
    if (shown == moment.limit || IsPlayerBusy() || HasLeftHome(type)) break;
    const auto found = popUps_.find(name);
    if (found == popUps_.end() || !Open(found->second)) continue;
    ++shown;
    co_await UntilClosed();
    co_await EndOfFrame();  // a change of scene that the popup has asked for has begun by now
  }
  co_await ShowCustomPopUps();
  // Emptied before the action, which may start another walk or push a popup. Otherwise the first
  // would stop the task it is called from, and the second would wait for a walk that no longer
  // looks at the queue.
  running_ = {};
  action();
}

Task<> AutoPopUIManager::ShowCustomPopUps() {
  while (!custom_.empty()) {
    co_await EndOfFrame();
    co_await UntilClosed();
    // What is left stays queued until the next walk or the next PopCustomUI.
    if (IsPlayerBusy()) break;
    // Taken off the queue before it runs, so that opening it may push others or clear the queue
    // without destroying the callback in use.
    const auto popUp = std::move(custom_.front());
    custom_.pop_front();
    Open(popUp);
    co_await UntilClosed();
  }
}

// One of its windows may open the next as it closes: they are looked at between frames.
Task<> AutoPopUIManager::UntilClosed() {
  auto isOpen = [](auto& path) { return UIManager::Instance().GetOpenedWindowByPath(path) != nullptr; };
  // A guide ends the wait but leaves open_ filled, so the next wait takes up the same windows. A
  // window that isn't open at the first look counts as closed.
  while (!open_.empty() && !Tutorial().IsShowingGuide()) {
    co_await EndOfFrame();
    if (std::ranges::none_of(open_, isOpen)) open_.clear();
  }
}

// An answer with an empty list still counts as shown, but there is nothing to wait for. No answer
// leaves open_ as it was.
bool AutoPopUIManager::Open(const PopUp& popUp) {
  const auto windows = Hook<std::optional<Paths>()>::Ask(popUp);
  if (windows) open_ = *windows;
  return windows.has_value();
}
