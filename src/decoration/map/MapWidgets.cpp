/*
 * Puts a download sign over an area whose files are incomplete, and shows a pooled arrow that
 * fills during a long press. Refresh and Remove find an area's sign by its node name, so no list
 * of signs is kept. A click starts DownloadAreaRes, which swaps the button for the slider, polls
 * until the download reports its end, then refreshes the area's mask and, if the files are there,
 * has the map chunk loaded. The arrow is found again by its component below the effect root.
 */
#include "decoration/map/MapWidgets.h"

#include "app/localisation/LocalizationManager.h"
#include "decoration/DecoManager.h"
#include "decoration/map/AssetCheckManager.h"
#include "decoration/map/DynamicMapManager.h"
#include "decoration/map/GameObjectPool.h"
#include "engine/draw/Screen.h"
#include "engine/io/Device.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/helpers/Global.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

std::string SignOf(int areaId) { return Format("UIWorldAreaLoading{0}", {areaId}); }

void TellThatItFailed() {
  NoticeUIData notice;
  notice.DescString = LocalizationManager::Instance().GetLocalizedString("UI_DownloadFailed_text");
  notice.HasCloseButton = false;
  CommonUtils::OpenCommonConfirmWindow(notice);
}

}  // namespace

void UIAreaLoadingComponent::Refresh(DecoArea& area) {
  auto* signs = UIRoot::Instance().WorldUI();
  if (area.GetGraphic().IsResReady()) return Remove(area.Id());
  // A sign that is already there leaves `prefab` null, so a repeated call for the same area makes
  // no second one.
  const auto prefab = signs->Find(SignOf(area.Id())) ? nullptr : LoadAsset<NodeTemplate>("Home/UIWorldAreaLoading");
  if (!prefab) return;
  const auto sign = prefab->Create(signs)->Get<UIAreaLoadingComponent>();
  // Later calls find the sign by this name alone; for area 101 it is `UIWorldAreaLoading101`.
  sign->GetNode()->SetName(SignOf(area.Id()));
  sign->areaId_ = area.Id();
  sign->FollowTarget(area.GetGraphic().Anchor("LoadingTip"));
}

void UIAreaLoadingComponent::Remove(int areaId) {
  if (const auto sign = UIRoot::Instance().WorldUI()->Find(SignOf(areaId))) sign->Destroy();
}

void UIAreaLoadingComponent::PrivateAwake() {
  download_->onClick += {this, &UIAreaLoadingComponent::OnDownloadClicked};
  ShowDownloadButton(true);
}

// The download goes on while the player is on the board and the sign is hidden.
void UIAreaLoadingComponent::OnDownloadClicked() {
  if (Device::Get().reachability == Reachability::None) return TellThatItFailed();
  Tasks::Start(&DecoManager::Instance(), DownloadAreaRes());
}

Task<> UIAreaLoadingComponent::DownloadAreaRes() {
  ShowDownloadButton(false);
  const Signal finished;
  // The callback ignores its result and merely ends the loop below; IsResReady decides afterwards
  // whether the files have come.
  const auto downloads = AssetCheckManager::DownloadFiles(AssetCheckManager::GetAreaResNeedToDownload(areaId_),
                                                          [finished](bool) { finished.Complete(); });
  const auto showProgress = [this](float part, const std::string&) { ShowProgress(part); };
  while (!finished.Completed()) {
    AssetCheckManager::UpdateProgressFromDownloadInfoList(downloads, showProgress);
    co_await RealSeconds(0.1);
  }
  ShowDownloadButton(true);
  // Looked up by id after the wait, since the area may be gone by then.
  auto* area = DecoManager::Instance().FindArea(areaId_);
  if (!area) co_return;
  area->GetGraphic().RefreshMask(true);
  if (!area->GetGraphic().IsResReady()) co_return Global::ShowHint("&key.UI_DownloadFailed_text");
  DynamicMapManager::Instance().ForceLoadCurrentChunk();
}

// Button and slider take turns. The progress goes back to 0 either way, so a second attempt does
// not begin with the old value.
void UIAreaLoadingComponent::ShowDownloadButton(bool show) {
  download_->GetNode()->SetActive(show);
  slider_->GetNode()->SetActive(!show);
  ShowProgress(0);
}

// `part` is a fraction: 0.25 sets the slider to 0.25 and the text to 25%.
void UIAreaLoadingComponent::ShowProgress(float part) {
  slider_->SetValue(part);
  percent_->SetText(Format("{0:#0}%", {part * 100}));
}

void LongPressArrowComponent::Show(Vec2 screen) {
  // Clears an earlier arrow first, so that one at most is on the screen and Hide need not choose.
  Hide();
  const auto node = GameObjectPoolManager::Instance().SpawnGameObject("Prefabs/Home/LongPressArrow");
  if (!node) return;
  node->SetParent(UIRoot::Instance().EffectRoot(), Node::Reset);
  node->SetPosition(Screen::ToWorld(screen));
  auto* arrow = node->Get<LongPressArrowComponent>()->arrow_.get();
  // A node from the pool may still be full from its last use.
  arrow->amount = 0;
  TweenFloat(arrow, 0, 1, 0.5, [arrow](float part) { arrow->amount = part; }).OnComplete(&Hide);
}

void LongPressArrowComponent::Hide() {
  const auto shown = UIRoot::Instance().EffectRoot()->GetBelow<LongPressArrowComponent>();
  if (!shown) return;
  // The tween has to end before the node is recycled, or it would go on filling an arrow that is
  // back in the pool.
  Tweens::Kill(shown->arrow_.get());
  GameObjectPoolManager::Instance().RecycleGameObject(shown->GetNode());
}
