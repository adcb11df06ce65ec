#include "merge/Register.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "engine/Template.h"
#include "merge/MergeConfirm.h"
#include "merge/MergeMainController.h"
#include "merge/info/MergeInfoView.h"
#include "merge/info/MergeResourceManager.h"
#include "net/NetHooks.h"
#include "ui/UIHooks.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

// What the merge boards add to the wallet, the windows and the scenes.
void RegisterMerge() {
  Components::Register<MergeBoardItem>();
  Components::Register<MergeBoard>();
  UIWindows::Register<MergeMainController>();
  UIWindows::Register<MergeBoardFullController>();
  UIWindows::Register<MergeResourceController>();
  UIWindows::Register<UIPopupMergeCopyController>();
  UIWindows::Register<UIPopupMergeInSplitLevelController>();
  UIWindows::Register<UIPopupMergeIncreaseLevelController>();

  auto boards = []() -> MergeManager& { return MergeManager::Instance(); };
  UserData::Instance().addRewardItem = [=](int id, int count) {
    boards().AddRewardItem(*boards().GetEmptyItem(id, MergeItemStatus::open), MergeBoardEnum::Main, count);
  };

  auto& analytics = NetHooks::Instance().game;
  analytics.MainBoard = [=]() -> NetHooks::BoardRoom {
    constexpr int kMain = MergeBoardEnum::Main;
    return {boards().GetLeftBagCount(kMain), boards().GetBagCapacity(kMain), boards().GetLeftEmptyGridCount(kMain),
            boards().GetRewardCount(kMain)};
  };
  analytics.ItemLevel = [](int id) -> std::optional<int> {
    auto* item = UserData::IsResource(id) ? nullptr : MergeConfigManager::Instance().GetItemConfig(id);
    return item ? std::optional(item->Level) : std::nullopt;
  };
  UIHooks::Instance().openItemInfo = [](int id) { MergeInfoView::Instance().OpenMergeInfo(id); };
  SceneHooks::Instance().onTransition += [] { MergeResourceManager::Instance().CancelMergeResource(); };

  // The boards are built from the tables.
  SceneHooks::Instance().onReady += [=](bool) { boards().Refresh(MergeBoardEnum::Main); };
  auto& board = SceneHooks::Instance().board;
  board.Refresh = [=](int id) { boards().Refresh(id); };
  board.Open = [] { return UIManager::Instance().OpenWindow(UINameConst::MergeMain) != nullptr; };
  board.Close = [] { UIManager::Instance().CloseWindow(UINameConst::MergeMain); };
  board.PlayAnimation = [](bool isAppear) {
    auto* screen = MergeMainController::Instance();
    return screen ? screen->PlayAnimation(isAppear) : Task<>();
  };
  board.CloseAllMergeInfo = [] { MergeInfoView::Instance().CloseAllMergeInfo(); };
  board.RefreshGridsStatus = [] {
    if (auto* screen = MergeMainController::Instance()) screen->Board().RefreshGridsStatus();
  };
}
