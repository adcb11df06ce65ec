/*
 * Flies the balloon down the screen and runs the window that a tap on it opens. TryShow() stores
 * the offer and DoMove() starts the flight; OnClick() hands the window a copy of the offer and
 * DoMove() as the callback for a refusal, and stops the flight. Paying goes through LuckyBalloon,
 * whose onTaken both puts the balloon away and closes the window, so neither has to know the
 * other.
 */
#include "merge/balloon/MergeMainBalloon.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "config/ad/ADConstDefine.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "economy/AdHooks.h"
#include "economy/PriceLabel.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/core/Random.h"
#include "engine/draw/Screen.h"
#include "merge/MergeMainController.h"
#include "ui/UIManager.h"

using enum GameEventType;

namespace {

// Positions count upwards, so the start lies 400 above the top edge and the end far below it.
constexpr float kStartY = 400, kEndY = -1800;  // from the top of the screen
constexpr double kFlightSeconds = 60;

bool CanPlayVideo() { return AdHooks::Instance().canPlay(ADConstDefine::RV_BALLOON); }

}  // namespace

// Reset() also runs on onBackLogin, which ends an offer in flight.
void MergeMainBalloon::PrivateAwake() {
  Bind(button, &MergeMainBalloon::OnClick);
  LuckyBalloon::Instance().onTaken += {this, &MergeMainBalloon::Reset};
  SceneHooks::Instance().onBackLogin += {this, &MergeMainBalloon::Reset};
}

// LuckyBalloon::Check() starts the next wait, so it must not be asked while a balloon is still
// out: that would spend an offer nobody sees.
void MergeMainBalloon::Check(bool isDebug) {
  if (GetNode()->Active() && !isDebug) return;
  if (auto offer = LuckyBalloon::Instance().Check(isDebug)) TryShow(std::move(*offer));
}

void MergeMainBalloon::DebugShowPay(int packId) {
  auto& packs = AdConfigExtendConfigManager::Instance().BalloonPackList;
  auto* pack = packs.Find(packId);
  if (!pack && packs.size() > 0)
    pack = &packs[static_cast<std::size_t>(Random::Range(0, static_cast<int>(packs.size())))];
  if (pack) TryShow(BalloonOffer::Of(*pack));
}

// It passes over the bag, and must not catch an item that is dropped there.
void MergeMainBalloon::Update() { touch->touchable = MergeMainController::Instance()->Board().activeIndex() < 0; }

// Reset() comes first, so an empty offer leaves the balloon hidden, and a new one starts from the
// top.
void MergeMainBalloon::TryShow(BalloonOffer offer) {
  Reset();
  offer_ = std::move(offer);
  if (offer_.rewards.empty()) return;
  paidLook->SetActive(offer_.pack);
  parcel->SetActive(offer_.pack);
  freeLook->SetActive(!offer_.pack);
  gifts.Show(offer_.pack ? std::vector<ResData>() : offer_.rewards,
             [](CommonRewardItem& cell, const ResData& gift) { cell.Init(gift); });
  // Has to precede DoMove(), which does nothing for a hidden balloon.
  GetNode()->SetActive(true);
  DoMove();
}

void MergeMainBalloon::OnClick() {
  const Callback<void()> goOn(this, &MergeMainBalloon::DoMove);
  // The flight stops only if the window did open; otherwise no refusal would ever set the balloon
  // moving again.
  if (UIManager::Instance().OpenWindow(UINameConst::UIPopupLuckyBalloon, {offer_, goOn})) flight_.Kill();
}

// Starts the flight and also resumes it. It sets out from the present position with the full 60
// seconds, so a balloon that was held floats on more slowly. After a taken offer the node is
// hidden and the call has no effect.
void MergeMainBalloon::DoMove() {
  flight_.Kill();
  if (!GetNode()->Active()) return;
  // It ends slowly, which has to be well below the tallest screen.
  const float end = std::min(kEndY, -Screen::LayoutSize().y - kStartY);
  // On a layout 1280 high the end is -1800, as -1680 would be nearer; at 1920 it is -2320.
  flight_ = MoveToAnchored(GetNode(), {GetNode()->AnchoredPosition().x, end}, kFlightSeconds);
  flight_.OnComplete({this, &MergeMainBalloon::Reset});
}

void MergeMainBalloon::Reset() {
  flight_.Kill();
  GetNode()->SetActive(false);
  GetNode()->SetAnchoredPosition({GetNode()->AnchoredPosition().x, kStartY});
}

// --- The offer ---

void UIPopupLuckyBalloonController::PrivateAwake() {
  Bind(close, [this] {
    Report(GameEventBalloonClose);
    AnimCloseWindow();
  });
  Bind(diamonds, &UIPopupLuckyBalloonController::OnClickDiamonds);
  balloon_.onTaken += {this, [this] { CloseWindowWithinUIMgr(true); }};
}

void UIPopupLuckyBalloonController::OnOpenWindow(const Args& args) {
  offer_ = args.Get<BalloonOffer>(0);
  declined_ = args.Get<Callback<void()>>(1);
  rewards.Show(offer_.rewards);
  picture->SetSprite(offer_.pack ? "MergeWindows/BalloonGold" : "MergeWindows/Balloon");  // the one that was tapped
  // The ways to pay share one parent. All are hidden here, and the two Init methods bring back
  // what suits the offer.
  for (auto* way : buy->GetNode()->Parent()->Children()) way->SetActive(false);
  offer_.pack ? InitWithPay() : InitWithRv();
  // Has to follow the Init call, which sets the kind_ that is reported.
  Report(GameEventBalloonPop);
}

// A balloon that was taken has gone, and doesn't mind.
void UIPopupLuckyBalloonController::OnCloseWindow(bool) { declined_(); }

void UIPopupLuckyBalloonController::ClickUIMask() {
  UIWindowController::ClickUIMask();
  declined_();
}

// The tap only places the order; the goods come with LuckyBalloon::PurchaseSuccess().
void UIPopupLuckyBalloonController::InitWithPay() {
  kind_ = std::to_string(offer_.pack->Id);
  buy->GetNode()->SetActive(true);
  PriceLabel::Show(price, offer_.pack->ShopItem);
  Bind(buy, [this] {
    Report(GameEventBalloonClick, kind_);
    balloon_.Purchase(*offer_.pack);
  });
}

void UIPopupLuckyBalloonController::InitWithRv() {
  const auto cost = balloon_.DiamondPrice();
  // With a cost of 20 and 5 diamonds in hand, the button is hidden while a video can play. Without
  // a video it shows all the same, and a tap leads to buying the missing diamonds.
  const bool offersDiamonds = cost && (!CanPlayVideo() || UserData::Instance().CanAfford(ResourceId::Diamond, *cost));
  kind_ = "rv";
  if (offersDiamonds) kind_ = CanPlayVideo() ? "dia&rv" : "diamond";
  diamonds->GetNode()->SetActive(offersDiamonds);
  diamondPrice->SetText(cost.value_or(0));

  // Not bound to the window: a video that was watched pays, whatever has become of it.
  auto watched = [offer = offer_, kind = kind_](bool isWatched) {
    if (!isWatched) return;
    LuckyBalloon::Instance().Take(offer);
    // Sent directly, because Report() needs a window that may be gone by now.
    GameBIManager::Instance().SendGameEvent(GameEventBalloonGain, kind, "rv");
  };
  RewardedButton::Create(video, {.placement = std::string(ADConstDefine::RV_BALLOON),
                                 .onResult = watched,
                                 .onClick = {this, [this] { Report(GameEventBalloonClick, "rv"); }},
                                 .outer_reward = true,
                                 .subject = [offer = offer_] { return offer.AsSubject(); }});
  Every(1, &UIPopupLuckyBalloonController::RefreshLoading);
}

// Runs every second, so the loading sign gives way once a video turns up.
void UIPopupLuckyBalloonController::RefreshLoading() {
  loading->SetActive(!video->GetNode()->Active() && !diamonds->GetNode()->Active());
}

// A failed payment with a price still standing means too few diamonds; with no price left, nothing
// more happens.
void UIPopupLuckyBalloonController::OnClickDiamonds() {
  Report(GameEventBalloonClick, "diamond");
  if (balloon_.TakeForDiamonds(offer_))
    Report(GameEventBalloonGain, "diamond");
  else if (const auto cost = balloon_.DiamondPrice())
    BuyResourceManager::Instance().TryShowBuyResource(ResourceId::Diamond, *cost, "LuckBalloon");
}

void UIPopupLuckyBalloonController::Report(GameEventType event, const std::string& how) const {
  GameBIManager::Instance().SendGameEvent(event, kind_, how);
}
