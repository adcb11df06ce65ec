// From the icon to the home screen.
#include <benchmark/benchmark.h>

#include <ctime>

#include "app/SceneFsm.h"
#include "engine/draw/Renderer.h"
#include "engine/testing/WorkerPace.h"
#include "testing/FullestDay.h"

namespace {

// The Trial is built and destroyed within the loop, so both are part of the time measured, along
// with one frame and the screenshot.
void StartToTheFirstPicture(benchmark::State& state) {
  for (auto _ : state) {
    Trial trial(Trial::Newcomer, Trial::NotStarted);
    trial.Launch();
    trial.Pass(Pointer::kFrame);
    benchmark::DoNotOptimize(Renderer::Screenshot(768, 1365));
  }
}

// The time told is the work; the player also waits for the frames, and sees the longest as a halt.
void ReturningPlayerToHome(benchmark::State& state, Day day) {
  // One complete start goes before the loop, so the timed ones are returns to a game that has
  // already run.
  Trial trial(Trial::Settled, Trial::NotStarted);
  LaunchOn(day, trial);
  trial.GoIn();
  for (auto _ : state) {
    // Ending the run before is no part of a start, so the clock stands still for it.
    state.PauseTiming();
    trial.End();
    state.ResumeTiming();
    LaunchOn(day, trial);
    int frames = 0;
    std::clock_t longest = 0;
    for (; !SceneFsm::Instance().IsInSceneHome(); ++frames) {
      const auto before = std::clock();
      Engine::Step(Pointer::kFrame);
      // The clock counts processor time and not waiting. LetTheWorkerWork comes after the reading,
      // so it isn't charged to the frame.
      longest = std::max(longest, std::clock() - before);
      LetTheWorkerWork();
    }
    state.counters["seconds of frames"] = frames * Pointer::kFrame;
    // With 1,000,000 ticks a second, 20,000 ticks give 20 ms. Both counters are overwritten in
    // each round, so the last round is the one reported.
    state.counters["longest frame, ms"] = 1000.0 * static_cast<double>(longest) / CLOCKS_PER_SEC;
  }
}

BENCHMARK(StartToTheFirstPicture)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ReturningPlayerToHome, Quiet, Day::Quiet)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ReturningPlayerToHome, Fullest, Day::Fullest)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}  // namespace
