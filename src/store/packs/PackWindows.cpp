/*
 * Turns the state of the pack models into the Pack entries that OfferWindow shows, and passes a
 * tap on to the model's Buy. Prices, goods and deadlines aren't kept here: each call asks the
 * model anew, and the windows hold only the name of their opener for the analytics.
 */
#include "store/packs/PackWindows.h"

#include "config/tables/GlobalConfigManager.h"
#include "framework/events/EventDispatcher.h"
#include "net/GameBIManager.h"
#include "store/packs/NewDailyPackModel.h"

// --- The ice-breaking pack and the newbie gift ---

void PackOfferWindow::OnOpenWindow(const Args& args) {
  source_ = args.Get<std::string>(0);
  OfferWindow::OnOpenWindow(args);
}

void PackOfferWindow::Take(std::size_t, const Pack&) { offer_.Buy(); }

void PackOfferWindow::Report(GameEventType type) const {
  GameBIManager::Instance().SendGameEvent(type, source_, offer_.kind.name);
}

std::vector<Pack> PackOfferWindow::Packs() const {
  auto terms = offer_.Current();
  if (!terms) return {};
  // Only ever shortens: with 4 slots, six goods become four, while two stay two and no empty ones
  // are added.
  terms->goods.resize(std::min(terms->goods.size(), offer_.kind.slots));
  return {{.shopId = terms->shopId,
           .goods = terms->goods,
           .state = offer_.IsCanBuyItem(terms->shopId) ? Pack::ForSale : Pack::Bought,
           .title = terms->title,
           .discount = terms->discount}};
}

std::int64_t PackOfferWindow::TimeLeft() const {
  offer_.EndWhenTimeIsUp();
  // Seconds to milliseconds. The LL makes the product 64 bits wide; as an int it would overflow
  // from about 24 days on.
  return offer_.GetPackCoolTime() * 1000LL;
}

// Settles the deadline first, so an offer whose time has just run out counts as over even if
// nobody else has asked.
bool PackOfferWindow::IsOver() const {
  offer_.EndWhenTimeIsUp();
  return offer_.HasEnded();
}

void PackOfferWindow::OnCloseButton() {
  Report(GameEventType::GameEventPackClose);
  AnimCloseWindow();
}

void UIPopupIcebreakingPackController::OnOpenWindow(const Args& args) {
  PackOfferWindow::OnOpenWindow(args);
  // Has to follow the base call, which stores the source_ that Report sends.
  Report(GameEventType::GameEventPackOpen);
}

void UIPopupNewbieGiftController::Take(std::size_t index, const Pack& pack) {
  PackOfferWindow::Take(index, pack);
  // Sent at the tap, whatever becomes of the payment; the success event comes from
  // PurchaseSuccess.
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventNewbiebenefitsPurchase,
                                          std::to_string(NewbieGiftkModel::Instance().Current()->id));
}

// --- The daily pack ---

void UINewDailyGiftController::PrivateAwake() {
  OfferWindow::PrivateAwake();
  const auto report = [this] {
    GameBIManager::Instance().SendGameEvent(GameEventType::GameEventPackBuySuccess, source_, "Daily");
  };
  EventDispatcher::Instance().AddEventListener(EventEnum::NewDaily_Pack_REFRESH, {this, report});
}

void UINewDailyGiftController::OnOpenWindow(const Args& args) {
  source_ = args.Get<std::string>(0);
  OfferWindow::OnOpenWindow(args);
}

std::vector<Pack> UINewDailyGiftController::Packs() const {
  constexpr int kBestDeal = 2;
  auto& model = NewDailyPackModel::Instance();
  model.RefreshPack();  // at midnight the next list takes this one's place
  std::vector<Pack> packs;
  for (auto& package : model.packData().packInfo) {
    // A parcel whose row is not found stays on sale, without a title or the best-value mark.
    auto* row = GlobalConfigManager::Instance().NewDailyPackPackageConfigList.Find(package->packInfoId);
    packs.push_back({.shopId = package->shopid,
                     .goods = model.GoodsOf(*package),
                     .state = model.IsCanBuyItem(package->shopid) ? Pack::ForSale : Pack::Bought,
                     .title = row ? row->Name : "",
                     .isBestValue = row && row->Best_deal == kBestDeal});
  }
  return packs;
}

std::int64_t UINewDailyGiftController::TimeLeft() const { return NewDailyPackModel::GetShowPackCoolTime() * 1000LL; }

void UINewDailyGiftController::Take(std::size_t index, const Pack&) {
  // The index fits because Packs makes exactly one entry for each element of packInfo, in the same
  // order. Leaving one out there would sell the wrong parcel here.
  NewDailyPackModel::Instance().Buy(*NewDailyPackModel::packData().packInfo[index], source_);
}
