/*
 * Measures writing, reading and storing a large save, and a frame in which nothing has changed.
 * All of them work on the one StorageManager, which GrownSave fills up first, outside the timed
 * loops.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>

#include "engine/io/Preferences.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageMerge.h"

namespace {

// A save of some years: a megabyte of boards, bags and furnished rooms.
StorageManager& GrownSave() {
  auto& save = StorageManager::Instance();
  auto& boards = save.GetStorage<StorageMerge>().mergeBoards;
  auto& worlds = save.GetStorage<StorageDecoration>().worldMap;
  // The size is checked before each round, so a save that has already grown to 1,000,000 bytes is
  // returned as it is.
  for (int i = 0; save.ToJson().size() < 1'000'000; ++i) {
    auto board = boards.GetOrAdd(i);
    for (int cell = 0; cell < 63; ++cell) {
      auto item = board->items.AddNew();
      item->id = 100101 + cell;
      item->openTime = 1'700'000'000 + cell;
      item->productItems.Add(cell);
    }
    auto area = worlds.GetOrAdd(1)->areasData.GetOrAdd(i);
    // Nodes 0 to 39 fall into stages 0 to 4, eight to each.
    for (int node = 0; node < 40; ++node) area->stagesData.GetOrAdd(node / 8)->nodesData.GetOrAdd(node)->status = 2;
  }
  return save;
}

void WriteSave(benchmark::State& state) {
  auto& save = GrownSave();
  for (auto _ : state) benchmark::DoNotOptimize(save.ToJson());
}
BENCHMARK(WriteSave)->Unit(benchmark::kMillisecond);

void ReadSave(benchmark::State& state) {
  auto& save = GrownSave();
  auto json = save.ToJson();
  for (auto _ : state) {
    // Emptying the save isn't timed, and lets each round read into an empty one.
    state.PauseTiming();
    save.Clear();
    state.ResumeTiming();
    save.FromJson(json);
  }
}
BENCHMARK(ReadSave)->Unit(benchmark::kMillisecond);

// With its cipher and the commit to the disk.
void SaveToDisk(benchmark::State& state) {
  // The process id keeps two runs at the same time out of each other's folder.
  const auto folder = std::filesystem::temp_directory_path() / ("savebench" + std::to_string(getpid()));
  Preferences::Open(folder / "preferences.db");
  auto& save = GrownSave();
  for (auto _ : state) save.SaveToLocal();
  // The preferences have to leave the folder before it is deleted.
  Preferences::Open("");
  std::filesystem::remove_all(folder);
}
BENCHMARK(SaveToDisk)->Unit(benchmark::kMillisecond);

void UnchangedFrame(benchmark::State& state) {
  auto& save = GrownSave();
  // Saving first brings the saved version level with the local one, so the frames don't begin with
  // changes waiting to be written.
  save.SaveToLocal();
  for (auto _ : state) Engine::Step(0.0001);
}
BENCHMARK(UnchangedFrame);

}  // namespace
