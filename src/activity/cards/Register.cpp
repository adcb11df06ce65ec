/*
 * Connects the card album with the wallet, the activities, the windows and the samples. What needs
 * no tables is registered at once. The windows of the themes depend on the config, so LoadAlbum is
 * hooked to the loading of the tables, reads the config and then serves a set of windows for each
 * theme. The tables themselves are announced through a separate call.
 */
#include "activity/cards/Register.h"

#include "activity/ActivityManager.h"
#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardBookModel.h"
#include "activity/cards/CardUIName.h"
#include "activity/cards/windows/UICardBookController.h"
#include "activity/cards/windows/UICardController.h"
#include "activity/cards/windows/UICardGiftController.h"
#include "activity/cards/windows/UICardMainController.h"
#include "activity/cards/windows/UICardRewardController.h"
#include "activity/cards/windows/UIOpenCardController.h"
#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "economy/flights/FlyTargets.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

namespace {

// Gains of envelopes and wild cards go to the album's model, which also says what an envelope is
// exchanged for.
void ConnectWallet() {
  using namespace ResourceId;
  auto add = [](int id, int count, const ItemChangeReasonArgs& reason, bool) {
    CardBookModel::Instance().AddRes(id, count, reason);
  };
  auto exchange = [](const ResData& envelope) { return CardBookModel::Instance().ExchangeFor(envelope); };
  UserData::Instance().RegisterOwner(CardPackageFreeLevel1, WildCard5,
                                     {.get = {}, .add = add, .consume = {}, .exchange = exchange});
  auto& targets = FlyTargets::Instance();
  // The tile is looked up when the target is asked for, because it comes and goes with the event.
  targets.Add(CardPackageFreeLevel1, CardPackagePayLevel5,
              [] { return Entries().GetDynamicEntry(CardBookActivityModel::kPackageEntry); });
  targets.Add(WildCard3, WildCard5, [] { return Entries().GetDynamicEntry(CardBookActivityModel::kCollectionEntry); });
}

// Opening and rewards bring a shade of their own, which no tap closes.
void ServeWindowsOf(CardBookThemeState theme) {
  using namespace CardUIName;
  ServeWindow<UICardMainController>(theme.GetCardUIName(UICardMain));
  ServeWindow<UICardBookController>(theme.GetCardUIName(UICardBook));
  ServeWindow<UIOpenCardController>(theme.GetCardUIName(UIOpenCard), {.addUIMask = false});
  // One controller serves both celebrations; its argument, a book or a theme, makes the
  // difference.
  for (auto window : {UICardRewardBook, UICardRewardTheme})
    ServeWindow<UICardRewardController>(theme.GetCardUIName(window), {.addUIMask = false});
}

void LoadAlbum() {
  // Must come first, since the themes below are those of the config.
  CardBookConfigManager::Instance().InitConfig();
  for (auto theme : CardBookModel::Instance().Themes()) ServeWindowsOf(theme);
}

void AddSamples() {
  auto add = [](std::string_view window, Callback<Args()> arguments) {
    // The arguments are built when a sample is opened, not here, where the tables may not be
    // loaded yet. The event is started first, so the window finds a run that is under way.
    WindowSamples::Instance().Add(window, [window, arguments] {
      ActivityManager::Instance().StartByHand(ActivityRun::Around(CardBookActivityModel::Instance().Guid(), 24, 72));
      UIManager::Instance().OpenWindow(window, arguments());
    });
  };
  const CardBookThemeState theme(CardUIName::kFirstTheme);
  // The last book and the last offer are taken, so the samples don't depend on particular ids.
  auto lastBook = [theme] { return Args{theme.CardBookStateList().back()}; };
  add(CardUIName::UICardBook, lastBook);
  add(CardUIName::UICardRewardBook, lastBook);
  add(CardUIName::UICardRewardTheme, [theme] { return Args{theme}; });
  add(CardUIName::UIOpenCard, [theme] {
    return Args{OpenedCardPackage{.package = theme.StarStoreOffers().back(), .theme = theme, .cards = {}}};
  });
  add(UINameConst::UIMainCardGift, {});
  add(UINameConst::UIMainCard, {});
}

}  // namespace

void RegisterCardCollection() {
  SceneHooks::Instance().onLoadTables += &LoadAlbum;
  ActivityManager::Instance().Register(CardBookActivityModel::Instance());
  ConnectWallet();
  ServeWindow<UICardGiftController>(UINameConst::UIMainCardGift);
  ServeWindow<UICardController>(UINameConst::UIMainCard);
  AddSamples();
}

void ListCardCollectionTables(TableFamilies& families) {
  families.push_back(&CardBookConfigManager::Instance());
  families.push_back(&CardBookActivityConfigManager::Instance());
}
