#pragma once
// FunctionUnlock knows at which level each feature opens. The levels are numbers of the global configuration; a feature
// without one is open from the start.
//   if (FunctionUnlock::IsOpen(FuncUnlockType::Bag)) ...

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

namespace FunctionUnlock {

int GetUnlockValue(FuncUnlockType type);  // stays what it was at the first question, until the game starts again
bool IsOpen(FuncUnlockType type);
bool IsUnlockSoon(FuncUnlockType type);  // from two levels before, when live events begin to download

}  // namespace FunctionUnlock
