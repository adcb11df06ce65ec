#include "activity/conchmusic/ConchMusicModel.h"

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "framework/DebugRows.h"
#include "merge/MergeManager.h"
#include "orders/BaseOrderController.h"
#include "orders/OrderHooks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"

namespace {

constexpr double kFillSeconds = 0.3, kSongSeconds = 0.9;
constexpr int kDogCookie = ConchMusicModel::kDogCookie;

ActivityInfo Row() {
  using Popup = ActivityInfo::Popup;
  constexpr auto start = UINameConst::UIConchMusicStart, main = UINameConst::UIConchMusicMain;
  constexpr auto ranks = UINameConst::UIConchMusicLeaderBoardMain;
  constexpr std::string_view step = "UIConchMusicMainController.CanShowUI", daily = "ConchMusic";
  return {.guid = "OPS_EVENT_TYPE_DOG_HOPE",
          .unlock = FuncUnlockType::ConchMusic,
          .tables = &ConchMusicConfigManager::Instance(),
          .keyPrefix = "",
          .mainWindow = main,
          .leaderboard = ranks,
          .entries = {{.key = "Dc_HomeConchMusic",
                       .place = EntryPlace::HomeLeft,
                       .path = "Activity/ConchMusic/DynamicHome_ConchMusic"},
                      {.key = "Dc_GameConchMusic",
                       .place = EntryPlace::Strip,
                       .path = "Activity/ConchMusic/DynamicGame_ConchMusic",
                       .countSeconds = kFillSeconds}},
          .posters = {{.path = start, .joins = ActivityInfo::Poster::AtItsButton},
                      {.path = UINameConst::UIConchMusicStartPreview}},
          .popups = {{.step = step, .path = start, .audience = Popup::NotJoined, .onceADay = daily},
                     {.step = step, .path = main, .audience = Popup::Joined, .onceADay = daily},
                     {.step = "ConchMusicLeaderBoardModel.CanShowUnCollectRewardsUI", .path = ranks}},
          .owed = {.step = "ConchMusicModel.CanShowUnCollectRewardsUI",
                   .reason = ItemChangeReason::MainTaskReward,
                   .itemEvent = MergeEventType::MergeChangeReasonDog},
          .owns = {.itemType = MergeItemType::dogCookies},
          .debug = {.category = "新发现<田螺收集>",
                    .reset = {.name = "ResetDogHope", .label = "重置"},
                    .end = {.name = "DogHopeSetEnd", .label = "活动倒计时10秒"},
                    .show = {.name = "ShowDogHope", .label = "显示"}}};
}

LeaderBoardInfo Leaderboard() {
  auto& tables = ConchMusicConfigManager::Instance();
  return {.type = "DogHopeLeaderBoard",
          .globals = tables.ConchMusicGlobalConfigList,
          .rewards = tables.ConchMusicLeaderBoardRewardConfigList,
          .joins = false,
          .guide = GuideTriggerPosition::ConchMusicLeaderBoardDescribe,
          .reason = ItemChangeReason::DogHopeLeaderBoardGet,
          .gameEvent = GameEventType::GameEventDogHopeLeaderBoard,
          .itemEvent = MergeEventType::MergeChangeReasonCoinoverGet,
          .endTimeRow = "SetDogHopeLeaderBoardCurWorldEndTime"};
}

// An order that was made before the tables were there goes by the coins that it pays.
int CookiesOf(const StorageOrderItem& order) {
  if (order.dogCookiesNum != 0) return order.dogCookiesNum;
  const auto coins = static_cast<std::size_t>(order.rewardIds.IndexOf(ResourceId::Coin));
  return coins < order.rewardNums.size() ? ConchMusicModel::GetDogCoin(order.rewardNums[coins]) : 0;
}

Vec3 PlaceOfCookies(const StorageOrderItem& order, const Vec3& otherwise) {
  if (auto* strip = BaseOrderController::Instance())
    for (auto* card : strip->Cards())
      if (card->Order().get() == &order) return card->PlaceOf(kDogCookie);
  return otherwise;
}

void ReportItem(MergeEventType type, int item, std::string factor = {}) {
  GameBIManager::Instance().SendMergeEvent(
      {.type = type, .itemAId = item, .isChange = true, .data1 = std::move(factor)});
}

void Pay(const ResData& reward, int stage) {
  if (!UserData::IsResource(reward.id)) {
    GameBIManager::Instance().SendGameEvent(GameEventType::GameEventDogEnter, std::to_string(reward.id),
                                            std::to_string(stage));
    ReportItem(MergeEventType::MergeChangeReasonDog, reward.id);
  }
  UserData::Instance().AddRes(reward, ItemChangeReason::MainTaskReward, /*isEvent=*/false);
}

}  // namespace

ConchMusicModel::ConchMusicModel()
    : WeeklyEvent(StorageManager::Instance().GetStorage<StorageHome>().conchMusic, Row(), Leaderboard()) {}

// --- The stages ---

ScoreLadder<ConchMusic::Reward> ConchMusicModel::Stages() const {
  return ScoreLadder(ConchMusicConfigManager::Instance().ConchMusicRewardList);
}

// --- Playing ---

int ConchMusicModel::GetDogCoin(int price) {
  auto& bands = ConchMusicConfigManager::Instance().ConchMusicExchangeList;
  if (bands.empty()) return 0;
  std::size_t band = 0;
  for (std::size_t i = 0; i < bands.size(); ++i)
    if (bands[i].Max_value < price) band = std::min(i + 1, bands.size() - 1);
  return bands[band].Output;
}

void ConchMusicModel::Join() {
  Edit().isShowStartView = true;
  onChanged();
}

// The score that reaches the last stage pays all that are left, since no further biscuit is needed.
std::vector<ResData> ConchMusicModel::AddScore(int score) {
  SetTotalScore(CountedOn(TotalScore(), score));
  const auto stages = Stages();
  const int first = GetCurIndex() + 1;
  const int last = IsComplete() ? stages.Top() : std::min(first, stages.LevelAt(TotalScore()));
  Edit().curIndex = std::max(GetCurIndex(), last);
  std::vector<ResData> paid;
  for (int stage = first; stage <= last; ++stage) {
    for (auto& reward : UserData::Instance().AfterExchange(RewardsOf(stages[stage]))) {
      Pay(reward, stages[stage].Id);
      paid.push_back(reward);
    }
  }
  return paid;
}

void ConchMusicModel::EndActivity() {
  if (!HasRecord()) return;
  Edit().isShowEndView = false;
  Edit().isManualActivity = false;
}

void ConchMusicModel::AddDebugRows() {
  WeeklyEvent::AddDebugRows();
  auto score = [this] { return IsRunning() ? TotalScore() : 0; };
  auto add = [this](int more) {
    if (!IsRunning()) return;
    Tasks::Start(this, FlyFromTile(AddScore(more)));
    onChanged();
  };
  auto clear = [] { MergeManager::Instance().RemoveAllItemByType(MergeItemType::dogCookies, MergeBoardEnum::Main); };
  const DebugRows::Category page{std::string(Info().debug.category)};
  page.Value<int>("AddDogValue", "加分", score, add);
  page.Value<int>("CurIndex", "当前阶段", [this] { return IsRunning() ? GetCurIndex() : 0; });
  page.Command("ClearDogCookies", "清田螺", clear).closes = true;
}

// --- Orders ---

void ConchMusicModel::OnOrderMade(StorageOrderItem& order, int price) { order.dogCookiesNum = GetDogCoin(price); }

void ConchMusicModel::FillCard(const StorageOrderItem& order, OrderCardInfo& card) const {
  card.marks.push_back({kDogCookie, CookiesOf(order)});
}

void ConchMusicModel::OnOrderDone(const StorageOrderItem& order, OrderStep step, const Vec3& from) {
  const int cookies = UserData::Payable({kDogCookie, CookiesOf(order)}).count;
  if (cookies < 1) return;
  if (step == OrderStep::AfterRewards) {
    UserData::Instance().AddRes(kDogCookie, cookies, ItemChangeReason::DogGet, /*isEvent=*/false);
    for (int cookie = 0; cookie < cookies; ++cookie) ReportItem(MergeEventType::MergeChangeReasonDog, kDogCookie, "1");
  } else if (step == OrderStep::Flown) {
    FlyAmount({kDogCookie, cookies}, PlaceOfCookies(order, from));
  }
}

// --- Biscuits ---

void ConchMusicModel::OnItemUsed(int item, int cell) {
  ReportItem(MergeEventType::MergeChangeReasonDogConsume, item);
  const int stagesBefore = GetCurIndex();
  Meal meal;
  meal.worth = MergeConfigManager::Instance().GetItemConfig(item)->Value;
  meal.paid = AddScore(meal.worth);
  meal.stages = GetCurIndex() - stagesBefore;
  Tasks::Start(this, Feed(item, cell, std::move(meal)));
}

Task<> ConchMusicModel::Feed(int item, int cell, Meal meal) {
  flyingScore_ += meal.worth;
  untoldStages_ += meal.stages;
  auto notYetFlying = CurrencyGroupManager::Instance().HoldBack(meal.paid);
  co_await FlyToTile(item, cell);
  flyingScore_ -= meal.worth;
  onChanged();
  if (Tile()) Tasks::Start(this, Sing(meal.stages > 0 ? "sfx_dog_encore" : "sfx_dog_sings"));
  if (meal.stages > 0) {
    if (Tile()) co_await Seconds(kFillSeconds);
    notYetFlying = nullptr;
    co_await FlyFromTile(meal.paid);
    untoldStages_ -= meal.stages;
    onChanged();
  }
  CheckActivitySuccess();
}

// One song at a time.
Task<> ConchMusicModel::Sing(std::string song) {
  if (isSinging_) co_return;
  AudioManager::Instance().PlaySound(song);
  isSinging_ = true;
  onChanged();
  co_await Seconds(kSongSeconds);
  isSinging_ = false;
  onChanged();
}

// The main window tells of the last stage once, after the tile has.
void ConchMusicModel::CheckActivitySuccess() {
  if (!IsRunning() || !IsComplete() || Saved().isShowEndView || untoldStages_ > 0) return;
  if (!SceneFsm::Instance().ClientLogin) return;
  Edit().isShowEndView = true;
  Open(Info().mainWindow);
}

// --- Hooks ---

EntryState ConchMusicModel::Entry(const ActivityInfo::Entry& entry) const {
  if (entry.place != EntryPlace::Strip) return {};
  const auto stages = Stages();
  const int stage = std::max(0, GetCurIndex() - untoldStages_) + 1;
  const auto rewards = stages.RewardsAt(stage);
  return {.bar = stages.Towards(stage, TotalScore() - flyingScore_),
          .reward = rewards.empty() ? 0 : rewards.front().id,
          .mark = RankText(),
          .picture = isSinging_ ? "EventConchMusic/conch_music_dog_sings" : "EventConchMusic/conch_music_dog"};
}

void ConchMusicModel::OnEntryTap(const ActivityInfo::Entry& entry) {
  if (entry.place != EntryPlace::Strip) return OpenWindow();
  constexpr bool kWithoutStartButton = true;
  Open(Info().mainWindow, {DogMainShowType::Open, kWithoutStartButton});
}

// The poster of a new week comes also on a day that has seen the main window.
bool ConchMusicModel::IsDue(const Popup& popup) const {
  return popup.audience == Popup::NotJoined ? IsRunning() && !IsJoined() : WeeklyEvent::IsDue(popup);
}

void ConchMusicModel::OnPosterSeen(const Poster& poster) {
  if (poster.joins == Poster::Never || IsJoined()) return;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventDogPop);
  Join();
}

std::optional<std::vector<ResData>> ConchMusicModel::PrizesOf(const Poster&) const {
  return Stages().RewardsAt(Stages().Top());
}

void ConchMusicModel::OnPhase(Phase before, Phase now) {
  if (before == Phase::Running && now == Phase::Over) QueueEnd();
}

// The stages that the last biscuit has jumped over. Only the week's own tables can tell them: by another's, a score
// might reach stages that it never did.
std::vector<ResData> ConchMusicModel::Owed(const StorageConchMusic& week) const {
  std::vector<ResData> owed;
  if (week.activityId != ActivityId()) return owed;
  const auto stages = Stages();
  for (int stage = week.curIndex + 1; stage <= stages.LevelAt(week.totalScore); ++stage)
    std::ranges::copy(RewardsOf(stages[stage]), std::back_inserter(owed));
  return owed;
}

void ConchMusicModel::OnOwedPaid(StorageConchMusic& week) { week.curIndex = Stages().LevelAt(week.totalScore); }
