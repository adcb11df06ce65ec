/*
 * Plays the visits of each day through a FingerPlayer and keeps a diary of them. PlayADay opens a
 * new day and calls Visit for each hour; Visit starts the game, lets the player act, and after
 * each act notes windows, moves and pictures until time runs out or he is idle. The notes go into
 * the last entry of days_, so a day must exist before anything is noted. Progress in events is
 * read through the overloads of Reach and kept in runs_ across days, and Table puts it all into
 * text.
 */
#include "testing/Month.h"

#include "activity/ActivityManager.h"
#include "activity/battlepass/BattlePassModel.h"
#include "activity/cards/CardBookActivityModel.h"
#include "activity/catswimming/CatSwimmingModel.h"
#include "activity/cityracing/CityRacingConfigManager.h"
#include "activity/cityracing/CityRacingModel.h"
#include "activity/coincollect/CoinCollectModel.h"
#include "activity/coincompetition/CoinCompetitionModel.h"
#include "activity/conchmusic/ConchMusicModel.h"
#include "activity/fishpond/FishPondCleanupModel.h"
#include "activity/orderevents/CrazeOrderModel.h"
#include "activity/orderevents/LimitOrderLineModel.h"
#include "activity/orderevents/LimitTimeOrderModel.h"
#include "activity/piggybank/PigBankModel.h"
#include "activity/shootmouse/ShootMouseModel.h"
#include "activity/treasurehunt/TreasureHuntModel.h"
#include "activity/watermelon/SummerWatermelonModel.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "economy/level/ExperenceModel.h"
#include "engine/core/Random.h"
#include "engine/draw/Screen.h"
#include "orders/BaseOrderController.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderHooks.h"
#include "testing/TestServer.h"
#include "testing/Trial.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

namespace {

constexpr std::int64_t kHourMs = 3'600'000, kDayMs = 24 * kHourMs;
constexpr std::int64_t kRotaBegins = 1'777'248'000'000;  // 27 April 2026
constexpr int kFirstVisitSeconds = 60 * 60, kVisitSeconds = 20 * 60;
// The first passes after an act that was a move, the second after another act. At 1.5 seconds a
// move, 20 minutes have room for at most 800.
constexpr double kMoveSeconds = 1.5, kGlanceSeconds = 0.35;
constexpr int kPatienceSeconds = 15 * 60;  // without a move; the first chapter takes a part of that
constexpr int kGlancesToAppear = 2, kPicturedMove = 100;
constexpr int kMouseRounds = 4;  // the workshop has no last prize

// --- How far he is in an event ---

Progress Reach(const CatSwimmingModel& event) {
  return {event.TotalScore(), event.Levels()[event.Levels().Top()].Score};
}
Progress Reach(const ConchMusicModel& event) {
  return {event.TotalScore(), event.Stages()[event.Stages().Top()].Score};
}

Progress Reach(const CoinCompetitionModel& event) {
  return {event.Saved().totalScore, event.Levels()[event.Levels().size() - 1].Score};
}

Progress Reach(const BattlePassModel& event) {
  auto& levels = event.Saved().reward;
  return {event.Score(), levels[levels.size() - 1]->unlockScore};
}

// Counts cells over all levels: with 5 levels of 6 cells, level 2 and 3 broken cells give 2 * 6 +
// 3 = 15 of 30. A finished hunt counts as full whatever its level and cells say.
Progress Reach(const TreasureHuntModel& event) {
  const int cells = event.GetTreasureHuntLevelConfig()->ItemCount;
  const int need = event.LevelCount() * cells;
  return {event.Saved().isFinish ? need : event.Saved().level * cells + event.Saved().breakCount, need};
}

// Finished rounds count with all their mice: with 9 mice, 4 claimed in round 2 give 9 + 4 = 13 of
// 36.
Progress Reach(const ShootMouseModel& event) {
  const int mice = static_cast<int>(event.Prizes().size());
  return {(event.Round() - 1) * mice + static_cast<int>(event.Saved().claimedItem.size()), kMouseRounds * mice};
}

// In seeds, of which the largest melon takes all.
Progress Reach(const SummerWatermelonModel& event) {
  // Each level is worth twice the one below, so a merge of two equal items leaves the sum as it
  // was: level 1 is 1 seed, level 4 is 8. Items of other lines count nothing.
  const auto seedsOf = [&](int item) {
    return event.IsOfLine(item) ? 1 << (MergeConfigManager::Instance().GetItemConfig(item)->Level - 1) : 0;
  };
  auto& boards = MergeManager::Instance();
  int seeds = 0;
  for (int cell = 0; cell < boards.GetBoardCount(event.BoardId()); ++cell)
    seeds += seedsOf(boards.GetBoardItem(cell, event.BoardId())->id);
  // The last item of a line of 11 would be worth 1 << 10 = 1024 seeds.
  return {seeds, 1 << (event.ItemsOf(MelonLine::Main).size() - 1)};
}

Progress Reach(const CityRacingModel& event) {
  Progress stars;
  for (auto& round : CityRacingConfigManager::Instance().CityRacingRoundConfigList) {
    stars.need += round.MaxScore;
    // Each round is capped at its own maximum, so that a surplus in one can't make up for another:
    // 130 points where 100 are the most add 100. A round not yet raced adds to the need alone.
    if (auto& raced = event.Saved().cityRacingRoundList; raced.Contains(round.Id))
      stars.have += std::min<int>(raced.Get(round.Id)->score, round.MaxScore);
  }
  return stars;
}

Progress Reach(const FishPondCleanupModel& event) {
  Progress cells{.need = event.BoardCount() * event.kCells};
  for (int level = 0; level < event.BoardCount(); ++level) cells.have += event.ClearedCount(event.GetBoard(level));
  return cells;
}

// The task of which most is left. To spend diamonds is a choice, and no matter of playing.
Progress Reach(const CoinCollectModel& event) {
  std::vector<Progress> tasks;
  for (auto& task : event.TaskRows())
    if (task.CollectType != ResourceId::Diamond) tasks.push_back({event.GetTaskCollectCount(task), task.CollectCount});
  // Compares shares, not counts: of 8 of 10 and 30 of 100 the second is returned. The factor 1.0
  // keeps the division from rounding down to 0. At least one task must collect something other
  // than diamonds, as min needs an element.
  return std::ranges::min(tasks, {}, [](auto& task) { return 1.0 * task.have / task.need; });
}

Progress Reach(const PigBankModel& event) { return {event.GetCurCollectValue(), event.GetAdPigBankTable()->Stage_2}; }

Progress Reach(const CardBookActivityModel& event) {
  const auto cards = event.CurrentTheme()->CardItemStateList();
  return {static_cast<int>(std::ranges::count_if(cards, &CardBookItemState::IsOwned)), static_cast<int>(cards.size())};
}

Progress Reach(const LimitTimeOrderModel& event) { return {event.Saved().joinEndTime == 0 ? 1 : 0, 1}; }
Progress Reach(const LimitOrderLineModel& event) { return event.GetProgress(); }

Progress Reach(const CrazeOrderModel& event) {
  return {event.Saved().completeNum, CrazeOrderConfigManager::Instance().TotalOrderNum()};
}

// Tries the event as each of the models in turn; if more than one fits, the last in the list
// decides. A new kind of event needs its own Reach above this template and a place in the list of
// ReachOf, or else it passes for an offer and gets no run.
template <class... Models> std::optional<Progress> ReachAmong(const ActivityEntityBase& event) {
  std::optional<Progress> reach;
  const auto ask = [&](auto* model) {
    if (model) reach = Reach(*model);
  };
  (ask(dynamic_cast<const Models*>(&event)), ...);
  return reach;
}

// None for an offer.
std::optional<Progress> ReachOf(const ActivityEntityBase& event) {
  return ReachAmong<CatSwimmingModel, ConchMusicModel, CoinCompetitionModel, BattlePassModel, TreasureHuntModel,
                    ShootMouseModel, SummerWatermelonModel, CityRacingModel, FishPondCleanupModel, CoinCollectModel,
                    PigBankModel, CardBookActivityModel, LimitTimeOrderModel, LimitOrderLineModel, CrazeOrderModel>(
      event);
}

// --- What he sees ---

// Stories, the tutorial with the bag that it opens, and the rewards that he has just won are not pressed upon him.
bool IsPopup(const UIWindow& window) {
  // What is left is a window on the Normal layer or above, other than Waiting, that has a button
  // to press. A window without one asks nothing of him.
  auto& path = window.WindowName();
  const bool belongsToPlay = path == UINameConst::UIStory || path == UINameConst::UIGuidePortrait ||
                             path == UINameConst::UIPopupReward || path == UINameConst::UIPopupMergePackage ||
                             path.starts_with("MiniGame/") || path.starts_with("Pretend/");
  const bool wantsAnswer = window.WindowLayer() >= UIWindowLayer::Normal &&
                           window.WindowLayer() != UIWindowLayer::Waiting && window.GetNode()->GetBelow<Button>();
  return wantsAnswer && !belongsToPlay;
}

bool SeesAnOrder() {
  return std::ranges::any_of(BaseOrderController::Instance()->Cards(), [](BaseOrderArea* card) {
    // Only the horizontal place matters, so a card that has scrolled off to the left or right
    // isn't seen.
    const float x = Pointer::Place(card->GetNode()).position.x;
    return x > 0 && x < Screen::Size().x;
  });
}

// A set drops what is equal, so fewer entries than orders mean that two share a villager or a
// wish. The multiset ignores the order of the items but not their number: {1, 1, 2} equals {2, 1,
// 1} and differs from {1, 2}.
bool HasTwins(const OrderList& orders) {
  std::set<int> villagers;
  std::set<std::multiset<int>> wishes;
  for (auto& order : orders) {
    villagers.insert(order->headId);
    wishes.emplace(order->needItemIds.begin(), order->needItemIds.end());
  }
  return villagers.size() < orders.size() || wishes.size() < orders.size();
}

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole path is returned.
std::string LastName(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Most features have a folder for their windows, the others an ending for each.
std::string FeatureOf(const std::string& window) {
  // "Well/UIWell" gives "Well", the last folder. In Home and Merge, which many features share, the
  // window's own name has to serve.
  const auto folder = window.substr(0, window.rfind('/'));
  if (folder != "Home" && folder != "Merge") return LastName(folder);
  auto name = LastName(window);
  // The endings come off in this order, so "UIRaceMainStart" would lose both and become "UIRace",
  // but "UIRaceStartMain" only the last.
  for (std::string_view ending : {"Start", "Main"})
    if (name.ends_with(ending)) name.erase(name.size() - ending.size());
  return name;
}

std::string Joined(const std::vector<std::string>& words) {
  std::string line;
  for (auto& word : words) line += (line.empty() ? "" : ", ") + word;
  return line;
}

}  // namespace

// The player's settings read habits_, since the parameter has been moved from by then; habits_
// must therefore stay declared before player_. The seed is set for the game's Random as well as
// for the player, so that a month can be repeated.
Month::Month(Trial& trial, TestServer& server, Habits habits)
    : trial_(trial),
      server_(server),
      habits_(std::move(habits)),
      player_({.watchesVideos = habits_.isKeen,
               .avoidsFrenzy = true,
               .browses = true,
               .refills = habits_.isKeen,
               .collects = habits_.isKeen,
               .seed = habits_.seed}) {
  trial_.UseStandIns();
  Random::Seed(habits_.seed);
}

// The day is added first, as the visits write into days_.back(), and its number counts from 1. The
// long first visit is chosen while nothing has been played yet, so it happens once in the month
// and not once a day.
void Month::PlayADay() {
  days_.emplace_back();
  const int today = static_cast<int>(days_.size());
  for (int hour : habits_.hours)
    Visit(Midnight(today) + hour * kHourMs, playedSeconds_ > 0 ? kVisitSeconds : kFirstVisitSeconds);
}

std::string Month::Table() const {
  std::string table = "day level minutes energy orders coins purse repairs diamonds popups longest blind\n";
  std::string remarks;
  for (int number = 1; auto& day : days_) {
    // A row is a series of popups with no move between them. The table shows the sum and the
    // longest; a row of more than 3 is also spelled out in the remarks, which follow the runs at
    // the end.
    std::size_t popups = 0, longest = 0;
    for (auto& row : day.rows) {
      popups += row.size();
      longest = std::max(longest, row.size());
      if (row.size() > 3) remarks += Format("day {0}, in a row: {1}\n", {number, Joined(row)});
    }
    table += Format("{0,3} {1,5} {2,7} {3,6} {4,6} {5,5} {6,5} {7,7} {8,8} {9,6} {10,7} {11,4}%\n",
                    {number, day.level, day.seconds / 60, day.energy, day.orders, day.coins, day.purse, day.repairsLeft,
                     day.diamonds, popups, longest, 100 * day.movesWithoutOrder / std::max(1, day.moves)});
    std::vector<std::string> news;
    for (auto& novelty : day.news) news.push_back(Format("{0} {1}'", {novelty.name, novelty.minute}));
    if (!news.empty()) remarks += Format("day {0}, new: {1}\n", {number, Joined(news)});
    ++number;
  }
  table += Format("three orders or more in {0} of the first hour's {1} moves\n",
                  {firstHour_.withThreeOrders, firstHour_.moves});
  for (auto& run : runs_)
    table += Format(
        "days {0,2} to {1,2} {2,4}% {3}, {4} of {5}{6}{7}\n",
        {run.firstDay, run.lastDay, run.Percent(), run.type, run.have, run.need,
         run.doneOnDay > 0 ? Format(", done on day {0}", {run.doneOnDay}) : "", run.isWhole ? "" : ", cut short"});
  return table + remarks;
}

// Both days count from 1, hence the 2: with firstDay 1, day 1 is the rota's first midnight, and
// with firstDay 5, day 3 lies 5 + 3 - 2 = 6 days after it.
std::int64_t Month::Midnight(int day) const { return kRotaBegins + (habits_.firstDay + day - 2) * kDayMs; }

// The clock is set before the game starts, so that the start already sees the hour of the visit.
// The Month connects itself after each start to hear of coins, spending and orders, and its
// windows are noted once before the first act, so that those of the start count as having come by
// themselves.
void Month::Visit(std::int64_t at, int seconds) {
  Clock::SetUtcMs(at);
  trial_.Start();
  server_.Forget();
  ActivityManager::Instance().Connect(*this);
  NoteWindows(/*cameByThemselves=*/true);
  const double began = Clock::RealTime(), before = playedSeconds_;
  // When the time is up he still deals with a window that is in the way, so a visit can last
  // longer than its seconds. Being idle ends it at once.
  for (double movedAt = began; Clock::RealTime() - began < seconds || FingerPlayer::WindowInTheWay();) {
    const auto scene = SceneFsm::Instance().GetHeadingSceneType();
    const auto outcome = player_.Act();
    playedSeconds_ = before + Clock::RealTime() - began;
    if (outcome == FingerPlayer::Idle) break;
    if (outcome == FingerPlayer::Played) {
      movedAt = Clock::RealTime();
      NoteMove();
    }
    // Taps on windows don't reset movedAt, only moves do. A window that keeps coming back is thus
    // found out after 15 minutes, and the exception carries the table so far.
    if (Clock::RealTime() - movedAt > kPatienceSeconds) {
      TakePicture("stuck");
      auto* window = FingerPlayer::WindowInTheWay();
      throw std::runtime_error("he is stuck at " + (window ? window->WindowName() : "no window") + "\n" + Table());
    }
    // A window that follows a move is his own doing, unless the move took him to another scene:
    // what opens on arrival there has come by itself.
    const bool hasAskedForIt = outcome == FingerPlayer::Played && scene == SceneFsm::Instance().GetHeadingSceneType();
    NoteWindows(/*cameByThemselves=*/!hasAskedForIt);
    Rest(outcome == FingerPlayer::Played ? kMoveSeconds : kGlanceSeconds);
    LookAround();
  }
  EndRow();
  NoteRuns();
  auto& today = days_.back();
  // The seconds of a day's visits add up, while level, diamonds, purse and repairs are
  // overwritten, so the last visit's figures remain. They are read before the game ends.
  today.seconds += static_cast<int>(playedSeconds_ - before);
  today.level = ExperenceModel::Instance().GetLevel();
  today.diamonds = UserData::Instance().GetRes(ResourceId::Diamond);
  today.purse = UserData::Instance().GetRes(ResourceId::Coin);
  today.repairsLeft = static_cast<int>(DecorationConfigManager::Instance().NodesList.size()) -
                      DecoManager::Instance().GetOwnedNodeNum();
  trial_.End();
}

// In one long frame, which is what makes a month affordable.
void Month::Rest(double seconds) {
  Engine::Step(seconds);
  NoteWindows(/*cameByThemselves=*/true);
}

// A window counts when it has opened over no other. One that a poster leads to counts too.
void Month::NoteWindows(bool cameByThemselves) {
  std::vector<Ref<UIWindow>> popups;
  for (auto* node : UIRoot::Instance().WindowParent()->Children())
    if (const auto window = node->ActiveInScene() ? node->Get<UIWindow>() : nullptr; window && IsPopup(*window))
      popups.push_back(window);
  // The open windows are renewed on each call, even when none is counted. A window that he asked
  // for is thereby known on the next call, and isn't taken for one that came by itself.
  const auto known = std::exchange(open_, {});
  for (auto& window : popups) open_.insert(window->GetNode()->Id());
  if (!cameByThemselves || popups.size() != 1 || known.contains(popups[0]->GetNode()->Id())) return;

  auto& path = popups[0]->WindowName();
  row_.push_back(LastName(path));
  const auto feature = FeatureOf(path);
  // A prefix either way is enough, so "Race" and "RaceRevive" are one feature. This must be
  // settled before the name goes into met_, or every feature would find itself there.
  const bool isKnown =
      std::ranges::any_of(met_, [&](auto& name) { return name.starts_with(feature) || feature.starts_with(name); });
  met_.insert(feature);
  if (!isKnown) days_.back().news.push_back({feature, static_cast<int>(playedSeconds_ / 60)});
}

// Leaves row_ empty for the next row. Moves with no popup before them leave no row behind.
void Month::EndRow() {
  if (!row_.empty()) days_.back().rows.push_back(std::exchange(row_, {}));
}

// Every move ends the row, but only one on the board with no window open is counted. open_ still
// holds what the last NoteWindows saw, and WindowInTheWay tells of now.
void Month::NoteMove() {
  EndRow();
  if (!open_.empty() || FingerPlayer::WindowInTheWay()) return;
  auto& today = days_.back();
  if (SceneFsm::Instance().GetCurrSceneType() != StatusType::Game) return;
  ++today.moves;
  if (!SeesAnOrder()) ++today.movesWithoutOrder;
  if (playedSeconds_ < kFirstVisitSeconds) {
    ++firstHour_.moves;
    if (BaseOrderController::Instance()->Cards().size() >= 3) ++firstHour_.withThreeOrders;
    if (HasTwins(BaseOrderManager::Instance().CurrentOrders())) ++firstHour_.withTwins;
  }
  // Runs are also noted during the visit, since an event that closes at its last prize might be
  // gone by the end of it.
  if (today.moves % 20 == 0) NoteRuns();
}

// Keeps one Run for each activity id. An event that he no longer listens to is followed for as
// long as it is opened, provided that he has taken part before.
void Month::NoteRuns() {
  const int today = static_cast<int>(days_.size());
  for (auto* event : ActivityManager::Instance().Models()) {
    // Some events close at their last prize.
    const bool takesPart = event->IsListening() || (event->IsOpened() && runsById_.contains(event->ActivityId()));
    const auto reach = takesPart ? ReachOf(*event) : std::nullopt;
    if (!reach || reach->need == 0) continue;
    // The map holds an index into runs_, not a pointer, as the vector may move when it grows. For
    // a new id the present size is the index that the push_back below will fill.
    const auto [known, isNew] = runsById_.try_emplace(event->ActivityId(), runs_.size());
    constexpr std::string_view kPrefix = "OPS_EVENT_TYPE_";
    // The prefix is cut by length without a look at it, so every Guid here must begin with it:
    // "OPS_EVENT_TYPE_COIN_COLLECT" becomes "COIN_COLLECT".
    if (isNew) runs_.push_back({.type = std::string(event->Guid().substr(kPrefix.size())), .firstDay = today});
    auto& run = runs_[known->second];
    run.lastDay = today;
    // The best value is kept, because progress can fall, as the seeds do when melons leave the
    // board.
    run.have = std::max(run.have, reach->have);
    run.need = reach->need;
    auto& times = event->CurrentRun();
    // Judged anew at each note: for a run met on days 3 to 5 it must start no earlier than the
    // midnight of day 3 and end no later than that of day 6.
    run.isWhole = times.startTime >= Midnight(run.firstDay) && times.endTime <= Midnight(today + 1);
    if (reach->IsFull() && run.doneOnDay == 0) run.doneOnDay = today;
  }
}

// Each window once, and both screens every day. No time passes for it, so the month goes as it would without.
void Month::LookAround() {
  if (habits_.pictures.empty() || InputBlock::Any()) return;
  const auto today = Format("day-{0}", {days_.size()});
  auto& panels = AnimControlManager::Instance();
  if (auto* window = FingerPlayer::WindowInTheWay()) {
    const auto name = LastName(window->WindowName());
    ++glances_[name];
    // The picture waits for the second glance, which gives the window time to appear. The glances
    // are never reset, so later visits to it don't match again.
    if (glances_[name] == kGlancesToAppear) TakePicture(name);
  } else if (SceneFsm::Instance().IsInSceneHome() && panels.IsShow(AnimKey::Main_Bottom)) {
    TakePicture(today + "-home");
  } else if (days_.back().moves == kPicturedMove) {
    TakePicture(today + "-board");
  }
}

void Month::TakePicture(const std::string& name) {
  if (habits_.pictures.empty() || pictured_.contains(name)) return;
  pictured_.insert(name);
  trial_.Screenshot(habits_.pictures + "/" + name + ".png");
}

void Month::OnCoins(int count) { days_.back().coins += count; }

void Month::OnSpent(int id, int count) {
  if (id == ResourceId::Energy) days_.back().energy += count;
}

// The step is checked so that an order counts once, after its rewards, and not at other steps too.
void Month::OnOrderDone(const StorageOrderItem&, OrderStep step, const Vec3&) {
  if (step == OrderStep::AfterRewards) ++days_.back().orders;
}
