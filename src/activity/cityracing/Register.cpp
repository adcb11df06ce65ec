/*
 * Announces the city race to the rest of the program: its model, its components and its two
 * windows, and then samples that open windows with made-up content. The tables are listed through
 * a function of their own.
 */
#include "activity/cityracing/Register.h"

#include "activity/ActivityManager.h"
#include "activity/cityracing/CityRacingConfigManager.h"
#include "activity/cityracing/CityRacingViews.h"
#include "activity/cityracing/UICityRacingMainController.h"
#include "activity/cityracing/UICityRacingOpenBoxController.h"
#include "app/UserData.h"
#include "engine/scene/Template.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

namespace {

void AddSamples() {
  auto& samples = WindowSamples::Instance();
  // The two looks of the window: place 1 with a filled box, and place 10 with no rewards and so no
  // box.
  const CityRacingBox full{.rewards = {{ResourceId::Diamond, 100}, {ResourceId::Energy, 1000}}, .rank = 1};
  const CityRacingBox empty{.rewards = {}, .rank = 10};
  // Each sample captures its box by value, because the list goes away with the loop.
  for (auto& box : {full, empty})
    samples.Add(UINameConst::UICityRacingOpenBox,
                [box] { CityRacingModel::Instance().Open(UINameConst::UICityRacingOpenBox, {box}); });
  samples.Add(UINameConst::UIPopupCityRacingPreview, [] {
    auto& race = CityRacingModel::Instance();
    // The run is started first, so that the preview has one to show.
    ActivityManager::Instance().StartByHand(ActivityRun::Around(race.Guid(), 0.5, 72));
    race.Open(UINameConst::UIPopupCityRacingPreview);
  });
}

}  // namespace

void RegisterCityRacing() {
  ActivityManager::Instance().Register(CityRacingModel::Instance());
  Components::Register<CityRacingStartPanel>();
  Components::Register<CityRacingEndPanel>();
  Components::Register<CityRacingTrack>();
  ServeWindow<UICityRacingMainController>(UINameConst::UICityRacingMain);
  ServeWindow<UICityRacingOpenBoxController>(UINameConst::UICityRacingOpenBox);
  AddSamples();
}

void ListCityRacingTables(TableFamilies& families) { families.push_back(&CityRacingConfigManager::Instance()); }
