#pragma once
// Ledger checks, after each frame that has changed the save, that whatever the player has earned or bought is paid or
// owed, exactly once. It keeps its books inside the save, so that a kill or another save takes both back together.
//   Ledger ledger;  // a member of the fixture, for it has to outlive the game
//   trial.Launch();
//   ledger.Watch();  // after each start
//   ... play ...
//   EXPECT_EQ(ledger.Faults(), std::vector<std::string>());

#include "app/EventResGranted.h"
#include "economy/StoreHooks.h"
#include "testing/ledger/Accounts.h"
#include "testing/ledger/Wares.h"

struct StorageOrderItem;

class Ledger {
 public:
  void Watch();
  void Open();  // once: from now on the books count, and what the player has now is where they begin
  // What it knows for sure when the game dies in the middle of a frame, just after a write. Before a write that is what
  // it knows already.
  Ledger AfterWrite() const;

  const std::vector<std::string>& Faults() const { return faults_; }
  int Undelivered() const;  // of the store's sales
  int UnpaidVideos() const { return watched_ - videos_.Count(); }
  // How much was checked: the audits, and the payments of each account.
  const std::map<std::string, int>& Amounts() const { return amounts_; }

 private:
  using Goods = std::map<int, int>;  // by id

  // Counts in the save what was earned outside it. What went with a save that was replaced stays counted.
  struct Tally {
    int inSave = 0, givenUp = 0;
    int Count() const { return inSave + givenUp; }
    void TakeFromAnotherSave(int count) { givenUp += std::exchange(inSave, count) - count; }
  };

  void Listen();
  void WatchDeliveries();
  void OnGrant(const EventResGranted* grant);
  void OnOrder(const StorageOrderItem& order);
  void OnAnotherSave();

  Delivery Deliver(const Purchase& purchase, const Callback<Delivery(const Purchase&)>& taker);
  void PayVideo(std::string_view placement, const Json& subject, const Callback<void()>& pay);
  void BeginParcel(bool isPurchase);
  void CheckParcel(const std::string& name, const std::vector<ResData>& promised);
  void CountPurchase();

  Statement Enter(const Account& account);  // what it has newly earned
  Goods Surplus(const Account& account);    // earned, and neither paid nor owed; below 0 where too much was paid
  void Audit();
  void AuditWallet();
  void AuditCounts();
  void AuditOutside();
  void Complain(const std::string& fault);

  std::vector<std::string> faults_;
  std::map<std::string, int> amounts_;
  bool isOpen_ = false;
  enum class Game { HasEnded, Loads, Runs } game_ = Game::HasEnded;
  std::uint64_t auditedVersion_ = 0;
  int auditedWindows_ = 0;
  bool isBalloonPaying_ = false;  // in this frame
  // What is being delivered now for money or for a video.
  struct Parcel {
    Goods goods;  // so far
    bool isUncounted = false;
  };
  std::optional<Parcel> parcel_;
  int watched_ = 0;           // videos
  Tally purchases_, videos_;  // that were paid
};
