#pragma once
// The currency bar at the top of the screen: coins, energy and diamonds. Rewards fly to its icons, and its numbers
// count up when they arrive.

#include "engine/Tween.h"
#include "ui/UIWindow.h"

class UICurrencyGroupController : public UIWindowController {
 public:
  void UpdateUI();

  // Counts from the amount less `subNum` up to it. A count that is still running ends where it is, without its
  // callback.
  void UpdateText(int resId, int subNum, int resNum, float time, Callback<void()> callBack = {});
  Ref<Node> GetIconTransform(int resId) const;
  Vec3 GetResourcePosition(int resId) const;  // in the world; the origin without an icon
  void PlayShakeAnim(int resId);

  // Lifts the bar above a window, and puts it back.
  void SetCanvasSortOrder(int order) { GetCanvas().SetOrder(order); }
  void RecoverCanvasSortOrder() { GetCanvas().SetOrder(orgSortOrder_); }

 private:
  struct Group {
    int id = 0;
    Ref<Text> number;
    Ref<Image> icon;
    Ref<Animator> animator;
    Tween count;
  };
  Part<Node> root_{this, "Root"};
  Part<Text> energyTime_{this, "Root/ResourcesGroup/CurrencyBarGroup1/TimeBG/TimeText"};
  Part<Node> energyTimeBG_{this, "Root/ResourcesGroup/CurrencyBarGroup1/TimeBG"};
  Part<Node> energyInfinity_{this, "Root/ResourcesGroup/CurrencyBarGroup1/Infinity"};

  void PrivateAwake() override;
  void UpdateCanvasSortOrder() override { orgSortOrder_ = GetCanvas().order; }
  void UpdateEnergy();
  void ShowEnergyIcon(int resId);
  Group* Find(int resId);
  const Group* Find(int resId) const { return const_cast<UICurrencyGroupController*>(this)->Find(resId); }

  std::vector<Group> groups_;
  int energyIcon_ = -1;  // the resource whose picture the energy shows
  int orgSortOrder_ = 0;
};
