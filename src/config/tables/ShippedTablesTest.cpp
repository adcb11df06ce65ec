// Checks the game's own tables as a whole: what a row names has to exist, and the player has to get at it.

#include <gtest/gtest.h>

#include <set>

#include "activity/catswimming/CatSwimmingConfigManager.h"
#include "activity/coincollect/CoinCollectConfigManager.h"
#include "activity/coincompetition/CoinCompetitionConfigManager.h"
#include "activity/conchmusic/ConchMusicConfigManager.h"
#include "activity/gifts/GiftTables.h"
#include "activity/orderevents/OrderEventTables.h"
#include "activity/shootmouse/ShootMouseConfigManager.h"
#include "activity/watermelon/SummerWatermelonThreeConfigManager.h"
#include "app/UserData.h"
#include "assets/ResourcesManager.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/FaqConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "config/tables/MiniGameConfigManager.h"
#include "decoration/DecorationConfigManager.h"
#include "engine/scene/Template.h"
#include "orders/OrderConfigManager.h"

namespace {

// A text key has to be present under each of these names, and the names are the endings of the
// locale files, such as locale_de, so a new language is checked only once it is added here.
constexpr const char* kLocales[] = {"de", "en", "es", "fr", "jp", "kr", "pt", "ru", "tr", "zh"};

// The row that names something.
struct Who {
  // Not marked explicit, so that the checks can pass a table row straight to Expect, Items and the
  // others. Works for row types that have a static kName and an Id.
  template <class Row> Who(const Row& row) : table(Row::kName), id(row.Id) {}
  std::string_view table;
  int id;
};

// Loads the tables afresh for each test and gathers the checks that the tests share. The checks
// use EXPECT, which does not stop a test, so one run reports the bad rows together rather than the
// first one alone.
struct ShippedTablesTest : testing::Test {
  // The members below are set up before this body runs, so the log listener is already in place
  // and an error logged while the tables load fails the test too.
  ShippedTablesTest() {
    RegisterEngineComponents();
    ResourcesManager::Instance();
    // These are the families that the shared helpers or several tests read. Tests of events call
    // InitConfig on their own families themselves.
    for (TableFamily* family :
         std::initializer_list<TableFamily*>{&merge, &orders, &global, &deco, &offers, &chapters, &faq}) {
      family->InitConfig();
      EXPECT_TRUE(family->ConfigInit);
    }
    // Keeps the keys alone, because the tests ask whether a text exists, not what it says.
    for (auto* locale : kLocales) {
      auto document = Json::Parse(LoadAsset<TextAsset>(std::string("Configs/LocaleConfig/locale_") + locale)->text);
      for (auto& text : document.Elements()) texts[locale].insert(text["Key"].Get<std::string>());
    }
  }
  // Judges the log first, so lines written during the shutdown no longer count. The old sink must
  // return before the fixture's members go, since the listener holds this and writes to errors.
  ~ShippedTablesTest() override {
    EXPECT_EQ(errors, "") << "in the log";
    Log::Listen(before);
    Engine::Quit();
    ResetSingletons();
  }

  // A failure reads like "orderitem 12 names a missing item: 34", so the table and the row to mend
  // can be found from the message alone.
  void Expect(const Who& row, bool exists, std::string_view what, std::string_view name) {
    EXPECT_TRUE(exists) << row.table << " " << row.id << " names a missing " << what << ": " << name;
  }
  void Expect(const Who& row, bool exists, std::string_view what, int id) {
    Expect(row, exists, what, std::to_string(id));
  }
  // An empty key passes, since a row may go without a text. Otherwise each locale that lacks the
  // key gives a failure of its own, with the locale in the place of the missing thing.
  void Text(const Who& row, const std::string& key) {
    for (auto* locale : kLocales) Expect(row, key.empty() || texts[locale].contains(key), locale, key);
  }
  // An empty sprite name is not excused here, unlike an empty key in Text. Callers leave out
  // optional pictures themselves.
  void Picture(const Who& row, const std::string& atlas, const std::string& sprite) {
    Expect(row, LoadAsset<Sprite>(atlas + "/" + sprite) != nullptr, "picture", atlas + "/" + sprite);
  }
  void Template(const Who& row, const std::string& path) {
    Expect(row, LoadAsset<NodeTemplate>(path) != nullptr, "template", path);
  }
  // Makes no exception for 0 or negative ids. Where a column uses those for "none", the caller has
  // to filter them first.
  void Items(const Who& row, const std::vector<int>& ids) {
    for (int id : ids) Expect(row, merge.GetItemConfig(id), "item", id);
  }
  // Amounts of resources or merge items, in two lists side by side.
  void Rewards(const Who& row, const std::vector<int>& ids, const std::vector<int>& counts) {
    // Lists of unequal length are reported, and then both are still checked in full, since the two
    // loops do not index one list by the other.
    EXPECT_EQ(ids.size(), counts.size()) << row.table << " " << row.id;
    for (int id : ids) Expect(row, merge.GetItemConfig(id) || global.ItemList.Find(id), "reward", id);
    for (int count : counts) EXPECT_GT(count, 0) << row.table << " " << row.id << " takes something instead of giving";
  }
  // Takes the common base of the tables, so the ids can be looked up in a table of whatever row
  // type, and the failure names that table.
  void Rows(const Who& row, const std::vector<int>& ids, const TableData& table) {
    for (int id : ids) Expect(row, table.FindRow(id), table.row.name, id);
  }

  // Those whose experience lifts the player to this level.
  std::vector<const Decoration::Nodes*> RepairsBefore(int level) {
    // Adds up the Xp of the levels below the asked one, then takes repairs in table order until
    // their experience covers it. If the levels below need 10 and 20, missing starts at 30, and
    // repairs that give 15, 10 and 10 leave 15, 5 and -5, so three are returned.
    int missing = 0;
    for (auto& row : merge.LevelList) missing += row.Lv < level ? row.Xp : 0;
    std::vector<const Decoration::Nodes*> repairs;
    for (auto& repair : deco.NodesList) {
      // Tested before the repair is added, so the one that crosses the threshold is still
      // included. When no experience is needed the list stays empty, and when the repairs run out
      // first, all of them are returned.
      if (missing <= 0) break;
      repairs.push_back(&repair);
      // RewardId and RewardNumber belong together by position, and only entries of experience
      // reduce what is missing.
      for (std::size_t i = 0; i < repair.RewardId.size(); ++i)
        missing -= repair.RewardId[i] == ResourceId::Exp ? repair.RewardNumber[i] : 0;
    }
    return repairs;
  }

  // Everything that a player of this level can have made from what the game gave, and from these gifts.
  std::set<int> Makeable(int level, const std::vector<int>& gifts = {}) {
    // A search over everything reachable: open holds items whose products have not been followed
    // yet, made holds all items found so far. Amounts and costs play no part; one way to reach an
    // item is enough.
    std::vector<int> open;
    std::set<int> made;
    auto add = [&](int id) {
      // Drops ids that are not merge items, such as resources or 0 for "none", so the callers
      // below can pass whole reward columns. An item is queued only the first time it is found,
      // which ends the search even when items produce each other in a circle.
      if (merge.GetItemConfig(id) && made.insert(id).second) open.push_back(id);
    };
    for (int id : gifts) add(id);
    // Only cells that start open give their item away; the others have to be freed first.
    for (auto& cell : merge.BoardGridList) {
      if (cell.State == MergeItemStatus::open) add(cell.ItemId);
    }
    for (auto& row : merge.LevelList) {
      // Levels below the asked one count as passed, so their rewards are in hand, while the reward
      // in the row of the level itself is not.
      for (int id : row.Lv < level ? row.Reward : ListColumn<int>()) add(id);
    }
    for (auto* repair : RepairsBefore(level)) {
      for (int id : repair->RewardId) add(id);
    }
    while (!open.empty()) {
      // Refers to the row in the table, not to an element of open, so it stays valid while add
      // makes open grow.
      auto& item = *merge.GetItemConfig(open.back());
      open.pop_back();
      // Having an item in the set counts as being able to merge it, though a merge takes more than
      // one.
      add(item.Next_level);
      add(item.Out_death);
      add(item.Merge_output);
      for (int id : item.TimeOutput) add(id);
      for (std::size_t i = 0; i < item.Output.size(); ++i) {
        // An output without an entry in OutputLimit is free from the start. With limits 0 and 5 a
        // player of level 4 gets the first output but not the second.
        if (i >= item.OutputLimit.size() || item.OutputLimit[i] <= level) add(item.Output[i]);
      }
    }
    return made;
  }

  // Declared ahead of the listener, which appends to it, so that it exists before the first line
  // can arrive.
  std::string errors;
  // Listen hands back the sink that was active until now, which the destructor puts back. Lines of
  // other levels are ignored.
  Log::Sink before = Log::Listen([this](Log::Level level, const std::string& line) {
    if (level == Log::Errors) errors += line + "\n";
  });

  // These follow the listener, so that errors logged while the managers are created are caught as
  // well.
  MergeConfigManager& merge = MergeConfigManager::Instance();
  OrderConfigManager& orders = OrderConfigManager::Instance();
  GlobalConfigManager& global = GlobalConfigManager::Instance();
  DecorationConfigManager& deco = DecorationConfigManager::Instance();
  AdConfigExtendConfigManager& offers = AdConfigExtendConfigManager::Instance();
  MiniGameConfigManager& chapters = MiniGameConfigManager::Instance();
  FaqConfigManager& faq = FaqConfigManager::Instance();
  std::map<std::string, std::set<std::string>> texts;
};

// Besides the names, this checks that columns read side by side have equal lengths and that the
// fixed orders stand in a usable order.
TEST_F(ShippedTablesTest, ItemsAndOrdersNameWhatExists) {
  for (auto& line : merge.MergeLineList) {
    for (auto* ids : {&line.Output, &line.PresetDropQueue, &line.PresetDropQueue1}) Items(line, *ids);
  }
  for (auto& item : merge.MergeItemList) {
    Expect(item, merge.GetMergeLine(item.In_line), "line", item.In_line);
    Text(item, item.Name_key);
    Text(item, item.Item_des);
    Picture(item, "MergeIconAtlas", item.Image);
    if (!item.Image_full.empty()) Picture(item, "MergeIconAtlas", item.Image_full);
    // Despite its name, Re_line is checked as a list of item ids, like the other columns here, and
    // not as merge lines.
    for (auto* ids : {&item.Output, &item.TimeOutput, &item.Re_line, &item.Produce_cost, &item.Level_box_produce}) {
      Items(item, *ids);
    }
    for (int id : {item.Pre_level, item.Next_level, item.Out_death, item.Merge_output, item.Recovery_item}) {
      // Zero and negative values mean that there is no such item.
      if (id > 0) Items(item, {id});
    }
    EXPECT_EQ(item.Power.size(), item.Output.size()) << item.Id;
    EXPECT_EQ(item.TimeOutputPower.size(), item.TimeOutput.size()) << item.Id;
    // An item may do without OutputLimit, but a list that is there needs one entry for each
    // output, because Makeable matches the two by position.
    EXPECT_TRUE(!item.OutputLimit || item.OutputLimit.size() == item.Output.size()) << item.Id;
    auto* next = merge.GetItemConfig(item.Next_level);
    // Within one line a merge must lead exactly one level up, so level 3 goes to level 4. A next
    // item in another line may have any level.
    EXPECT_TRUE(!next || next->In_line != item.In_line || next->Level == item.Level + 1) << item.Id;
  }
  for (auto& level : merge.LevelList) Rewards(level, level.Reward, level.Amount);
  for (auto& chest : merge.ChoiceChestList) Items(chest, chest.Item);
  // The table describes the whole board of 63 cells, one row for each.
  EXPECT_EQ(merge.BoardGridList.size(), 7u * 9);

  // UnlockLevel may stay equal or rise from row to row, never fall. With levels 3, 5, 4 the row
  // with 5 is named, as it is the one that holds up the row after it.
  for (const Order::OrderFix* above = nullptr; auto& order : orders.OrderFixList) {
    Rows(order, order.Requirements, orders.OrderItemList);
    Rows(order, {order.HeadId}, orders.OrderHeadList);
    EXPECT_TRUE(!above || above->UnlockLevel <= order.UnlockLevel)
        << "orderfix " << above->Id << " keeps the orders below it waiting until level " << above->UnlockLevel;
    above = &order;
  }
  for (auto& kind : orders.OrderRandomList) Rows(kind, kind.Filters, orders.OrderFilterList);
  // These ids are asked for by number, since a loop over the table cannot notice a row that is
  // gone.
  for (int kind : {1, 5, 6, 7, 10, 15}) EXPECT_TRUE(orders.OrderRandomList.Find(kind)) << "kind of order " << kind;
  for (auto& item : orders.OrderItemList) {
    // The Id of an order item is itself a merge item id, and the same holds for the rows of
    // OrderExtendList below.
    Items(item, {item.Id});
    Items(item, item.Generators);
    EXPECT_GT(item.Price, 0) << "orderitem " << item.Id << " takes coins at the hand-in";
  }
  for (auto& row : orders.OrderExtendList) {
    Items(row, {row.Id});
    Rows(row, row.ExtendMergeLines, merge.MergeLineList);
  }
  for (auto& head : orders.OrderHeadList) Template(head, "PortraitSpine/" + head.SpineName);
}

// Existing is not enough here: an item also has to be within reach at the level at which the game
// asks for it.
TEST_F(ShippedTablesTest, ThePlayerCanMakeWhatIsNeeded) {
  for (auto& order : orders.OrderFixList) {
    auto made = Makeable(order.UnlockLevel);
    for (int id : order.Requirements) Expect(order, made.contains(id), "item at its level", id);
  }
  for (auto& item : orders.OrderItemList) {
    Expect(item, Makeable(item.UnlockLevel).contains(item.Id), "item at its level", item.Id);
  }
  // Uses the number of rows as the highest level, which relies on levels being numbered from 1
  // without gaps.
  auto made = Makeable(static_cast<int>(merge.LevelList.size()));
  for (auto& cell : merge.BoardGridList) {
    // Cells with a negative ItemId need no item. For the others the player has to be able to make
    // the very item that lies there.
    Expect(cell, cell.ItemId < 0 || made.contains(cell.ItemId), "item that can free it", cell.ItemId);
  }
  auto& melons = SummerWatermelonThreeConfigManager::Instance();
  melons.InitConfig();
  std::vector<int> gifts;
  // Some lines may begin with an item that only this event hands out, so its rewards join the
  // starting items. Resource ids among them do no harm, because Makeable drops them.
  for (auto& row : melons.OrderRewardThreeList) std::ranges::copy(row.RewardCardId, std::back_inserter(gifts));
  for (auto& row : melons.SummerWatermelonThreeMergeRewardConfigList)
    std::ranges::copy(row.RewardId, std::back_inserter(gifts));
  made = Makeable(static_cast<int>(merge.LevelList.size()), gifts);
  for (auto& line : merge.MergeLineList) {
    // Relies on each line having at least one output and on its last one being a known item.
    auto& last = *merge.GetItemConfig(line.Output.back());
    // Lines that end in another type than a plain item are not required to be completed.
    Expect(line, last.Type != MergeItemType::item || made.contains(last.Id), "way to its last item", last.Id);
  }
}

TEST_F(ShippedTablesTest, LiveEventsNameWhatExists) {
  auto& competition = CoinCompetitionConfigManager::Instance();
  auto& rush = CoinCollectConfigManager::Instance();
  for (TableFamily* family : std::initializer_list<TableFamily*>{&competition, &rush}) {
    family->InitConfig();
    EXPECT_TRUE(family->IsWhole());
  }
  // Fits tables whose columns are called RewardId and RewardNum; tables with other column names
  // call Rewards directly.
  auto checkRewards = [&](auto& table) {
    for (auto& row : table) Rewards(row, row.RewardId, row.RewardNum);
  };
  checkRewards(competition.CoinCompetitionRewardList);
  // Ids must run 1, 2, 3 without gaps, and each score must be above the one before, starting above
  // 0. Scores of 100, 250 and 250 fail at id 3, because exchange returns the previous score while
  // storing the new one.
  for (int id = 0, score = 0; auto& level : competition.CoinCompetitionRewardList) {
    EXPECT_EQ(level.Id, ++id);
    EXPECT_LT(std::exchange(score, level.Score), level.Score) << id;
    Expect(level, level.RewardId.Has(level.RewardShowIndex), "reward to show", level.RewardShowIndex);
  }
  checkRewards(rush.CoinCollectTaskConfigList);
  checkRewards(rush.LastRewardConfigList);
  for (auto& task : rush.CoinCollectTaskConfigList) Text(task, task.LabelText);
}

// The three families are checked together because each combines rewards with orders or stages of
// its own.
TEST_F(ShippedTablesTest, TheOrderEventsNameWhatExists) {
  auto& express = LimitTimeOrderConfigManager::Instance();
  auto& lines = LimitOrderLineConfigManager::Instance();
  auto& craze = CrazeOrderConfigManager::Instance();
  for (TableFamily* family : std::initializer_list<TableFamily*>{&express, &lines, &craze}) {
    family->InitConfig();
    EXPECT_TRUE(family->IsWhole());
  }
  for (auto& row : express.LimitTimeOrderConfigList) Rewards(row, row.RewardIds, row.RewardNums);
  for (auto& line : lines.TimeOrderLineGroupList) {
    Rewards(line, line.RewardIds, line.RewardNums);
    for (int id : line.OrderIds) Expect(line, lines.TimeOrderLineConfigList.Find(id), "order", id);
  }
  for (auto& stage : craze.CrazeStageConfigList) {
    Rewards(stage, stage.RewardIds, stage.RewardNums);
    for (auto& row : craze.CrazeOrderConfigList) {
      // For each level that has an order, each stage must have exactly one row. A stage without a
      // row fails just as one with two does, since either leaves the choice of order unclear.
      const auto ofLevel = craze.GetOrderConfig(row.Level);
      Expect(row, std::ranges::count(ofLevel, stage.Id, &OrderEvents::CrazeOrderConfig::Stage) == 1, "stage", stage.Id);
    }
  }
}

TEST_F(ShippedTablesTest, TheEventsWithABoardNameWhatExists) {
  auto& mice = ShootMouseConfigManager::Instance();
  auto& melons = SummerWatermelonThreeConfigManager::Instance();
  mice.InitConfig();
  melons.InitConfig();
  EXPECT_TRUE(mice.IsWhole() && melons.IsWhole());
  auto checkRewards = [&](auto& table) {
    for (auto& row : table) Rewards(row, row.RewardId, row.RewardNum);
  };
  checkRewards(mice.ShootMouseConfigList);
  checkRewards(mice.StageRewardConfigList);
  checkRewards(melons.SummerWatermelonThreeFirstTimeRewardConfigList);
  checkRewards(melons.SummerWatermelonThreeMergeRewardConfigList);
  checkRewards(melons.SummerWatermelonThreePackageConfigList);
  // This table calls its amounts RewardCount, so checkRewards does not fit it.
  for (auto& pack : mice.ShootMousePackageConfigList) Rewards(pack, pack.RewardId, pack.RewardCount);
  // Each group's id must occur in the line's Order as often as the group has rewards. A group of
  // three rewards has to appear three times: fewer would leave a reward undrawn, more would draw
  // from an empty group.
  for (auto& line : mice.ShootMouseRandomConfigList)
    for (auto& group : mice.ShootMouseRewardConfigList)
      EXPECT_EQ(std::ranges::count(line.Order, group.Id), std::ssize(group.Reward)) << "no shot misses: " << line.Id;
}

TEST_F(ShippedTablesTest, TheGiftsNameWhatExistsAndEachIsSoldAsItsOwnKindOfProduct) {
  // Finding the product is not enough; its type must match too, so a gift cannot point at a
  // product of another kind.
  const auto checkProduct = [&](auto& row, int shopId, ShopProductType type) {
    auto* product = global.ShopList.Find(shopId);
    Expect(row, product && product->ProductType == type, "product", shopId);
  };
  // Runs the same checks for both chain events. The last argument is a pointer to a member and
  // picks the column of the pay level that holds the event's group.
  const auto checkChain = [&](GiftChainTables& tables, ShopProductType type, int Global::PayLevelConfig::*group) {
    tables.InitConfig();
    for (auto& level : global.PayLevelConfigList) Expect(level, tables.ChainOf(level.*group), "chain", level.*group);
    for (auto& list : tables.Lists) Rows(list, list.ListData, tables.Resources);
    for (auto& pack : tables.Resources) {
      Rewards(pack, pack.RewardID, pack.Amount);
      // For a pack that is paid for, ConsumeAmount holds the id of the shop product and not an
      // amount.
      if (!pack.IsFree()) checkProduct(pack, pack.ConsumeAmount, type);
    }
  };
  checkChain(GiftBagLinkConfigManager::Instance(), ShopProductType::GiftBagLink,
             &Global::PayLevelConfig::GiftBagLinkGroupId);
  checkChain(GiftBagSendOneConfigManager::Instance(), ShopProductType::GiftBagSendOne,
             &Global::PayLevelConfig::GiftBagSendOneGroupId);

  auto& three = MultipleGiftConfigManager::Instance();
  three.InitConfig();
  for (auto& level : global.PayLevelConfigList) Rows(level, {level.ThreeGiftGroupId}, three.ThreeGiftLevelConfigList);
  for (auto& level : three.ThreeGiftLevelConfigList) {
    Rows(level, level.PackageList, three.ThreeGiftConfigList);
    // The set as a whole has a product of its own, beside the one of each parcel in it.
    checkProduct(level, level.ShopId, ShopProductType::MultipleGift);
  }
  for (auto& parcel : three.ThreeGiftConfigList) {
    Rewards(parcel, parcel.Contain, parcel.ContainCount);
    checkProduct(parcel, parcel.ShopId, ShopProductType::MultipleGift);
  }
}

TEST_F(ShippedTablesTest, TheWeeklyEventsNameWhatExists) {
  auto& cats = CatSwimmingConfigManager::Instance();
  auto& conch = ConchMusicConfigManager::Instance();
  cats.InitConfig();
  conch.InitConfig();
  EXPECT_TRUE(cats.IsWhole() && conch.IsWhole());
  auto checkRewards = [&](auto& table) {
    for (auto& row : table) Rewards(row, row.RewardId, row.RewardNum);
  };
  checkRewards(cats.CatSwimmingConfigList);
  checkRewards(cats.CatSwimmingLeaderBoardRewardConfigList);
  checkRewards(conch.ConchMusicRewardList);
  checkRewards(conch.ConchMusicLeaderBoardRewardConfigList);
  // Goes through the merge items rather than the event's rows, so a generator without a row is
  // noticed as well.
  for (auto& item : merge.MergeItemList) {
    auto* drops = cats.CatSwimmingProductConfigList.First([&](auto& row) { return row.ItemId == item.Id; });
    // The second entry of Output_cost decides. An item with the costs 1 and 2 needs a row in the
    // event's table, while one with a single entry or with 0 in second place must not have any.
    const bool costsEnergy = item.Output_cost.size() >= 2 && item.Output_cost[1] > 0;
    EXPECT_EQ(drops != nullptr, costsEnergy) << item.Id;
    if (drops) Rows(*drops, drops->OutPut, merge.MergeItemList);
  }
}

TEST_F(ShippedTablesTest, TheHomeNamesWhatExists) {
  for (auto& world : deco.WorldsList) Rows(world, world.AreaIds, deco.AreasList);
  for (auto& area : deco.AreasList) {
    Rows(area, area.Stages, deco.StagesList);
    // An area without a successor has 0 here, which ends the chain.
    if (area.NextAreaId > 0) Rows(area, {area.NextAreaId}, deco.AreasList);
    Text(area, area.AreaName);
    Text(area, area.AreaDesc);
    for (auto& icon : {area.Icon, area.BigIcon}) Picture(area, "DecoAreaIconAtlas", icon);
  }
  for (auto& stage : deco.StagesList) Rows(stage, stage.Nodes, deco.NodesList);
  for (auto& node : deco.NodesList) {
    // A node's pictures lie in the atlas of its area, so a node of area 3 is looked up in
    // Area3Atlas. Moving a node to another area means moving its icon and its buildings' icons
    // too.
    auto atlas = "Area" + std::to_string(deco.GetNodeBelongAreaID(node.Id)) + "Atlas";
    Text(node, node.Title);
    Picture(node, atlas, node.Icon);
    Rows(node, node.DependNodeIds, deco.NodesList);
    Rows(node, node.ItemList, deco.ItemList);
    Rows(node, {node.DefaultItem}, deco.ItemList);
    Rewards(node, node.RewardId, node.RewardNumber);
    for (int id : node.ItemList) Picture(node, atlas, deco.GetItemConfig(id)->BuildingIcon);
    // Each node must come strictly later than those it depends on, which also rules out circles in
    // which no node could ever be the first.
    for (int id : node.DependNodeIds) EXPECT_LT(deco.GetNodeConfig(id)->SuggestLevel, node.SuggestLevel) << node.Id;
  }
  for (auto& npc : deco.NpcBaseInfoList) Template(npc, npc.PrefabPath);
  for (auto& node : deco.NpcNodeList) {
    Rows(node, {node.NodeId}, deco.NodesList);
    Rows(node, node.NpcInfos, deco.NpcNodeInfoList);
  }
}

TEST_F(ShippedTablesTest, StoriesGuidesAndSoundsNameWhatExists) {
  // Links between guides are looked up in the same table as the guide itself, so each of the two
  // tables has to be complete on its own.
  auto checkGuides = [&](auto& guides) {
    for (auto& guide : guides) {
      Text(guide, guide.TextGuide);
      if (guide.NextGuideid > 0) Rows(guide, {guide.NextGuideid}, guides);
      if (guide.PreGuideId > 0) Rows(guide, {guide.PreGuideId}, guides);
      if (guide.NpcHeadId > 0) Rows(guide, {guide.NpcHeadId}, global.RolesList);
    }
  };
  checkGuides(global.GuideList);
  checkGuides(global.GuideMiniGameList);
  for (auto& step : global.StoryList) {
    Text(step, step.En);
    Rows(step, {step.Role_id}, global.RolesList);
    if (step.Next_id > 0) Rows(step, {step.Next_id}, global.StoryList);
  }
  for (auto& step : global.StoryMovieList) {
    if (step.Next_id > 0) Rows(step, {step.Next_id}, global.StoryMovieList);
  }
  for (auto& role : global.RolesList) {
    Text(role, role.RoleName);
    // A role shows either a portrait template or a flat picture, and the picture is needed only
    // when no template is named.
    if (role.RolePrefabName.empty())
      Picture(role, "UIStoryAtlas", role.RolePicName);
    else
      Template(role, "PortraitSpine/" + role.RolePrefabName);
    if (role.RoleColor > 0) Rows(role, {role.RoleColor}, global.RoleColorList);
  }
  for (auto& skin : global.RoleColorList) {
    for (auto& sprite : {skin.HeadBg, skin.NameBg, skin.ContentBg}) Picture(skin, "UIStoryAtlas", sprite);
  }
  for (auto& sound : global.SoundList) {
    // Loads by the name that GetSoundName builds, so folder and file name are tested together.
    Expect(sound, LoadAsset<AudioClip>(global.GetSoundName(sound.Id)) != nullptr, "sound",
           global.GetSoundName(sound.Id));
  }
  for (auto& line : chapters.PlotList) {
    Text(line, line.LocaleKey);
    Text(line, line.AvatarName);
  }
  for (auto& chapter : chapters.ChapterList) {
    Rows(chapter, chapter.DecoNodeIds, chapters.NodeList);
    Rewards(chapter, chapter.RewardId, chapter.RewardCnt);
    Text(chapter, chapter.ChapterDescLocaleKey);
  }
  for (auto& entry : faq.FaqList) {
    // The questions and answers come from the FAQ's own texts, not from the locale files, so Text
    // cannot check them. An empty result counts as missing.
    for (auto* locale : kLocales)
      for (auto& key : {entry.Question, entry.Answer}) EXPECT_NE(faq.GetI18n(key, locale), "") << key << ", " << locale;
    // The entries of this list are ids of other rows in the same table.
    Rows(entry, entry.AndroidQuestionList, faq.FaqList);
  }
}

TEST_F(ShippedTablesTest, TheShopSellsWhatExists) {
  auto& shop = global.ShopList;
  for (auto& product : shop) {
    Text(product, product.Name);
    Picture(product, "CoomonAtlas", product.Image);
  }
  for (auto& item : global.ItemList) Picture(item, "CoomonAtlas", item.Image);
  for (auto& avatar : global.AvatarList) {
    Picture(avatar, avatar.HeadIconAtlas, avatar.HeadIconName);
    Rows(avatar, {avatar.DefaultHeadIconFrameId}, global.AvatarFrameList);
  }
  for (auto& frame : global.AvatarFrameList) Picture(frame, frame.HeadIconFrameAtlas, frame.HeadIconFrameName);
  for (auto& bundle : global.BundleList) {
    Rows(bundle, {bundle.ShopItemId}, shop);
    Rewards(bundle, bundle.BundleItemList, bundle.BundleItemCountList);
  }
  for (auto& gift : global.NewbieGiftList) {
    Rows(gift, {gift.ShopItem}, shop);
    Rewards(gift, gift.Content, gift.Count);
  }
  for (auto& level : global.NewDailyPackLevelConfigList) {
    Rows(level, level.PackageList, global.NewDailyPackPackageConfigList);
  }
  for (auto& pack : global.NewDailyPackPackageConfigList) {
    Rows(pack, {pack.ShopId}, shop);
    Rewards(pack, pack.Contain, pack.ContainCount);
  }
  for (auto& pack : global.EnergyPackageList) {
    // The package has no separate product column; its own Id is the product.
    Rows(pack, {pack.Id}, shop);
    Rewards(pack, pack.ItemId, pack.ItemNum);
  }
  for (auto& level : global.PayLevelConfigList) Rows(level, level.PigBankIdList, offers.PigBankList);
  for (auto& coupon : global.MultipleOrderRewardConfigList) Text(coupon, coupon.DescribeText);
  for (auto& reminder : global.PushNotificationList) Text(reminder, reminder.Text);
  for (auto* key : {"battlepassend_buy", "battlepassiiend_buy", "battlepassiiiend_buy"}) {
    // The value stored under each key is a shop id, so a missing key and a wrong id both have to
    // be looked for when this fails.
    EXPECT_TRUE(shop.Find(global.GetNumValue(key))) << key;
  }
  // The first row serves only to name the table in a failure; the id in the message is that row's,
  // not the one of the key.
  Items(global.GlobalConfigNumberList[0], {global.GetNumValue("bubble_break_product")});

  for (auto& sale : offers.FlashSaleList) {
    Items(sale, sale.GemItem);
    // The three lists are read side by side, so each item on sale needs an entry in both of the
    // others.
    EXPECT_TRUE(sale.GemItem.size() == sale.GmeWighht.size() && sale.GemItem.size() == sale.GemPrice.size()) << sale.Id;
  }
  for (auto& day : offers.DailyBonusList) Rewards(day, day.ItemId, day.ItemNum);
  constexpr int kWeek = 7;
  // Up to 7 rows only days 1 to 7 are required. From 8 rows on days 1 to 14 are, so a second week
  // that has been started must be finished.
  const int days = offers.DailyBonusList.size() > kWeek ? 2 * kWeek : kWeek;  // the second week's are repeated
  // Looks up each day by its id, because the number of rows alone would not show a gap in the
  // days.
  for (int day = 1; day <= days; ++day)
    EXPECT_TRUE(offers.DailyBonusList.Find(day)) << "\"dailybonus\" lacks day " << day << ": gifts end there for good";
  for (auto& chest : offers.DailyBonusChestList) Rewards(chest, chest.ItemId, chest.ItemNum);
  for (auto& pack : offers.IceBreakPackList) {
    Rows(pack, {pack.ShopItem}, shop);
    Rewards(pack, pack.Content, pack.Count);
  }
  for (auto& pack : offers.BalloonPackList) {
    Rows(pack, {pack.ShopItem}, shop);
    Rewards(pack, pack.Content, pack.Count);
  }
  for (auto& pig : offers.PigBankList) Rows(pig, {pig.ShopId}, shop);
  for (auto& list : offers.RVshopListList) Rows(list, list.List, offers.RVshopResourceList);
  for (auto& entry : offers.RVshopResourceList) {
    Rewards(entry, entry.RewardID, entry.Amount);
    Picture(entry, "CoomonAtlas", entry.Icon);
  }
}

}  // namespace
