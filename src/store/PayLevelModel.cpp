/*
 * Moves the player's pay level by comparing the day in the save with the server's day. There is no
 * timer: UpdateState runs when the level is read or a payment comes in, and closes the recorded
 * day at most once per call, by one level at most. All state is in the StoragePayLevel record,
 * which the first call begins. Until the remote configuration has arrived, a listener waits to
 * assign the group again.
 */
#include "store/PayLevelModel.h"

#include "config/ad/AdConfigHandle.h"
#include "config/ad/AdConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "framework/DebugRows.h"
#include "sdk/SDKEvents.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

constexpr std::int64_t kDayMs = 86'400'000;

const Global::PayLevelConfig* RowOf(int level) {
  return GlobalConfigManager::Instance().PayLevelConfigList.Find(level);
}

int GroupOfPlayer() {
  // Without an ad configuration the player belongs to group 1.
  auto* common = AdConfigHandle::Instance().GetCommon();
  return common ? common->FirstDayPack : 1;
}

int StartLevel() {
  auto* group = PayLevelModel::GlobalConfig();
  return group ? group->StartLevel : 0;
}

// Whoever has paid once falls no lower.
bool IsOnFloor() {
  auto& record = PayLevelModel::Storage();
  auto* group = PayLevelModel::GlobalConfig();
  return record.hasPay && group && record.payLevel <= group->MinLevelAfterPay;
}

// A limit of 0 is never reached.
bool Reaches(float value, int limit) { return limit >= 1 && value >= static_cast<float>(limit); }

// The rows of the table are the only levels.
void MoveBy(int steps) {
  // A step past either end of the table changes nothing, and the counts go on as well, since only
  // ChangePayLevel resets them.
  const int level = PayLevelModel::Storage().payLevel + steps;
  if (RowOf(level)) PayLevelModel::ChangePayLevel(level);
}

}  // namespace

// Whole days by integer division: 86,399,999 ms is still day 0, and 86,400,000 ms is day 1.
int PayLevelModel::CurDayId() { return static_cast<int>(Clock::ServerMs() / kDayMs); }

StoragePayLevel& PayLevelModel::Storage() { return StorageManager::Instance().GetStorage<StorageHome>().payLevel; }

const Global::PayLevelGlobalConfig* PayLevelModel::GlobalConfig() {
  // A reference into the save: the group is drawn once and then kept, even if the configuration
  // changes later.
  auto& group = Storage().groupId;
  if (group < 1) group = GroupOfPlayer();
  return GlobalConfigManager::Instance().PayLevelGlobalConfigList.Find(group);
}

const Global::PayLevelConfig* PayLevelModel::GetCurPayLevelConfig() {
  UpdateState();
  return RowOf(Storage().payLevel);
}

void PayLevelModel::UpdateState() {
  auto& record = Storage();
  // A dayId of 0 marks a record that has not begun.
  if (record.dayId == 0) return Begin();
  // When the clock has gone back, the record follows it without closing a day. What was paid stays
  // and counts for the earlier day.
  if (CurDayId() < record.dayId) record.dayId = CurDayId();
  auto* rules = RowOf(record.payLevel);
  // If the table lacks the level, the day stays open: there are no limits to judge it by.
  if (rules && CurDayId() > record.dayId) CloseDay(*rules);
}

void PayLevelModel::OnPaySuccess(const Global::Shop& product) {
  // Must come before the amount is added, or a payment on a new day would count for the day
  // before.
  UpdateState();
  if (product.Price <= 0) return;
  Storage().hasPay = true;
  Storage().curDayPayValue += product.Price;
}

void PayLevelModel::ChangePayLevel(int level) {
  auto& record = Storage();
  // The same level keeps its counts; they start anew only with a real change.
  if (record.payLevel == level) return;
  record.payLevel = level;
  record.curDayPayValue = 0;
  record.continuePayDays = 0;
  record.continueUnPayDays = 0;
}

void PayLevelModel::Begin() {
  // Setting the day first ends the unbegun state, so later updates don't come here and register
  // the listeners again.
  Storage().dayId = CurDayId();
  ChangePayLevel(StartLevel());
  if (AdConfigManager::Instance().IsRemote) return;
  // The server may yet put the player into another group. A save that replaces this one has its own level.
  EventBus::Register<ConfigHubUpdatedEvent>({this, &PayLevelModel::TakeRemoteGroup});
  EventBus::Register<ProfileReplacedEvent>({this, &PayLevelModel::StopWaitingForRemoteGroup});
}

void PayLevelModel::TakeRemoteGroup() {
  // The group is taken once; later updates of the configuration leave the level alone.
  StopWaitingForRemoteGroup();
  const int level = StartLevel();
  Storage().groupId = GroupOfPlayer();
  Storage().dayId = CurDayId();
  ChangePayLevel(level);
}

void PayLevelModel::StopWaitingForRemoteGroup() {
  EventBus::UnRegister<ConfigHubUpdatedEvent>({this, &PayLevelModel::TakeRemoteGroup});
}

void PayLevelModel::CloseDay(const Global::PayLevelConfig& rules) {
  auto& record = Storage();
  // At least 1, as UpdateState calls this only when the day has moved on.
  const int passed = CurDayId() - record.dayId;
  // Copied before the record's amount is set to 0 for the new day.
  const float paid = record.curDayPayValue;
  record.dayId = CurDayId();
  record.curDayPayValue = 0;
  if (paid > 0) {
    ++record.continuePayDays;
    record.continueUnPayDays = 0;
  } else {
    // An absence counts as one day, unless the level can't fall anyway.
    const bool cannotFall = rules.DownGradeContinueUnPayDays < 0 || IsOnFloor();
    // With five days passed, the count grows by 1 where the level can fall, and by 5 on the floor.
    record.continueUnPayDays += cannotFall ? passed : 1;
    record.continuePayDays = 0;
  }

  // Either reason is enough, and both together still give one step. With a limit of three paying
  // days, the third close raises the level and the run begins again at 0.
  if (Reaches(paid, rules.UpGradeSingleDayPayValue) || Reaches(record.continuePayDays, rules.UpGradeContinuePayDays))
    MoveBy(1);
  else if (!IsOnFloor() && Reaches(record.continueUnPayDays, rules.DownGradeContinueUnPayDays))
    MoveBy(-1);
}

namespace {

// A number of the record that is edited as a text. What is no number counts as 0.
template <class T> void AddNumber(const DebugRows::Category& page, const char* name, const char* label,
                                  Stored<T> StoragePayLevel::*member) {
  const auto show = [member] { return WriteJson((PayLevelModel::Storage().*member)()); };
  page.Value<std::string>(name, label, show, [member](std::string text) {
    T number{};
    PayLevelModel::Storage().*member = ReadText(GetSchema<T>(), &number, text) ? number : T();
  });
}

}  // namespace

void AddPayLevelDebugRows() {
  const DebugRows::Category page{"0_付费分层"};  // pay level
  page.Command("ResetPayLevel", "重置付费分层",
               [] {
                 // Clearing sets dayId to 0, so the update right after it begins the record anew.
                 ClearStorage(PayLevelModel::Storage());
                 PayLevelModel::Instance().UpdateState();
               })
      .closes = true;
  page.Value<int>("CurPayLevel", "当前分层", [] {
    PayLevelModel::Instance().UpdateState();
    return PayLevelModel::Storage().payLevel();
  });
  // Lowering the day and then running the update command plays a change of day; entering 0 makes
  // the update begin the record anew.
  AddNumber(page, "CurPayLevelDay", "日期", &StoragePayLevel::dayId);
  AddNumber(page, "CurPayLevelDayPayValue", "当日付费金额", &StoragePayLevel::curDayPayValue);
  AddNumber(page, "CurPayLevelContinuePayDay", "付费天数", &StoragePayLevel::continuePayDays);
  AddNumber(page, "CurPayLevelContinueUnPayDay", "未付费天数", &StoragePayLevel::continueUnPayDays);
  page.Command("UpdatePayLevel", "更新", [] { PayLevelModel::Instance().UpdateState(); }).closes = true;
}
