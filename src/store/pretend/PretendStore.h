#pragma once
// PretendStore plays the phone's store at a desktop. It sells the catalogue at its dollar prices, asks on a sheet of
// its own, and takes no money. Like a real one it keeps its receipts apart from the game's save, in
// "pretend/store.json" of the data folder. It exists only where ConfigurationController::MayPretend allows it.
//   PretendStore::Current().answer = PretendStore::Pay;  // in an OnlineTest with UseStandIns: no sheet comes

#include "platform/Billing.h"

namespace UINameConst {
inline constexpr std::string_view UITestStore = "Pretend/UITestStore";
}

class PretendStore : public Billing {
 public:
  static PretendStore& Current();  // throws when the game has none
  static constexpr int kApprovalSeconds = 30;

  // --- What tests make of it, until the game ends ---
  enum Answer { Ask, Pay, Cancel, Defer, Fail, Silence };
  Answer answer = Ask;
  bool startsUp = true;
  bool tellsTwice = false;                            // of each receipt
  bool losesConfirms = false;                         // they never arrive
  bool holdsReports = false;                          // receipts are kept, and told of once this ends
  std::vector<std::string> OpenTransactions() const;  // that nobody has confirmed
  int Unconfirmed() const { return static_cast<int>(OpenTransactions().size()); }
  int Sold() const { return static_cast<int>(till_.count); }  // ever, on this phone

  PretendStore();
  void Init(Catalogue catalogue) override;
  void Buy(const std::string& productId) override;
  void Confirm(const std::string& transactionId) override;
  void Poll(Listener& listener) override;
  bool TakesRealMoney() const override { return false; }

 private:
  struct Sale {
    std::string product, transaction;
    std::int64_t approvedAt = 0;  // Unix milliseconds; 0: it needed no approval
    bool isConfirmed = false;     // only what isn't consumable is kept then
    FIELDS(Sale, product, transaction, approvedAt, isConfirmed)
    bool isTold = false;  // since Init
  };
  struct Till {
    std::int64_t count = 0;  // of all sales ever
    std::vector<Sale> sales;
    FIELDS(Till, count, sales)
  };
  struct Question {
    std::string product;
    std::shared_ptr<Answer> answer;  // Ask while the sheet is open
  };

  void Start(Listener& listener);
  void Decide(const std::string& product, Answer decision, Listener& listener);
  bool Sell(const std::string& product, std::int64_t approvedAt);
  void TellOfSales(Listener& listener);
  bool HasSale(const std::string& product) const;
  const Ware* WareOf(const std::string& product) const;
  bool Keep() const;

  Catalogue catalogue_;
  Till till_;
  bool isStarting_ = false, isStarted_ = false;
  std::vector<Question> questions_;
};

void RegisterPretendStore();  // its sheet, and itself where it may be
