#pragma once
// PayRebateLocalModel keeps a time, some hours of the server's clock from the first question on, in which a purchase
// earns a claim. Nothing in the game reports a purchase to it, and a claim grants nothing.

#include "framework/Singleton.h"

class PayRebateLocalModel : public Singleton<PayRebateLocalModel> {
 public:
  std::int64_t GetActivityLeftTime();  // milliseconds
  std::string GetActivityLeftTimeString();
  bool IsOpened();
  bool IsCanClaim() const;

  void OnPurchase();
  void OnPurchaseAniFinish();  // opens its window when there is a claim
  void Claim();
  bool CanShowUI();  // opens its window, once a day
};

void RegisterPayRebate();
