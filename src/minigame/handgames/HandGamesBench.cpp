// Each hand game in the middle of its work, to hold beside the village of MapBench.cpp. A frame has 16 ms.
#include "engine/testing/PictureBench.h"
#include "minigame/handgames/HandGames.h"
#include "testing/HandGamePlayer.h"
#include "testing/Trial.h"

namespace {

struct HandGame : Trial {
  explicit HandGame(benchmark::State& state) {
    GoHome();
    Option("MiniGame", "ASMRLevelId", std::to_string(state.range()));
    Option("MiniGame", "PlayASMRLevel");
    Pass(4);
    HandGamePlayer::Act();
    if (!HandGames::IsPlaying()) state.SkipWithError("the level doesn't play");
  }
};

void FrameOfAHandGame(benchmark::State& state) {
  HandGame game(state);
  for (auto _ : state) Engine::Step(1 / 60.0);
}

void PictureOfAHandGame(benchmark::State& state) {
  HandGame game(state);
  MeasurePictures(state);
}

const std::vector<std::int64_t> kLevels{1302, 1303, 1305, 1402, 1403};
BENCHMARK(FrameOfAHandGame)->ArgsProduct({kLevels})->Unit(benchmark::kMicrosecond);
BENCHMARK(PictureOfAHandGame)->ArgsProduct({kLevels})->Unit(benchmark::kMillisecond);

}  // namespace
