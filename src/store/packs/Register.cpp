/*
 * Plugs three packs into the game by handing their windows, home buttons, popups, store takers and
 * debug commands to shared registries, which call back later. The home buttons share one base that
 * redraws from the seconds left, and asking for those seconds first lets the model end or refresh
 * its pack. Purchases come back by product type: a delivery taker gets the payment, a goods taker
 * the shop id. The callbacks look their model up when they run, so they hold no pack state of
 * their own.
 */
#include "store/packs/Register.h"

#include "framework/DebugRows.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "home/Aux_ItemBase.h"
#include "sdk/storage/StoragePayLevel.h"
#include "store/PayLevelModel.h"
#include "store/packs/NewDailyPackModel.h"
#include "store/packs/PackWindows.h"
#include "ui/Entries.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

IcebreakingPackModel& Ice() { return IcebreakingPackModel::Instance(); }
NewbieGiftkModel& Newbie() { return NewbieGiftkModel::Instance(); }
NewDailyPackModel& Daily() { return NewDailyPackModel::Instance(); }

// A pack's button at home. It shows while there is time left.
class Aux_Pack : public Aux_ItemBase {
 protected:
  // Only a view of the event's name is kept, so the name has to outlive the button.
  explicit Aux_Pack(std::string_view onBegin) : onBegin_(onBegin) {}
  // UpdateUI asks this at each redraw. An answer may change the model first, so it is more than a
  // plain getter.
  virtual int SecondsLeft() = 0;

 private:
  Part<Text> timeLeft{this, "FreeTag/Text"};

  void PrivateAwake() override { EventDispatcher::Instance().AddEventListener(onBegin_, {this, &Aux_Pack::UpdateUI}); }

  void UpdateUI() override {
    const int seconds = SecondsLeft();
    // The LL makes the product 64 bits wide. In an int, anything above 2,147,483 seconds, about 24
    // days, would overflow; 90 seconds become 90,000 ms.
    timeLeft->SetText(CommonUtils::FormatLongToTimeStr(seconds * 1000LL));
    GetNode()->SetActive(seconds > 0);
  }

  std::string_view onBegin_;
};

template <class Model> class Aux_PackOffer : public Aux_Pack {
 public:
  Aux_PackOffer() : Aux_Pack(Model::Instance().kind.onBegin) {}

 private:
  int SecondsLeft() override {
    // The pack is ended before its time is read, so the button shows the state after the ending.
    Model::Instance().EndWhenTimeIsUp();
    return Model::Instance().GetPackCoolTime();
  }
  void OnButtonClick() override { UIManager::Instance().OpenWindow(Model::Instance().kind.window, {"Click"}); }
};
using Aux_IceBreakPack = Aux_PackOffer<IcebreakingPackModel>;
using Aux_NewbieGift = Aux_PackOffer<NewbieGiftkModel>;

class Aux_NewDailyPack : public Aux_Pack {
 public:
  Aux_NewDailyPack() : Aux_Pack(EventEnum::NewDaily_Pack_Begin) {}

 private:
  int SecondsLeft() override {
    // Refreshing comes first, so the seconds belong to the pack that is current after it.
    Daily().RefreshPack();
    return Daily().GetPackCoolTime();
  }
  void OnButtonClick() override { Daily().ContinuePopupUI(); }
};

// The path callback holds its own copy of the key, since it runs after this call has returned.
// "DailyGift" leads to "Home/DailyGift". No entry can be created while the store takes no money.
template <class Entry> void AddEntry(const std::string& key) {
  Entries().Add({.key = key,
                 .place = EntryPlace::HomeRight,
                 .path = [key] { return "Home/" + key; },
                 .type = &TypeOf<Entry>(),
                 .canCreate = [] { return StoreHooks::Instance().TakesMoney(); }});
}

void AddIcebreakingDebugRows() {
  const DebugRows::Category page{"破冰礼包"};  // ice-breaking pack
  page.Command("ClearIceBreakPack", "清除", [] { Ice().ClearPack(); });
  page.Command("ResetIceBreakPack", "重置",
               [] {
                 // The reset has to come first, so that CanShowUI judges the fresh pack. Its
                 // answer is dropped here.
                 Ice().ResetPack();
                 Ice().CanShowUI();
               })
      .closes = true;
  page.Command("ShowIceBreakPack", "显示破冰礼包 ",
               [] { UIManager::Instance().OpenWindow(UINameConst::UIPopupIcebreakingPack, {"debug"}); })
      .closes = true;
}

void AddDailyDebugRows() {
  const DebugRows::Category page{"每日三礼包"};  // daily pack
  page.Command("ShowNewDailyPack", "显示每日礼包 ", [] { Daily().ContinuePopupUI(); }).closes = true;
  // The rows outlive this function, so they share the number through a pointer. It starts at 0,
  // the value row changes it, and the refresh command reads it when pressed.
  const auto level = std::make_shared<int>();
  page.Value<int>(
          "NewDailyPackID", "newDailyPackId", [level] { return *level; }, [level](int id) { *level = id; })
      .priority = 100;
  page.Command("RefreshNewDailyPack", "指定每日礼包 ", [level] { Daily().DebugRefresh(*level); }).closes = true;
  page.Command("DailyRefreshNewDailyPack", "刷新每日礼包",
               [] {
                 // Overwriting the start time first makes RefreshPack work from -1 instead of the
                 // stored time.
                 Daily().packData().startTime = -1;
                 Daily().RefreshPack();
               })
      .closes = true;
  page.Command("ClearNewDailyPack", "清除每日礼包 ", [] { Daily().ClearPack(); });
  page.Command("ClearPlayLevel", "清除付费组 ", [] { ClearStorage(PayLevelModel::Storage()); });
}

}  // namespace

void RegisterPacks() {
  ServeWindow<UIPopupIcebreakingPackController>(UINameConst::UIPopupIcebreakingPack);
  ServeWindow<UIPopupNewbieGiftController>(UINameConst::UIPopupNewbieGift);
  ServeWindow<UINewDailyGiftController>(UINameConst::UINewDailyGift);
  WindowSamples::Instance().Add(UINameConst::UINewDailyGift, [] {
    // The sample picks its pack before it opens the window, so it doesn't depend on the player's
    // current one.
    Daily().DebugRefresh(2);
    Daily().ContinuePopupUI();
  });

  AddEntry<Aux_NewDailyPack>("DailyGift");
  AddEntry<Aux_IceBreakPack>("ButtonIcebreakingPack");
  AddEntry<Aux_NewbieGift>("NewbieGift");

  // A popup counts as open until what was bought in it has been shown.
  const auto addPopup = [](std::string_view name, std::string_view window, Callback<bool()> test) {
    AutoPopUIManager::Instance().Add(name, std::move(test), {window, UINameConst::UIPopupReward});
  };
  addPopup("IcebreakingPackModel.CanShowUI", UINameConst::UIPopupIcebreakingPack, [] { return Ice().CanShowUI(); });
  addPopup("UIPopupNewbieGiftController.CanShowUIBackHome", UINameConst::UIPopupNewbieGift,
           [] { return Newbie().CanShowUIBackHome(); });
  addPopup("UINewDailyGiftController.CanShowUI", UINameConst::UINewDailyGift, [] { return Daily().CanShowUI(); });

  auto& store = StoreHooks::Instance();
  store.offerNewbieGift = [] { return Newbie().CanShowUI(); };
  // The slots are keyed by product type, so another assignment for the same type would replace the
  // taker set here.
  store.deliveries[ShopProductType::IceBreakPack] = [](const Purchase& paid) { return Ice().PurchaseSuccess(paid); };
  store.deliveries[ShopProductType::NewbieGift] = [](const Purchase& paid) { return Newbie().PurchaseSuccess(paid); };
  store.deliveries[ShopProductType::NewDailyPack] = [](const Purchase& paid) { return Daily().PurchaseSuccess(paid); };
  store.goods[ShopProductType::IceBreakPack] = [](int shopId) { return Ice().GoodsOf(shopId); };
  store.goods[ShopProductType::NewbieGift] = [](int shopId) { return Newbie().GoodsOf(shopId); };
  store.goods[ShopProductType::NewDailyPack] = [](int shopId) { return Daily().GoodsOf(shopId); };

  AddIcebreakingDebugRows();
  AddDailyDebugRows();
}
