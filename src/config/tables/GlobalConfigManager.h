#pragma once
// GlobalConfigManager holds what most features need a little of: named numbers, the tutorial, stories, sounds, the
// store's products and packs, avatars.
//   int cap = GlobalConfigManager::Instance().GetNumValue("MaxUserEnergy");

#include "config/tables/NumberTables.h"
#include "config/tables/StoreTables.h"
#include "config/tables/StoryTables.h"

class GlobalConfigManager : public TableTrimSingleton<GlobalConfigManager> {
 public:
  GlobalConfigManager();
  ~GlobalConfigManager() override;

  Table<Global::GlobalConfigNumber> GlobalConfigNumberList{this, "globalconfignumber"};
  Table<Global::MultipleOrderRewardConfig> MultipleOrderRewardConfigList{this, "multipleorderrewardconfig"};
  Table<Global::GuideMiniGame> GuideMiniGameList{this, "guideminigame"};
  Table<Global::Guide> GuideList{this, "guide"};
  Table<Global::Bundle> BundleList{this, "bundle"};
  Table<Global::Guide2> Guide2List{this, "guide_2"};
  Table<Global::Roles> RolesList{this, "roles"};
  Table<Global::Story> StoryList{this, "story"};
  Table<Global::NewbieGift> NewbieGiftList{this, "newbiegift"};
  Table<Global::Item> ItemList{this, "item"};
  Table<Global::BalloonReward> BalloonRewardList{this, "balloonreward"};
  Table<Global::Shop> ShopList{this, "shop"};
  Table<Global::RoleColor> RoleColorList{this, "rolecolor"};
  Table<Global::StoryMovie> StoryMovieList{this, "storymovie"};
  Table<Global::Sound> SoundList{this, "sound"};
  Table<Global::Avatar> AvatarList{this, "avatar"};
  Table<Global::AvatarFrame> AvatarFrameList{this, "avatarframe"};
  Table<Global::EnergyPackage> EnergyPackageList{this, "energypackage"};
  Table<Global::PayLevelConfig> PayLevelConfigList{this, "paylevelconfig"};
  Table<Global::PayLevelGlobalConfig> PayLevelGlobalConfigList{this, "paylevelglobalconfig"};
  Table<Global::NewDailyPackGroupConfig> NewDailyPackGroupConfigList{this, "newdailypackgroupconfig"};
  Table<Global::NewDailyPackLevelConfig> NewDailyPackLevelConfigList{this, "newdailypacklevelconfig"};
  Table<Global::NewDailyPackPackageConfig> NewDailyPackPackageConfigList{this, "newdailypackpackageconfig"};
  Table<Global::NewDailyPackLevelChangeConfig> NewDailyPackLevelChangeConfigList{this, "newdailypacklevelchangeconfig"};
  Table<Global::PushNotification> PushNotificationList{this, "pushnotification"};

  // A named value as a whole number, 0 when it is missing or none, and as the text that it is.
  int GetNumValue(const std::string& key) const;
  std::string GetGlobal_Config_Number_Value(const std::string& key) const;

  std::vector<const Global::Shop*> GetTableShopByType(ShopProductType type) const;
  const Global::Shop* GetTableShopByID(int id) const { return ShopList.Find(id); }
  const Global::Shop* GetTableShopByPruchaseId(std::string_view purchaseId) const;  // the phone store's product id
  const Global::Bundle* GetTableBundleByShopID(int shopId) const;
  const Global::EnergyPackage* GetEnergyPackage() const {
    return EnergyPackageList.empty() ? nullptr : &EnergyPackageList[0];
  }

  std::string GetSoundName(int soundId) const;  // with its folder
  std::string GetSoundPath(int soundId) const;

  const Global::Story* GetTableStory(int id) const { return StoryList.Find(id); }
  const Global::Story* GetTableStory(StoryTrigger trigger, std::string_view param) const;
  const Global::StoryMovie* GetTableMovie(int id) const { return StoryMovieList.Find(id); }
  const Global::StoryMovie* GetTableStoryMovie(StoryMovieTrigger trigger, std::string_view param) const;

  // The tutorial that the player's game mode has, in the order of its table, or what may start at a position by Id.
  std::vector<const Global::Guide*> GetGuides() const;
  std::vector<const Global::Guide*> GetGuidesByPosition(int position) const;

 private:
  void Trim() override;

  std::unordered_map<std::string, const Global::GlobalConfigNumber*> numbers_;
  std::map<std::string, const Global::Story*> stories_;  // by what triggers them
  std::map<std::string, const Global::StoryMovie*> movies_;
};
