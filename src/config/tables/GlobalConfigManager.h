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

  Table<GlobalConfigNumber> GlobalConfigNumberList{this, "globalconfignumber"};
  Table<MultipleOrderRewardConfig> MultipleOrderRewardConfigList{this, "multipleorderrewardconfig"};
  Table<GuideMiniGame> GuideMiniGameList{this, "guideminigame"};
  Table<Guide> GuideList{this, "guide"};
  Table<::Bundle> BundleList{this, "bundle"};
  Table<Guide2> Guide2List{this, "guide_2"};
  Table<Roles> RolesList{this, "roles"};
  Table<Story> StoryList{this, "story"};
  Table<NewbieGift> NewbieGiftList{this, "newbiegift"};
  Table<Item> ItemList{this, "item"};
  Table<BalloonReward> BalloonRewardList{this, "balloonreward"};
  Table<Shop> ShopList{this, "shop"};
  Table<RoleColor> RoleColorList{this, "rolecolor"};
  Table<StoryMovie> StoryMovieList{this, "storymovie"};
  Table<Sound> SoundList{this, "sound"};
  Table<Avatar> AvatarList{this, "avatar"};
  Table<AvatarFrame> AvatarFrameList{this, "avatarframe"};
  Table<EnergyPackage> EnergyPackageList{this, "energypackage"};
  Table<PayLevelConfig> PayLevelConfigList{this, "paylevelconfig"};
  Table<PayLevelGlobalConfig> PayLevelGlobalConfigList{this, "paylevelglobalconfig"};
  Table<NewDailyPackGroupConfig> NewDailyPackGroupConfigList{this, "newdailypackgroupconfig"};
  Table<NewDailyPackLevelConfig> NewDailyPackLevelConfigList{this, "newdailypacklevelconfig"};
  Table<NewDailyPackPackageConfig> NewDailyPackPackageConfigList{this, "newdailypackpackageconfig"};
  Table<NewDailyPackLevelChangeConfig> NewDailyPackLevelChangeConfigList{this, "newdailypacklevelchangeconfig"};
  Table<PushNotification> PushNotificationList{this, "pushnotification"};

  // A named value as a whole number, 0 when it is missing or none, and as the text that it is.
  int GetNumValue(const std::string& key) const;
  std::string GetGlobal_Config_Number_Value(const std::string& key) const;

  std::vector<const Shop*> GetTableShopByType(ShopProductType type) const;
  const Shop* GetTableShopByID(int id) const { return ShopList.Find(id); }
  const Shop* GetTableShopByPruchaseId(std::string_view purchaseId) const;  // the phone store's product id
  const ::Bundle* GetTableBundleByShopID(int shopId) const;
  const EnergyPackage* GetEnergyPackage() const { return EnergyPackageList.empty() ? nullptr : &EnergyPackageList[0]; }

  std::string GetSoundName(int soundId) const;  // with its folder
  std::string GetSoundPath(int soundId) const;

  const Story* GetTableStory(int id) const { return StoryList.Find(id); }
  const Story* GetTableStory(StoryTrigger trigger, std::string_view param) const;
  const StoryMovie* GetTableMovie(int id) const { return StoryMovieList.Find(id); }
  const StoryMovie* GetTableStoryMovie(StoryMovieTrigger trigger, std::string_view param) const;

  // The tutorial that the player's game mode has, in the order of its table, or what may start at a position by Id.
  std::vector<const Guide*> GetGuides() const;
  std::vector<const Guide*> GetGuidesByPosition(int position) const;

 private:
  void Trim() override;

  std::unordered_map<std::string, const GlobalConfigNumber*> numbers_;
  std::map<std::string, const Story*> stories_;  // by what triggers them
  std::map<std::string, const StoryMovie*> movies_;
};
