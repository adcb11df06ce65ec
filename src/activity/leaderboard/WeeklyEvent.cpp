/*
 * Runs a weekly event whose score competes on a board of the server, and pays the final rank. A
 * new score goes through SetTotalScore, which joins the board or refreshes it; both lead to
 * ForceUpdate, which uploads the stored score and takes the standings. After the end, OnSecond has
 * the final standings fetched and offered, and CollectRank leaves the board before it pays. The
 * week's saved record keeps how far this has come, so a restart goes on from there, while the
 * standings live only in exchange_ and are fetched anew.
 */
#include "activity/leaderboard/WeeklyEvent.h"

#include "activity/ActivityManager.h"
#include "app/SceneFsm.h"
#include "app/SettingManager.h"
#include "app/UserData.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "merge/MergeMainController.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCatSwimming.h"
#include "sdk/storage/StorageConchMusic.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/popups/AutoPopUIManager.h"
#include "ui/popups/WaitingManager.h"

namespace {

using RewardRows = std::vector<LeaderBoard::RewardConfig>;

constexpr int kAttemptsToEnter = 10;
constexpr float kEnterWaitSeconds = 5, kQuitWaitSeconds = 30;
constexpr std::uint64_t kRefreshMs = 10'000;
constexpr double kFinalFetchSeconds = 30;  // between two attempts
constexpr double kFlightSeconds = 0.8;

bool IsOnline() {
  return APIManager::Instance().HasNetwork() && AccountManager::Instance().Status() != LoginStatus::LOGOUT;
}

bool IsAtHomeOrOnBoard() {
  auto& scenes = SceneFsm::Instance();
  return scenes.ClientLogin && (scenes.IsInSceneHome() || scenes.GetCurrSceneType() == StatusType::Game);
}

// An event without such a row gets zeros, so that a score of 0 is enough to join.
LeaderBoard::GlobalConfig GlobalConfigOf(const LeaderBoardInfo& board) {
  return board.globals.empty() ? LeaderBoard::GlobalConfig() : board.globals[0];
}

// Text that can't be read gives no rows, and so no rewards, instead of an exception in the
// callers.
RewardRows ReadRewardRows(const std::string& json) try {
  RewardRows rows;
  ReadJson(json, rows);
  return rows;
} catch (const JsonError&) {
  return {};
}

std::vector<ResData> GetRewardsByRank(const RewardRows& rows, int rank) {
  for (auto& row : rows)
    if (row.RankMin <= rank && rank <= row.RankMax) return RewardsOf(row);
  // A rank that no row covers, such as 0, gets nothing.
  return {};
}

// The spinner, for as long as this object lives and its own time lasts. Later it may be somebody else's.
class Spinner {
 public:
  explicit Spinner(float seconds) {
    WaitingManager::Instance().OpenWindow(seconds, 0);
    window_ = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIWaiting);
  }
  // A copy would close the spinner a second time.
  Spinner(const Spinner&) = delete;
  ~Spinner() {
    if (window_) WaitingManager::Instance().CloseWindow();
  }

 private:
  Ref<UIWindow> window_;
};

}  // namespace

template <class Week>
WeeklyEvent<Week>::WeeklyEvent(StorageDictionary<std::string, Week>& weeks, ActivityInfo info, LeaderBoardInfo board)
    : Base(weeks, std::move(info)), board_(board) {
  // A rebuilt storage brings other records, to which the standings fetched so far needn't belong.
  StorageManager::Instance().onRebuild += {&exchange_, &LeaderBoardExchange::ForgetAll};
}

template <class Week> int WeeklyEvent<Week>::LeastEnterBoardScore() const {
  return GlobalConfigOf(board_).LeastEnterBoardScore;
}

// Empty for one who hasn't joined, and also after a restart until the first standings arrive.
template <class Week> std::optional<int> WeeklyEvent<Week>::MyRank() const {
  auto* players = PlayersOf(Saved());
  return players ? std::optional(players->MyRank()) : std::nullopt;
}

template <class Week> void WeeklyEvent<Week>::TryEnter() {
  const bool isDue = board_.joins && IsRunning() && !IsOnLeaderboard() && TotalScore() >= LeastEnterBoardScore();
  // Called with each new score, so a round of attempts that is still running must not get a second
  // one beside it.
  if (isDue && IsOnline() && !entering_.Running()) entering_ = Tasks::Start(this, EnterLeaderBoard(this->ActivityId()));
}

template <class Week> void WeeklyEvent<Week>::OpenLeaderboard() {
  TryUpdate();
  // An opening that already shows the final rank counts as the offer, which FetchFinalStandings
  // then doesn't repeat.
  hasOfferedRank_ = CanCollect();
  auto* window = this->Open(Info().leaderboard);
  if (!window || !IsRunning()) return;
  const auto podium = window->GetNode()->Find("Root/TopRanking");
  // The target is registered before the trigger, so that the guide finds it.
  Tutorial().RegisterTarget(static_cast<GuideTargetType>(board_.guide), podium, {.topLayers = {podium}});
  Tutorial().Trigger(board_.guide);
}

// A week that waits for its rank to be collected goes before the current one.
template <class Week> Standings WeeklyEvent<Week>::GetStandings() const {
  auto* waiting = GetFirstWeekCanGetReward();
  auto& week = waiting ? *waiting : Saved();
  Standings standings{.players = {}, .endTime = week.endTime, .canCollect = CanCollect()};
  if (auto* players = PlayersOf(week)) standings.players = players->Players();
  const auto rows = ReadRewardRows(week.leaderBoardStorage.jsonRecoverCoinRewardConfig);
  // Players come in the order of their ranks without a gap, so the position is the rank. The
  // rewards are those saved with the week, not those of the current table.
  int rank = 0;
  for (auto& player : standings.players) {
    ++rank;
    player.rewards = GetRewardsByRank(rows, rank);
  }
  return standings;
}

// With nothing to collect, the callback runs at once. During a collection a second tap is ignored
// together with its callback, and after a failed one the callback isn't called, so the caller
// can't take it for a sign that the attempt is over.
template <class Week> void WeeklyEvent<Week>::CollectRank(Callback<void()> shown) {
  if (!CanCollect()) return shown();
  if (!collecting_.Running()) collecting_ = Tasks::Start(this, Collect(std::move(shown)));
}

template <class Week> void WeeklyEvent<Week>::Clear() {
  exchange_.ForgetAll();
  Base::Clear();
}

template <class Week> void WeeklyEvent<Week>::AddDebugRows() {
  Base::AddDebugRows();
  auto secondsLeft = [this] { return HasRecord() ? static_cast<int>(this->GetActivityLeftTime() / 1000) : 0; };
  auto endIn = [this](int seconds) {
    if (HasRecord()) this->SetTempEndTime(/*isStep=*/false, seconds);
  };
  const DebugRows::Category page{std::string(Info().debug.category)};
  page.Value<int>(board_.endTimeRow, "设置结束时间", secondsLeft, endIn);
}

template <class Week> void WeeklyEvent<Week>::SetTotalScore(int score) {
  auto& week = Edit();
  week.totalScore = score;
  // The board has its own copy of the score, because ForceUpdate uploads from there, also for a
  // week that has ended. It is stored before anything is sent, so a refresh that comes too early
  // loses nothing: the next one carries the sum.
  week.leaderBoardStorage.starCount = score;
  week.leaderBoardStorage.starUpdateTime = static_cast<std::uint64_t>(Clock::ServerMs());
  if (HasJoined(week))
    TryUpdate();
  else
    TryEnter();
}

// --- The tile in the order strip ---

template <class Week> std::string WeeklyEvent<Week>::RankText() const {
  // Three stages: "99/100" before joining, the bare score when joined but without standings,
  // "No.2" once they are there.
  if (const auto rank = MyRank()) return Format("No.{0}", {*rank});
  if (IsOnLeaderboard()) return std::to_string(TotalScore());
  return Progress{.have = TotalScore(), .need = LeastEnterBoardScore()}.Text();
}

template <class Week> Task<> WeeklyEvent<Week>::FlyToTile(int item, int cell) {
  auto& flights = FlyGameObjectManager::Instance();
  ShakeManager::Instance().ShakeLight();
  const auto tile = Tile();
  auto* screen = MergeMainController::Instance();
  if (!tile || !screen) co_return;
  const Signal landed;
  flights.FlyFromCell(cell, item, screen->Board().IndexToPosition(cell), tile, kFlightSeconds,
                      [landed] { landed.Complete(); });
  co_await landed;
  // The tile is asked for again, since it may have gone during the flight.
  if (!Tile()) co_return;
  ShakeManager::Instance().ShakeLight();
  flights.PlayHintStarsEffect(Tile()->Position());
}

template <class Week> Task<> WeeklyEvent<Week>::FlyFromTile(std::vector<ResData> paid) {
  const auto tile = Tile();
  // With no tile to fly from, the displays are told at once to show the new amounts.
  if (!tile) {
    EventDispatcher::Instance().DispatchEvent(EventEnum::UserDataUpdate);
    EventDispatcher::Instance().DispatchEvent(EventEnum::MERGE_REWARD_REFRESH);
    co_return;
  }
  std::vector<Signal> flights;
  // All flights start together and are then awaited one by one, so the wait is as long as the
  // longest. Each callback holds its own copy of the signal, as the vector may move its elements
  // while it grows.
  for (auto& reward : paid)
    FlyAmount(reward, tile->Position(), [landed = flights.emplace_back()] { landed.Complete(); });
  for (auto& flight : flights) co_await flight;
}

template <class Week> void WeeklyEvent<Week>::FlyAmount(const ResData& paid, Vec3 from, Callback<void()> landed) {
  // Four pieces start 0.3 apart, five or more 0.1.
  const CurrencyFlight how{.seconds = 1, .apart = paid.count < 5 ? 0.3 : 0.1, .showNum = false, .trail = false};
  FlyGameObjectManager::Instance().FlyCurrency(paid.id, paid.count, from, how, std::move(landed));
}

template <class Week> Ref<Node> WeeklyEvent<Week>::Tile() const {
  // The event's info must have an entry for the strip: the row that is found is used without a
  // check.
  const auto row = std::ranges::find(Info().entries, EntryPlace::Strip, &ActivityInfo::Entry::place);
  const auto tile = Entries().GetDynamicEntry(row->key);
  return tile && tile->ActiveInScene() ? tile : nullptr;
}

// --- Popups ---

template <class Week> bool WeeklyEvent<Week>::IsDue(const Popup& popup) const {
  return popup.path == Info().leaderboard ? CanCollect() : Base::IsDue(popup);
}

template <class Week> bool WeeklyEvent<Week>::OpenPopup(const Popup& popup) {
  // Counts as the offer, so that one still queued by FetchFinalStandings doesn't open the window
  // again.
  if (popup.path == Info().leaderboard) hasOfferedRank_ = true;
  return Base::OpenPopup(popup);
}

// --- The record ---

template <class Week> void WeeklyEvent<Week>::OnPeriodBegun(Week& week) {
  auto& board = week.leaderBoardStorage;
  board.isStart = true;
  board.activityId = week.activityId;
  board.activityResList = week.activityResList;
  // Kept in the record, so that a week fetched after its end still asks for as many entries as it
  // began with.
  board.maxPlayerCount = GlobalConfigOf(board_).MaxPlayerCount;
  board.starUpdateTime = static_cast<std::uint64_t>(Clock::ServerMs());
}

template <class Week> void WeeklyEvent<Week>::OnTimesChanged(Week& week) {
  auto& board = week.leaderBoardStorage;
  board.startTime = week.startTime;
  board.endTime = week.endTime;
  // Final standings hold only for the end at which they were fetched. With another end they have
  // to be fetched again before anything is paid.
  board.isUpdateFinalData = false;
  // board_ has the tables of the current run. An older week whose times change keeps the rows it
  // already has.
  if (week.activityId == this->ActivityId()) KeepRewardRows(week);
}

template <class Week> void WeeklyEvent<Week>::OnRunBegun() {
  KeepRewardRows(Edit());
  Tasks::Start(this, UpdateInNextFrame());
}

// A week is paid by the table that it ran with, also when the server has long forgotten it.
template <class Week> void WeeklyEvent<Week>::KeepRewardRows(Week& week) const {
  auto& rows = board_.rewards;
  week.leaderBoardStorage.jsonRecoverCoinRewardConfig = WriteJson(RewardRows(rows.begin(), rows.end()));
}

template <class Week> bool WeeklyEvent<Week>::HasJoined(const Week& week) const {
  const std::string& id = week.leaderBoardStorage.leaderBoardId;
  // An event that doesn't join may still have an id here from the update at its start. It must not
  // count, or the week would wait for a rank that nobody collects.
  return board_.joins && !id.empty() && id != "none";
}

// A joined week holds back the next one, and keeps its record, until its rank has been collected.
template <class Week> bool WeeklyEvent<Week>::BlocksNext(const Week& week) const {
  return HasJoined(week) && !week.leaderBoardStorage.isFinish;
}

template <class Week> bool WeeklyEvent<Week>::IsSettled(const Week& week) const {
  return Base::IsSettled(week) && !BlocksNext(week);
}

// --- The server ---

// Only the first time does the player wait for it: a server that stays silent doesn't hold up every tap.
template <class Week> Task<> WeeklyEvent<Week>::EnterLeaderBoard(std::string activityId) {
  Log::Note("新周期创建并与后端通信");  // joining the new week's board
  std::optional<Spinner> spinner;
  if (!hasTriedToEnter_) spinner.emplace(kEnterWaitSeconds);
  hasTriedToEnter_ = true;
  // Attempts follow each other without a pause. Offline, ForceUpdate fails at once, so the rest
  // are soon used up; the next score starts another ten.
  for (int attempt = 0; attempt < kAttemptsToEnter; ++attempt) {
    const bool hasEntered = co_await ForceUpdate(activityId);
    Log::Note(hasEntered ? "新周期创建成功" : "新周期创建失败");  // joined; failed
    if (!hasEntered) continue;
    Tutorial().CheckBoard();
    co_return;
  }
}

// Uploads the score and takes the standings. The first success joins the board.
template <class Week> Task<bool> WeeklyEvent<Week>::ForceUpdate(std::string activityId) {
  const Week* sent = this->RecordOf(activityId);
  if (!sent || !IsOnline()) co_return false;
  auto& board = sent->leaderBoardStorage;
  // The least score matters only for joining. A week that has joined is uploaded whatever its
  // score.
  if (!HasJoined(*sent) && board.starCount < LeastEnterBoardScore()) co_return false;
  const LeaderBoardExchange::Score score{.activityId = activityId,
                                         .stars = board.starCount,
                                         .starUpdateTime = board.starUpdateTime,
                                         .maxPlayerCount = board.maxPlayerCount};
  const auto boardId = co_await exchange_.Send(score);
  // The record is looked up again, because it may have been released during the wait, which would
  // leave the earlier pointer dangling.
  Week* week = this->RecordOf(activityId);
  // No id means that the exchange failed or that a later one has overtaken it; the record then
  // stays as it was.
  if (!boardId || !week) co_return false;
  week->leaderBoardStorage.leaderBoardId = *boardId;
  onChanged();
  co_return true;
}

template <class Week> Task<> WeeklyEvent<Week>::UpdateInNextFrame() {
  co_await NextFrame();
  // The week may have ended within that frame.
  if (IsRunning()) co_await ForceUpdate(this->ActivityId());
}

template <class Week> void WeeklyEvent<Week>::TryUpdate() {
  const auto now = static_cast<std::uint64_t>(Clock::ServerMs());
  // An update at 0 seconds holds back one at 9.6, but not one at 10.2. The numbers are unsigned:
  // if the clock is set back, the difference wraps to a huge one and the update goes out.
  if (!IsRunning() || GetFirstWeekCanGetReward() || now - refreshedAt_ < kRefreshMs) return;
  // Set before the reply, so a failed attempt also counts and a silent server isn't asked at every
  // score.
  refreshedAt_ = now;
  Tasks::Start(this, ForceUpdate(this->ActivityId()));
}

template <class Week> const LeaderBoardPlayerSortController* WeeklyEvent<Week>::PlayersOf(const Week& week) const {
  return HasJoined(week) ? exchange_.PlayersOf(week.activityId) : nullptr;
}

// --- After the end ---

template <class Week> Week* WeeklyEvent<Week>::GetFirstWeekCanGetReward() const {
  Week* first = nullptr;
  for (auto* week : this->Ended())  // the latest first
    if (BlocksNext(*week)) first = week;
  return first;
}

// The standings aren't saved, so after a restart they are fetched again.
template <class Week> bool WeeklyEvent<Week>::CanCollect() const {
  auto* week = GetFirstWeekCanGetReward();
  // The flag is saved and may be true right after a start, when there are no standings to read the
  // rank from.
  return week && week->leaderBoardStorage.isUpdateFinalData && PlayersOf(*week);
}

// It waits for the list of runs, which may prolong the week.
template <class Week> void WeeklyEvent<Week>::OnSecond() {
  auto* week = GetFirstWeekCanGetReward();
  if (!week || CanCollect() || !IsOnline() || !ActivityManager::Instance().HasList()) return;
  if (fetchingFinal_.Running() || Clock::RealTime() < nextFinalFetch_) return;
  // Set before the attempt, so that a failed one is repeated after 30 seconds and not in the next
  // second.
  nextFinalFetch_ = Clock::RealTime() + kFinalFetchSeconds;
  fetchingFinal_ = Tasks::Start(this, FetchFinalStandings(week->activityId));
}

template <class Week> Task<> WeeklyEvent<Week>::FetchFinalStandings(std::string activityId) {
  const bool isFetched = co_await ForceUpdate(activityId);
  // The reply has set the clock: a phone whose calendar ran ahead finds that the week isn't over.
  auto* week = GetFirstWeekCanGetReward();
  // The wait may also have let another week become the first one, to which this reply doesn't
  // belong.
  if (!isFetched || !week || week->activityId != activityId) co_return;
  week->leaderBoardStorage.isUpdateFinalData = true;
  onChanged();

  // Whoever has the window open already sees the final standings there and needs no offer.
  hasOfferedRank_ = UIManager::Instance().GetOpenedWindowByPath(Info().leaderboard) != nullptr;
  auto offer = [this] {
    // Everything is asked again here, since the offer may have to wait for its turn while the
    // player collects the rank or goes elsewhere.
    if (CanCollect() && !hasOfferedRank_ && IsAtHomeOrOnBoard()) OpenLeaderboard();
  };
  AutoPopUIManager::Instance().PopCustomUI({this, offer}, {Info().leaderboard, UINameConst::UIPopupReward});
}

template <class Week> Task<> WeeklyEvent<Week>::Collect(Callback<void()> shown) {
  std::optional<Spinner> spinner(std::in_place, kQuitWaitSeconds);
  // The board is left before anything is paid. If the reply is lost, the record is unchanged and
  // the player can tap again.
  const bool hasLeft = co_await LeaderBoardModel::RequestByLogout(std::string(board_.type));
  spinner.reset();
  // The wait may have changed the week's end or its record, so the right to collect is checked
  // once more.
  if (!hasLeft || !CanCollect()) co_return;

  auto& week = *GetFirstWeekCanGetReward();
  auto& board = week.leaderBoardStorage;
  const int rank = PlayersOf(week)->MyRank();
  const auto rewards = GetRewardsByRank(ReadRewardRows(board.jsonRecoverCoinRewardConfig), rank);
  // From here on CanCollect no longer finds this week, so its rank can't be paid twice.
  board.isFinish = true;
  if (!rewards.empty()) CommonRewardManager::Instance().PopCommonReward(rewards, board_.reason);

  GameBIManager::Instance().SendGameEvent(board_.gameEvent, board.leaderBoardId, std::to_string(rank),
                                          std::to_string(board.starCount));
  this->ReportItemIds(rewards, board_.itemEvent);
  // The rank and the record have been used by now. The standings go first, as they are found by
  // the record's id, and the release may then remove the record that week and board refer to.
  exchange_.Forget(week.activityId);
  this->ReleaseSettledRecords();
  shown();
}

// The methods are defined in this .cpp, so each type of week needs its instantiation here, or the
// program doesn't link.
template class WeeklyEvent<StorageCatSwimming>;
template class WeeklyEvent<StorageConchMusic>;
