/*
 * Draws the packs that a derived window returns and turns a tap into its Take. Nothing is cached
 * but the pack each cell last showed: Packs() is asked again for each drawing and each tap.
 * Refresh, run by the timer, by a paid purchase and after a tap, redraws first and then closes the
 * window if the offer is over.
 */
#include "store/OfferWindow.h"

#include "economy/PriceLabel.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

class OfferWindow::Cell : public View {
 public:
  void OnTap(Callback<void()> action) {
    // Both buttons can share the action, since Show activates at most one of them.
    Bind(buy, action);
    Bind(take, action);
  }

  void Show(const Pack& pack) {
    shown_ = pack;
    if (!pack.title.empty()) title->SetText("&key." + pack.title);
    // The min keeps the span within the list: seven goods show five, two show two.
    goods.Show(std::span(pack.goods).first(std::min(pack.goods.size(), kMostGoods)));
    if (pack.state == Pack::ForSale) PriceLabel::Show(price, pack.shopId);
    buy->GetNode()->SetActive(pack.state == Pack::ForSale);
    take->GetNode()->SetActive(pack.state == Pack::Free);
    if (pack.state == Pack::LockedForSale) PriceLabel::Show(lockText, pack.shopId);
    lock->SetActive(pack.state == Pack::Locked || pack.state == Pack::LockedForSale);
    check->SetActive(pack.state == Pack::Bought);
    bestValue->SetActive(pack.isBestValue && pack.state == Pack::ForSale);
    discount->SetActive(pack.discount > 0 && pack.state == Pack::ForSale);
    percent->SetText(Format("-{0}%", {pack.discount}));
  }

  const Pack& Shown() const { return shown_; }

 private:
  static constexpr std::size_t kMostGoods = 5;

  Part<Text> title{this, "Text"}, price{this, "Button/Text"}, percent{this, "Discount/Text"};
  Part<Text> lockText{this, "ButtonLock/Text", Optional};
  Cells<CommonRewardItem> goods{this, "RewardGroup/Item"};
  Part<Button> buy{this, "Button"}, take{this, "ButtonFree"};
  Part<Node> lock{this, "ButtonLock"}, check{this, "ButtonFinish"};
  Part<Node> bestValue{this, "BestValue"}, discount{this, "Discount"};

  Pack shown_;
};

bool OfferWindow::IsOver() const {
  // all_of holds for an empty list, so an offer without packs is over too.
  return TimeLeft() <= 0 || std::ranges::all_of(Packs(), [](const Pack& pack) { return pack.state == Pack::Bought; });
}

void OfferWindow::PrivateAwake() {
  Bind(close, &OfferWindow::OnCloseButton);
  // Nodes count from 1 and cells from 0. The search ends at the first missing number, and each
  // round must add a cell or it would find the same node again.
  while (auto node = Find(Format("Root/Gift{0}", {cells_.size() + 1}))) {
    auto* cell = node->Add<Cell>();
    // The index is captured by value, because cells_ grows with the next round.
    cell->OnTap({this, [this, index = cells_.size()] { OnTap(index); }});
    cells_.push_back(cell);
  }
  EventDispatcher::Instance().AddEventListener(EventEnum::OnIAPItemPaid, {this, &OfferWindow::Refresh});
  Every(1, &OfferWindow::Refresh, 1);
}

void OfferWindow::OnOpenWindow(const Args&) { Show(); }

void OfferWindow::Refresh() {
  if (!IsWindowOpened()) return;
  // An offer that is gone keeps its last look while the window goes.
  if (!Packs().empty()) Show();
  if (IsOver()) AnimCloseWindow();
}

void OfferWindow::Show() {
  const auto packs = Packs();
  for (std::size_t i = 0; i < cells_.size(); ++i) {
    cells_[i]->GetNode()->SetActive(i < packs.size());
    if (i < packs.size()) cells_[i]->Show(packs[i]);
  }
  time->SetText(CommonUtils::FormatLongToTimeStr(std::max<std::int64_t>(0, TimeLeft())));
}

void OfferWindow::OnTap(std::size_t index) {
  const auto packs = Packs();
  // The model may have changed since the last drawing. The whole pack is compared, so a new price,
  // state or content makes the tap buy nothing.
  const bool isAsShown = index < packs.size() && packs[index] == cells_[index]->Shown();
  if (isAsShown && !IsOver()) Take(index, packs[index]);
  // Runs after a refused tap as well, so that the player sees what is on offer now.
  Refresh();
}
