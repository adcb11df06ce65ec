// Checks of the tables in force, which may have come from the server. Each logs a line when it begins, one for each id
// that points nowhere and for lists that should be of one length, and a line when it ends.

#include "app/UserData.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "debug/Rows.h"
#include "decoration/DaysManager.h"
#include "decoration/DecorationConfigManager.h"
#include "framework/DebugRows.h"
#include "framework/text/StringExtension.h"
#include "framework/text/StringUtils.h"

namespace {

using Column = ListColumn<int> MergeItem::*;

MergeConfigManager& MergeTables() { return MergeConfigManager::Instance(); }

// An id is good when it is a resource or has a row among the merge items.
bool Exists(int id) { return UserData::IsResource(id) || MergeTables().GetItemConfig(id); }

// Ids below 1 stand for nothing.
void CheckIds(int row, const std::vector<int>& ids, std::string_view complaint) {
  for (int id : ids)
    if (id >= 1 && !Exists(id)) Log::Error("tableId {0}{1}{2}", row, complaint, id);
}

// The title is logged before the check runs, so a check that breaks off can be told by its missing
// end line. Two lines with nothing between them mean that nothing was found.
void Section(std::string_view title, const Callback<void()>& check) {
  Log::Error("{0} 检测开始", title);  // "check begins"
  check();
  Log::Error("{0} 检测结束", title);  // "check ends"
}

// The column comes as a pointer to a member, so one loop serves both Output and TimeOutput.
void CheckOutputs(Column outputs) {
  for (auto& row : MergeTables().MergeItemList) CheckIds(row.Id, row.*outputs, " error ");
}

// Compares lengths only in rows where both columns are present: three outputs with two weights are
// logged, while outputs without a weight column are passed over.
void CheckWeights(Column outputs, Column weights, std::string_view complaint) {
  for (auto& row : MergeTables().MergeItemList)
    if (row.*outputs && row.*weights && (row.*outputs).size() != (row.*weights).size())
      Log::Error("tableId {0} error {1}", row.Id, complaint);
}

// The first board, what generators give and its weights, the same for timed ones, and the chains.
void CheckMergeTables() {
  Section("初始棋盘", [] {
    // The single id is wrapped in a list to go through CheckIds, which also lets a grid row with
    // item 0 pass.
    for (auto& row : MergeTables().BoardGridList) CheckIds(row.Id, {row.ItemId}, " error ");
  });
  Section("产出对象", [] { CheckOutputs(&MergeItem::Output); });
  Section("产出权重",
          [] { CheckWeights(&MergeItem::Output, &MergeItem::Power, "table.output.Length!=table.power.Length"); });
  Section("时间产出对象", [] { CheckOutputs(&MergeItem::TimeOutput); });
  Section("时间产出权重", [] {
    CheckWeights(&MergeItem::TimeOutput, &MergeItem::TimeOutputPower,
                 "table.timeOutput.Length!=table.timeOutputPower.Length");
  });
  Section("合成链", [] {
    // Two passes, so the complaints about outputs all come before those about the preset queues.
    for (auto& row : MergeTables().MergeLineList) CheckIds(row.Id, row.Output, "output error ");
    for (auto& row : MergeTables().MergeLineList) CheckIds(row.Id, row.PresetDropQueue, "presetDropQueue error ");
  });
}

// Tests ids with Exists directly, without the exemption that CheckIds makes for ids below 1.
// GemItem is the measure for the other two columns, so a row can log both a weight and a price
// complaint.
void CheckFlashSaleRows() {
  for (auto& row : AdConfigExtendConfigManager::Instance().FlashSaleList) {
    for (int id : row.GemItem)
      if (!Exists(id)) Log::Error("tableId {0} mergeItem null ID: {1}", row.Id, id);
    const auto items = row.GemItem.size();
    if (items != row.GmeWighht.size())
      Log::Error("tableId {0} GemItem != GemWight: table.GemItem.Count:{1} table.GmeWighht.Count :{2}", row.Id, items,
                 row.GmeWighht.size());
    if (items != row.GemPrice.size())
      Log::Error("tableId {0} GemItem != GemPrice:  table.GemItem.Count{1} table.GemPrice.Count:{2}", row.Id, items,
                 row.GemPrice.size());
  }
}

void CheckRepairRewards() {
  Log::Error("开始效验 Node 表");
  for (auto& row : DecorationConfigManager::Instance().NodesList) {
    // Without both lists there is nothing to compare, so the row is logged once and left.
    if (!row.RewardId || !row.RewardNumber) {
      Log::Error("tableId {0} node.rewardId == null || node.rewardNumber == null  ", row.Id);
      continue;
    }
    // Unequal lengths don't end the row: its ids are still checked below.
    if (row.RewardId.size() != row.RewardNumber.size())
      Log::Error("tableId {0} node.rewardId.Length!=node.rewardNumber.Length  ", row.Id);
    CheckIds(row.Id, row.RewardId, "node item err ");
  }
  Log::Error(" Node 表 检测结束");
}

void CheckVideoShopRewards() {
  Log::Error("开始效验 rVshopResources 表");
  for (auto& row : AdConfigExtendConfigManager::Instance().RVshopResourceList) {
    // Lengths and ids are judged separately, so one row can be logged for both.
    if (row.RewardID.size() != row.Amount.size())
      Log::Error(" rVshopResources 表数量 不相等{0}", row.Id);  // "counts differ"
    CheckIds(row.Id, row.RewardID, "node item err ");
  }
  Log::Error(" rVshopResources 表 检测结束");
}

// Compares the three columns pair by pair, so the log shows which one is off: with lengths 3, 3
// and 2 the second and third complaints appear and the first doesn't, which points at RewardNum.
void CheckDay(const Decoration::Days& day) {
  const auto steps = day.RewardIndex.size(), ids = day.RewardId.size(), counts = day.RewardNum.size();
  if (steps != ids) Log::Error("table id ={0}  day.rewardIndex.Length!=day.rewardId.Length", day.Id);
  if (steps != counts) Log::Error("table id ={0}  day.rewardIndex.Length!=day.rewardNum.Length", day.Id);
  if (ids != counts) Log::Error("table id ={0}  day.rewardId.Length!=day.rewardNum.Length", day.Id);
  // One entry holds the ids of a whole step, so "101;102" is split and each part is looked up
  // among the merge items.
  for (auto& rewards : day.RewardId)
    for (auto id : StringUtils::Split(rewards, ';'))
      if (!MergeTables().GetItemConfig(StringExtension::ToInt(id)))
        Log::Error("table id ={0}  reward id err --->{1}", day.Id, id);
}

// Works on the same table that DaysManager pays from, and writes its own begin and end lines.
void CheckDays() {
  Log::Error("校验Days表开始------");
  for (auto& day : DaysManager::DaysConfigs()) CheckDay(day);
  Log::Error("校验Days表结束------");
}

}  // namespace

void AddTableChecks() {
  constexpr int kLast = 120;
  const DebugRows::Category page{"3_Merge"};
  // CheckFlashSaleRows logs no begin or end itself, so it is wrapped in a Section here. The other
  // commands bring their own lines and are passed as they are.
  page.Command("CheckGuideMergeId", "效验任务mergeId", [] { Section("闪购奖励", &CheckFlashSaleRows); }).priority =
      kLast;
  page.Command("CheckMergeId", "效验Merge表", &CheckMergeTables).priority = kLast;
  page.Command("CheckDeco", "效验装修表", &CheckRepairRewards).priority = kLast;
  page.Command("CheckRVRES", "效验RVRES表", &CheckVideoShopRewards).priority = kLast;
  DebugRows::Category{"8_装修挂点"}.Command("CheckDays", "校验Days表", &CheckDays);
}
