/*
 * Builds a chapter's scene from its template, joins its views through one shared context, and runs
 * two coroutines over them: opening_ for what happens on entering, action_ for what follows from a
 * tap. Showing the stage and entering the chapter are separate steps. ShowByPosition moves the
 * stage into place and turns its camera on, while OnEnterPlotScene refreshes the views and starts
 * Open. Leaving stops the opening, slides the controls out and brings the home UI back.
 */
#include "minigame/chapters/PlotScene.h"

#include "config/tables/MiniGameConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "engine/animation/Tween.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "framework/events/EventBus.h"
#include "framework/helpers/CommonUtils.h"
#include "minigame/MiniGameEvents.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/chapters/FirstChapter.h"
#include "minigame/chapters/PlotAvatar.h"
#include "minigame/chapters/PlotNodeContentView.h"
#include "minigame/chapters/PlotNodeUIView.h"
#include "minigame/chapters/PlotSceneTopView.h"
#include "minigame/chapters/PlotSelectionView.h"
#include "minigame/chapters/PlotStoryUIView.h"
#include "minigame/chapters/UIChapterFinish.h"
#include "story/NpcManager.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

using namespace ChapterIds;

namespace {

constexpr Vec2 kHidePosition{-10000, -10000};
constexpr double kSlideSeconds = 0.5, kPause = 0.3;
constexpr Vec2 kAbove{0, 300}, kBeside{300, 0};

std::string TemplateOf(const MiniGame::Chapter& chapter) {
  return Format("{0}/Chapter{1}/Prefab/UIPlotChapter{1}", {kPlotChapterPath, chapter.ChapterId});
}

// Gives the rows in table order. An id of 0 or less matches nothing, even if a row carries it, so
// a chapter or node without a story can pass its id unchecked.
std::vector<const MiniGame::Plot*> PlotsOf(int plotGroupId) {
  std::vector<const MiniGame::Plot*> plots;
  for (auto& row : MiniGameConfigManager::Instance().PlotList)
    if (plotGroupId > 0 && row.PlotGroupId == plotGroupId) plots.push_back(&row);
  return plots;
}

}  // namespace

bool PlotScene::Exists(const MiniGame::Chapter& chapter) { return HasAsset<NodeTemplate>(TemplateOf(chapter)); }

Ref<PlotScene> PlotScene::Create(const MiniGame::Chapter& chapter) {
  const auto layout = LoadAsset<NodeTemplate>(TemplateOf(chapter));
  if (!layout) return nullptr;
  auto& plot = PlotSys::Instance();
  const auto context = std::make_shared<PlotSceneContext>();
  context->chapter = &chapter;
  context->ChapterIndex = plot.GetChapterIndex(chapter.ChapterId);
  context->record = plot.GetPlotChapterStorage(chapter.ChapterId);
  for (int nodeId : chapter.DecoNodeIds) context->sceneNodes.push_back(plot.GetNodeInfo(nodeId));
  return Attach<PlotScene>(*layout->Create(nullptr), context);
}

// The coroutines stop first, since they use the nodes that are destroyed next. The canvas needs a
// Destroy of its own because AfterBind took it out from under the scene's node.
void PlotScene::Remove() {
  opening_.Stop();
  action_.Stop();
  camera->SetEnabled(false);
  uiNode->Destroy();
  GetNode()->Destroy();
}

// --- The stage ---

void PlotScene::ShowByPosition() {
  GetNode()->SetLocalPosition({});
  camera->SetEnabled(true);
  SetUpCamera();
}

// Moves the stage away and leaves it active. Deactivating it would lead to OnDisable, which takes
// the controls down as well.
void PlotScene::HideByPosition() {
  GetNode()->SetLocalPosition(kHidePosition);
  camera->SetEnabled(false);
}

// A window that is wider than a tablet sees what a tablet sees, and more at its sides.
float PlotScene::GetCameraOrthographicSize(const MiniGame::Chapter& chapter, Vec2 screen) {
  constexpr float kTablet = 4.0f / 3, kHalfWidth = 5.4f;
  const bool isRescue = chapter.ChapterType == static_cast<int>(ChapterType::Rescue);
  float designHeight = isRescue ? 1663 : 1536;
  // Overrides the height chosen by type, but a Rescue chapter is still treated as one in the last
  // line.
  if (std::ranges::count(kTallChapters, chapter.ChapterId) > 0) designHeight = 2180;
  // Height over width, held to at least 4/3. A square window has the shape 1 and is framed as if
  // it had 4/3.
  const float shape = std::max(screen.y / screen.x, kTablet);
  const float designShape = designHeight / Screen::kWidth;
  const float size = designHeight / Screen::kUnits / 2;
  // On a screen narrower than the design, the half height grows with the shape, so the half width
  // stays at size / designShape and nothing is cut off at the sides.
  if (shape > designShape) return size * shape / designShape;
  // On a wider screen a Rescue chapter keeps its full design height. Others keep a half width of
  // 5.4 for as long as the height allows: the shape 4/3 gives 4/3 * 5.4 = 7.2, or size if that is
  // smaller.
  return isRescue ? size : std::min(shape * kHalfWidth, size);
}

// --- Coming and going ---

void PlotScene::OnEnterPlotScene() {
  Context().topView->OnRefreshData();
  Context().nodeUIView->RefreshNodeUI();
  indicatorNodes->SetActive(true);
  EventBus::Send(EventToggleHomeUIState{.enable = false});
  musicRest_.emplace();
  // An opening left over from an earlier entry would move the same controls as the new one.
  opening_.Stop();
  opening_ = PlotSys::Instance().Run(Open());
}

Task<> PlotScene::OnLeavePlotScene() {
  // Must come first, or Open could slide the controls back in while they are being sent away.
  opening_.Stop();
  story_->Hide();
  if (helpButton) helpButton->GetNode()->SetActive(false);
  co_await TogglePlotUI(false);
  indicatorNodes->SetActive(false);
  EventBus::Send(EventRefreshMiniGameEntrance{});
  EventBus::Send(EventToggleHomeUIState{.enable = true});
  co_await Seconds(kPause);
  musicRest_.reset();
}

Task<> PlotScene::UntilReady() {
  // Waits on a copy of the handle, since opening_ is replaced when the scene is entered again.
  const auto opening = opening_;
  co_await opening;
}

Task<> PlotScene::TogglePlotUI(bool enter) {
  if (enter)
    co_await Seconds(kPause);
  else
    Context().nodeUIView->ToggleNodeUI(false);
  for (auto& [node, rest, away] : sliding_) {
    if (enter) node->SetActive(Offers(node));
    // Ends a slide that is still under way, so that the latest direction wins.
    Tweens::Kill(node.get());
    MoveToAnchored(node.get(), enter ? rest : away, kSlideSeconds);
  }
  // The moves are not awaited one by one. They share this length, so one wait covers them. Only
  // then are the controls switched off on the way out, as they would otherwise vanish in
  // mid-slide.
  co_await Seconds(kSlideSeconds);
  if (enter) co_return;
  for (auto& control : sliding_) control.node->SetActive(false);
}

void PlotScene::MakeRoomForCurrencyBar(bool isShown) {
  constexpr double kFadeSeconds = 0.2;
  AnimControlManager::Instance().AnimShow(AnimKey::Main_ResBar, isShown);
  const Ref<CanvasGroup> controls = uiNode->GetOrAdd<CanvasGroup>();
  Tweens::Kill(controls.get());
  // Starts from the present alpha, so a fade that is turned round midway does not jump. The
  // controls go at once when the bar comes, and return only after a pause when it leaves.
  TweenFloat(controls.get(), controls->alpha, isShown ? 0 : 1, kFadeSeconds, [controls](float alpha) {
    controls->alpha = alpha;
  }).SetDelay(isShown ? 0 : kPause);
}

// --- Playing ---

void PlotScene::Block(Task<> action) {
  // An action that arrives while another runs is dropped, not queued.
  if (!IsBlocking()) action_ = PlotSys::Instance().Run(std::move(action));
}

Task<> PlotScene::TellPlot(int plotGroupId) {
  const auto plots = PlotsOf(plotGroupId);
  // StartStory reads the first row, so an empty group must not get that far.
  if (plots.empty()) co_return;
  co_await TogglePlotUI(false);
  co_await story_->StartStory(plots);
  co_await TogglePlotUI(true);
}

Task<> PlotScene::FinishChapter() {
  auto& context = Context();
  // Set before the first wait. If the scene goes away during the story or the animation, Open will
  // not start the ending again.
  context.record->isFinished = true;
  if (context.IsFirstChapter()) EventDispatcher::Instance().DispatchEvent(EventEnum::MINIGAME_FIRST_CHAPTER_FINISHED);
  if (IsUntold(context.chapter->PlotGroupId2)) {
    co_await Seconds(0.5);
    co_await TellPlot(context.chapter->PlotGroupId2);
  } else {
    co_await context.avatar->PlayAvatarAnimation(context.chapter->ChaperFinishAnimation);
    context.avatar->TakePose();
  }
  UIChapterFinish::Open(context.chapter->ChapterId);
}

// --- Its own ---

void PlotScene::AfterBind() {
  auto& context = Context();
  context.plotScene = this;
  uiNode->SetParent(nullptr);  // on the screen, wherever the stage is
  HideByPosition();
  CommonUtils::NotchAdapte(safeArea);

  context.topView = AttachTo<PlotSceneTopView>(topBar);
  context.plotNodeContentView = AttachTo<PlotNodeContentView>(envNodes);
  context.nodeUIView = AttachTo<PlotNodeUIView>(indicatorNodes);
  context.selectionView = AttachTo<PlotSelectionView>(selection);
  context.avatar = AttachTo<PlotAvatar>(avatar);
  const auto storyLayer = LoadAsset<NodeTemplate>(Format("{0}/Prefabs/UI/UIASMRPlot", {kPlotChapterPath}));
  story_ = AttachTo<PlotStoryUIView>(storyLayer->Create(uiNode.get()));

  const auto addSliding = [this](Node* node, Vec2 way) {
    // Reads the position while the node still stands where the template put it. A control resting
    // at (40, -60) with the way (0, 300) gets the away place (40, 240), and waits there switched
    // off.
    sliding_.push_back({node, node->AnchoredPosition(), node->AnchoredPosition() + way});
    node->SetAnchoredPosition(sliding_.back().away);
    node->SetActive(false);
  };
  addSliding(topBar.get(), kAbove);
  addSliding(backButton->GetNode(), kAbove);
  addSliding(extraLevelButton->GetNode(), kBeside);
  indicatorNodes->SetActive(false);
  if (helpButton) helpButton->GetNode()->SetActive(false);

  Bind(backButton, &PlotScene::OnBackButtonClicked);
  Bind(extraLevelButton, &PlotScene::OnExtraButtonClicked);
  if (context.IsFirstChapter())
    Tutorial().RegisterTarget(GuideTargetType::MiniGame_Button, backButton->GetNode(),
                              {.param = std::string(kGuideBack), .topLayers = {backButton->GetNode()}});
}

void PlotScene::OnEnable() {
  // The canvas has no parent any more, so the stage's active state has to be carried over to it by
  // hand, here and in OnDisable.
  if (uiNode) uiNode->SetActive(true);
  if (PlotSys::Instance().InPlotScene()) musicRest_.emplace();
}

// A hand game, which has its own music, or the end of the scene.
void PlotScene::OnDisable() {
  if (uiNode) uiNode->SetActive(false);
  musicRest_.reset();
}

void PlotScene::LateUpdate() {
  // Frames the stage anew when the window is resized or turned, and does nothing on other frames.
  if (framedFor_ != Screen::Size()) SetUpCamera();
}

void PlotScene::SetUpCamera() {
  framedFor_ = Screen::Size();
  camera->halfHeight = GetCameraOrthographicSize(*Context().chapter, framedFor_);
}

// Asked at each slide in, so a button that was held back once can appear the next time. A control
// that is not offered still moves, but stays switched off.
bool PlotScene::Offers(const Ref<Node>& control) const {
  if (control.get() == extraLevelButton->GetNode()) return !Context().IsFirstChapter();
  if (control.get() == backButton->GetNode()) return !FirstChapter::Instance().KeepsPlayer();
  return true;
}

// A group without rows counts as told, which sends Open and FinishChapter to their other branches.
bool PlotScene::IsUntold(int plotGroupId) const {
  return !PlotsOf(plotGroupId).empty() && !Context().record->finishPlot.Contains(plotGroupId);
}

Task<> PlotScene::Open() {
  auto& context = Context();
  // Each of the three ways ends with the controls slid in, as TellPlot and AskForHelp see to that
  // themselves. The nodes' buttons follow only after that.
  if (IsUntold(context.chapter->PlotGroupId1))
    co_await TellPlot(context.chapter->PlotGroupId1);
  else if (context.Is(ChapterType::Rescue) && !context.record->hasShowHelp)
    co_await AskForHelp();
  else
    co_await TogglePlotUI(true);
  context.nodeUIView->ToggleNodeUI(true);

  // Catches up on a chapter whose nodes are all finished but whose ending was never started, for
  // instance because the scene was left during the last node's story.
  if (!context.record->isFinished && context.IsAllFinished())
    Block(FinishChapter());
  else if (context.record->rewardClaimed && extraLevelButton->Running())
    OnExtraButtonClicked();
}

Task<> PlotScene::AskForHelp() {
  co_await TogglePlotUI(false);
  co_await Context().avatar->PlayOpening();
  if (helpButton) {
    const Signal pressed;
    Bind(helpButton, [pressed] { pressed.Complete(); });
    helpButton->GetNode()->SetActive(true);
    co_await pressed;
    helpButton->GetNode()->SetActive(false);
  }
  // Noted only after the opening and the press, so a player who leaves earlier is asked again on
  // the next entry.
  Context().record->hasShowHelp = true;
  co_await TogglePlotUI(true);
  Context().avatar->EndOpening();
}

void PlotScene::OnBackButtonClicked() {
  // The button can still be tapped while an action runs, so the check has to be made here.
  if (IsBlocking()) return;
  PlotSys::Instance().LeavePlotScene([] { DecorationHooks::Instance().home.CheckMainGuide(-1); });
  Tutorial().FinishCurrent(GuideTargetType::MiniGame_Button, std::string(kGuideBack));
}

void PlotScene::OnExtraButtonClicked() {
  if (!IsBlocking()) UIManager::Instance().OpenWindow(UINameConst::UIPopupTask, {true});
}
