/*
 * Fills the task window with a page of chapter cells. AddTo decides whether the page belongs in
 * the panel and builds it, and the page then gives each cell its index. A cell compares that index
 * with the playable one to get its status, which settles its looks and whether a tap does
 * anything. A tap opens the chapter if its files are there and otherwise fetches them, after which
 * another tap is needed.
 */
#include "minigame/chapters/UIChapterCell.h"

#include "app/audio/AudioManager.h"
#include "decoration/DecoManager.h"
#include "decoration/views/UIPopupTaskController.h"
#include "framework/helpers/CommonUtils.h"
#include "minigame/chapters/ChapterFiles.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/chapters/GameModeManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr double kLockedSeconds = 1, kOpenSeconds = 0.8, kPollSeconds = 0.05;

auto& Plot() { return PlotSys::Instance(); }

std::string GuideKey(int number) { return Format("{0}{1}", {ChapterIds::kGuideCell, number}); }
void TriggerGuide(int number) {
  Tutorial().Trigger(GuideTriggerPosition::MiniGame_Button, GuideKey(number), GuideKey(number));
}

}  // namespace

// --- A cell ---

void UIChapterCell::Show(int index) {
  index_ = index;
  // None for the index behind the last chapter, which makes this the cell that announces more to
  // come.
  chapter_ = Plot().GetChapterInfoFromIndex(index);
  const auto status = GetCurrChapterStatus();
  ShowLooks(status);
  for (auto& control : {Ref<Button>(button), Ref<Button>(ok)}) Bind(control, &UIChapterCell::OnPlayBtnClicked);
  // Only one cell can be Processing, and it takes the flag back, so the unlocking is played once.
  if (status == Processing && Plot().JustFinishLastChapter) {
    Plot().JustFinishLastChapter = false;
    Run(PlayUnlockAnim());
  }

  Tutorial().RegisterTarget(GuideTargetType::MiniGame_Button, ok->GetNode(),
                            {.param = GuideKey(index + 1), .topLayers = {GetNode()}});
  if (index == 0) TriggerGuide(1);
}

UIChapterCell::Status UIChapterCell::GetCurrChapterStatus() const {
  if (!chapter_) return ComingSoon;
  const int playable = Plot().GetCanPlayChapterIndex();
  // With 2 playable, cells 0 and 1 are Finished, 2 is Processing and 3 is Lock. The test for -1 is
  // needed because no index lies below it, and finished chapters would look locked.
  if (playable < 0 || index_ < playable) return Finished;
  return index_ == playable ? Processing : Lock;
}

void UIChapterCell::ShowLooks(Status status) {
  std::string picture = "ComingSoon";
  if (chapter_) {
    // Finished chapters have a picture of their own: chapter 4 shows 4-3 when finished and 4-2
    // before.
    picture = Format("{0}-{1}", {chapter_->ChapterId, status == Finished ? 3 : 2});
    title->SetTerm("UI_minigame_chap", {index_ + 1});
    description->SetTerm(chapter_->ChapterDescLocaleKey);
  } else {
    title->SetTerm("UI_common_ComingSoon");
    description->SetTerm("UI_common_ComingSoon_desc");
  }
  playImage->SetSprite(Format("{0}/Plot_PreView_{1}", {ChapterIds::kMiniGameAtlas, picture}));
  lockImage->SetSprite(playImage->sprite);
  finishMark->SetActive(status == Finished);
  lockGroup->GetNode()->SetActive(status == Lock);
  description->GetNode()->SetActive(status != Finished);
  ok->GetNode()->SetActive(status == Processing);
  sliderGroup->SetActive(false);
  // Only for this status, which also guarantees the chapter that ShowButtonText needs.
  if (status == Processing) ShowButtonText();
}

void UIChapterCell::ShowButtonText() {
  okText->SetTerm(ChapterFiles::Missing(*chapter_).empty() ? "UI_g_button_help" : "UI_common_download");
}

Task<> UIChapterCell::PlayUnlockAnim() {
  // The save has the chapter unlocked already and ShowLooks has hidden the lock, so it is put back
  // to be seen opening.
  lockGroup->GetNode()->SetActive(true);
  ok->GetNode()->SetLocalScale(0);
  co_await Seconds(kLockedSeconds);
  AudioManager::Instance().PlaySound("sfx_ui_area_unlock");
  lockGroup->Play("open");
  playGroup->Play("open");
  co_await RealSeconds(kOpenSeconds);
  lockGroup->GetNode()->SetActive(false);
  TriggerGuide(chapter_->ChapterId);
}

void UIChapterCell::OnPlayBtnClicked() {
  Tutorial().FinishCurrent(GuideTargetType::MiniGame_Button, GuideKey(index_ + 1));
  // The status is asked afresh. Taps are also ignored while the lock opens and while a download
  // runs, so a second one can't start beside it.
  if (GetCurrChapterStatus() != Processing || lockGroup->Running() || download_.Running()) return;
  if (ChapterFiles::Missing(*chapter_).empty())
    UIPopupTaskController::CloseView([chapter = chapter_] { Plot().OpenChapter(*chapter); });
  else
    download_ = Run(OnDownLoadChapter());
}

// The chapter doesn't start by itself afterwards.
Task<> UIChapterCell::OnDownLoadChapter() {
  okText->SetTerm("UI_common_downloading");
  sliderGroup->SetActive(true);
  const AssetCheckManager::OnProgress onProgress(this, &UIChapterCell::OnDownloadProgress);
  co_await ChapterFiles::Fetch(ChapterFiles::Missing(*chapter_), onProgress, kPollSeconds);
  sliderGroup->SetActive(false);
  // Looks again at what is missing, so the button offers the download once more if files are still
  // lacking.
  ShowButtonText();
}

void UIChapterCell::OnDownloadProgress(float part, const std::string& text) {
  slider->SetValue(part);
  sliderText->SetText(text);
}

// --- The page ---

bool ChapterPage::AddTo(Node& panel, bool isAsked) {
  auto& modes = GameModeManager::Instance();
  auto& village = DecoManager::Instance();
  if (!modes.HasChapters()) return false;
  const bool isOnShow = modes.GetCurrenGameMode() == CurrentGameMode::MiniGame;
  // Unasked, the page comes up only while a chapter is being played, or when the village has
  // nothing to buy or get and the chapters do.
  if (!isAsked && !isOnShow && (village.CanBuyOrGet_Deco() || !village.CanBuyOrGet_Mini())) return false;
  // The panel has its page already, and a second one would lie over it.
  if (panel.GetBelow<ChapterPage>()) return true;
  const auto layout = LoadAsset<NodeTemplate>("MiniGame/UIMiniGame/Prefab/ChapterPage");
  if (!layout) return false;
  auto* page = layout->Create(&panel);
  page->SetFirst();  // below the ribbon
  panel.SetSize(page->Size());
  panel.Find("Title")->Get<LocalizeTextMeshProUGUI>()->SetTerm("UI_minigame_title");
  page->Add<ChapterPage>();
  return true;
}

void ChapterPage::PrivateAwake() {
  // One cell more than there are chapters: three chapters make four cells, and the last finds no
  // chapter at index 3.
  cells.Resize(static_cast<std::size_t>(Plot().GetChapterCount()) + 1);
  int index = 0;
  for (auto& cell : cells) cell->Show(index++);
  Run(InitLocation());
}

Task<> ChapterPage::InitLocation() {
  // The new cells have to be laid out before the list can be scrolled to one of them.
  co_await EndOfFrame();
  const int chapters = Plot().GetChapterCount();
  const int playable = Plot().IsMiniGameAllFinish() ? chapters : Plot().GetCanPlayChapterIndex();
  // Runs from 1 at the first chapter to 0 when all are finished. With four chapters and index 2
  // playable it is 0.5. The max keeps an empty table from dividing by 0.
  list->SetNormalised({0, 1 - static_cast<float>(playable) / static_cast<float>(std::max(chapters, 1))});
}
