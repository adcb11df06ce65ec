#pragma once
// The windows of One and One and of Three Parcels.

#include "store/OfferWindow.h"

// Always the first two packs of the chain, whichever is next.
class UIPopupGiftBagSendOneController : public OfferWindow {
  Part<Text> caption{this, "Root/Text"};

  void OnOpenWindow(const Args& args) override;
  std::vector<Pack> Packs() const override;
  std::int64_t TimeLeft() const override;
  void Take(std::size_t index, const Pack& pack) override;
  bool IsOver() const override;
};

class UIPopupThreeGiftController : public OfferWindow {
  std::vector<Pack> Packs() const override;
  std::int64_t TimeLeft() const override;
  void Take(std::size_t index, const Pack& pack) override;
  bool IsOver() const override;
};
