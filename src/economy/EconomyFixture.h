#pragma once
// A settled player, and what tests of the economy look at: the wallet, the bar and the air.

#include "app/UserData.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "engine/ui/Text.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"
#include "ui/UIManager.h"

class Economy : public GameTest {
 protected:
  enum { Coin = ResourceId::Coin, Diamond = ResourceId::Diamond, Energy = ResourceId::Energy, Exp = ResourceId::Exp };
  static constexpr int kItem = 1001;

  static StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
  static FlyGameObjectManager& Flights() { return FlyGameObjectManager::Instance(); }
  static int Has(int id) { return UserData::Instance().GetRes(id); }
  static void Give(int id, int count) { UserData::Instance().AddRes(id, count, {}, false); }
  static void Spend(int id, int count) { UserData::Instance().ConsumeRes(id, count, {}); }

  std::string TextAt(std::string_view path) const { return Find(path)->Get<Text>()->text; }
  Node* Bar(int id) const {
    const std::map<int, std::string> places{{Coin, "0"}, {Energy, "1"}, {Diamond, "2"}};
    return Find("Root/ResourcesGroup/CurrencyBarGroup" + places.at(id));
  }
  std::string OnBar(int id) const { return Bar(id)->Find("Text")->Get<Text>()->text; }
  int Counted(int id) const { return std::stoi(OnBar(id)); }
  // Of one template, or of all.
  static int InTheAir(std::string_view name = {}) {
    return static_cast<int>(std::ranges::count_if(Flights().EffectRoot()->Children(), [&](Node* node) {
      return Ref<Node>(node) && (name.empty() || node->Name() == name);
    }));
  }

  // Writes a word into `told` each time it is called.
  Callback<void()> Tell(std::string word) {
    return [this, word] { told += word + " "; };
  }
  std::string told;
};
