/*
 * Hooks the pond cleanup into the program: the model goes to the activity manager, its windows are
 * bound to their names, and samples open them on a prepared record. One sample builds on another,
 * since the board with a single cell left starts out from the revealed last board.
 */
#include "activity/fishpond/Register.h"

#include "activity/ActivityManager.h"
#include "activity/fishpond/FishPondWindows.h"
#include "activity/kit/UIActivityMessageController.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

namespace {

using namespace UINameConst;

// `prepare` changes the record of a fresh run, and then the window opens.
void AddSample(std::string_view window, Callback<void(StorageFishPondCleanup&)> prepare, Args args = {}) {
  WindowSamples::Instance().Add(window, [=] {
    auto& model = FishPondCleanupModel::Instance();
    // The run starts first, because `prepare` works on the record that is looked up under that
    // run's id.
    ActivityManager::Instance().StartByHand(ActivityRun::Around(model.Guid(), 24, 72));
    prepare(*model.RecordOf(model.ActivityId()));
    model.Open(window, args);
  });
}

void RevealLastBoard(StorageFishPondCleanup& record) {
  record.level = static_cast<int>(record.boards.size()) - 1;
  record.boards().back()->isReveal = true;
}

void ClearAllButTheMiddle(StorageFishPondCleanup& record) {
  RevealLastBoard(record);
  auto& board = *record.boards().back();
  board.isStart = true;
  for (auto& cell : board.items) cell->state = 1;
  // The sample of the question before clearing passes this same index, kCells / 2, so it asks
  // about the one cell still open.
  board.items[FishPondCleanupModel::kCells / 2]->state = 0;
}

}  // namespace

void RegisterFishPond() {
  ActivityManager::Instance().Register(FishPondCleanupModel::Instance());
  ServeWindow<UIFishPondCleanupMainController>(UIFishPondCleanupMain);
  ServeWindow<UIPopupFishPondCleanupSubmitController>(UIPopupFishPondCleanupSubmit);
  ServeWindow<UIActivityMessageController>(UIPopupFishPondCleanupEnd);
  AddSample(UIFishPondCleanupMain, &RevealLastBoard);
  AddSample(UIFishPondCleanupMain, &ClearAllButTheMiddle);
  AddSample(UIPopupFishPondCleanupSubmit, &ClearAllButTheMiddle, {FishPondCleanupModel::kCells / 2, false});
}

void ListFishPondTables(TableFamilies& families) { families.push_back(&FishPondCleanupConfigManager::Instance()); }
