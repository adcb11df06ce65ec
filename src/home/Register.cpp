#include "home/Register.h"

#include "app/localisation/LocalizeText.h"
#include "decoration/DecorationHooks.h"
#include "economy/energy/EnergyPackageModel.h"
#include "economy/flights/FlyTargets.h"
#include "engine/scene/Template.h"
#include "home/Aux_ItemBase.h"
#include "home/HomeBars.h"
#include "home/UIHomeMainController.h"
#include "home/UIPopupSetController.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

// The energy package, while it is on offer.
class Aux_EnergyPack : public Aux_ItemBase {
  Part<Text> timeLeft{this, "FreeTag/Text"};

  void UpdateUI() override {
    timeLeft->SetText(EnergyPackageModel::Instance().GetGetPackageLeftTimeString());
    GetNode()->SetActive(EnergyPackageModel::Instance().IsCanShow());
  }
  void OnButtonClick() override { UIManager::Instance().OpenWindow(UINameConst::UIPopupEnergyBuy); }
};

void RegisterScreen() {
  using Home = UIHomeMainController;
  Components::Register<MainAux_SideController>();
  Components::Register<MainAux_TopController>();
  UIWindows::Register<Home>();
  WindowSamples::Instance().Add(UINameConst::UIMainHome, [] { Home::ShowUI(HomeMove::Jump); });

  auto& scenes = SceneHooks::Instance();
  scenes.home.ShowUI = [](HomeMove move) { Home::ShowUI(move); };
  scenes.home.HideUI = [](HomeMove move) { Home::HideUI(move); };
  scenes.home.AnimShow = [](AnimKey key, bool isShow, bool isImmediately) {
    return AnimControlManager::Instance().AnimShowAsync(key, isShow, isImmediately);
  };
  scenes.home.IsShow = [](AnimKey key) { return AnimControlManager::Instance().IsShow(key); };
  for (auto* atlas : {"HomeAtlas", "EconomyAtlas", "ShopAtlas"}) scenes.loading.atlases.push_back(atlas);
  scenes.loading.preload += [] { return UIRoot::Preload(UINameConst::UIMainHome); };
  scenes.onArriveHome += &Home::UpdateAuixControllers;
  scenes.onBackLogin += [] {
    AnimControlManager::Instance().Destory();
    AutoPopUIManager::Instance().Clear();
  };

  DecorationHooks::Instance().home.PlayUnLockRoomEffect = [] { Home::PlayUnLockRoomEffect(0); };
  FlyTargets::Instance().play = [] { return Home::Instance() ? Home::Instance()->MainPlayTransform() : nullptr; };
  FlyTargets::Instance().homeFlyPoint = [] { return Home::Instance() ? Home::Instance()->FlyPoint() : nullptr; };
}

}  // namespace

void RegisterHome() {
  RegisterScreen();
  Entries().Add({.key = "EnergyGift",
                 .place = EntryPlace::HomeRight,
                 .path = [] { return "Home/EnergyGift"; },
                 .type = &TypeOf<Aux_EnergyPack>(),
                 .canCreate = [] { return EnergyPackageModel::Instance().IsCanShow(); }});
  UIWindows::Register<UIPopupSetController>();
  UIWindows::Register<UIPopupSetHeadController>();
}
