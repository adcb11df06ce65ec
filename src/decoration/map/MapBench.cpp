// The village on a phone's screen: the middle of an area, after so many points were built. A frame has 16 ms.
#include "decoration/DecoManager.h"
#include "decoration/world/PinchMapComponent.h"
#include "engine/testing/PictureBench.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/Trial.h"

namespace {

struct Village : Trial {
  explicit Village(benchmark::State& state) {
    auto& deco = DecoManager::Instance();
    for (auto left = state.range(1); auto& [id, node] : deco.Library().NodeLib) {
      if (left-- == 0) break;
      node->Buy();
      node->BuyFirstItem(node->Config().ItemList.at(static_cast<std::size_t>(id % 3)));
      node->UnlockNextAfterFirstBuy();
    }
    StorageManager::Instance().GetStorage<StorageHome>().exp = 0;  // no new level covers the map
    deco.BringUp();
    GoHome();
    const auto* middle = deco.FindArea(static_cast<int>(state.range()))->GetGraphic().Anchor("CameraPreview");
    deco.CurrentWorld()->PinchMap()->FocusTargetPosition(middle->Position(), 1);
    Pass(3);
  }
};

void FrameOfTheVillage(benchmark::State& state) {
  Village village(state);
  for (auto _ : state) Engine::Step(1 / 60.0);
}

// What a camera that moves costs: everything is drawn anew.
void PictureOfTheVillage(benchmark::State& state) {
  Village village(state);
  MeasurePictures(state);
}

BENCHMARK(FrameOfTheVillage)->Args({101, 36})->Unit(benchmark::kMicrosecond);
BENCHMARK(PictureOfTheVillage)->ArgsProduct({{101, 102, 103}, {0, 12, 36}})->Unit(benchmark::kMillisecond);

}  // namespace
