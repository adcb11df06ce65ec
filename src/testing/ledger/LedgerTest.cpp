// A random player plays everything against the local server and its rota, while all goes wrong that can.
// src/testing/README.md tells of long runs.

#include <deque>
#include <filesystem>

#include "activity/battlepass/BattlePassModel.h"
#include "activity/catswimming/CatSwimmingModel.h"
#include "activity/coincollect/CoinCollectModel.h"
#include "activity/fishpond/FishPondCleanupModel.h"
#include "app/MyMain.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/level/ExperenceModel.h"
#include "engine/core/Random.h"
#include "engine/io/Preferences.h"
#include "framework/events/QueuedEvents.h"
#include "merge/MergeManager.h"
#include "orders/BaseOrderManager.h"
#include "platform/DeepLinks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "store/pretend/PretendStore.h"
#include "testing/DiligentPlayer.h"
#include "testing/FingerPlayer.h"
#include "testing/OnlineTest.h"
#include "testing/ledger/Ledger.h"
#include "ui/UIManager.h"
#include "ui/guide/StoryHooks.h"

namespace {

// Unix times and spans here are in seconds. The clock calls take milliseconds, which is why they
// multiply by 1000.
constexpr std::int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr std::int64_t kRotaBegins = 1767571200 + 4 * 28 * kDay;
constexpr int kLevel = 15;  // all features are open
constexpr int kFirstGuideOfAnEvent = 450;
constexpr double kMostSecondsDeaf = 45;  // longer than any spinner
constexpr int kMostTurnsInWindows = 1500;
constexpr double kLongSecondsDeaf = 3;
constexpr int kManyTurnsInWindows = 200;
// OnLog looks for these as exact, case-sensitive pieces of a line, so each has to be spelled just
// as it is logged, slips included.
constexpr std::array kWordsOfTheNetwork{
    "request timeout",  "HttpTimeoutError",  "NetworkError", "no network",
    "TokenExpireError", "token has expired", "not login",    "timeout wating for login lock"};
constexpr int kMostWritesToLive = 12;
constexpr int kTurnsBetweenFirstMishaps = 90;            // so that a short run meets each
constexpr auto kGift = ItemChangeReason::CreateProfile;  // no account has it

// Only a variable that isn't set gives the usual value. One that is set but holds no number gives
// 0, as atoi does.
int Setting(const char* name, int usual) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : usual;
}

// The fixture grows a player up, then lets Play mix his turns with mishaps until the ledger or an
// expectation fails. A death while writing takes two steps: OnWrite keeps the disk and a copy of
// the ledger at that moment, and Die later puts the copy back and kills the game. Seed has to be
// declared before dice_ and player_, which are initialised from it.
class Books : public OnlineTest {
 protected:
  const int seed = Setting("LEDGER_SEED", 1), turns = Setting("LEDGER_TURNS", 1000), day = Setting("LEDGER_DAY", 11);
  Ledger ledger;
  std::map<std::string, int> mishaps;
  std::set<std::string> errors;

  Books() {
    // The run enters letters and coupons of its own, so it works on a copy of the staff's folder.
    // The mails in it are dropped.
    std::filesystem::copy(SOURCE_FOLDER "/../server/staff", server.Folder(), std::filesystem::copy_options::recursive);
    std::filesystem::remove_all(server.Folder() + "/mails");
    Random::Seed(static_cast<std::uint64_t>(seed));
    UseStandIns();
    GrowUp();
    auto& home = StorageManager::Instance().GetStorage<StorageHome>();
    // Guides from kFirstGuideOfAnEvent on stay open, so that the player still meets them.
    for (auto* step : GlobalConfigManager::Instance().GetGuides())
      if (step->Id < kFirstGuideOfAnEvent) home.guideFinished.Set(step->Id, step->Id);
    for (auto& story : GlobalConfigManager::Instance().StoryList)
      if (!IsStoryFinished(story.Id)) home.dialogData.finishedId.Add(story.Id);
    // This has to follow the growing up, so that all he gained there is his opening balance and
    // not something the accounts must explain.
    ledger.Open();
    End();
    // Day 1 is the day on which the rota begins, so the usual day 11 starts the play 10 days and
    // 10 hours after kRotaBegins.
    Clock::SetUtcMs((kRotaBegins + (day - 1) * kDay + 10 * kHour) * 1000);
    FindTheNetwork();
    Books::Start();
    GoIn();
    // This comes last, so errors logged while he grew up don't count. The earlier listener is
    // kept, for OnLog passes each line on to it and the destructor puts it back.
    olderListener_ = Log::Listen([this](Log::Level level, const std::string& line) { OnLog(level, line); });
    Preferences::onWrite = {this, &Books::OnWrite};
  }
  // Both hooks point at this object, and the base classes are destroyed after it. They have to be
  // off by then, or a late write or log line would reach members that are gone.
  ~Books() override {
    Preferences::onWrite = {};
    Log::Listen(olderListener_);
  }

  // The player finds his own way in, and meets popups and the events' steps of the tutorial.
  void Start() override {
    StartGame();
    ledger.Watch();
    deafSince_ = 0;
  }

  void Play() {
    for (int turn = 0; turn < turns && IsSound(); ++turn) {
      const bool hasPlayed = TakeATurn(player_) == FingerPlayer::Played;
      // A death noted in the middle of the turn is carried out here. If a fault has come up, he
      // doesn't die, because Die would replace the ledger and the fault would be lost with it.
      if (ledgerAtDeath_ && IsSound())
        Die();
      else if (hasPlayed)
        Help();
      // GetAnotherSave brings this one back later. It is taken only while no event is queued.
      if (turn % 100 == 0 && !QueuedEvents::Any()) olderSave_ = StorageManager::Instance().ToJson();
      // It would also hide from TakeATurn's limits the very blockage they are there to catch.
      if (deafSince_ > kLongSecondsDeaf || turnsInWindows_ > kManyTurnsInWindows) continue;  // a restart would free him
      for (int atTheLatest = 0; auto& mishap : kMishaps) {
        // The n-th mishap of the list happens at turn 90 * n whatever the dice say: "absences",
        // the third, at turn 270, though its chance is 1 in 500. The dice are rolled first in
        // either case.
        atTheLatest += kTurnsBetweenFirstMishaps;
        if (Roll(mishap.oneIn) > 0 && turn != atTheLatest) continue;
        // It is counted before it happens, because GetALetter and OpenALink make their file names
        // from the count. The first letter is therefore mails/1.json.
        ++mishaps[mishap.name];
        Note(mishap.name);
        (this->*mishap.happen)();
      }
    }
  }

  // Weeks later, with a network and the right time, all that was paid for or watched has to arrive.
  void CalmDown() {
    // A death still to come is called off, but one that OnWrite has already noted must be carried
    // out: the disk was kept and the server put out of reach at that moment, and only Die undoes
    // that.
    writesToLive_ = 0;
    if (ledgerAtDeath_) Die();
    Device::Get().reachability = Reachability::Local;
    SetPhoneAhead(0);
    End();
    Trial::Skip(10 * kDay);
    Start();
    // He plays with the default options, unlike player_, and no mishaps are rolled. If the turns
    // run out with something still owed, the test's own expectations report it.
    FingerPlayer thrifty;
    for (int turn = 0; turn < kMostTurnsInWindows && IsSound(); ++turn) {
      const bool isFree = TakeATurn(thrifty) == FingerPlayer::Played;
      if (isFree && ledger.Undelivered() == 0 && ledger.UnpaidVideos() == 0) return;
    }
  }

  bool IsSound() const { return ledger.Faults().empty() && !HasFailure(); }
  std::string LastDeeds() const {
    std::string text;
    for (auto& deed : deeds_) text += deed + "\n";
    return text;
  }

 private:
  // In the month before, without a server.
  void GrowUp() {
    // The server's clock is set along with the phone's, so the two agree from the start.
    // Trial::Start is called rather than Books::Start, so the ledger doesn't watch yet.
    Clock::SetUtcMs((kRotaBegins - 28 * kDay) * 1000);
    Clock::SetServerMs(Clock::UtcMs());
    LoseTheNetwork();
    Trial::Start();
    UIManager::Instance().ClearAllWindows();
    for (DiligentPlayer player; ExperenceModel::Instance().GetLevel() < kLevel;) player.Move();
  }

  // No error may be logged but those of the network.
  void OnLog(Log::Level level, const std::string& line) {
    const auto has = [&](const char* word) { return line.find(word) != line.npos; };
    const bool isOfNetwork = std::ranges::any_of(kWordsOfTheNetwork, has);
    // Errors are gathered in a set, so a line that repeats is reported once. The test looks at
    // them only at its end.
    if (level == Log::Errors && !isOfNetwork) errors.insert(line);
    olderListener_(level, line);
  }

  // From 0 to sides - 1, and sides must be above 0. The standard fixes the numbers of mt19937 but
  // not those of its distributions, so the plain remainder gives the same rolls with any library.
  int Roll(int sides) { return static_cast<int>(dice_() % static_cast<unsigned>(sides)); }
  template <class T> T OneOf(std::initializer_list<T> choices) {
    return choices.begin()[Roll(static_cast<int>(choices.size()))];
  }

  void Note(const std::string& deed) {
    constexpr std::size_t kRemembered = 40;
    // The remembered text begins with the day, so only its end is compared. A deed repeated in a
    // row is kept once, with the time of the first.
    if (!deeds_.empty() && deeds_.back().ends_with(deed)) return;
    // This goes by the server's time, so a phone with a wrong clock doesn't upset the dates. Day
    // 11 at 10:00 is written as 11.4167.
    const double rotaDay = (static_cast<double>(Clock::UtcMs() + server.aheadMs) / 1000 - kRotaBegins) / kDay + 1;
    deeds_.push_back(Format("day {0:F4}: {1}", {rotaDay, deed}));
    if (deeds_.size() > kRemembered) deeds_.pop_front();
  }

  // A deed, and any number of frames: what goes wrong next comes in the middle of whatever that deed has begun.
  FingerPlayer::Outcome TakeATurn(FingerPlayer& player) {
    const auto* window = FingerPlayer::WindowInTheWay();
    Note(window ? window->WindowName() : "no window");
    const auto outcome = player.Act();
    // From 0 to 23 frames. With 0 the next deed follows at once.
    const double seconds = Roll(24) * Pointer::kFrame;
    Pass(seconds);

    // Despite its name this is a length in seconds, not a moment. It is looked at once a turn,
    // after the frames have passed, and a single look without a block sets it back to 0.
    deafSince_ = InputBlock::Any() ? deafSince_ + seconds : 0;
    turnsInWindows_ = outcome == FingerPlayer::Played || outcome == FingerPlayer::Idle ? 0 : turnsInWindows_ + 1;
    // A failed expectation doesn't throw. It makes IsSound false, and that ends the loops of Play
    // and CalmDown.
    EXPECT_LT(deafSince_, kMostSecondsDeaf) << "touches don't come back";
    EXPECT_LT(turnsInWindows_, kMostTurnsInWindows) << "the player doesn't get back to the game";
    return outcome;
  }

  // So that a few minutes of play get as far in the events as a day's would.
  void Help() {
    auto& wallet = UserData::Instance();
    for (int id : {ResourceId::Energy, ResourceId::Diamond})
      if (wallet.GetRes(id) < 20) wallet.AddRes(id, 100, kGift);
    auto& orders = BaseOrderManager::Instance();
    const auto give = [](int item) {
      auto& boards = MergeManager::Instance();
      // On a full board the item is simply not given.
      if (const int cell = boards.FindEmptyGrid(0, MergeBoardEnum::Main); cell >= 0 && item > 0)
        boards.SetNewBoardItem(cell, item, MergeItemStatus::open, RefreshItemSource::product, MergeBoardEnum::Main);
    };
    if (const auto open = orders.CurrentOrders(); Roll(8) == 0 && !open.empty())
      for (auto& need : orders.Progress(*open[static_cast<std::size_t>(Roll(static_cast<int>(open.size())))]).needs)
        if (!need.IsMet()) give(need.id);
    MakeRoom();
    auto& pond = FishPondCleanupModel::Instance();
    // Three rolls in four fall past the last cell, so IsPlayable has to refuse those. That keeps
    // this help to a quarter of the turns at most.
    if (const int cell = Roll(4 * pond.kCells); pond.IsPlayable(cell)) give(pond.ItemOf(pond.GetBoard(), cell));
    if (Roll(300) == 0) UIManager::Instance().OpenWindow(UINameConst::UIDailyRV);  // no red point leads there
    if (Roll(60) == 0) BuyAnything();
    if (Roll(60) > 0) return;
    wallet.AddRes(OneOf<int>({ResourceId::Hammer, ResourceId::CardPackageFreeLevel5}), 2, kGift);
    wallet.AddRes(ResourceId::Coin, 200, kGift);
    if (Roll(10) == 0)
      wallet.AddRes(
          OneOf({ResourceId::ExtraOrderRewardCouponCoin2Free_30, ResourceId::ExtraOrderRewardCouponCoin1_5Pay_30}), 1,
          kGift);
    if (auto& rush = CoinCollectModel::Instance(); rush.IsListening()) {
      // The event is told of these amounts directly. The wallet got only the 200 coins above and
      // spent no energy.
      rush.OnGained(ResourceId::Coin, 1000);
      rush.OnSpent(ResourceId::Energy, 400);
    }
    for (auto& edition : BattlePassEditions()) BattlePassModel::Of(edition).AddScore(60);
    if (auto& swimming = CatSwimmingModel::Instance(); swimming.IsListening()) swimming.AddScore(100);
  }

  // Most offers come too seldom. He finds the passes and the pig by himself, which sell only at times.
  void BuyAnything() {
    using enum ShopProductType;
    auto& products = GlobalConfigManager::Instance().ShopList;
    auto& product = products[static_cast<std::size_t>(Roll(static_cast<int>(products.size())))];
    constexpr std::array kNotAlways{BattlePass, BattlePassII, BattlePassIII, PigBank};
    // A roll that lands on one of the four kinds buys nothing and isn't repeated.
    if (std::ranges::count(kNotAlways, product.ProductType) == 0) StoreHooks::Instance().purchase(product.Id, {});
  }

  // He has no use for tools, which would fill the board.
  void MakeRoom() {
    const BoardSense board(MergeBoardEnum::Main);
    auto& boards = MergeManager::Instance();
    const int cell = Roll(board.Cells());
    auto* item = board.OpenAt(cell);
    if (item && !item->Output && boards.GetLeftEmptyGridCount(MergeBoardEnum::Main) < 8) PutItem(cell, -1);
  }

  // --- What goes wrong ---

  void Die() {
    writesToLive_ = 0;  // he dies once
    // Without a copy this is a plain kill between turns, and the ledger stays as it is. The server
    // has to be within reach again before the game restarts.
    if (ledgerAtDeath_) ledger = *ledgerAtDeath_;
    ledgerAtDeath_.reset();
    server.isOutOfReach = false;
    Kill();
  }

  // In the middle of a frame, just before or just after one of the game's next writes.
  void DieWhileWriting() { writesToLive_ = 1 + Roll(kMostWritesToLive); }

  // What the game does from this death to the end of the turn never was: the disk and the ledger forget it, and the
  // server doesn't hear of it. Of a video's reward its network tells once, so the game may still write that down.
  void OnWrite(bool isDone) {
    // This is called before and after each write, and both calls count. With writesToLive_ at 1 he
    // dies just before the next write, at 2 just after it, and at 12 after the sixth. While a
    // video is unpaid the calls before a write are passed over, so he can then die only after one.
    const bool mustNoteAVideo = !isDone && ledger.UnpaidVideos() > 0;
    if (writesToLive_ == 0 || mustNoteAVideo) return;
    --writesToLive_;
    if (writesToLive_ > 0) return;
    KeepDisk();
    ledgerAtDeath_ = isDone ? ledger.AfterWrite() : ledger;
    server.isOutOfReach = true;
  }

  void StayAway() {
    const auto seconds = OneOf({5 * kMinute, kHour, 4 * kHour, 8 * kHour, 20 * kHour});
    if (Roll(3) == 0) {
      End();
      Trial::Skip(seconds);
      return Start();
    }
    Engine::Pause(true);
    Trial::Skip(seconds);
    Engine::Pause(false);
  }

  // Events end and days change at midnight.
  void PlayUntilMidnight() {
    // The midnight meant is the server's. He is brought to between 5 and 44 seconds before it. If
    // less time is left than that, the difference is below 0 and nothing is skipped.
    const auto now = (Clock::UtcMs() + server.aheadMs) / 1000;
    Engine::Pause(true);
    Trial::Skip(std::max<std::int64_t>(0, kDay - now % kDay - 5 - Roll(40)));
    Engine::Pause(false);
  }

  void SetPhoneAhead(std::int64_t seconds) {
    // The phone's time plus aheadMs is the true time, and this keeps the sum. For an hour ahead
    // the phone gains 3,600,000 ms and aheadMs becomes -3,600,000. Calls don't add up, since each
    // starts from the true time; 0 puts the phone right.
    Clock::SetUtcMs(Clock::UtcMs() + server.aheadMs + seconds * 1000);
    server.aheadMs = -seconds * 1000;
  }
  void ChangeTheClock() {
    // A clock that is wrong is put right first, so every second jump leads back.
    SetPhoneAhead(server.aheadMs != 0 ? 0
                                      : OneOf({-9 * kDay, -kDay, -kHour, kHour, kHour + 50 * kMinute, kDay, 9 * kDay}));
  }

  void LoseTheNetwork() { Device::Get().reachability = Reachability::None; }
  void FindTheNetwork() { Device::Get().reachability = Reachability::Local; }

  // Of any kind that the game has sent so far.
  void LoseAMessage() {
    // The names are kept for the whole run, while the server's list is emptied each time. A set is
    // sorted, so the same roll picks the same name.
    for (auto& request : server.Heard()) requests_.insert(request.name);
    server.Forget();
    if (requests_.empty()) return;
    auto& name = *std::next(requests_.begin(), Roll(static_cast<int>(requests_.size())));
    if (Roll(3) == 0)
      server.LoseRequests(name, 1 + Roll(2));
    else
      server.LoseReplies(name, 1 + Roll(2));
  }

  void GetAnotherSave() {
    auto& saves = StorageManager::Instance();
    if (olderSave_.empty() || !APIManager::Instance().HasNetwork()) return;
    // The old save poses as 1000 versions newer than the local one. The ledger's tallies must not
    // shrink with it: if the save replaced held 5 paid purchases and this one holds 3, 2 are given
    // up and the count stays 5.
    saves.OnServerProfileConfict({.json = olderSave_, .version = saves.LocalVersion() + 1000, .force = Roll(2) == 0});
  }

  void UpsetTheStore() {
    using enum PretendStore::Answer;
    auto& store = PretendStore::Current();
    // Pay stands there three times to get 3 chances in 7. The mood lasts until this mishap comes
    // again.
    store.answer = OneOf({Ask, Pay, Pay, Pay, Defer, Fail, Silence});
    store.tellsTwice = Roll(3) == 0;
    store.losesConfirms = Roll(4) == 0;
    store.holdsReports = Roll(6) == 0;
  }

  void GetALetter() {
    auto& gift = kGiftOfALetter;
    server.Enter(
        Format("mails/{0}.json", {mishaps["letters"]}),
        Format(R"({{"Rewards": [{{"RewardId": {0}, "RewardValue": {1}}}, {{"RewardId": {2}, "RewardValue": {3}}}],
                            "LocaleMailInfos": {{"en": {{"Title": "A letter", "Message": "With a gift"}}}}}})",
               {gift[0].id, gift[0].count, gift[1].id, gift[1].count}));
  }

  void OpenALink() {
    auto& gift = kGiftOfALetter;
    // The coupon has to be on the server before the link is opened, for the game may ask for it at
    // once.
    const auto id = Format("C{0}", {mishaps["links"]});
    server.Enter("coupons/" + id + ".json", Format(R"({{"Rewards": [{{"RewardType": "{0}", "RewardValue": {1}}},
                                         {{"RewardType": "{2}", "RewardValue": {3}}}]}})",
                                                   {gift[0].id, gift[0].count, gift[1].id, gift[1].count}));
    DeepLinks::Instance().Open("quillbarrow://open?route=coupon&couponId=" + id);
  }

  struct Mishap {
    std::string name;
    int oneIn;  // turns
    void (Books::*happen)();
  };
  // The order matters: a mishap's place sets the turn of its first sure appearance, and moving one
  // changes every later roll of a seed. "letters" and "links" are also the keys by which
  // GetALetter and OpenALink read their counts.
  inline static const std::vector<Mishap> kMishaps{{"kills", 250, &Books::Die},
                                                   {"kills while writing", 100, &Books::DieWhileWriting},
                                                   {"absences", 500, &Books::StayAway},
                                                   {"midnights", 2000, &Books::PlayUntilMidnight},
                                                   {"clock jumps", 600, &Books::ChangeTheClock},
                                                   {"networks lost", 900, &Books::LoseTheNetwork},
                                                   {"networks found", 150, &Books::FindTheNetwork},
                                                   {"messages lost", 40, &Books::LoseAMessage},
                                                   {"saves arrived", 700, &Books::GetAnotherSave},
                                                   {"moods of the store", 100, &Books::UpsetTheStore},
                                                   {"letters", 1000, &Books::GetALetter},
                                                   {"links", 1000, &Books::OpenALink}};

  // The test has dice of its own, apart from the game's Random, so that rolls made by the game
  // don't use up any of these.
  std::mt19937 dice_{static_cast<unsigned>(seed)};
  FingerPlayer player_{{.spends = true, .watchesVideos = true, .whims = 4, .seed = static_cast<unsigned>(seed)}};
  std::deque<std::string> deeds_;
  std::set<std::string> requests_;
  std::string olderSave_;
  Log::Sink olderListener_;
  double deafSince_ = 0;
  int turnsInWindows_ = 0;
  int writesToLive_ = 0;                 // 0: he dies otherwise, if at all
  std::optional<Ledger> ledgerAtDeath_;  // since a death while writing
};

TEST_F(Books, WhateverIsEarnedOrBoughtIsPaidOrOwedOnceAndTouchesComeBack) {
  Play();
  // After a fault he stops at once, so that the last deeds still show what led to it.
  if (IsSound()) CalmDown();
  EXPECT_EQ(ledger.Faults(), std::vector<std::string>());
  EXPECT_EQ(ledger.Undelivered(), 0);
  EXPECT_EQ(ledger.UnpaidVideos(), 0);
  EXPECT_EQ(errors, std::set<std::string>());
  // Without this a run in which hardly anything was earned would pass for having no faults.
  EXPECT_GT(ledger.Amounts().size(), 3) << "he has earned next to nothing";
  if (HasFailure()) ADD_FAILURE() << "seed " << seed << ", after:\n" << LastDeeds();
  for (auto& counts : {ledger.Amounts(), mishaps})
    for (auto& [name, count] : counts) RecordProperty(name, count);
}

}  // namespace
