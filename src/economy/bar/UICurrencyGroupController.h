#pragma once
// The currency bar at the top of the screen: the level star, coins, energy, diamonds and the way to the shop. Rewards
// fly to its icons, and its numbers count up when they arrive. Features reach it through CurrencyGroupManager.

#include "economy/level/ExperienceProgress.h"
#include "ui/UIWindow.h"

class UICurrencyGroupController : public UIWindowController {
 public:
  void UpdateUI();
  void CheckLevelUp(Callback<void()> done) { star->CheckLevelUp(std::move(done)); }
  void SetAddButtonsActive(bool active);
  void HideShopButton(bool isActive);  // despite its name, true shows it
  Ref<Node> ShopTransform() const { return shop->GetNode(); }

  // Nothing happens for a resource that the bar doesn't show.
  Tween UpdateText(int resId, int arrived, double seconds);
  Ref<Node> GetIconTransform(int resId) const;
  void PlayShakeAnim(int resId);

  // Lifts the bar, or some of its resources, above a window, and puts them back.
  void SetCanvasSortOrder(int order) { GetCanvas().SetOrder(order); }
  void RecoverCanvasSortOrder() { GetCanvas().SetOrder(orgSortOrder_); }
  void SetMultiGroupCanvasSortOrder(const std::vector<int>& resIds, int order);
  void RecoverMultiGroupCanvasSortOrder(const std::vector<int>& resIds);

 private:
  Part<Node> root{this, "Root"};
  Part<ExperienceProgress> star{this, "Root/ResourcesGroup/Slider"};
  Part<CurrencyBar> coins{this, "Root/ResourcesGroup/CurrencyBarGroup0"};
  Part<EnergyBar> energy{this, "Root/ResourcesGroup/CurrencyBarGroup1"};
  Part<CurrencyBar> diamonds{this, "Root/ResourcesGroup/CurrencyBarGroup2"};
  Part<Node> starButton{this, "Root/ResourcesGroup/Slider/ButtonAdd"};
  Part<Button> addEnergy{this, "Root/ResourcesGroup/CurrencyBarGroup1/ButtonAdd"};
  Part<Button> addDiamonds{this, "Root/ResourcesGroup/CurrencyBarGroup2/ButtonAdd"};
  Part<Button> shop{this, "Root/ResourcesGroup/ButtonShop"};
  Part<Node> shopRedPoint{this, "Root/ResourcesGroup/ButtonShop/Tips"};

  void PrivateAwake() override;
  void UpdateCanvasSortOrder() override { orgSortOrder_ = GetCanvas().order; }
  void RefreshButtons();
  void OnAddEnergy();
  void OnAddDiamonds();
  void OnShop();
  Ref<ResourceView> ViewOf(int resId) const;

  int orgSortOrder_ = 0;
  bool showsAddButtons_ = true, showsShop_ = true;
};
