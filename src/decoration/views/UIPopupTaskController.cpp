/*
 * Fills the list of repairs and leads from a tapped row to its point on the map. AreasToList puts
 * areas and points in order, the cells draw them, and OnNode tests the money and then the files
 * before the popup closes and Visit takes over. The visit waits for the end of the closing
 * animation, so the callbacks hold Refs. The help popup shows one area and returns to the list or
 * visits a point by the same helpers.
 */
#include "decoration/views/UIPopupTaskController.h"

#include "app/BackHomeControl.h"
#include "app/SceneFsm.h"
#include "app/localisation/LocalizationManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationHooks.h"
#include "decoration/views/DecoBuyNodeView.h"
#include "economy/shortage/BuyResourceManager.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

const std::string kRareCoins = "103";  // the tutorial's name for the rows that cost them

// False, after telling the player, while the area's files are missing.
bool CanVisit(const DecoNode& node) {
  if (!DecorationHooks::Instance().map.NeedsDownload(node.Area().Id())) return true;
  node.Area().GetGraphic().RefreshMask(false);  // the button for it may not be there yet
  NoticeUIData notice;
  notice.DescString = LocalizationManager::Instance().GetLocalizedString("UI_download_resources_tip");
  notice.HasCloseButton = false;
  CommonUtils::OpenCommonConfirmWindow(notice);
  return false;
}

// During a game the point travels with BackHome as an operation; otherwise it is selected at once.
// An empty Ref goes nowhere.
void Visit(const Ref<DecoNode>& node) {
  if (!node) return;
  if (SceneFsm::Instance().GetCurrSceneType() == StatusType::Game)
    SceneFsm::Instance().BackHome({DecoOperationType::Buy, node});
  else
    DecoManager::Instance().SelectNode(*node);
}

struct Listed {
  DecoArea* area;
  std::vector<DecoNode*> nodes;
};

// What costs coins comes first, among the areas and in each of them. The next locked area is the last.
std::vector<Listed> AreasToList() {
  auto& deco = DecoManager::Instance();
  std::vector<Listed> listed;
  if (!deco.CurrentWorld()) return listed;
  for (auto [areaId, nodes] : deco.CurrentWorld()->GetUnlockAndNotOwnedNodes()) {
    // Keeps the order within both groups, and makes front() speak for the whole area below: costs
    // of {other, coins, other} become {coins, other, other}.
    std::stable_partition(nodes.begin(), nodes.end(), std::mem_fn(&DecoNode::CostsCoins));
    if (!nodes.empty()) listed.push_back({deco.FindArea(areaId), nodes});
  }
  std::stable_partition(listed.begin(), listed.end(), [](auto& entry) { return entry.nodes.front()->CostsCoins(); });
  // Added after the sort, as its empty nodes have no front() to ask.
  if (auto* locked = deco.GetLockArea()) listed.push_back({locked, {}});
  return listed;
}

}  // namespace

void TaskDecorItemCell::InitData(DecoNode& node, Callback<void()> onTap) {
  icon->SetSprite(CommonUtils::LoadDecoItemIconSprite(node.Area().Id(), node.Config().Icon));
  title->SetTerm(node.Config().Title);
  price->Show(node);
  Bind(button, std::move(onTap));
  // CanPassTest goes before the suggestion: a point that meets both registers with the parameter
  // 103 and without replacing another target.
  const bool isRare = node.CanPassTest();
  if (isRare || &node == node.World().GetSuggestNode())
    Tutorial().RegisterTarget(
        GuideTargetType::GoDeco, button->GetNode(),
        {.param = isRare ? kRareCoins : "", .topLayers = {button->GetNode()}, .isReplace = !isRare});
}

void TaskDecorItem::InitData(DecoArea& area, const std::vector<DecoNode*>& nodes, Callback<void(DecoNode&)> onNode,
                             Callback<void()> onHelp) {
  picture->SetSprite(CommonUtils::LoadAreaIconSprite(area.Config().BigIcon));
  picture->GetNode()->GetOrAdd<GrayEffect>()->SetEnabled(!area.IsUnlock());
  padlock->SetActive(!area.IsUnlock());
  title->SetTerm(area.Config().AreaName);
  if (area.IsUnlock())
    text->SetTerm(area.Config().AreaDesc);
  else
    ShowWhatUnlocks(*text, area.Id());
  Bind(help, std::move(onHelp));

  // Only the rows leave out points with a CostId below 1; the area keeps its head even when no row
  // remains.
  auto priced = nodes;
  std::erase_if(priced, [](DecoNode* node) { return node->Config().CostId < 1; });
  rows.Show(priced, [&](TaskDecorItemCell& row, DecoNode* node) {
    row.InitData(*node, {node, [onNode, node] { onNode(*node); }});
  });
}

// --- The list ---

void UIPopupTaskController::CloseView(Callback<void()> onEnd) {
  // No window, or one of another type, gives a null pointer here, and onEnd runs at once.
  auto* popup =
      dynamic_cast<UIPopupTaskController*>(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupTask));
  if (popup)
    popup->AnimCloseWindow(std::move(onEnd));
  else
    onEnd();
}

void UIPopupTaskController::ClickUIMask() {
  // Cleared first, so that a second tap during the closing animation doesn't close again.
  if (canClickMask) {
    canClickMask = false;
    OnClose();
  }
}

void UIPopupTaskController::OnOpenWindow(const Args& args) {
  // {true} asks for the chapters and {false} for the repairs; with no argument both flags are
  // false and AddPage decides.
  const bool asksForChapters = args.Get<bool>(0), asksForRepairs = !args.empty() && !asksForChapters;
  if (!asksForRepairs && DecorationHooks::Instance().chapters.AddPage(*panel, asksForChapters)) {
    for (auto* part : {days->GetNode(), list.get(), comingSoon.get()}) part->SetActive(false);
    return;
  }
  days->Refresh();
  areas.Show(AreasToList(), [this](TaskDecorItem& cell, const Listed& entry) {
    // Built now, because entry belongs to a temporary list that is gone when the player taps help.
    const Args help{Ref(entry.area), Ref(entry.nodes.empty() ? entry.area->FirstNode() : entry.nodes.front())};
    cell.InitData(*entry.area, entry.nodes, {this, &UIPopupTaskController::OnNode}, [help] {
      CloseView([help] { UIManager::Instance().OpenWindow(UINameConst::UIPopupTaskHelp, help); });
    });
  });
  comingSoon->SetActive(areas.size() == 0);
  // Comes after areas.Show, whose rows register the buttons as targets for these.
  Tutorial().Trigger(GuideTriggerPosition::GoDeco);
  Tutorial().Trigger(GuideTriggerPosition::GoDeco, kRareCoins, kRareCoins);
}

void UIPopupTaskController::OnNode(DecoNode& node) {
  Tutorial().FinishCurrent(GuideTargetType::GoDeco);
  if (DecorationHooks::Instance().chapters.LeaveFor(node)) return;
  if (!node.CanAfford()) return BuyResourceManager::Instance().ShowNoMoney(node.Config().CostId);
  if (CanVisit(node)) AnimCloseWindow([node = Ref(&node)] { Visit(node); });
}

void UIPopupTaskController::OnClose() {
  AnimCloseWindow([] { Tutorial().Trigger(GuideTriggerPosition::EnterHome); });
}

// --- One area ---

void UIPopupTaskHelpController::ClickUIMask() {
  if (canClickMask) {
    canClickMask = false;
    OnClose();
  }
}

void UIPopupTaskHelpController::OnOpenWindow(const Args& args) {
  if (const auto area = args.Get<Ref<DecoArea>>(0)) {
    title->SetTerm(area->Config().AreaName);
    text->SetTerm(area->Config().AreaDesc);
    picture->SetSprite(CommonUtils::LoadAreaIconSprite(area->Config().Icon));
  }
  Bind(close, &UIPopupTaskHelpController::OnClose);
  Bind(show, [this, node = args.Get<Ref<DecoNode>>(1)] {
    // Here the popup closes before the files are tested, where a row in the list tests them first
    // and leaves the list open if they are missing.
    AnimCloseWindow([node] {
      if (node && CanVisit(*node)) Visit(node);
    });
  });
}

void UIPopupTaskHelpController::OnClose() {
  // The explicit false brings back the repairs; without an argument the chapters could open.
  AnimCloseWindow([] { UIManager::Instance().OpenWindow(UINameConst::UIPopupTask, {false}); });
}
