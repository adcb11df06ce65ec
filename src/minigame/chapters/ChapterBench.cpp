// What a chapter's stage costs, to hold against the village's numbers.
#include "engine/testing/PictureBench.h"
#include "minigame/chapters/PlotSys.h"
#include "testing/ChapterPlayer.h"
#include "testing/Trial.h"

namespace {

// With so many nodes finished.
void PictureOfTheStage(benchmark::State& state) {
  Trial trial;
  ChapterPlayer::Settle(static_cast<int>(state.range()));
  trial.GoHome();
  auto& plot = PlotSys::Instance();
  plot.OpenChapter(*plot.GetChapterInfoFromIndex(plot.GetCanPlayChapterIndex()));
  trial.Pass(5);
  MeasurePictures(state);
}

BENCHMARK(PictureOfTheStage)->Arg(1)->Arg(5)->Arg(8)->Unit(benchmark::kMillisecond);

}  // namespace
