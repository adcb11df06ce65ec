#pragma once
// FunctionUnlock knows at which level each feature opens. The levels are numbers of the global configuration; a feature
// without one is open from the start. A new feature names the key of its number itself.
//   if (FunctionUnlock::IsOpen(FuncUnlockType::Bag)) ...
//   if (FunctionUnlock::IsOpen("well_unlock")) ...

#include <string_view>

enum class FuncUnlockType {
  GameStore,
  BubbleOpen,
  Bag,
  CustomerGift,
  Balloon,
  ItemSell,
  LikeUs,
  RateUs,
  GiftBagLink,
  Bundle,
  IceBreak,
  PigBank,
  BattlePass,
  BattlePassII,
  BattlePassIII,
  ThreeGift,
  FlashSale,
  NewDailyPack,
  DailyRv,
  LimitTimeOrder,
  CoinCollect,
  EnergyPack,
  LimitOrderLine,
  FishPondCleanup,
  CatSwimming,
  NewbieGift,
  CrazeOrder,
  GiftBagSendOne,
  CardCollection,
  CityRacing,
  CoinCompetition,
  ConchMusic,
  DailyBonus,
  TreasureHunt,
  ShootMouse,
  MiniGame_Deo,
  SummerWatermelonThree,
};

// The key of a level in "globalconfignumber".
struct UnlockKey {
  UnlockKey(FuncUnlockType type);
  constexpr UnlockKey(const char* key) : name(key) {}
  std::string_view name;
};

namespace FunctionUnlock {

int GetUnlockValue(UnlockKey key);  // stays what it was at the first question, until the game starts again
bool IsOpen(UnlockKey key);
bool IsUnlockSoon(UnlockKey key);  // from two levels before, when live events begin to download

}  // namespace FunctionUnlock
