#pragma once
// OfferWindow is the one window of all offers: a scene with its host, the time left, and one to four packs.
// An offer brings a template that puts its title, line, scene and host on "Shop/Offer" (with its own packs, "Gift1" and
// on), "Shop/OfferOfTwo" (a parcel and a gift), "Shop/OfferOfThree" or "Shop/OfferOfFour" (the fourth is all three), as
// Home/UIPopupNewbieGift.xml shows it, and a controller that answers three questions:
//   class UIPopupWellGiftController : public OfferWindow {
//     std::vector<Pack> Packs() const override { return {{.shopId = row.ShopId, .goods = row.Goods()}}; }
//     std::int64_t TimeLeft() const override { return WellModel::Instance().GetActivityLeftTime(); }
//     void Take(std::size_t, const Pack& pack) override {
//       StoreHooks::Instance().purchase(pack.shopId, {.activityId = WellModel::Instance().ActivityId()});
//     }
//   };
// The window asks again every second, after a tap and after each delivery, so a model need not tell it anything. The
// goods come through StoreHooks::deliveries, whether it is open or not.

#include "framework/ResData.h"
#include "ui/UIWindow.h"

struct Pack {
  enum State {
    ForSale,  // shows its price
    Free,
    Locked,         // free, once the pack before it is bought
    LockedForSale,  // shows its price, and waits for the pack before it
    Bought,
  };
  int shopId = 0;
  std::vector<ResData> goods = {};  // the first five are shown
  State state = ForSale;
  std::string title = {};  // a text key; without one the template's title stays
  int discount = 0;        // percent; it must hold at the shop's own prices
  bool isBestValue = false;
  bool operator==(const Pack&) const = default;
};

class OfferWindow : public UIWindowController {
 protected:
  virtual std::vector<Pack> Packs() const = 0;  // those for which the template has no place are left out
  virtual std::int64_t TimeLeft() const = 0;    // milliseconds
  // The player has tapped a pack that is for sale or free, and that is still what the window showed.
  virtual void Take(std::size_t index, const Pack& pack) = 0;
  // The window closes by itself when this holds: by default when the time is up, or all is bought.
  virtual bool IsOver() const;
  virtual void OnCloseButton() { AnimCloseWindow(); }

  // An override of either calls this one too.
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Refresh();

 private:
  class Cell;
  Part<Button> close{this, "Root/CloseButton"};
  Part<Text> time{this, "Root/TimeGroup/TimeText"};

  void Show();
  void OnTap(std::size_t index);

  std::vector<Ref<Cell>> cells_;
};
