/*
 * Attaches a button to each child that stands for a node of the chapter, and runs a tap on it as
 * one coroutine: pay, bring up the stage, play the content, then either finish the node or offer
 * the buttons again. The coroutine goes through PlotScene::Block, which takes one action at a
 * time. The chapter's record, shared through the context, decides what is left out when a node is
 * played again.
 */
#include "minigame/chapters/PlotNodeUIView.h"

#include "decoration/views/DecoBuyNodeView.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/scene/Input.h"
#include "framework/events/EventBus.h"
#include "minigame/MiniGameEvents.h"
#include "minigame/chapters/FirstChapter.h"
#include "minigame/chapters/GameModeManager.h"
#include "minigame/chapters/NodeUIItem.h"
#include "minigame/chapters/PlotAvatar.h"
#include "minigame/chapters/PlotNodeContentView.h"
#include "minigame/chapters/PlotScene.h"
#include "minigame/chapters/PlotSceneTopView.h"
#include "minigame/chapters/PlotSelectionView.h"
#include "minigame/chapters/UIUIMiniGameLoadingController.h"
#include "minigame/handgames/HandGames.h"

namespace {

constexpr double kFlightSeconds = 0.5;

}  // namespace

void PlotNodeUIView::RefreshNodeUI() {
  for (auto& button : buttons_) button->RefreshUI();
}

void PlotNodeUIView::ToggleNodeUI(bool visible) {
  for (auto& button : buttons_) {
    if (!button->Running()) continue;
    if (visible)
      button->PlayAppear();
    else
      button->PlayClose();
  }
}

void PlotNodeUIView::AfterBind() {
  for (auto* child : GetNode()->Children()) {
    if (!Context().NodeOf(*child)) {
      child->SetActive(false);
      continue;
    }
    const auto button = AttachTo<NodeUIItem>(child);
    button->onTap = {this, [this, button] { Context().plotScene->Block(PlayNode(button)); }};
    buttons_.push_back(button);
  }
}

Task<> PlotNodeUIView::PlayNode(Ref<NodeUIItem> button) {
  auto& context = Context();
  auto* node = &button->Row();
  // A node that already counts as paid skips the purchase, the flight and TellOfPurchase, and goes
  // straight to its content.
  if (!context.IsPaid(*node)) {
    // A failed purchase ends the task before the buttons are hidden, so they stay in place for
    // another tap.
    if (!PlotSys::Instance().BuyNode(*node, *context.record))
      co_return BuyResourceManager::Instance().ShowNoMoney(PlotSys::kCostItem);
    co_await PlayCostCloverAnimation(button);
    co_await FirstChapter::Instance().TellOfPurchase(node);
  }
  ToggleNodeUI(false);
  co_await ShowStage(node);
  const bool isDone = co_await PlayContent(node);
  if (isDone) {
    co_await FinishNode(node);
  } else {
    // Giving up leaves finishNodes as it was. The refresh comes first because the node may have
    // been paid for since the buttons were last drawn.
    RefreshNodeUI();
    ToggleNodeUI(true);
  }
}

Task<> PlotNodeUIView::PlayCostCloverAnimation(Ref<NodeUIItem> button) {
  // Lives in the coroutine's frame, so it lasts until the flight's callback has completed the
  // signal.
  const InputBlock block;
  const Signal landed;
  button->PlayPay();
  DecoBuyNodeView::FlyEffectTail(Context().topView->cloverWidget->GetColverIcon(), button->PricePosition(),
                                 kFlightSeconds, PlotSys::kCostItem, [landed] { landed.Complete(); });
  co_await landed;
}

// A node that was bought from the village. A hand game brings a curtain of its own.
Task<> PlotNodeUIView::ShowStage(const ChapterNode* node) {
  if (Context().plotScene->IsOnShow()) co_return;
  // Kept as one callback, so that it can run at once for a hand game or be handed to the loading
  // screen for the other types.
  const Callback<void()> show(this, [this] {
    GameModeManager::Instance().ShowMiniGame();
    RefreshNodeUI();
  });
  if (KindOf(*node) == ChapterNodeType::MiniGame)
    show();
  else
    co_await UIUIMiniGameLoadingController::Cover(show);
}

// False when the player has given up.
Task<bool> PlotNodeUIView::PlayContent(const ChapterNode* node) {
  auto& context = Context();
  switch (KindOf(*node)) {
    case ChapterNodeType::Decoration:
      if (context.plotNodeContentView) co_await context.plotNodeContentView->DoEnvDecoration(node);
      break;
    case ChapterNodeType::MiniGame: {
      const HandGames::Options options{.mayQuit = FirstChapter::Instance().MayQuitGames()};
      co_return co_await HandGames::Play(node->ASMRLevelId, options);
    }
    case ChapterNodeType::AvatarChange: break;
    case ChapterNodeType::Selection:
      if (context.selectionView) co_await context.selectionView->DoSelectionTask(node);
      break;
    default: Log::Error("Node {0} is of the unknown type {1}", node->Id, node->NodeType);
  }
  // Reached by each type but MiniGame, an unknown one included, so such a node is finished and not
  // left open.
  co_return true;
}

Task<> PlotNodeUIView::FinishNode(const ChapterNode* node) {
  auto& context = Context();
  // Comes before Celebrate, whose progress bar reads the size of this list. The check keeps a node
  // that is played again from being entered twice.
  if (!context.IsFinished(*node)) context.record->finishNodes.Add(node->Id);
  co_await Celebrate(node);
  co_await ShowNodeReward(node);
  RefreshNodeUI();
  context.topView->OnRefreshData();
  if (context.Is(ChapterType::Rescue)) context.avatar->TakePose();
  // Here the task ends without a story, and with the buttons still hidden.
  if (context.IsFirstChapter() && FirstChapter::Instance().LeadsHomeAfter(context.PlaceOf(*node))) co_return;

  co_await context.plotScene->TellPlot(node->PlotGroupId);
  // TellPlot slides the controls back in but not the nodes' buttons, so these return here unless
  // the chapter is over.
  if (context.IsAllFinished())
    co_await context.plotScene->FinishChapter();
  else
    ToggleNodeUI(true);
}

Task<> PlotNodeUIView::Celebrate(const ChapterNode* node) {
  auto& context = Context();
  std::vector<Task<>> together;
  together.push_back(context.topView->progressBar->UpdateProgressBar());
  // A Decoration node had its scenery swapped in PlayContent. A second call would close and
  // rebuild what has just appeared.
  if (context.plotNodeContentView && KindOf(*node) != ChapterNodeType::Decoration)
    together.push_back(context.plotNodeContentView->DoEnvDecoration(node));
  if (context.Is(ChapterType::Makeover)) {
    together.push_back(context.avatar->PlayAppearAnimation(node));
    together.push_back(context.avatar->PlayHappyAnimation(node));
  } else if (KindOf(*node) == ChapterNodeType::MiniGame) {
    together.push_back(context.avatar->PlayAvatarAnimation(node->FinishAvatarAnimation));
  }
  co_await All(std::move(together));
}

// It was granted with the purchase.
Task<> PlotNodeUIView::ShowNodeReward(const ChapterNode* node) {
  auto& shown = Context().record->rewardNodes;
  if (shown.Contains(node->Id)) co_return;
  // Entered before the reward is awaited, so a showing that is cut short is not repeated. A node
  // without a reward is entered too.
  shown.Add(node->Id);
  if (node->RewardId <= 0 || node->RewardCount <= 0) co_return;
  const std::vector<ResData> rewards{{node->RewardId, node->RewardCount}};
  co_await PlotSys::Instance().ShowPaidRewards(rewards);
  EventBus::Send(EventMiniGameLevelWinClaimed{});
}
