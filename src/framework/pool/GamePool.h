#pragma once
// GamePool keeps hidden copies of templates that come and go often: flying coins, effects, cells. A pool is named by
// the path of its template, grows when it runs out, and lets go of copies that lay idle for long.
//   auto star = GamePool::ObjectPoolManager::Instance().Spawn(ObjectPoolName::CommonHintStars);
//   GamePool::ObjectPoolManager::Instance().DeSpawn(ObjectPoolName::CommonHintStars, star);

#include <list>
#include <map>
#include <string>

#include "framework/Singleton.h"

namespace ObjectPoolName {
inline constexpr std::string_view CommonHintStars = "Prefabs/Effects/vfx_hint_stars_001",
                                  MergeItem = "Prefabs/Merge/MergeItem", ResourceItem = "Prefabs/Common/ResourceItem",
                                  CommonTrail = "Prefabs/Effects/vfx_Trail_0", CommonOpen = "Prefabs/Effects/vfx_Open",
                                  CommonNum = "Prefabs/Home/UIEffectGroup",
                                  PortraitSpine = "Prefabs/PortraitSpine/{0}",  // with the portrait's name
    GiftTitlePath = "Prefabs/Shop/GiftTitle", GameGiftTitlePath = "Prefabs/Shop/GameGiftTitle",
                                  ShopItemPig = "Prefabs/Shop/ShopItemPig",
                                  ShopItemNormalPath = "Prefabs/Shop/ShopItemNormal",
                                  FishBundlePath = "Prefabs/Shop/FishBundle",
                                  ShopItemFlashPath = "Prefabs/Shop/ShopItemFlash",
                                  ShopItemEnergyPath = "Prefabs/Shop/ShopItemEnergy",
                                  MergePackageUnit = "Prefabs/Merge/MergePackageUnit",
                                  CommonBgEffect = "Prefabs/Effects/vfx_Background_004",
                                  ShopItemBattlePass = "Prefabs/Shop/ShopItemBattlePass",
                                  ShopItemBattlePassII = "Prefabs/Shop/ShopItemBattlePassII",
                                  ShopItemBattlePassIII = "Prefabs/Shop/ShopItemBattlePassIII",
                                  vfx_ComboMerge_01 = "Prefabs/Effects/vfx_ComboMerge_01",
                                  vfx_ComboMerge_02 = "Prefabs/Effects/vfx_ComboMerge_02",
                                  vfx_ComboMerge_03 = "Prefabs/Effects/vfx_ComboMerge_03",
                                  vfx_ComboMerge_04 = "Prefabs/Effects/vfx_ComboMerge_04",
                                  vexLeaf01 = "Prefabs/Effects/vexLeaf01", vexLeaf02 = "Prefabs/Effects/vexLeaf02",
                                  vexSmoke = "Prefabs/Effects/vexSmoke", vexFlower = "Prefabs/Effects/vexFlower",
                                  vexClean = "Prefabs/Effects/vexClean",
                                  RecoverCoinStar = "Prefabs/Activity/RecoverCoin/FlyItem";
}

namespace GamePool {

// A new copy of the template at a path, at the top of the scene; none when there is no such template.
Node* CreateGameItem(const std::string& path);

class ObjectPoolManager : public Manager<ObjectPoolManager> {
 public:
  using OnSpawn = Callback<Node*(const std::string& pool)>;
  static constexpr double TIMEOUT = 120;   // seconds of real time that a copy may lie idle
  static constexpr float updateLimit = 5;  // seconds between two looks at them

  // Makes the pool with its copies, unless there is one of that name.
  void CreatePool(std::string_view name, int count, OnSpawn onSpawn = &CreateGameItem);
  // A shown copy for the caller to place; none without such a pool or template.
  Ref<Node> Spawn(std::string_view name);
  // Takes a copy back. Whoever destroys one instead leaves the pool a copy short.
  void DeSpawn(std::string_view name, Ref<Node> copy);
  int CountFree(std::string_view name) const;

 protected:
  void Update() override;

 private:
  struct Parked {
    Ref<Node> copy;
    double since;  // real time
  };
  struct SubPool {
    std::size_t count;  // that it keeps
    OnSpawn onSpawn;
    std::list<Parked> free;  // the oldest first
    std::vector<Ref<Node>> used;
  };
  void Park(SubPool& pool, Node* copy, double since);
  void Sweep(SubPool& pool);

  std::map<std::string, SubPool, std::less<>> pools_;
  Ref<Node> parking_;
  float sinceSweep_ = 0;
};

// Fills the pools that the game begins with, as far as it has their templates.
struct PoolCreator {
  static void InitPool();
};

}  // namespace GamePool
