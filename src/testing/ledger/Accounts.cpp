/*
 * Works out from the save and the config tables which prizes the player has earned and which are
 * still to be paid. A function per account reads its feature's record and fills a Statement, and
 * the table at the end ties it to a name and to the reasons under which it is paid. The ledger
 * calls these functions again and again, books the goods of a key when it first meets it, and
 * takes off what is granted. So a key must stay the same from call to call, and a prize must not
 * be stated before its goods are final.
 */
#include "testing/ledger/Accounts.h"

#include "activity/battlepass/BattlePassEdition.h"
#include "activity/battlepass/BattlePassUtils.h"
#include "activity/cards/CardBookModel.h"
#include "activity/catswimming/CatSwimmingModel.h"
#include "activity/coincollect/CoinCollectModel.h"
#include "activity/coincompetition/CoinCompetitionModel.h"
#include "activity/conchmusic/ConchMusicModel.h"
#include "activity/fishpond/FishPondCleanupModel.h"
#include "activity/gifts/GiftChainModel.h"
#include "activity/gifts/GiftTables.h"
#include "activity/kit/LooseGifts.h"
#include "activity/orderevents/LimitOrderLineModel.h"
#include "activity/shootmouse/ShootMouseModel.h"
#include "activity/treasurehunt/TreasureHuntModel.h"
#include "activity/watermelon/SummerWatermelonModel.h"
#include "config/ad/AdConfigHandle.h"
#include "daily/DailyBonusModel.h"
#include "decoration/DaysManager.h"
#include "decoration/DecoNode.h"
#include "decoration/DecorationConfigManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/level/ExperenceModel.h"
#include "engine/core/ServerClock.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

// An owed prize stands in both lists, and Owe has to copy the goods before they are moved away.
// The ledger adds what is earned and subtracts what is owed: 5 coins that wait give 5 - 5 = 0, so
// nothing seems lost. Once they are granted, the record must stop owing them.
void Statement::Earn(std::string key, std::vector<ResData> goods, bool isOwed) {
  if (isOwed) Owe(goods);
  earned.push_back({std::move(key), std::move(goods)});
}

namespace {

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

std::string Key(const std::string& whole, const std::string& part, int number = 0) {
  return whole + " " + part + " " + std::to_string(number);
}

// Books each level that the score has reached, collected or not; callers whose rewards wait for a
// tap add those through Owe. A score that reaches level 2 gives "run level 1" and "run level 2".
template <class Row> void Climb(Statement& account, const std::string& run, const ScoreLadder<Row>& ladder, int score) {
  // An empty ladder means that the tables haven't come. The |= keeps that finding when a later run
  // is looked at.
  account.isUnknown |= ladder.Top() == 0;
  for (int level = 1; level <= ladder.LevelAt(score); ++level)
    account.Earn(Key(run, "level", level), ladder.RewardsAt(level));
}

// --- The village ---

void Levels(Statement& account) {
  // The present level isn't left yet: a player on level 4 has earned the rewards of 1, 2 and 3.
  for (int level = 1; level < Home().level; ++level)
    account.Earn(std::to_string(level), ExperenceModel::Instance().RewardsForLeaving(level));
}

void Repairs(Statement& account) {
  auto& rows = DecorationConfigManager::Instance().NodesList;
  for (auto& world : StorageManager::Instance().GetStorage<StorageDecoration>().worldMap)
    for (auto& area : world.second->areasData)
      for (auto& stage : area.second->stagesData)
        for (auto& [id, node] : stage.second->nodesData)
          if (node->status == DecoNode::Finish)
            account.Earn(std::to_string(id), RewardsOf(rows.Get(id).RewardId, rows.Get(id).RewardNumber));
}

// The next day counts as owed, since the tables tell only of that one.
void DailyBonus(Statement& account) {
  // The saved day picks the table row, but the running total makes the key. Should the same row
  // come up again, it is still a new prize. After a claim the total moves on, and the next call
  // states the following day.
  const int total = DailyBonusModel::Instance().TotalDays() + 1;
  if (auto* day = AdConfigHandle::GetDailyBonus(Home().dailyBonus.alreadyClaimDailyBonusDay + 1))
    account.Earn(Key("bonus", "day", total), RewardsOf(day->ItemId, day->ItemNum), /*isOwed=*/true);
  if (auto* chest = DailyBonusModel::GetDailyBonusChest(total))
    account.Earn(Key("bonus", "chest", total), RewardsOf(chest->ItemId, chest->ItemNum), /*isOwed=*/true);
}

void MailAndCoupons(Statement& account) {
  for (auto& [key, note] : StorageManager::Instance().GetStorage<StorageCommon>().extensions) {
    const bool isGift = key.starts_with("mail:") || key.starts_with("coupon:");
    if (isGift && note == "paid") account.Earn(key, kGiftOfALetter);
  }
}

// The days of the village, the tasks of the coin rush and the hunt's treasure are paid without a reason.
void Unnamed(Statement& account) {
  // A day that is over gives the steps 1 to NodeNumber - 1, the current one those up to DayStep,
  // and later ones none. With DayNum 2 and NodeNumber 5, days 0 and 1 give steps 1 to 4 each.
  auto& days = DaysManager::Instance();
  for (int day = 0; auto& row : DaysManager::DaysConfigs()) {
    const int lastStep = day < days.DayNum() ? row.NodeNumber - 1 : days.DayStep();
    for (int step = 1; day <= days.DayNum() && step <= lastStep; ++step)
      account.Earn(Key(std::to_string(day), "step", step), DaysManager::GetDayStepRewardByIndex(row, step));
    ++day;
  }
  for (auto& [run, record] : Home().coinCollect)
    for (auto& task : CoinCollectModel::Instance().TaskRows())
      if (record->alreadyCollectLevels.Contains(task.Id)) account.Earn(Key(run, "task", task.Id), RewardsOf(task));
  if (auto& hunt = Home().treasureHunt; hunt.isFinish)
    account.Earn(Key(hunt.activityId, "treasure"), TreasureHuntModel::Instance().FinalRewards());
}

// --- Live events ---

void CoinRush(Statement& account) {
  auto& rush = CoinCollectModel::Instance();
  account.isUnknown = rush.TaskRows().empty();
  // Without this return, a run with no collected task would match the empty table, 0 == 0, and be
  // booked as finished.
  if (account.isUnknown) return;
  for (auto& [run, record] : Home().coinCollect) {
    if (record->alreadyCollectLevels.size() == rush.TaskRows().size()) account.Earn(run, rush.FinialRewards());
    account.Owe(RewardBook::Read(record->unCollectRewards));
  }
}

void Competition(Statement& account) {
  for (auto& [run, record] : Home().coinCompetition) {
    // The score says what was earned, and unCollectRewards what of it still waits. Both are
    // needed, or a reached level that nobody has collected would look lost.
    Climb(account, run, ScoreLadder(CoinCompetitionModel::Instance().Levels()), record->totalScore);
    account.Owe(RewardBook::Read(record->unCollectRewards));
  }
}

void Swimming(Statement& account) {
  for (auto& [run, week] : Home().catSwimming) {
    Climb(account, run, CatSwimmingModel::Instance().Levels(), week->totalScore);
    account.Owe(RewardBook::Read(week->unCollectRewards));
  }
}

void SwimmingRank(Statement& account) {
  const auto standings = CatSwimmingModel::Instance().GetStandings();
  // The end time is the key, so a later ranking is a new prize. It is stated only while it can be
  // collected, and the ledger's memory of the key carries it after that.
  for (auto& player : standings.players)
    if (standings.canCollect && player.avatar.IsMe) account.Earn(std::to_string(standings.endTime), player.rewards);
  for (auto& [run, week] : Home().catSwimming)
    account.owesTheRest |= week->leaderBoardStorage.isUpdateFinalData && !week->leaderBoardStorage.isFinish;
}

// Both pay as orders do, but name no order.
void ConchMusicAndBottlePost(Statement& account) {
  // Nothing is stated as owed here, so a stage that is reached must be paid before the ledger's
  // next audit.
  for (auto& [run, week] : Home().conchMusic)
    Climb(account, run, ConchMusicModel::Instance().Stages(), week->totalScore);
  auto& post = Home().limitOrderLine;
  auto* line = LimitOrderLineModel::Instance().GetGroupConfig();
  if (line && post.completeNum >= std::ssize(line->OrderIds))
    account.Earn(post.activityId, RewardsOf(line->RewardIds, line->RewardNums));
}

void Hunt(Statement& account) {
  auto& hunt = Home().treasureHunt;
  for (int level = 0; auto& row : TreasureHuntConfigManager::Instance().TreasureHuntLevelConfigList) {
    const auto key = Key(hunt.activityId, "level", level);
    // Levels count from 0: with hunt.level 2, the finish rewards of 0 and 1 are earned.
    if (level < hunt.level) account.Earn(key, RewardsOf(row.FinishReward, row.FinishRewardCount));
    // The finds belong to the current level alone, and are indices into its row. Those of earlier
    // levels aren't stated again, so the ledger must have entered them while that level was being
    // played. A key reads "run level 2 find 4".
    if (level == hunt.level)
      for (int find : hunt.randomReward)
        account.Earn(Key(key, "find", find), {{row.RandomReward[find], row.RandomRewardCount[find]}});
    ++level;
  }
}

void Pond(Statement& account) {
  using Model = FishPondCleanupModel;
  auto& tables = FishPondCleanupConfigManager::Instance();
  for (auto& [run, pond] : Home().fishPondCleanup)
    for (auto& row : tables.FishPondCleanupConfigList) {
      // The record may hold fewer boards than the table has levels.
      if (row.Level >= std::ssize(pond->boards)) continue;
      auto& board = *pond->boards[row.Level];
      const auto key = Key(run, "board", row.Level);
      // Earns the goods only if the whole run of cells is cleared: first, first + step and so on.
      // The three numbers go into the key, which keeps a row, a column and a single cell from the
      // same corner apart.
      const auto earnLine = [&](int first, int step, int cells, const std::vector<ResData>& goods) {
        for (int i = 0; i < cells; ++i)
          if (!Model::IsCleared(board, first + i * step)) return;
        account.Earn(Format("{0} cells {1} {2} {3}", {key, first, step, cells}), goods);
      };
      for (auto& cell : tables.FishPondCleanupBoardList)
        if (cell.Level == row.Level) earnLine(cell.Index, 1, 1, RewardsOf(cell.UnlockReward, cell.UnlockRewardCount));
      const auto ofALine = RewardsOf(row.RowReward, row.RowRewardCount);
      const auto ofADiagonal = RewardsOf(row.DiagonalsReward, row.DiagonalsRewardCount);
      for (int i = 0; i < Model::kSide; ++i) {
        // A column starts at i and steps by the side, while a row starts at i times the side and
        // steps by 1.
        earnLine(i, Model::kSide, Model::kSide, ofALine);
        earnLine(i * Model::kSide, 1, Model::kSide, ofALine);
      }
      // On a side of 5, the first diagonal is 0, 6, 12, 18, 24 and the second 4, 8, 12, 16, 20.
      earnLine(0, Model::kSide + 1, Model::kSide, ofADiagonal);
      earnLine(Model::kSide - 1, Model::kSide - 1, Model::kSide, ofADiagonal);
      earnLine(0, 1, Model::kCells, RewardsOf(row.FullReward, row.FullRewardCount));
    }
}

void Mice(Statement& account) {
  auto& mice = ShootMouseModel::Instance();
  // Slots count from 1 and prizes from 0. The round is in the key, since the same slot can be
  // claimed again in another round.
  for (int slot : mice.Saved().claimedItem)
    account.Earn(Key(Key(mice.ActivityId(), "round", mice.Round()), "mouse", slot), {mice.Prizes().at(slot - 1)});
}

void Watermelon(Statement& account) {
  auto& melons = SummerWatermelonModel::Instance();
  auto& firstTimes = SummerWatermelonThreeConfigManager::Instance().SummerWatermelonThreeFirstTimeRewardConfigList;
  for (auto& [run, record] : Home().summerWatermelon3) {
    for (auto& row : firstTimes) {
      if (record->claimedFirstRwards.Contains(row.Id)) account.Earn(Key(run, "first", row.Id), RewardsOf(row));
      // The gallery doesn't tell one run from another, so its awards count only for the run that
      // the model holds now.
      if (&*record == &melons.Saved() && MergeManager::Instance().IsItemGetGalleryAwards(row.Id))
        account.Earn(Key(run, "book", row.Id), {{row.UnlockRewardId, row.UnlockRewardNum}});
    }
    if (record->haveCliamMainReward) account.Earn(Key(run, "melons"), melons.LineRewards(MelonLine::Main));
    if (record->haveCliamSecondReward) account.Earn(Key(run, "treats"), melons.LineRewards(MelonLine::Second));
    if (record->haveCliamAllReward) account.Earn(Key(run, "all"), melons.BookRewards());

    account.isUnknown = ServerClock::LastServerMs() == 0;
    const bool isTold = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupSummerWatermelonThreeEnd);
    // Leftovers may not be stated before the end: the ledger would remember the key with the goods
    // of that moment, and miss those that come later. While the end window is open the running
    // clock decides, otherwise the last time that the server told.
    if ((isTold ? Clock::ServerMs() : ServerClock::LastServerMs()) < record->activityEndTime) continue;
    auto leftovers = RewardBook::Read(record->unCollectRewards);
    for (int item : record->unSetRewards) leftovers.push_back({item, 1});
    std::erase_if(leftovers, [&ended = *record](auto& item) {
      return ended.mergeItems.Contains(item.id) || ended.noRecycleItems.Contains(item.id);
    });
    for (auto& item : leftovers) {
      // Experience items stay as they are. Others become what one of them is worth, times their
      // count: 3 items worth 5 coins each make 15 coins.
      if (MergeConfigManager::Instance().GetItemConfig(item.id)->Type == MergeItemType::exp) continue;
      const auto each = FlyGameObjectManager::MergeToResource({item.id, 1});
      item = {each.id, each.count * item.count};
    }
    // These join after the conversion, so they count just as the model gives them.
    std::ranges::copy(melons.LooseGift(*record), std::back_inserter(leftovers));
    account.Earn(Key(run, "leftovers"), leftovers, /*isOwed=*/true);
  }
}

// It follows the parcel that was paid. Its melons wait for the event's board. One that nobody has fetched is among the
// watermelon's leftovers.
void MelonGift(Statement& account) {
  auto& packages = SummerWatermelonThreeConfigManager::Instance().SummerWatermelonThreePackageConfigList;
  account.isUnknown = packages.empty();
  for (auto& [run, record] : Home().summerWatermelon3) {
    const bool isTaken = record->giftStatus == static_cast<int>(SummerWatermelonModel::GiftStatus::Finish);
    // The check for empty tables also guards packages[0] below, which stands in when no row has
    // the run's group.
    if (!isTaken || record->isShowEnd || account.isUnknown) continue;
    auto* own = packages.First([&group = record->group](auto& row) { return row.Group == group; });
    auto goods = (own ? *own : packages[0]).FreeGoods();
    std::erase_if(goods, [](auto& good) { return SummerWatermelonModel::Instance().IsOfLine(good.id); });
    account.Earn(run, goods);
  }
}

void CityRace(Statement& account) {
  for (auto& [run, week] : Home().cityRacing)
    for (auto& [number, round] : week->cityRacingRoundList)
      if (!round->unCollectRewards.empty())
        account.Earn(Key(run, "round", number), RewardBook::Read(round->unCollectRewards), /*isOwed=*/true);
}

// Tasks that still wait at the end are lost, and so count only once they are points.
void Passes(Statement& account) {
  using namespace BattlePassUtils;
  for (auto& edition : BattlePassEditions())
    for (auto& [run, pass] : Home().*edition.records) {
      for (auto& level : pass->reward) {
        if (pass->activityScore < level->unlockScore) continue;
        account.Earn(Key(run, "free", level->id), RewardsOf(*level, Line::Free), !level->isNormalGet);
        // A purchase also opens the bought line of levels reached before it. With a score of 120
        // and levels at 50, 100 and 150, that makes two free and two bought prizes.
        if (pass->isPurchase)
          account.Earn(Key(run, "bought", level->id), RewardsOf(*level, Line::Buyers), !level->isPurchaseGet);
      }
      // Boxes below loopRewardCollectTimes are paid, and the ready ones after them are owed. With
      // 2 collected and 1 ready, boxes 0 and 1 are paid and box 2 waits.
      for (int box = 0; box < pass->loopRewardCollectTimes + BoxesReady(*pass); ++box)
        account.Earn(Key(run, "box", box), BoxNumber(*pass, box), box >= pass->loopRewardCollectTimes);
    }
}

void Album(Statement& account) {
  for (auto theme : CardBookModel::Instance().Themes()) {
    for (auto book : theme.CardBookStateList())
      if (book.CollectCardItemCount() == book.MaxCardItemCount())
        account.Earn(Key("album", "book", book.Id()), book.CompletedReward(), !book.IsCompleted());
    if (theme.CollectCardBookCount() == theme.MaxCardBookCount())
      account.Earn(Key("album", "theme", theme.Id()), theme.CompletedReward(), !theme.IsCompleted());
  }
}

// Of both chains the free packs. Those that cost money are wares. What came with one of these is owed until it is
// fetched or paid after the end.
void EarnFreePacks(Statement& account, const ActivityEntityBase& event, const GiftChainTables& tables,
                   const StorageDictionary<std::string, int>& groups,
                   const StorageDictionary<std::string, int>& indices) {
  const LooseGifts gifts(event.Guid());
  for (auto& [run, index] : indices) {
    auto* chain = tables.ChainOf(groups.Get(run));
    account.isUnknown |= !chain;
    // The gifts go by the bare run, so the prefix of the storage key is cut off. With index 3 and
    // one loose pack, positions 0 to 2 were taken and 3 is owed. Packs that cost money take up a
    // position too, but earn nothing.
    const int known = index + gifts.PacksOf(run.substr(event.StorageKeyOf("").size()));
    for (int position = 0; chain && position < known; ++position)
      if (auto* pack = chain->At(position); pack && pack->IsFree())
        account.Earn(Key(run, "pack", position), pack->Goods(), /*isOwed=*/position >= index);
  }
}

void LongChain(Statement& account) {
  auto& record = Home().giftBagLink;
  // Groups come before indices. Both dictionaries have the same type, so the compiler won't notice
  // if they are swapped.
  EarnFreePacks(account, GiftBagLinkModel::Instance(), GiftBagLinkConfigManager::Instance(), record.giftBagLinkIds,
                record.giftBagLinkiIndexs);
}

void ShortChain(Statement& account) {
  auto& record = Home().giftBagSendOne;
  EarnFreePacks(account, GiftBagSendOneModel::Instance(), GiftBagSendOneConfigManager::Instance(),
                record.giftBagSendOneIds, record.giftBagSendOneiIndexs);
}

}  // namespace

const std::vector<Account>& Accounts() {
  using enum ItemChangeReason;
  // The names are part of the lines that the ledger keeps in the save, so a renamed account loses
  // its old entries. A reason belongs in one row only, because the ledger takes the first that has
  // it. MainTaskReward is the special case: with an order named in data1 it goes to the ledger's
  // own orders account.
  static const std::vector<Account> accounts{
      {"levels", {LevelUp}, &Levels},
      {"repairs", {DecorateReward}, &Repairs},
      {"daily bonus", {SignInDailyGet, SignInDailyChestGet}, &DailyBonus},
      {"mail and coupons", {EmailRead}, &MailAndCoupons},
      {"days, rush tasks and treasure", {Debug}, &Unnamed},
      {"coin rush", {CoinrushMission}, &CoinRush},
      {"coin competition", {MissionNormal, MissionChallenge}, &Competition},
      {"swimming", {MonkeyReward}, &Swimming},
      {"swimming rank", {ClimbTreeLeaderBoardGet}, &SwimmingRank},
      {"conch music and bottle post", {MainTaskReward}, &ConchMusicAndBottlePost},
      {"treasure hunt", {TreasureHuntGet}, &Hunt},
      {"pond", {GarageCleanGet}, &Pond},
      {"shoot mouse", {ButterFlyGet}, &Mice},
      {"watermelon", {SummerTwoGet}, &Watermelon},
      {"melon gift", {MergeactPackageSuccess}, &MelonGift},
      {"city race", {CityexpressGet}, &CityRace},
      {"passes", {Bp1, Bp2, BpEnd}, &Passes},
      {"album", {GetGallery}, &Album},
      {"gift chain", {GiftBagLinkGet}, &LongChain},
      {"one and one", {GiftBagSendOneGet}, &ShortChain}};
  return accounts;
}
