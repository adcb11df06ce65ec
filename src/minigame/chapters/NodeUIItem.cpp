/*
 * Shows one node's state on its button and turns a tap into a download or into onTap. AfterBind
 * fills in the prices, registers for two events and calls RefreshUI; from then on LateUpdate
 * places the button in each frame. Two flags steer the rest: needDownload_, which RefreshNodeBar
 * takes from the missing files, and showNodeMap_, which UseNodeMap sets and which decides whose
 * price and animations are used.
 */
#include "minigame/chapters/NodeUIItem.h"

#include "decoration/DecoManager.h"
#include "decoration/world/DecoSceneRoot.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Input.h"
#include "minigame/chapters/ChapterFiles.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/chapters/PlotScene.h"
#include "ui/guide/Guide.h"

namespace {

constexpr double kPollSeconds = 0.1;

// The middle of the screen. That of a wide window lies in the fog, so the place moves left with the letterbox.
Vec2 PlaceInTheVillage() {
  const Vec2 middle = Screen::Size() / 2;
  auto* letterbox = DecoManager::Instance().FindNode(ChapterIds::kLetterbox);
  if (!letterbox || !letterbox->GetGraphic().GetNode()) return middle;
  const Vec2 foot = DecoSceneRoot::Instance().mSceneCamera->ToScreen(letterbox->GetGraphic().GetNode()->Position());
  // With a middle of 800, a letterbox at 500 gives 500, one at 1000 gives 800 and one at -50 gives
  // 0. The height stays that of the middle.
  return {std::clamp(foot.x, 0.0f, middle.x), middle.y};
}

}  // namespace

// mapPrice may be missing from a template, but OnChangeNodeStatus tests it before it sets
// showNodeMap_, so the choice is never null here.
Vec3 NodeUIItem::PricePosition() const {
  return (showNodeMap_ ? mapPrice.get() : needCount.get())->GetNode()->Position();
}

void NodeUIItem::RefreshUI() {
  GetNode()->SetActive(CanShowUI());
  // A refresh returns to the ticket; the map form needs a new MINIGAME_CHANGE_CUR_NODE_TYPE event.
  UseNodeMap(false);
  const bool canAfford = PlotSys::Instance().CanAfford(*node_);
  title->SetActive(canAfford);
  cloverIcon->GetNode()->SetActive(!canAfford);
  RefreshNodeBar();
}

void NodeUIItem::PlayAppear() {
  if (showNodeMap_)
    mapBubble->SetActive(true);
  else
    animator->Play("Appear");
  if (Context().IsFirstChapter()) Run(TriggerGuide());
}

void NodeUIItem::PlayPay() {
  if (!showNodeMap_) animator->Play("Pay");
}

// A ticket that has neither appeared nor been paid has nothing to close, so its animator is left
// alone.
void NodeUIItem::PlayClose() {
  if (showNodeMap_)
    mapBubble->SetActive(false);
  else if (animator->Current() == "Appear" || animator->Current() == "Pay")
    animator->Play("Close");
}

void NodeUIItem::AfterBind() {
  node_ = Context().NodeOf(*GetNode());
  // Has to be read here, because LateUpdate goes on to overwrite the node's position.
  stagePlace_ = GetNode()->AnchoredPosition() / Screen::kUnits;
  const int price = PlotSys::Instance().GetNeedColver(*node_);
  needCount->SetText(price);
  if (mapPrice) mapPrice->SetText(price);
  cloverIcon->SetSprite(UserData::GetResourceIcon(PlotSys::kCostItem));
  downloadProgress->SetActive(false);
  Bind(button, &NodeUIItem::OnButtonClicked);
  auto& events = EventDispatcher::Instance();
  events.AddEventListener(EventEnum::MINIGAME_CHANGE_CUR_NODE_TYPE, {this, &NodeUIItem::OnChangeNodeStatus});
  events.AddEventListener(EventEnum::MINIGAME_AUTO_CLICK_ENTER, {this, &NodeUIItem::OnAutoEnter});
  RefreshUI();
}

void NodeUIItem::LateUpdate() {
  const auto scene = Context().plotScene;
  const Vec2 pixels = scene->IsOnShow() ? scene->ToScreen(stagePlace_) : PlaceInTheVillage();
  GetNode()->SetLocalPosition(Input::PlaceOn(GetNode()->Parent().get(), pixels));
}

// UseNodeMap registers the target under this key, TriggerGuide starts the guide with it and
// OnButtonClicked finishes it, so all three must use the same one.
std::string NodeUIItem::GuideKey() const {
  return Format("{0}{1}", {ChapterIds::kGuideBubble, Context().PlaceOf(*node_)});
}

// The bubble stays hidden in both forms until PlayAppear opens it. The guide's target is
// registered anew, so that it points at the form in use.
void NodeUIItem::UseNodeMap(bool isUsed) {
  showNodeMap_ = isUsed;
  upGroup->SetActive(!isUsed);
  if (nodeMap) nodeMap->SetActive(isUsed);
  if (mapBubble) mapBubble->SetActive(false);
  if (Context().IsFirstChapter())
    Tutorial().RegisterTarget(GuideTargetType::MiniGame_Bubble, isUsed ? mapBubble.get() : GetNode(),
                              {.param = GuideKey(), .topLayers = {GetNode()}});
}

void NodeUIItem::OnChangeNodeStatus(const BaseEvent& event) {
  if (event.datas.Get<bool>(0) && mapPrice && Context().IsFirstChapter() && CanShowUI()) UseNodeMap(true);
}

void NodeUIItem::OnAutoEnter() {
  // Takes the same path as a tap, so a paid node whose files are missing starts its download
  // first.
  if (CanShowUI() && Context().IsFirstChapter() && Context().IsPaid(*node_)) OnButtonClicked();
}

// A tap that finds the files there, while the ticket still asks for them, only shows the price.
void NodeUIItem::OnButtonClicked() {
  if (download_.Running()) return;
  // Kept because RefreshNodeBar overwrites the flag. Files missing now start a download; files
  // missing before but present now only refresh the bars; files present both times let the tap
  // through to onTap.
  const bool wasMissing = needDownload_;
  RefreshNodeBar();
  if (needDownload_) download_ = PlotSys::Instance().Run(Download());
  if (needDownload_ || wasMissing) return;
  if (Context().IsFirstChapter()) Tutorial().FinishCurrent(GuideTargetType::MiniGame_Bubble, GuideKey());
  onTap();
}

// Exactly one of the three bars is on, and a missing download outranks a paid node.
void NodeUIItem::RefreshNodeBar() {
  needDownload_ = !ChapterFiles::Missing(*node_).empty();
  const bool isPaid = Context().IsPaid(*node_);
  downloadBar->SetActive(needDownload_);
  helpBar->SetActive(!needDownload_ && isPaid);
  bar->SetActive(!needDownload_ && !isPaid);
}

Task<> NodeUIItem::Download() {
  OnDownloadProgress(0);
  downloadProgress->SetActive(true);
  const AssetCheckManager::OnProgress onProgress(this,
                                                 [this](float part, const std::string&) { OnDownloadProgress(part); });
  co_await ChapterFiles::Fetch(ChapterFiles::Missing(*node_), onProgress, kPollSeconds);
  downloadProgress->SetActive(false);
  // Looks at the files again instead of trusting the fetch: if some are still missing, the
  // download bar stays and the next tap tries again.
  RefreshNodeBar();
}

void NodeUIItem::OnDownloadProgress(float part) {
  progress->amount = part;
  // The cast cuts off the fraction: 0.999 shows 99%, and 100% appears only at 1.
  progressText->SetText(Format("{0}%", {static_cast<int>(part * 100)}));
}

Task<> NodeUIItem::TriggerGuide() {
  co_await NextFrame();
  if (Context().IsPaid(*node_)) co_return;  // it goes on by itself
  const std::string back(ChapterIds::kGuideBack);
  Tutorial().Trigger(GuideTriggerPosition::MiniGame_Bubble, GuideKey(), GuideKey());
  Tutorial().Trigger(GuideTriggerPosition::MiniGame_Button, back, back);
}
