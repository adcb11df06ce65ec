/*
 * Makes the butterfly workshop known: its model goes to the activity manager and its windows are
 * tied to their names. The pack window builds its offers from the package table, sends purchases
 * to the model and follows the run's time.
 */
#include "activity/shootmouse/Register.h"

#include "activity/ActivityManager.h"
#include "activity/kit/UIActivityMessageController.h"
#include "activity/shootmouse/UIShootMouseMainController.h"
#include "store/OfferWindow.h"
#include "ui/ServeWindow.h"
#include "ui/UINameConst.h"
#include "ui/WindowSamples.h"

namespace {

// Each pack can be bought again and again.
class UIPopupShootMouseController : public OfferWindow {
  std::vector<Pack> Packs() const override {
    std::vector<Pack> packs;
    for (auto& row : ShootMouseConfigManager::Instance().ShootMousePackageConfigList)
      packs.push_back({.shopId = row.ShopId, .goods = row.Goods()});
    return packs;
  }
  std::int64_t TimeLeft() const override { return model_.GetActivityLeftTime(); }
  void Take(std::size_t, const Pack& pack) override { model_.Buy(pack.shopId); }
  bool IsOver() const override { return !model_.IsRunning(); }

  ShootMouseModel& model_ = ShootMouseModel::Instance();
};

}  // namespace

void RegisterShootMouse() {
  auto& model = ShootMouseModel::Instance();
  ActivityManager::Instance().Register(model);
  ServeWindow<UIShootMouseMainController>(UINameConst::UIShootMouseMain);
  ServeWindow<UIPopupShootMouseController>(UINameConst::UIPopupShootMouse);
  ServeWindow<UIActivityMessageController>(UINameConst::UIPopupShootMouseTip);
  // The run has to begin first, because the pack window counts as over while the model isn't
  // running.
  WindowSamples::Instance().Add(UINameConst::UIPopupShootMouse, [&model] {
    ActivityManager::Instance().StartByHand(ActivityRun::Around(model.Guid(), 24, 72));
    model.Open(UINameConst::UIPopupShootMouse);
  });
}

// The list keeps only the address, so the tables must outlive it, as a singleton does.
void ListShootMouseTables(TableFamilies& families) { families.push_back(&ShootMouseConfigManager::Instance()); }
