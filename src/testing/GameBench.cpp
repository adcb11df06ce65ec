// The game as a player meets it. A frame has 16 ms.
#include <benchmark/benchmark.h>

#include <ctime>
#include <fstream>

#include "engine/draw/Renderer.h"
#include "engine/testing/PictureBench.h"
#include "testing/FullestDay.h"
#include "ui/UIManager.h"
#include "ui/WindowSamples.h"

namespace {

struct Visit : Trial {
  explicit Visit(Day day) : Trial(Settled, NotStarted) {
    LaunchOn(day, *this);
    GoIn();
  }

  // All but the two screens, which are only hidden.
  static void CloseWindows() {
    auto& windows = UIManager::Instance();
    for (auto& [path, info] : windows.Table()) {
      const bool isScreen = path == UINameConst::MergeMain || info.windowLayer == UIWindowLayer::Under;
      if (!isScreen && path != UINameConst::UIMainGroup) windows.CloseWindow(path, true);
    }
  }

  void Rest(double seconds) {
    Pass(2);
    CloseWindows();
    Pass(seconds);
  }
};

void StartToTheBoard(benchmark::State& state, Day day) {
  for (auto _ : state) {
    Visit visit(day);
    benchmark::DoNotOptimize(Renderer::Screenshot(768, 1365));
  }
}

void FrameOfTheBoard(benchmark::State& state, Day day) {
  Visit visit(day);
  visit.Rest(3);
  for (auto _ : state) Engine::Step(1 / 60.0);
}

void FrameAtHome(benchmark::State& state, Day day) {
  Visit visit(day);
  visit.Rest(1);
  visit.GoHome();
  visit.Rest(3);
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

// A line of what the system tells of this process: "VmRSS:" is the memory in use, "VmHWM:" the most that ever was.
double Megabytes(std::string_view name) {
  std::ifstream status("/proc/self/status");
  std::string word;
  while (status >> word && word != name) continue;
  double kilobytes = 0;
  status >> kilobytes;
  return kilobytes / 1024;
}

// The seconds of work from its template to its first frame.
double OpenAndClose(const std::string& path) {
  const auto samples = WindowSamples::Instance().Of(path);
  const auto before = std::clock();
  if (samples.empty())
    UIManager::Instance().OpenWindow(path);
  else
    samples.front()();
  Engine::Step(1 / 60.0);
  const auto spent = std::clock() - before;
  benchmark::DoNotOptimize(Renderer::Screenshot(768, 1365));
  Visit::CloseWindows();
  Engine::Step(1 / 60.0);
  return static_cast<double>(spent) / CLOCKS_PER_SEC;
}

// Each window's first opening, so many seconds apart; the slowest is the time told. Its memory counts only when it runs
// alone.
void SlowestWindow(benchmark::State& state) {
  constexpr double kSecondsOfRest = 300;
  Visit visit(Day::Fullest);
  visit.Rest(1);
  visit.GoHome();
  visit.Rest(3);
  visit.GoToBoard();
  visit.Rest(3);
  benchmark::DoNotOptimize(Renderer::Screenshot(768, 1365));
  state.counters["MB before"] = Megabytes("VmRSS:");
  for (auto _ : state) {
    double slowest = 0;
    const auto table = UIManager::Instance().Table();
    for (auto& [path, info] : table) {
      if (!HasAsset<NodeTemplate>(path) || UIManager::Instance().GetWindowByPath(path)) continue;
      const double seconds = OpenAndClose(path);
      if (seconds > slowest) state.SetLabel(path);
      slowest = std::max(slowest, seconds);
      visit.Pass(static_cast<double>(state.range()));
    }
    state.SetIterationTime(slowest);
  }
  visit.Rest(kSecondsOfRest);
  state.counters["MB after"] = Megabytes("VmRSS:");
  state.counters["MB at most"] = Megabytes("VmHWM:");
}

BENCHMARK_CAPTURE(StartToTheBoard, Quiet, Day::Quiet)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StartToTheBoard, Fullest, Day::Fullest)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
// Two minutes of play, so that what happens each second, and the saves, have their part in it.
constexpr int kFrames = 2 * 60 * 60;
BENCHMARK_CAPTURE(FrameOfTheBoard, Quiet, Day::Quiet)->Iterations(kFrames)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameOfTheBoard, Fullest, Day::Fullest)->Iterations(kFrames)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameAtHome, Quiet, Day::Quiet)->Iterations(kFrames)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameAtHome, Fullest, Day::Fullest)->Iterations(kFrames)->Unit(benchmark::kMicrosecond);
BENCHMARK(PictureOfTheBoard)->Unit(benchmark::kMillisecond);
BENCHMARK(PictureOfALevelUp)->Unit(benchmark::kMillisecond);
BENCHMARK(SlowestWindow)->Arg(3)->Arg(0)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
