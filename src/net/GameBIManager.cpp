/*
 * Turns what happens in the game into BiEventPellowin records and hands them to BIManager, while
 * chosen milestones go to outside trackers under fixed names. A sender builds its payload, and
 * Wrapped adds the player's balances and progress as they are at that moment; the player and
 * device stamp comes later, from BIManager. Game, merge and item events are then raised again for
 * local listeners, after the record has been handed over. First-time events pass through IsNews,
 * which remembers them in the save.
 */
#include "net/GameBIManager.h"

#include "framework/ResData.h"
#include "framework/text/StringUtils.h"
#include "net/BIManager.h"
#include "net/NetHooks.h"
#include "net/ThirdPartyTracking.h"
#include "protocol/pellowin_bi.pb.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageOrder.h"

namespace {

using Record = pellowin_bi::BiEventPellowin;
using Text = GameBIManager::Text;

// Resource ids as the game numbers them. Those given to Balance also form the save's currency key:
// 101 is looked up as "currency_101".
constexpr int kDiamond = 101, kCoin = 102, kExp = 104, kEnergy = 201;
constexpr int kFirstDays = 7;
constexpr std::pair<std::uint64_t, const char*> kFirstDaysValues[] = {
    {99, "IAPLTV_7DAY_1"}, {199, "IAPLTV_7DAY_2"}, {299, "IAPLTV_7DAY_3"}};

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

// A currency the save has no entry for counts as 0.
std::uint64_t Balance(int resourceId) {
  const auto currency = Home().currency.Get("currency_" + std::to_string(resourceId));
  return currency ? currency->GetValue() : 0;
}

// The values are read at the time of the call, so a change must be in the save before its event is
// sent if the record is to show it. Energy comes from its own field, not from the currency map.
Record Wrapped(const Protocol::Message& event) {
  Record record;
  auto& common = *record.mutable_common();
  common.set_diamond(Balance(kDiamond));
  common.set_coin(Balance(kCoin));
  common.set_energy(Home().energy);
  common.set_level(Home().level);
  common.set_total_task(StorageManager::Instance().GetStorage<StorageOrder>().finishOrderCount);
  common.set_current_room_completion(NetHooks::Instance().game.TotalNodeNum());
  common.set_adcommonid(NetHooks::Instance().game.AdCommonId());
  Protocol::SetPayload(record, event);
  return record;
}

void Queue(const Protocol::Message& event) { BIManager::Instance().SendEvent(Wrapped(event)); }

// A first-time event counts as told from here on.
bool IsNews(GameEventType type) {
  // Names without "Ftue", in just this spelling, pass every time and leave the save alone. The
  // others are remembered by number, so renumbering the enum would mix up which have been told.
  if (EnumName(type).find("Ftue") == std::string_view::npos) return true;
  const int number = static_cast<int>(type);
  if (Home().biEvents.Contains(number)) return false;
  Home().biEvents.Add(number, number);
  return true;
}

Record::GameEvent GameEvent(GameEventType type, Text data1, Text data2, Text data3, const GameBIManager::Extras& extras,
                            Text status) {
  Record::GameEvent event;
  // The cast carries the number over unchanged, so GameEventType has to agree with the enum in the
  // protocol.
  event.set_game_event_type(static_cast<Record::GameEventType>(type));
  event.set_data1(data1);
  event.set_data2(data2);
  event.set_data3(data3);
  event.mutable_extras()->insert(extras.begin(), extras.end());
  event.set_status(status);
  return event;
}

// Any id without a case, 101 included, is reported as a diamond, so a new resource needs its own
// case to be told apart.
Record::Item ItemOf(int resourceId) {
  switch (resourceId) {
    case kCoin: return Record::ITEM_COIN;
    case kExp: return Record::ITEM_EXP;
    case kEnergy: return Record::ITEM_ENERGY;
    default: return Record::ITEM_DIAMOND;
  }
}

// Events about a whole room leave nodeId at 0; those about one node add their cost or item
// afterwards.
Record::Decoration DecoEvent(const char* feature, int roomId, int nodeId = 0) {
  Record::Decoration event;
  event.set_feature(feature);
  event.set_room_id(roomId);
  event.set_room_node_id(nodeId);
  return event;
}

// The match is exact: a level that jumps from 9 to 11 never triggers the milestone at 10, so
// callers must pass each value as it is reached.
bool IsAmong(int number, std::initializer_list<int> milestones) { return std::ranges::count(milestones, number) > 0; }

}  // namespace

void GameBIManager::SendGameEvent(GameEventType type, Text data1, Text data2, Text data3, const Extras& extras,
                                  Text status, bool isAuto) {
  // A repeated first-time event stops here, before the queue, the trackers and the listeners.
  // SendGameEventImmediately shares the same memory, so a type told by one is refused by the
  // other.
  if (!IsNews(type)) return;
  auto event = GameEvent(type, data1, data2, data3, extras, status);
  event.set_is_auto(isAuto);
  Queue(event);
  ThirdPartyTracking::Instance().ThirdPartyTrack(std::string(EnumName(type)));
  onGameEvent(type, data1, data2, data3);
}

// Takes the direct path past the queue. Unlike SendGameEvent it neither calls ThirdPartyTrack nor
// sets is_auto, but listeners still hear of it.
void GameBIManager::SendGameEventImmediately(GameEventType type, Text data1, Text data2, Text data3,
                                             const Extras& extras, Text status) {
  if (!IsNews(type)) return;
  BIManager::Instance().SendEventImmediately(Wrapped(GameEvent(type, data1, data2, data3, extras, status)));
  onGameEvent(type, data1, data2, data3);
}

void GameBIManager::SendMergeEvent(const MergeEventArgs& args) {
  Record::MergeEvent event;
  event.set_merge_event_type(static_cast<Record::MergeEventType>(args.type));
  event.set_item_a_id(std::to_string(args.itemAId));
  event.set_item_a_level(args.itemALevel);
  event.set_item_b_id(std::to_string(args.itemBId));
  event.set_item_b_level(args.itemBLevel);
  event.set_item_c_id(std::to_string(args.itemCId));
  event.set_item_c_level(args.itemCLevel);
  event.set_is_lock(args.isLock);
  event.set_is_change(args.isChange);
  event.set_data1(args.data1);
  event.set_data2(args.data2);
  event.set_data3(args.data3);
  event.mutable_extras()->insert(args.extras.begin(), args.extras.end());
  // Bag and board counts are read now, not taken from args, so call this once the board is in the
  // state to be reported.
  const auto room = NetHooks::Instance().game.MainBoard();
  event.set_bag_remain_cell(room.freeInBag);
  event.set_bag_total_cell(room.bagCapacity);
  event.set_board_remain_cell(room.emptyCells);
  event.set_store_cell(room.inRewardBox);
  Queue(event);
  onMergeEvent(args);
}

// Rewards for which ItemLevel finds nothing are skipped. Each remaining entry makes one event
// whatever its count: three of an item give a single event with data1 "3".
void GameBIManager::SendMergeEvent(const std::vector<ResData>& rewards, MergeEventType type) {
  for (auto& reward : rewards)
    if (const auto level = NetHooks::Instance().game.ItemLevel(reward.id))
      SendMergeEvent({.type = type,
                      .itemAId = reward.id,
                      .itemALevel = *level,
                      .isChange = true,
                      .data1 = std::to_string(reward.count)});
}

// The current amount comes from the caller while Wrapped reads balances from the save, so store
// the change first if the two are to agree. The amount is signed and can express a loss.
void GameBIManager::SendItemChangeEvent(int resourceId, std::int64_t amount, std::uint64_t current,
                                        const ItemChangeReasonArgs& reason) {
  Record::ItemChange event;
  event.set_item(ItemOf(resourceId));
  event.set_amount(amount);
  event.set_current(current);
  event.set_reason(static_cast<Record::ItemChangeReason>(reason.reason));
  event.set_boost_id(reason.boostId);
  event.set_data1(reason.data1);
  event.set_data2(reason.data2);
  event.set_data3(reason.data3);
  Queue(event);
  onItemChange(resourceId, amount, current, reason);
}

void GameBIManager::SendDecoEvent_enter_room(int roomId) { Queue(DecoEvent("enter_room", roomId)); }

void GameBIManager::SendDecoEvent_purchase_style(int roomId, int nodeId, int keyCost) {
  auto event = DecoEvent("purchase_style", roomId, nodeId);
  event.set_room_node_key_cost(keyCost);
  Queue(event);
}

void GameBIManager::SendDecoEvent_ChangeItem(int roomId, int nodeId, Text itemId) {
  auto event = DecoEvent("change_style", roomId, nodeId);
  event.set_room_node_item_id(itemId);
  Queue(event);
}

void GameBIManager::SendDecoEvent_complete_room(int roomId) { Queue(DecoEvent("complete_room", roomId)); }

std::optional<GameEventType> GameBIManager::TryParseGameEventType(std::string_view name) {
  // A whole number is cast as it is, without a check that the enum has such a value. Other text is
  // looked up by its converted name, and an unknown name is logged and gives an empty result.
  if (const auto number = StringUtils::ReadWhole<int>(name)) return static_cast<GameEventType>(*number);
  const auto type = EnumValue<GameEventType>(StringUtils::UPPER_UNDERLINE_2_UpperCamelCase(name));
  if (!type) Log::Error("TryParseGameEventType, parse error, string : {0}", name);
  return type;
}

std::optional<std::string> GameBIManager::TryParseGameEventType(GameEventType type) {
  // The text comes from the protobuf descriptor, so it is the protocol's spelling of the name, not
  // the C++ one. The descriptor gives null for an unknown number.
  if (auto* known = Record::GameEventType_descriptor()->FindValueByNumber(static_cast<int>(type))) return known->name();
  Log::Error("TryParseGameEventType, parse error, event : {0}", type);
  return std::nullopt;
}

// Goes to the trackers alone, never into the BI queue, and keeps no memory of names already sent.
void GameBIManager::SendThirdPartyEvent(Text name) {
  Log::Note("Try send ThirdParty {0}", name);
  NetHooks::Instance().trackers.facebook(name, {});
  ThirdPartyTracking::Instance().ThirdPartyTrack(name);
}

void GameBIManager::SendReachLevelThirdBI(int level) {
  if (IsAmong(level, {5, 8, 10, 12, 15, 20, 25})) SendThirdPartyEvent(Format("GAME_EVENT_PASS_LV{0}", {level}));
}

void GameBIManager::SendAreaCompleteThirdBI(int areaId) {
  // Area ids start at 101 and the names at 1, so area 103 is sent as "GAME_EVENT_Complete_area3".
  if (IsAmong(areaId, {101, 102, 103, 104})) SendThirdPartyEvent(Format("GAME_EVENT_Complete_area{0}", {areaId - 100}));
}

void GameBIManager::SendRvThirdBI(int videosWatched) {
  if (IsAmong(videosWatched, {10, 15, 20, 25})) SendThirdPartyEvent(Format("RV_DIDREWARD_STAGE_{0}", {videosWatched}));
}

void GameBIManager::SendPurchaseCompleteThirdBI(float dollars) {
  constexpr std::array kPrices{199, 299, 499, 999, 1499};
  // Rounding matters because a float price can land just below the whole cent: 4.99 may give
  // 498.99997, which a plain cast would cut to 498 and so miss the table.
  const auto cents = std::lround(dollars * 100);
  for (auto& [threshold, name] : kFirstDaysValues)
    ThirdPartyTracking::Instance().TrackIAPLTV(name, cents, threshold, kFirstDays);
  // The place in kPrices is part of the name, so a price inserted in the middle would rename those
  // behind it. For 499 the place is 2 and the result "PURCHASE_diamond3_4_99_new"; a price not in
  // the table sends no such event.
  if (const auto price = std::ranges::find(kPrices, cents); price != kPrices.end())
    SendThirdPartyEvent(Format("PURCHASE_diamond{0}_{1}_99_new", {price - kPrices.begin() + 1, cents / 100}));
}

void GameBIManager::SendIapDayBi() {
  const auto& common = StorageManager::Instance().GetStorage<StorageCommon>();
  // Seven days are 604,800,000 ms, and a player exactly that old still passes.
  if (Clock::UtcMs() - DeviceHelper::GetInstallTime() > kFirstDays * 86'400'000LL) return;
  // Every threshold reached is sent, the highest first: 250 cents give IAPLTV_7DAY_2 and then
  // IAPLTV_7DAY_1. Nothing here records that, so each call sends them again.
  for (auto value = std::rbegin(kFirstDaysValues); value != std::rend(kFirstDaysValues); ++value)
    if (common.revenueUSDCents >= value->first) SendThirdPartyEvent(value->second);
}

// Generates the members of Manager<GameBIManager> in this translation unit. A program may hold
// only one such explicit instantiation definition.
template class Manager<GameBIManager>;
