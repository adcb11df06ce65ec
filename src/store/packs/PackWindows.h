/*
 * Declares a shared window for the two one-time offers, which differ only in their model and in
 * what they report, and a separate one for the daily list.
 */
#pragma once
// The three packs on the window of all offers. Each is opened with who has opened it, for the analytics.

#include "store/OfferWindow.h"
#include "store/packs/PackOffer.h"

class PackOfferWindow : public OfferWindow {
 protected:
  explicit PackOfferWindow(PackOffer& offer) : offer_(offer) {}
  void OnOpenWindow(const Args& args) override;
  void Take(std::size_t index, const Pack& pack) override;
  void Report(GameEventType type) const;

 private:
  std::vector<Pack> Packs() const override;
  std::int64_t TimeLeft() const override;
  bool IsOver() const override;
  void OnCloseButton() override;

  // Not owned. Both subclasses bind it to a singleton model, so the window keeps no state of the
  // offer.
  PackOffer& offer_;
  std::string source_;
};

class UIPopupIcebreakingPackController : public PackOfferWindow {
 public:
  UIPopupIcebreakingPackController() : PackOfferWindow(IcebreakingPackModel::Instance()) {}

 private:
  void OnOpenWindow(const Args& args) override;
};

class UIPopupNewbieGiftController : public PackOfferWindow {
 public:
  UIPopupNewbieGiftController() : PackOfferWindow(NewbieGiftkModel::Instance()) {}

 private:
  void Take(std::size_t index, const Pack& pack) override;
};

// Derives from OfferWindow directly because its model is no PackOffer: it has several parcels and
// a list that is replaced, not one deadline after which all is over.
class UINewDailyGiftController : public OfferWindow {
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  std::vector<Pack> Packs() const override;
  std::int64_t TimeLeft() const override;
  void Take(std::size_t index, const Pack& pack) override;

  std::string source_;
};
