// The game as a player meets it. A frame has 16 ms.
#include <benchmark/benchmark.h>

#include "engine/draw/Renderer.h"
#include "engine/testing/PictureBench.h"
#include "testing/Trial.h"
#include "ui/UIManager.h"

namespace {

void StartToTheBoard(benchmark::State& state) {
  for (auto _ : state) {
    Trial trial;
    benchmark::DoNotOptimize(Renderer::Screenshot(768, 1365));
  }
}

void FrameOfTheBoard(benchmark::State& state) {
  Trial trial;
  trial.Pass(5);
  for (auto _ : state) Engine::Step(1 / 60.0);
}

void PictureOfTheBoard(benchmark::State& state) {
  Trial trial;
  trial.Pass(1);
  MeasurePictures(state);
}

// Turning rays, on a shade, over the whole village.
void PictureOfALevelUp(benchmark::State& state) {
  Trial trial;
  trial.GoHome();
  trial.Open("Merge/UIPopupMergeLevelTipsShow");
  MeasurePictures(state);
}

// Each window's first opening, from its template to its first frame; the slowest is the time told.
void SlowestWindow(benchmark::State& state) {
  Trial trial;
  for (auto _ : state) {
    double slowest = 0;
    for (auto& [path, info] : UIManager::Instance().Table()) {
      if (!HasAsset<NodeTemplate>(path) || UIManager::Instance().GetWindowByPath(path)) continue;
      const auto start = std::chrono::steady_clock::now();
      UIManager::Instance().OpenWindow(path);
      Engine::Step(1 / 60.0);
      const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
      if (seconds.count() > slowest) {
        slowest = seconds.count();
        state.SetLabel(std::string(path));
      }
      UIManager::Instance().CloseWindow(path, true);
      Engine::Step(1 / 60.0);
    }
    state.SetIterationTime(slowest);
  }
}

BENCHMARK(StartToTheBoard)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameOfTheBoard)->Unit(benchmark::kMicrosecond);
BENCHMARK(PictureOfTheBoard)->Unit(benchmark::kMillisecond);
BENCHMARK(PictureOfALevelUp)->Unit(benchmark::kMillisecond);
BENCHMARK(SlowestWindow)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
