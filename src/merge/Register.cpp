/*
 * Connects the merge boards with the rest of the game by filling in hooks: functions that the
 * wallet, shop, ads, analytics and scenes call when they need the board. RegisterMerge runs once
 * through all the steps, and hardly anything happens until a hook is called. The hooks therefore
 * look up the screen and the boards at the time of the call, and those that need the screen cope
 * with its absence.
 */
#include "merge/Register.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "config/ad/ADConstDefine.h"
#include "economy/AdHooks.h"
#include "economy/flights/FlyTargets.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Template.h"
#include "merge/MergeConfirm.h"
#include "merge/MergeMainController.h"
#include "merge/bag/UIPopupMergePackageController.h"
#include "merge/balloon/MergeMainBalloon.h"
#include "merge/bar/MergeClickTips.h"
#include "merge/bar/UIPopupOneOutOfThreeController.h"
#include "merge/info/MergeInformation.h"
#include "merge/info/MergeResourceManager.h"
#include "net/NetHooks.h"
#include "ui/UIHooks.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

namespace {

void AddWindowSamples() {
  constexpr int kFlower = 101104, kCart = 100006, kChest = 1200102, kChoiceChest = 70002, kWand = 40501;
  auto add = [](std::string_view window, Args args) {
    // The window and its arguments are copied into the function, as it runs long after the loops
    // below have ended.
    WindowSamples::Instance().Add(window, [=] { UIManager::Instance().OpenWindow(window, args); });
  };
  // These windows ask about using a tool, so they take two arguments: the target first, then the
  // tool.
  for (auto question :
       {UINameConst::UIPopupMergeCopy, UINameConst::UIPopupMergeInSplitLevel, UINameConst::UIPopupMergeIncreaseLevel})
    add(question, {kFlower, kWand});
  for (auto window :
       {UINameConst::UIPopupMergeWarning, UINameConst::UIPopupThumbtack, UINameConst::UIPopupMergeInformation})
    add(window, {kFlower});
  add(UINameConst::UIPopupMergeInformation, {kCart});
  add(UINameConst::UIPopupMergeInformationExplain, {kChest});
  add(UINameConst::UIPopupOneOutOfThree, {kChoiceChest});
  add(UINameConst::UIPopupLuckyBalloon, {BalloonOffer{{{kFlower, 4}}}});
  for (auto [key, scale] : {std::pair{"ui_tips_chest_drop_package", 1.0f}, {"UI_board_full", 1.5f}})
    WindowSamples::Instance().Add(UINameConst::MergeBoardFull, [key = key, scale = scale] {
      MergePromptManager::Instance().ShowTextPrompt(key, {3, -6, 0}, scale);
    });
}

// An instance can exist without running. Both cases give null here, so callers need a single
// check.
MergeMainController* ShownScreen() {
  auto* screen = MergeMainController::Instance();
  return screen && screen->Running() ? screen : nullptr;
}

// Rare coins are spent at home, so they fly to the way there.
void AddFlyTargets() {
  auto& targets = FlyTargets::Instance();
  // Each target is a function, not a node, because the screen may be opened, closed and built anew
  // between two flights.
  targets.rewardBox = [] { return ShownScreen() ? ShownScreen()->rewardBtnTrans() : nullptr; };
  targets.Add(ResourceId::RareDecoCoin, ResourceId::RareDecoCoin,
              [] { return ShownScreen() ? ShownScreen()->backTrans() : nullptr; });
  // The lift is half a cell, turned from board pixels into world units. In the last column the
  // sideways part shrinks to a quarter of that, so the flight stays nearer the board's edge. With
  // a width of 7, cell 13 is in the last column (13 % 7 == 6): a half of 1 by 1 becomes 0.25 by 1.
  targets.liftFromCell = [](int index) {
    if (!ShownScreen()) return Vec2();
    const int width = MergeManager::Instance().GetBoardWidth(MergeBoardEnum::Main);
    const Vec2 half = ShownScreen()->Board().GridSize() / (2 * Screen::kUnits);
    return index % width == width - 1 ? Vec2(half.x / 4, half.y) : half;
  };
}

void AddLatePayers() {
  auto& payers = AdHooks::Instance().latePayers;
  // The offer is rebuilt from the stored subject alone, since the balloon that showed it may be
  // long gone. The JSON must keep the form that BalloonOffer::AsSubject writes.
  payers[ADConstDefine::RV_BALLOON] = [](const Json& subject) {
    LuckyBalloon::Instance().Take(BalloonOffer::OfSubject(subject));
  };
  for (const auto placement : {ADConstDefine::RV_BULIDING_CD, ADConstDefine::RV_BUBBLE_OPEN})
    payers[placement] = &MergeClickTips::PayVideoLate;
}

void RegisterViews() {
  Components::Register<MergeBoardItem>();
  Components::Register<MergeBoard>();
  Components::Register<MergeClickTips>();
  Components::Register<MergePackageUnit>();
  Components::Register<MergeMainBalloon>();
  UIWindows::Register<MergeMainController>();
  UIWindows::Register<MergeBoardFullController>();
  UIWindows::Register<MergeResourceController>();
  UIWindows::Register<UIPopupMergeCopyController>();
  UIWindows::Register<UIPopupMergeInSplitLevelController>();
  UIWindows::Register<UIPopupMergeIncreaseLevelController>();
  UIWindows::Register<UIPopupMergeWarningController>();
  UIWindows::Register<UIPopupThumbtackController>();
  UIWindows::Register<UIPopupOneOutOfThreeController>();
  UIWindows::Register<UIPopupMergePackageController>();
  UIWindows::Register<UIPopupMergeInformationController>();
  UIWindows::Register<UIPopupMergeInformationExplainController>();
  UIWindows::Register<UIPopupLuckyBalloonController>();
}

MergeManager& Boards() { return MergeManager::Instance(); }

void AnswerAnalytics() {
  auto& analytics = NetHooks::Instance().game;
  // The four numbers are matched by position: free bag slots, bag capacity, empty cells, waiting
  // rewards. Swapping two would still compile and report wrong figures.
  analytics.MainBoard = []() -> NetHooks::BoardRoom {
    constexpr int kMain = MergeBoardEnum::Main;
    return {Boards().GetLeftBagCount(kMain), Boards().GetBagCapacity(kMain), Boards().GetLeftEmptyGridCount(kMain),
            Boards().GetRewardCount(kMain)};
  };
  // Resources are sorted out before the table is asked. They and unknown ids give no level at all,
  // which differs from a level of 0.
  analytics.ItemLevel = [](int id) -> std::optional<int> {
    auto* item = UserData::IsResource(id) ? nullptr : MergeConfigManager::Instance().GetItemConfig(id);
    return item ? std::optional(item->Level) : std::nullopt;
  };
}

// Transition, ready and preload are lists that others may join, hence +=. The board's functions
// are single slots, where a later assignment would replace these.
void ServeScenes() {
  auto& scenes = SceneHooks::Instance();
  scenes.onTransition += [] { MergeResourceManager::Instance().CancelMergeResource(); };
  // The boards are built from the tables.
  scenes.onReady += [](bool) { Boards().Refresh(MergeBoardEnum::Main); };
  for (auto* atlas : {"BoardScene", "MergeBoard", "MergeIconAtlas", "CoomonAtlas", "VillagersAtlas"})
    scenes.loading.atlases.push_back(atlas);
  scenes.loading.preload += [] { return UIRoot::Preload(UINameConst::MergeMain); };
  auto& board = scenes.board;
  board.Refresh = [](int id) { Boards().Refresh(id); };
  // Tells the caller whether a window really came up.
  board.Open = [] { return UIManager::Instance().OpenWindow(UINameConst::MergeMain) != nullptr; };
  board.Close = [] { UIManager::Instance().CloseWindow(UINameConst::MergeMain); };
  board.PlayAnimation = [](bool isAppear) {
    auto* screen = MergeMainController::Instance();
    // Without a screen the caller gets an empty task, so it needs no case of its own.
    return screen ? screen->PlayAnimation(isAppear) : Task<>();
  };
  board.CloseAllMergeInfo = [] { MergeInfoView::Instance().CloseAllMergeInfo(); };
  board.RefreshGridsStatus = [] {
    if (auto* screen = MergeMainController::Instance()) screen->Board().RefreshGridsStatus();
  };
}

}  // namespace

// What the merge boards add to the wallet, the windows and the scenes.
void RegisterMerge() {
  RegisterViews();
  AddWindowSamples();
  // Items that are given as rewards go to the reward box of the main board, not onto its cells, so
  // a full board doesn't stand in the way.
  UserData::Instance().addRewardItem = [](int id, int count) {
    Boards().AddRewardItem(*Boards().GetEmptyItem(id, MergeItemStatus::open), MergeBoardEnum::Main, count);
  };
  AnswerAnalytics();
  // Two hooks serve the same product type: this one hands over a paid parcel, the one below lists
  // what a shop id contains. Both have to be set for BallPack.
  StoreHooks::Instance().deliveries[ShopProductType::BallPack] = [](const Purchase& paid) {
    return LuckyBalloon::Instance().PurchaseSuccess(paid);
  };
  StoreHooks::Instance().goods[ShopProductType::BallPack] = &LuckyBalloon::GoodsOf;
  AddLatePayers();
  // The window that shows a reward would hide the hand of a search.
  UIHooks::Instance().openItemInfo = [](int id) {
    MergeInfoView::Instance().OpenMergeInfo(id, {.isShowGetResource = false});
  };
  AddFlyTargets();
  ServeScenes();
}
