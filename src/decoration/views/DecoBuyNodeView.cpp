/*
 * Runs the two panels of a point that isn't owned, and takes the payment. A tap on the price goes
 * to OnBuyNode, which pays at once and then starts ShowPayment to show it: coins fly, a story may
 * speak, the camera moves in and the node is selected. Without enough money it offers more
 * instead. SetNodeData must come first, because the handlers work on the node it stores.
 */
#include "decoration/views/DecoBuyNodeView.h"

#include "app/audio/AudioManager.h"
#include "app/localisation/LocalizationManager.h"
#include "decoration/DecoSounds.h"
#include "decoration/DecoWorld.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/StoryBlock.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/shortage/BuyResourceManager.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "platform/Haptics.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

void DecoBuyNodeView::SetNodeData(DecoNode& node) {
  node_ = &node;
  title->SetTerm(node.Config().Title);
  rewards.Show(node.Rewards());
  // Three rewards or more are drawn at 0.85 of their size.
  rewardGroup->SetLocalScale(rewards.size() > 2 ? 0.85f : 1);
  days->Refresh();
  RefreshPrice();
  // A guide step may be tied to the node or to the currency it costs, so both ids are tried.
  // OnBuyNode finishes steps by the same two.
  for (int param : {node.Id(), node.Config().CostId})
    Tutorial().Trigger(GuideTriggerPosition::BuyNode, std::to_string(param));
}

// The callback comes 0.8 seconds after the landing, so a flight of 0.8 seconds takes about 1.6 in
// all. The delay runs on the flight manager, as a static method has no view to run it on.
void DecoBuyNodeView::FlyEffectTail(Vec3 from, Vec3 to, double seconds, int resId, Callback<void()> callback) {
  auto& flights = FlyGameObjectManager::Instance();
  flights.FlyIcon(resId, from, to, {.seconds = seconds, .growSeconds = 0}, [&flights, to, callback] {
    flights.PlayHintStarsEffect(to);
    HapticsManager::Haptics(HapticTypes::Light);
    flights.Run(CommonUtils::DelayWork(0.8, callback));
  });
}

void DecoBuyNodeView::PrivateAwake() {
  Bind(buy, &DecoBuyNodeView::OnBuyNode);
  Tutorial().RegisterTarget(GuideTargetType::BuyNode, buy->GetNode(), {.topLayers = {buy->GetNode()->Parent()}});
  Every(1, &DecoBuyNodeView::RefreshPrice);  // coins may come while the panel is open
}

void DecoBuyNodeView::RefreshPrice() {
  // The timer goes on for an owned node too, but there is no price left to show then.
  if (node_ && !node_->IsOwned() && Running()) price->Show(*node_);
}

void DecoBuyNodeView::OnBuyNode() {
  // Keeps a further tap from paying again for a node that is already owned.
  if (!node_ || node_->IsOwned()) return;
  for (int param : {node_->Id(), node_->Config().CostId})
    Tutorial().FinishCurrent(GuideTargetType::BuyNode, std::to_string(param));
  // The purchase is settled here, before the first coin flies. ShowPayment can take its time
  // without a bearing on the balance.
  if (node_->Purchase())
    Run(ShowPayment(node_));
  else
    BuyResourceManager::Instance().ShowNoMoney(node_->Config().CostId);
}

Task<> DecoBuyNodeView::ShowPayment(Ref<DecoNode> node) {
  StoryBlock block;
  AudioManager::Instance().PlaySound(DecoSounds::kPay);
  const int currency = node->Config().CostId;
  const Signal paid;
  // Both ends of the flight are read now, while the resource bar and the buy panel are still in
  // place. They are hidden after the payment has landed.
  FlyEffectTail(FlyGameObjectManager::Instance().GetResourcePosition(currency), price->IconPosition(), 0.8, currency,
                [paid] { paid.Complete(); });
  co_await paid;

  AnimControlManager::Instance().AnimShow(AnimKey::Der_BuyNode, false);
  AnimControlManager::Instance().AnimShow(AnimKey::Main_ResBar, false);
  co_await block.Tell(StoryTrigger::BuyNodeSuccess, node->Id());
  co_await node->World().Camera().FocusNode(*node);
  // Selecting comes last, when the story has finished and the camera is at the node.
  node->World().Select(node.get(), 0, true);
}

void DecoLockNodeView::SetNodeData(DecoNode& node) {
  node_ = &node;
  auto& area = node.Area().Config();
  title->SetTerm(area.AreaName);
  description->SetTerm(area.AreaDesc);
  picture->SetSprite(CommonUtils::LoadAreaIconSprite(area.Icon));
  ShowWhatUnlocks(*hint, area.Id);
}

// The panel goes first: from the help the player comes back to it, or to the list of repairs and so to another panel.
void DecoLockNodeView::OnInfoButton() {
  // Sent immediately, so the panel is closed before the help window is opened.
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::HIDE_NODE_BUY);
  UIManager::Instance().OpenWindow(UINameConst::UIPopupTaskHelp, {Ref(&node_->Area()), node_});
}

void ShowWhatUnlocks(LocalizeTextMeshProUGUI& hint, int areaId) {
  // The order of areas is stored as a link to the next one, so the area to finish is found
  // backwards: for area 5 it is the row whose NextAreaId is 5. With no such row the hint is
  // hidden.
  auto* before =
      DecorationConfigManager::Instance().AreasList.First([&](auto& row) { return row.NextAreaId == areaId; });
  hint.GetNode()->SetActive(before != nullptr);
  if (before) hint.SetTerm("UI_deco_locked", {LocalizationManager::Instance().GetLocalizedString(before->AreaName)});
}
