/*
 * Base for tests that run the online game against pretended services, with shortcuts to the save
 * and the windows. The constructor installs the services right after its base is built, so a
 * derived test can start the game with them in place.
 */
#pragma once
// The game online, with the stand-ins of a desktop.

#include "ads/pretend/PretendAds.h"
#include "ads/pretend/PretendServices.h"
#include "ads/pretend/PretendSignIn.h"
#include "ads/pretend/StandIns.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "testing/OnlineTest.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"

class StandInTest : public OnlineTest {
 protected:
  explicit StandInTest(Player player = Settled) : OnlineTest(player) { UseStandIns(); }

  static StandIns& Services() { return StandIns::Instance(); }
  static StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
  static StorageCommon& Common() { return StorageManager::Instance().GetStorage<StorageCommon>(); }
  static int Diamonds() { return UserData::Instance().GetRes(ResourceId::Diamond); }
  static std::string Notice() {
    auto* notice = UIManager::Instance().GetOpenedWindowByPath<UIPopupNoticeController>(UINameConst::UINotice);
    // An empty text also means that no notice is open.
    return notice ? notice->Data().DescString : "";
  }

  void Tap(std::string_view path) {
    Press(path);
    Pass(0.6);
  }
  void ConfirmNotice() { Tap("Root/ButtonGroup/ButtonNew"); }
  void TakeReward() {
    // A failed ASSERT leaves only this helper, not the test that called it.
    ASSERT_TRUE(PassUntil([this] { return Shows(UINameConst::UIPopupReward); }));
    Pass(1.5);
    Press("Root/getRward");
    Pass(3);
  }
};
