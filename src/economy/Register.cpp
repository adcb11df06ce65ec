#include "economy/Register.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "economy/CurrencyGroupManager.h"
#include "economy/EnergyModel.h"
#include "merge/MergeNeighbours.h"
#include "ui/UIRoot.h"

// What the home screen and its economy add to the wallet, the windows and the scenes.
void RegisterEconomy() {
  using Reason = const ItemChangeReasonArgs&;
  auto energy = []() -> EnergyModel& { return EnergyModel::Instance(); };
  auto cost = [=](int, int count, Reason reason) { energy().CostEnergy(count, reason); };
  auto& wallet = UserData::Instance();
  wallet.RegisterOwner(
      ResourceId::Energy, ResourceId::Energy,
      {.get = [=](int) { return energy().EnergyNumber(); },
       .add = [=](int, int count, Reason reason, bool isEvent) { energy().AddEnergy(count, reason, false, isEvent); },
       .consume = cost});
  wallet.RegisterOwner(
      ResourceId::Infinity_Energy, ResourceId::Infinity_Energy,
      {.get =
           [=](int) { return static_cast<int>(std::min<std::int64_t>(energy().EnergyUnlimitedLeftTime(), INT_MAX)); },
       .add = [=](int, int seconds, Reason reason, bool) { energy().AddEnergyUnlimitedTime(seconds * 1000LL, reason); },
       .consume = cost});

  UIWindows::Register<UICurrencyGroupController>();
  MergeNeighbours::Instance().onPaid += [](const ResData& paid, const Vec3&) {
    // When it has counted, the player may have spent some already.
    auto refresh = [id = paid.id] {
      EventDispatcher::Instance().DispatchEventImmediately(EventEnum::UserDataUpdate, {id});
    };
    CurrencyGroupManager::Instance().UpdateText(paid.id, paid.count, UserData::Instance().GetRes(paid.id), 0.5f,
                                                refresh);
  };
  SceneHooks::Instance().home.UpdateShowType = [](bool) {
    auto& bar = CurrencyGroupManager::Instance();
    if (!bar.GetCurrencyUseController()) bar.Show();
  };
}
