#pragma once
// IAPUtils knows the currency of the player's store account, and tells by fixed rates roughly what dollars are in it.
//   IAPUtils::Instance().GetLocalizedPriceString(4.99)  ->  "€3.74"

#include "framework/Singleton.h"
#include "platform/Billing.h"

struct IAPUtils : Singleton<IAPUtils> {
  std::string DeviceCurrencyCode = "USD";
  std::string DeviceCurrencySymbol = "US$";
  bool Has_Inited = false;

  void TakeCurrencyOf(const Billing::Product& product);  // the first product counts
  double GetLocalizedPrice(double dollars) const;        // unchanged in a currency without a rate
  std::string GetLocalizedPriceString(double dollars) const;
};
