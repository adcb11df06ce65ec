/*
 * Measures how long the merge board takes over random moves, over writing one cell with and
 * without the merge screen, and over opening that screen cold. The first two work on a FullBoard,
 * which fills the model without opening a window and resets the singletons when it goes, so that
 * no state leaks into the next benchmark. The other two start a Trial, since they need the screen
 * itself.
 */
#include <benchmark/benchmark.h>

#include "app/UserData.h"
#include "assets/ResourcesManager.h"
#include "merge/testing/RandomPlayer.h"
#include "testing/Trial.h"
#include "ui/UIManager.h"

namespace {

// A full board of the starter game, with energy for ever.
struct FullBoard {
  FullBoard() {
    Random::Seed(1);
    ResourcesManager::Instance();
    wallet.ToGlobal();
    wallet.SetRes(ResourceId::Energy, 2'000'000'000, {});
    MergeConfigManager::Instance().InitConfig();
    auto& boards = MergeManager::Instance();
    auto& items = MergeConfigManager::Instance().MergeItemList;
    // The step of 7 mixes the items and the remainder keeps within the list: with 10 rows, cell 3
    // gets row 21 % 10 = 1.
    for (int i = 0; i < boards.GetBoardCount(MergeBoardEnum::Main); ++i)
      boards.SetNewBoardItem(i, items[static_cast<std::size_t>(i) * 7 % items.size()].Id, MergeItemStatus::open,
                             RefreshItemSource::product, MergeBoardEnum::Main);
  }
  // The wallet is a member and so is destroyed after this body: it still exists during the
  // shutdown.
  ~FullBoard() {
    Engine::Shutdown();
    ResetSingletons();
  }
  UserData wallet;
};

void RandomMoves(benchmark::State& state) {
  FullBoard board;
  RandomPlayer player;
  for (auto _ : state) player.Move();
}
BENCHMARK(RandomMoves)->Iterations(1'000'000);

void WriteOfOneCell(benchmark::State& state) {
  FullBoard board;
  auto& boards = MergeManager::Instance();
  const int id = boards.GetBoardItem(31, MergeBoardEnum::Main)->id;
  for (auto _ : state) boards.SetBoardItem(31, id, RefreshItemSource::notDeal, MergeBoardEnum::Main);
}
BENCHMARK(WriteOfOneCell);

// The same write with the merge screen open: the cell is drawn anew inside it.
void RefreshOfOneCell(benchmark::State& state) {
  Trial trial;
  trial.Open("Merge/MergeMain");
  auto& boards = MergeManager::Instance();
  int id = 101101;
  for (auto _ : state) {
    // Flips between 101100 and 101101, as a repeated id would take the short way through
    // RefreshGrid.
    id ^= 1;
    boards.SetBoardItem(31, id, RefreshItemSource::notDeal, MergeBoardEnum::Main);
  }
}
BENCHMARK(RefreshOfOneCell);

// The merge screen with all that it shows, when nothing of it is loaded.
void ColdScreen(benchmark::State& state) {
  Trial trial;
  auto& resources = ResourcesManager::Instance();
  for (auto _ : state) {
    // Only OpenWindow is timed; closing and unloading happen while the clock stands.
    state.PauseTiming();
    UIManager::Instance().CloseWindow(UINameConst::MergeMain, true);
    trial.Pass(0.1);
    for (auto& atlas : resources.GetAllCachedAtlasName()) resources.UnloadSpriteAtlasByName(atlas);
    resources.Clear();
    state.ResumeTiming();
    UIManager::Instance().OpenWindow(UINameConst::MergeMain);
  }
}
BENCHMARK(ColdScreen)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
