/*
 * Decides whether a feature is open by comparing the player's level with a number from the global
 * configuration. A feature type is first turned into a key; callers may also pass a key directly.
 * The number is read at the first question and then remembered, but not before the configuration
 * is there. A level of 0 means open to all, since players start at level 1.
 */
#include "economy/level/FunctionUnlock.h"

#include "config/tables/GlobalConfigManager.h"
#include "economy/level/ExperenceModel.h"
#include "framework/text/StringUtils.h"

namespace {

// The strings are looked up exactly as written, so unusual spellings such as "sotre_bundle_unlock"
// have to match the table. Changing one on this side alone would make its level 0 and open the
// feature to everybody.
const char* KeyOf(FuncUnlockType type) {
  using enum FuncUnlockType;
  // There is no default, so a compiler can warn when a new type lacks its key. A value outside the
  // enum ends up with the empty key, which reads as level 0.
  switch (type) {
    case GameStore: return "shop_unlock";
    case BubbleOpen: return "Bubble_unlock";
    case Bag: return "package_unlock";
    case CustomerGift: return "customer_gift_unlock";
    case Balloon: return "balloon_unlock";
    case ItemSell: return "item_sell_unlock";
    case LikeUs: return "LikeUsUnlockLevel";
    case RateUs: return "RateUsUnlockLevel";
    case GiftBagLink: return "gift_bag_link_unlock";
    case Bundle: return "sotre_bundle_unlock";
    case IceBreak: return "icebreak_pack_unlock";
    case PigBank: return "piggybank_unlock";
    case BattlePass: return "battle_pass_unlock";
    case BattlePassII: return "battle_pass_II_unlock";
    case BattlePassIII: return "battle_pass_III_unlock";
    case ThreeGift: return "three_gift_unlock";
    case FlashSale: return "flash_sale_unlock";
    case NewDailyPack: return "new_dailypack_unlock";
    case DailyRv: return "tv_reward";
    case LimitTimeOrder: return "limittimeorder_unlock";
    case CoinCollect: return "coincollect_unlock";
    case EnergyPack: return "energypack_unlock";
    case LimitOrderLine: return "limitorderline_unlock";
    case FishPondCleanup: return "fishpond_unlock";
    case CatSwimming: return "cat_swimming";
    case NewbieGift: return "newbieBenefits_unlock";
    case CrazeOrder: return "crazeoder_unlock";
    case GiftBagSendOne: return "gift_bag_send_one_unlock";
    case CardCollection: return "cardcollection_unlock";
    case CityRacing: return "cityexpress_unlock";
    case CoinCompetition: return "coin_competition_unlock";
    case ConchMusic: return "conch_music_unlock";
    case DailyBonus: return "daily_bonus_unlock";
    case TreasureHunt: return "treasure_hunt_unlock";
    case ShootMouse: return "shoot_mouse_unlock";
    case MiniGame_Deo: return "miniGameStatus_decoUnlock";
    case SummerWatermelonThree: return "summerWatermelonThree_decoUnlock";
  }
  return "";
}

// A key without a number is misspelt, and what it should open is open to everybody.
int ReadLevel(std::string_view key) {
  // An empty key stands for a feature without a level, so it is not logged as a mistake.
  if (key.empty()) return 0;
  const auto number = GlobalConfigManager::Instance().GetGlobal_Config_Number_Value(std::string(key));
  const auto level = StringUtils::ReadWhole<int>(number);
  if (!level) Log::Error("No number in \"globalconfignumber\" has the key {0}, so its feature is open to all.", key);
  return level.value_or(0);
}

// The transparent comparison lets find take a string_view without building a string for each
// question.
struct KnownLevels : Singleton<KnownLevels> {
  std::map<std::string, int, std::less<>> of;
};

}  // namespace

// The view points at a string literal, so it stays valid however long the key is kept.
UnlockKey::UnlockKey(FuncUnlockType type) : name(KeyOf(type)) {}

namespace FunctionUnlock {

int GetUnlockValue(UnlockKey key) {
  // This 0 is returned without being stored. If it were remembered, the feature would stay open
  // after the real level had arrived.
  if (!GlobalConfigManager::Instance().ConfigInit) return 0;
  auto& known = KnownLevels::Instance().of;
  auto level = known.find(key.name);
  // A failed read is stored as 0 too, so a missing number is logged once and not at each question.
  if (level == known.end()) level = known.emplace(key.name, ReadLevel(key.name)).first;
  return level->second;
}

bool IsOpen(UnlockKey key) { return ExperenceModel::Instance().GetLevel() >= GetUnlockValue(key); }

// With an unlock level of 10 this is true from level 8, and it stays true once the feature is
// open.
bool IsUnlockSoon(UnlockKey key) { return ExperenceModel::Instance().GetLevel() >= GetUnlockValue(key) - 2; }

}  // namespace FunctionUnlock
