#pragma once
// A player who is online and can pay at the test store, which says yes without its sheet. For every feature that sells.
//   TEST_F(Paying, TheWellsParcelArrives) { StartEvent("WELL"); Open(kGift); Tap("Root/Gift1/Button"); ... }

#include "activity/ActivityFixture.h"
#include "economy/StoreHooks.h"
#include "net/AccountManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "store/pretend/PretendStore.h"
#include "testing/OnlineTest.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"

class Paying : public Playing<OnlineTest> {
 protected:
  Paying() {
    UseStandIns();
    Paying::Start();
  }

  void Start() override {
    Launch();
    Store().answer = PretendStore::Pay;
    beforeStart();
    GoIn();
  }
  Callback<void()> beforeStart;  // at each later start

  // At the next start the server takes the phone for a new one, and its player keeps the save.
  static void BecomeAnotherPlayer() {
    StorageManager::Instance().GetStorage<StorageCommon>().deviceId = "another phone";
    AccountManager::Instance().Clear();
  }

  static PretendStore& Store() { return PretendStore::Current(); }

  // At the levels of the events' offers, the energy frenzy and the starter parcel are in the way once.
  void ComeHomePastOtherPopups() {
    GoToBoard();
    Pass(0.6);
    UIManager::Instance().CloseWindow(UINameConst::UIPopupEnergyTorrentStart, true);
    ComeHome();
    if (Shows(UINameConst::UIPopupIcebreakingPack)) Tap("Root/CloseButton");
    Pass(0.6);
  }

  // The key of the notice that shows, which is then answered; or nothing.
  std::string ReadNotice() {
    auto* notice = UIManager::Instance().GetOpenedWindowByPath<UIPopupNoticeController>(UINameConst::UINotice);
    if (!notice) return {};
    const auto key = notice->Data().DescString.substr(std::size("&key"));
    Pass(0.4);
    Tap("Root/ButtonGroup/ButtonNew");
    return key;
  }
};
