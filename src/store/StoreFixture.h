#pragma once
// A player who is online and can pay at the test store, which says yes without its sheet. For every feature that sells.
//   TEST_F(Paying, TheWellsParcelArrives) { StartEvent("WELL"); Open(kGift); Tap("Root/Gift1/Button"); ... }

#include "activity/ActivityFixture.h"
#include "economy/StoreHooks.h"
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

  static PretendStore& Store() { return PretendStore::Current(); }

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
