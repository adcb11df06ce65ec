#pragma once
// What the tests of the daily features share, on top of any of the bases that play the game.

#include "app/UserData.h"
#include "engine/ui/Text.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "testing/OnlineTest.h"
#include "ui/UIManager.h"

template <class Base> class WithDailyHelpers : public Base {
 protected:
  using Base::Base;
  enum { Coin = ResourceId::Coin, Diamond = ResourceId::Diamond, Energy = ResourceId::Energy };
  static constexpr std::int64_t kDay = 86'400;  // seconds

  static StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
  static StorageCommon& Common() { return StorageManager::Instance().GetStorage<StorageCommon>(); }
  static int Has(int id) { return UserData::Instance().GetRes(id); }
  std::string TextAt(std::string_view path) const { return this->Find(path)->template Get<Text>()->text; }

  // Waits until the button takes a further tap.
  void Tap(std::string_view path) {
    this->Press(path);
    this->Pass(1.1);
  }

  // Taps through the popups of rewards, and tells how many there were.
  int TakeRewards() {
    int popups = 0;
    for (; this->Shows(UINameConst::UIPopupReward) && popups < 5; ++popups) {
      const Ref<UIWindow> popup = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupReward);
      this->Pass(2);
      popup->OnBack();
      this->PassUntil([popup] { return !popup; });
    }
    return popups;
  }
};
