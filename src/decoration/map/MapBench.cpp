// The village on a phone's screen: the middle of an area, after so many points were built. A frame has 16 ms.
#include <ctime>

#include "decoration/DecoManager.h"
#include "decoration/world/PinchMapComponent.h"
#include "engine/testing/PictureBench.h"
#include "engine/testing/WorkerPace.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/Trial.h"

namespace {

double ThreadMilliseconds() {
  timespec spent{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &spent);
  return 1e3 * static_cast<double>(spent.tv_sec) + static_cast<double>(spent.tv_nsec) / 1e6;
}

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

// From the cottage to the harbour and back, drawn frame by frame, while the map loads what comes and frees what goes.
void PanAcrossTheVillage(benchmark::State& state) {
  constexpr float kSeconds = 4;  // each way
  Village village(state);
  auto& deco = DecoManager::Instance();
  auto& map = *deco.CurrentWorld()->PinchMap();
  std::vector<double> frames;  // milliseconds of this thread
  for (auto _ : state)
    for (const int areaId : {103, 101}) {
      map.FocusPosition(deco.FindArea(areaId)->GetGraphic().Anchor("CameraPreview")->Position(), 1, kSeconds);
      while (map.IsFocusing()) {
        const double before = ThreadMilliseconds();
        Engine::Step(1 / 60.0);
        benchmark::DoNotOptimize(Renderer::Screenshot(768, 1365));
        frames.push_back(ThreadMilliseconds() - before);
        LetTheWorkerWork();
      }
    }
  std::ranges::sort(frames);
  state.counters["usual frame, ms"] = frames[frames.size() / 2];
  state.counters["longest frame, ms"] = frames.back();
}

BENCHMARK(PanAcrossTheVillage)->Args({101, 36})->Unit(benchmark::kMillisecond);
BENCHMARK(FrameOfTheVillage)->Args({101, 36})->Unit(benchmark::kMicrosecond);
BENCHMARK(PictureOfTheVillage)->ArgsProduct({{101, 102, 103}, {0, 12, 36}})->Unit(benchmark::kMillisecond);

}  // namespace
