// What the player sees when energy, diamonds or coins are short, and the small offers around money.
#include <span>

#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "config/ad/ADConstDefine.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/AdHooks.h"
#include "economy/PriceLabel.h"
#include "economy/Windows.h"
#include "economy/energy/EnergyOffer.h"
#include "economy/energy/EnergyPackageModel.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/core/Format.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/ServeWindow.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/guide/Guide.h"

namespace {

void Report(GameEventType type) { GameBIManager::Instance().SendGameEvent(type); }

// A card that pays a placement's bonus for one video or several. Its window closes with the last.
class VideoCard : public View {
 public:
  // `close` runs at the tap for the last video, `played` when a result arrives. With two videos
  // needed, the tap at "1/2" is the one that closes the window.
  void Offer(std::string_view placement, Callback<void()> close, Callback<void()> played = {}) {
    placement_ = placement;
    const auto bonus = AdConfigHandle::Instance().GetBonus(placement, false);
    // A placement without a bonus shows "+0".
    amount->SetText(Format("+{0}", {bonus.empty() ? 0 : bonus.front().count}));
    ShowViews();
    // The result may arrive after the window is gone. The card is therefore held by a Ref and
    // tested before it is redrawn, while `played` runs in either case.
    auto onResult = [card = Ref<VideoCard>(this), played] {
      if (card) card->ShowViews();
      played();
    };
    auto onClick = [this, close] {
      if (Views().IsNextTheLast()) close();
    };
    RewardedButton::Create(watch, {placement_, RewardedButton::Disable, onResult, {}, {this, onClick}});
  }

 private:
  Part<Text> amount{this, "NumText"};
  Part<Button> watch{this, "WatchButton"};
  Part<Text> label{this, "WatchButton/Text"};

  // Asked afresh each time, so the card keeps no count of its own that could fall behind.
  AdHooks::Views Views() const { return AdHooks::Instance().views(placement_); }
  void ShowViews() {
    const auto [watched, needed] = Views();
    // Two videos show progress such as "0/2"; a single one shows just the word for watching.
    label->SetText(needed > 1 ? Format("{0}/{1}", {watched, needed}) : "&key.UI_button_watch");
  }

  std::string placement_;
};

// One parcel of the energy package: its contents, its price and a discount badge.
class EnergyBuyItem : public View {
 public:
  void Show(const Global::EnergyPackage& row) {
    // Takes the id alone, so the button doesn't depend on how long the row lives.
    Bind(buy, [id = row.Id] { EnergyPackageModel::Instance().Purchase(id); });
    PriceLabel::Show(price, row.Id);
    discount->SetText(row.Discount);
    // Hides the label's parent, so the badge goes along with its text.
    discount->GetNode()->Parent()->SetActive(!row.Discount.empty());
    contents.Show(CommonUtils::FormatReward(row.ItemId, row.ItemNum));
    // An item named in the row puts its own picture on each card. This has to follow
    // contents.Show, which sets the cards up.
    if (!row.Itemname.empty())
      for (auto& card : contents)
        card->Find("Icon")->Get<Image>()->SetSprite(MergeConfigManager::Instance().mergeIcon(row.Itemname));
  }

 private:
  Part<Button> buy{this, "Button"};
  Part<Text> price{this, "Button/Text"}, discount{this, "Discount/Text"};
  Cells<CommonRewardItem> contents{this, "RewardGroup/Item"};
};

}  // namespace

// --- Energy ---

class UIPopupBuyEnergyController : public UIWindow {
  Part<Button> close{this, "Root/ContentGroup/BGGroup/CloseButton"};
  Part<Node> forDiamonds{this, "Root/ContentGroup/FG"}, forVideo{this, "Root/ContentGroup/FG1"};
  Part<Text> amount{this, "Root/ContentGroup/FG/NumText"}, price{this, "Root/ContentGroup/FG/BuyButton/Text"};
  Part<Button> buy{this, "Root/ContentGroup/FG/BuyButton"};

  void PrivateAwake() override {
    // Only the close button reports this event; a tap beside the window declines without it.
    Bind(close, [this] {
      Report(GameEventType::GameEventLackEnergyClose);
      Decline();
    });
    Bind(buy, &UIPopupBuyEnergyController::Buy);
    Tutorial().RegisterTarget(GuideTargetType::FreeEnergy, buy->GetNode(), {.topLayers = {buy->GetNode()}});
    // Decided once, when the window is created. A video that becomes available later doesn't show
    // until the window is created again.
    forVideo->SetActive(AdHooks::Instance().canPlay(ADConstDefine::RV_GET_ENERGY));
    forVideo->Add<VideoCard>()->Offer(ADConstDefine::RV_GET_ENERGY, {this, [this] { AnimCloseWindow(); }},
                                      [] { Report(GameEventType::GameEventLackEnergyRv); });
  }

  void OnOpenWindow(const Args&) override {
    // Taken anew at each opening, because the price rises with the day's purchases.
    offer_ = EnergyOffer::Today();
    forDiamonds->SetActive(offer_.has_value());
    // Without an offer the diamond half is hidden and its button can't be reached. Buy relies on
    // this, as it reads offer_ without a test.
    if (!offer_) return;
    // Changes this window's copy alone; the next call of Today() gives the normal price again.
    if (StartsLesson()) offer_->price = 0;
    amount->SetText(Format("+{0}", {offer_->row->ItemCount}));
    price->SetText(offer_->price);
  }

  // The tutorial's refill is free.
  static bool StartsLesson() {
    // True when the lesson already points at the button, or starts now for this amount of energy.
    // Otherwise a player with no energy and an unfinished lesson gets the AddEnergy trigger, but
    // still pays.
    const int energy = UserData::Instance().GetRes(ResourceId::Energy);
    if (Tutorial().IsTargetTypeGuide(GuideTargetType::FreeEnergy) ||
        Tutorial().Trigger(GuideTriggerPosition::FreeEnergy, std::to_string(energy)))
      return true;
    if (energy < 1 && !Tutorial().isFinished(GuideTriggerPosition::FreeEnergy))
      Tutorial().Trigger(GuideTriggerPosition::AddEnergy, "0");
    return false;
  }

  void Buy() {
    // The lesson ends with the tap itself, before the wallet is looked at. Its price of 0 then
    // passes the check below.
    Tutorial().FinishCurrent(GuideTargetType::FreeEnergy);
    if (!UserData::Instance().CanAfford(ResourceId::Diamond, offer_->price)) {
      BuyResourceManager::Instance().TryShowBuyResource(ResourceId::Diamond, offer_->price, "diamond_lack_flash");
      // The window stays open under the diamond popup, so the player can come back and buy.
      return;
    }
    offer_->Buy();
    FlyGameObjectManager::Instance().FlyCurrency(ResourceId::Energy, offer_->row->ItemCount, forDiamonds->Position());
    AnimCloseWindow();
  }

  void ClickUIMask() override {
    // During the lesson a tap beside the window does nothing, so the player can't leave before
    // taking the refill.
    if (!canClickMask || Tutorial().IsTargetTypeGuide(GuideTargetType::FreeEnergy)) return;
    // Cleared at the first tap; a second one during the closing animation would decline again.
    canClickMask = false;
    Decline();
  }

  void Decline() {
    // The follow-up waits until the window has closed. CanShow does more than ask: it brings up
    // the energy package when that is due, and only otherwise does the newbie gift get its turn.
    AnimCloseWindow([] {
      if (!EnergyPackageModel::Instance().CanShow()) StoreHooks::Instance().offerNewbieGift();
    });
  }

  std::optional<EnergyOffer> offer_;
};

// The energy package with its parcels and a countdown. Declining it leads on to the newbie gift.
class UIPopupEnergyBuyController : public UIWindowController {
  static constexpr std::size_t kMostParcels = 3;

  Part<Button> close{this, "Root/CloseButton"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Cells<EnergyBuyItem> parcels{this, "Root/Gift"};

  void PrivateAwake() override {
    Bind(close, &UIPopupEnergyBuyController::Decline);
    const auto& rows = GlobalConfigManager::Instance().EnergyPackageList;
    // Shows the first three rows at most; with two rows the span ends at the second.
    parcels.Show(std::span(rows.begin(), std::min(rows.size(), kMostParcels)));
    // Called once by hand, so the label has its time before the first tick a second later.
    ShowTime();
    Every(1, &UIPopupEnergyBuyController::ShowTime);
  }

  void ShowTime() { timeLeft->SetText(EnergyPackageModel::Instance().GetGetPackageLeftTimeString()); }

  void ClickUIMask() override {
    if (!canClickMask) return;
    canClickMask = false;
    Decline();
  }

  void Decline() {
    AnimCloseWindow([] { StoreHooks::Instance().offerNewbieGift(); });
  }
};

// --- Diamonds ---

// Opens with the way to the shop, if there is one, and the price.
class UIPopupDiamondLnsufficientController : public UIWindowController {
  Part<Button> goOn{this, "Root/Button"}, close{this, "Root/ButtonClose"};
  Part<Text> label{this, "Root/Button/Text"};
  Part<Text> missing{this, "Root/BubbleGroup/Text"}, price{this, "Root/BubbleGroup/Num"};

  void PrivateAwake() override { BindClose(close); }

  void OnOpenWindow(const Args& args) override {
    // An empty callback is a valid argument: the button then reads OK and only closes the window.
    const auto toShop = args.Get<Callback<void()>>(0);
    Bind(goOn, [this, toShop] { AnimCloseWindow(toShop); });
    label->SetText(toShop ? "&key.UI_button_to_shop" : "&key.UI_button_ok");
    // Without a price both numbers keep what the window was built with.
    if (args.size() < 2) return;
    // A price of 100 with 3 diamonds in the wallet shows 97 missing, next to the price itself.
    const int needed = args.Get<int>(1), gap = std::abs(needed - UserData::Instance().GetRes(ResourceId::Diamond));
    missing->SetText(LocalizationManager::Instance().GetLocalizedStringWithFormats("ui_deficient_gmes_desc", {gap}));
    price->SetText(needed);
  }
};

// Offers diamonds for watching videos. The card does the work, and closes the window with the last
// video.
class UIBuyDiamondController : public UIWindow {
  Part<Button> close{this, "Root/BGGroup/CloseButton"};
  Part<Node> card{this, "Root/ContentGroup"};

  void PrivateAwake() override {
    BindClose(close);
    card->Add<VideoCard>()->Offer(ADConstDefine::RV_GET_DIAMOND, {this, [this] { AnimCloseWindow(); }});
  }

  void ClickUIMask() override { AnimCloseWindow(); }
};

// --- Coins ---

class UIPopupNoMoneyController : public UIWindowController {
  static constexpr const char* kLesson = "EnterMerge";

  Part<Button> play{this, "Root/WindowsGroup/ButtonStart"}, close{this, "Root/WindowsGroup/ButtonClose"};
  Part<Text> title{this, "Root/WindowsGroup/TextTitle"}, text{this, "Root/WindowsGroup/DecorationText"};
  Part<Image> icon{this, "Root/WindowsGroup/MiddleGroup/CurrencyIcon"};
  Part<Node> forCoins{this, "Root/WindowsGroup/MiddleGroup/Role/Coin"};
  Part<Node> forRareCoins{this, "Root/WindowsGroup/MiddleGroup/Role/Gem"};

  void PrivateAwake() override {
    BindClose(close);
    Bind(play, [this] {
      // Ends the lesson before the window goes. The parameter has to match the one used for the
      // target and the trigger.
      Tutorial().FinishCurrent(GuideTargetType::MiniGame_Button, kLesson);
      AnimCloseWindow(&GoToBoard);
    });
    Tutorial().RegisterTarget(GuideTargetType::MiniGame_Button, play->GetNode(),
                              {.param = kLesson, .topLayers = {play->GetNode()}});
  }

  void OnOpenWindow(const Args& args) override {
    // Opened without an argument, the window speaks of coins.
    const int id = args.Get<int>(0, ResourceId::Coin);
    icon->SetSprite(UserData::GetResourceIcon(id, UserData::Big));
    forCoins->SetActive(id == ResourceId::Coin);
    forRareCoins->SetActive(id == ResourceId::RareDecoCoin);
    // Only the rare coins need other texts; for coins the window keeps those it was built with.
    if (id == ResourceId::RareDecoCoin) {
      title->SetText("&key.ui_tip_crystal_notenough_title");
      text->SetText("&key.ui_tip_crystal_notenough_desc");
    }
    // Comes after PrivateAwake has registered the play button, so the lesson finds its target.
    Tutorial().Trigger(GuideTriggerPosition::MiniGame_Button, kLesson, kLesson);
  }

  static void GoToBoard() {
    using namespace UINameConst;
    // A player who is already on the board needs no change of scene, only the closing of what lies
    // over it.
    if (SceneFsm::Instance().GetCurrSceneType() != StatusType::Game) SceneFsm::Instance().TransitionGame();
    SceneHooks::Instance().plot.LeavePlotScene();
    for (auto path : {UIDailyRV, UIStore, UIPopupTask, MermaidMapBuild}) UIManager::Instance().CloseWindow(path, true);
  }
};

// --- For money ---

// Opens with the resource and the source of its shortage, which gets its usual answer when the pack is declined.
class UIBuyResourcesController : public UIWindow {
  Part<Button> close{this, "Root/BGGroup/CloseButton"}, buy{this, "Root/ContentGroup/FG/BuyButton"};
  Part<Text> title{this, "Root/ContentGroup/TitleText"}, text{this, "Root/ContentGroup/IntroduceText"};
  Part<Text> amount{this, "Root/ContentGroup/FG/NumText"}, price{this, "Root/ContentGroup/FG/BuyButton/Text"};
  Part<Image> icon{this, "Root/ContentGroup/FG/Icon"};

  void PrivateAwake() override {
    Bind(close, &UIBuyResourcesController::Decline);
    // A purchase closes the window without Decline, so the pack isn't marked as refused and no
    // second offer follows.
    EventDispatcher::Instance().AddEventListener(EventEnum::BUYSOURCES_PURCHASE, {this, [this] { AnimCloseWindow(); }});
  }

  void OnOpenWindow(const Args& args) override {
    static const std::map<int, std::pair<const char*, const char*>> kTexts{
        {ResourceId::Diamond, {"&key.UI_common_not_enough_gems", "&key.UI_common_not_enough_gems_desc3"}},
        {ResourceId::Energy, {"&key.UI_common_energy", "&key.UI_RefillLives_text"}},
        {ResourceId::Coin, {"&key.UI_common_not_enough_coins", "&key.UI_common_not_enough_coins_desc3"}}};
    id_ = args.Get<int>(0);
    source_ = args.Get<std::string>(1);
    // A resource without an entry keeps the texts the window was built with.
    if (const auto texts = kTexts.find(id_); texts != kTexts.end()) {
      title->SetText(texts->second.first);
      text->SetText(texts->second.second);
    }
    const auto pack = BuyResourceManager::Instance().GetBuyResourceData(id_);
    // Needs both a pack on offer and a shop row for its id. If either is missing, the button is
    // hidden and the rest of the card stays untouched.
    const bool isSold = pack && GlobalConfigManager::Instance().GetTableShopByID(pack->shopId);
    buy->GetNode()->SetActive(isSold);
    if (!isSold) return;
    amount->SetText(pack->count);
    icon->SetSprite("CoomonAtlas/" + pack->icon);
    PriceLabel::Show(price, pack->shopId);
    // Bound at each opening, since the pack and with it the shop id may differ from the last time.
    Bind(buy, [this, shopId = pack->shopId] { StoreHooks::Instance().purchase(shopId, {.source = source_}); });
  }

  void ClickUIMask() override {
    if (canClickMask) {
      canClickMask = false;
      Decline();
    }
  }

  void Decline() {
    // Copies the id and the source, because this runs after the closing animation and shouldn't
    // depend on the window. The refusal is saved first, then the player gets the usual answer for
    // the resource.
    AnimCloseWindow([id = id_, source = source_] {
      BuyResourceManager::Instance().SetResCloseData(id, true);
      BuyResourceManager::Instance().TryShowBuyResource(id, 0, source);
    });
  }

  int id_ = 0;
  std::string source_;
};

// Sells the removal of ads, or shows that the player already has it.
class UISkipAdsController : public UIWindowController {
  static constexpr int RemoveAdShopId = 99;

  Part<Button> close{this, "Root/UIBg/WindowsGroup/ButtonClose"}, buy{this, "Root/UIBg/WindowsGroup/ButtonBuy"};
  Part<Node> obtained{this, "Root/UIBg/WindowsGroup/ButtonObtained"};
  Part<Text> price{this, "Root/UIBg/WindowsGroup/ButtonBuy/TextPrice"};

  void PrivateAwake() override {
    BindClose(close);
    Bind(buy, [] { StoreHooks::Instance().purchase(RemoveAdShopId, {.source = "skip_ads"}); });
    EventDispatcher::Instance().AddEventListener(EventEnum::OnIAPItemPaid, {this, &UISkipAdsController::OnPaid});
  }

  void OnOpenWindow(const Args&) override { Refresh(); }

  void OnPaid() {
    // Comes first, so that the window shows the new state while it closes.
    Refresh();
    AnimCloseWindow();
  }

  void Refresh() {
    const bool isBought = StorageManager::Instance().GetStorage<StorageHome>().shopData.gotNoAds;
    obtained->SetActive(isBought);
    // Three states are possible: bought shows the mark, not bought shows the button, and where no
    // money is taken neither appears.
    buy->GetNode()->SetActive(!isBought && StoreHooks::Instance().TakesMoney());
    PriceLabel::Show(price, RemoveAdShopId);
  }
};

// Windows are opened by path, so a new controller above also needs its line here.
void RegisterShortageWindows() {
  UIWindows::Register<UIPopupBuyEnergyController>();
  ServeWindow<UIPopupEnergyBuyController>(UINameConst::UIPopupEnergyBuy);
  UIWindows::Register<UIPopupDiamondLnsufficientController>();
  UIWindows::Register<UIBuyDiamondController>();
  UIWindows::Register<UIPopupNoMoneyController>();
  UIWindows::Register<UIBuyResourcesController>();
  UIWindows::Register<UISkipAdsController>();

  auto sample = [](std::string_view path, const Args& args) {
    // The stored callback copies the arguments but holds only a view of the path, whose text must
    // therefore live as long as the samples.
    WindowSamples::Instance().Add(path, [=] { UIManager::Instance().OpenWindow(path, args); });
  };
  // A callback that does nothing is still not empty, so this sample shows the button to the shop.
  sample(UINameConst::UIPopupDiamondLnsufficient, {Callback<void()>([] {}), 12500});
  // Both kinds of coin get a sample, as the picture and the texts differ between them.
  for (const int id : {ResourceId::Coin, ResourceId::RareDecoCoin}) sample(UINameConst::UIPopupNoMoney, {id});
  for (const int id : {ResourceId::Coin, ResourceId::Diamond, ResourceId::Energy})
    sample(UINameConst::UIBuyResources, {id});
}
