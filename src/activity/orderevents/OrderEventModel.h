#pragma once
// OrderEventModel is what Express Order, Bottle Post and Order Craze have in common. Each puts orders into a slot of
// its own, and has no entry but their card. The player takes part once in a run:
//   not joined -> joined on entering the board, once a first order can be made and while the run outlasts all orders
//              -> completed by the last hand-in, or expired when that time is up
// While the player takes part, the record's key is not 0.

#include "activity/ActivityManager.h"
#include "activity/ActivityOf.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "framework/helpers/CommonUtils.h"
#include "orders/BaseOrderController.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderHooks.h"

template <class Record, Stored<int> Record::*key> class OrderEventModel : public ActivityOf<Record, OneRecord> {
  using Base = ActivityOf<Record, OneRecord>;

 public:
  using Base::Saved;

  bool IsJoined() const override { return Saved().isJoin; }
  bool IsTimeEnd() const { return (IsJoined() ? Saved().joinEndTime : Saved().activityEndTime) < Clock::ServerMs(); }
  bool CanCreateOrderUI() const { return this->IsRunning() && IsJoined() && !IsTimeEnd(); }
  std::string GetJoinEndTimeString() const {
    if (!this->IsListening()) return {};
    return CommonUtils::FormatLongToTimeStr(Saved().joinEndTime - Clock::ServerMs());
  }

  // Joins, if the player may, and opens the event's window. Who can't make anything yet that an order could ask for may
  // join on a later way to the board.
  bool CanShowJoin() {
    if (!this->IsRunning() || IsJoined()) return false;
    const auto minutes = MinutesNeeded();
    if (!minutes || this->GetActivityLeftTime() <= *minutes * kMinuteMs) return false;
    ForgetFinishedOrders();
    const auto first = Begin();
    if (!first) {
      CompleteAllOrder();
      return false;
    }
    this->Edit().isJoin = true;
    Orders().Announce({first});
    this->Open(this->Info().mainWindow);
    return true;
  }

  void EndSoon() override { record_.joinEndTime = this->SetTempEndTime(/*isStep=*/true, 10); }
  void Clear() override {
    Withdraw();
    ForgetFinishedOrders();
    Base::Clear();
  }

 protected:
  // The row's `owns.orderSlot` is also the type of its orders; `cardBack` is the picture of their cards.
  OrderEventModel(Record& record, ActivityInfo info, std::string_view cardBack)
      : Base(record, std::move(info)), record_(record), cardBack_(cardBack) {}

  static BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }

  virtual std::optional<std::int64_t> MinutesNeeded() const = 0;  // none when the tables have nothing to offer
  virtual void ForgetFinishedOrders() {}                          // of earlier runs, so that their rows come again
  virtual OrderPtr Begin() = 0;                                   // sets key and time, and makes the first order
  virtual OrderPtr GoOn(const StorageOrderItem& finished) = 0;    // makes the next order, or completes
  virtual OrderCardInfo::Series Series() const { return {}; }

  void UpdateJoinTime(int minutes) {
    record_.joinStartTime = Clock::ServerMs();
    record_.joinEndTime = record_.joinStartTime + minutes * kMinuteMs;
  }
  void CompleteAllOrder() {
    record_.*key = 0;
    record_.joinEndTime = 0;
  }
  // Opens the event's window when the last hand-in has been seen to its end. The currency bar doesn't show the prizes
  // before, though they are paid. Whoever leaves the board meanwhile misses the window alone.
  void ShowAfterHandIn(const Args& how = {}, std::vector<ResData> prizes = {}) {
    auto* strip = BaseOrderController::Instance();
    if (strip && strip->Running()) strip->Run(OpenAfterHandIn(how, std::move(prizes)));
  }

  Record& record_;  // of whichever run came last, also while the server hasn't named any

 private:
  static constexpr std::int64_t kMinuteMs = 60'000;

  OrderType::Id Type() const { return static_cast<OrderType::Id>(*this->Info().owns.orderSlot); }
  bool TakesPart() const { return record_.isJoin && record_.*key != 0; }
  void Withdraw() { Orders().TryRemoveOrder(Type()); }

  Task<> OpenAfterHandIn(Args how, std::vector<ResData> prizes) {
    const auto notYetShown = CurrencyGroupManager::Instance().HoldBack(std::move(prizes));
    co_await Until([] { return !BaseOrderController::Instance()->CurrentArea(); });
    this->Open(this->Info().mainWindow, how);
  }

  void CheckJoinEnd() {
    if (!TakesPart() || Clock::ServerMs() < record_.joinEndTime) return;
    Withdraw();
    record_.*key = 0;
  }

  // Before the server has spoken, the clock is the phone's and may be wrong. The order has no card then.
  void OnSecond() override {
    if (ActivityManager::Instance().HasList()) CheckJoinEnd();
  }
  void OnPeriodBegun(Record&) override { Withdraw(); }
  bool OpenPopup(const ActivityInfo::Popup&) override { return CanShowJoin(); }
  bool ShowsOrder() const override { return CanCreateOrderUI(); }

  OrderPtr NextOrder(const OrderPtr& finished) override {
    return finished && finished->type == Type() && TakesPart() ? GoOn(*finished) : nullptr;
  }
  void FillCard(const StorageOrderItem& order, OrderCardInfo& card) const override {
    if (order.type != Type()) return;
    card.back = cardBack_;
    card.timeLeft = GetJoinEndTimeString();
    card.series = Series();
    const bool isAlone = card.series.window.empty();
    if (isAlone && !order.extraRewardIds.empty())
      card.marks.insert(card.marks.begin(), {order.extraRewardIds[0], order.extraRewardNums[0]});
  }

  std::string_view cardBack_;
};
