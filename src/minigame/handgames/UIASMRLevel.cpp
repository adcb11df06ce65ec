/*
 * Draws how far a hand game has come and passes quitting and skipping on to ASMRSys. A level first
 * builds the cells with ShowGroups or ShowSteps and then marks them by index, so an index has to
 * fit the cells shown last. Opened and PlayDisappear give an empty result when the window isn't
 * open.
 */
#include "minigame/handgames/UIASMRLevel.h"

#include "engine/ui/Image.h"
#include "framework/helpers/CommonUtils.h"
#include "minigame/handgames/ASMRSys.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"

void LevelCell::SetState(State state) {
  finished->SetActive(state == Finished);
  active->SetActive(state == Actvie);
  normal->SetActive(state == Normal);
}

void LevelCell::SetProgress(int stepCount, int totalStepCount) {
  // Both looks get the text, so SetState can switch between them without writing it again.
  const auto text = Format("{0}/{1}", {stepCount, totalStepCount});
  activeText->SetText(text);
  normalText->SetText(text);
}

UIASMRLevel* UIASMRLevel::Open(HandGames::Options options) {
  auto* screen = UIManager::Instance().OpenWindow<UIASMRLevel>(UINameConst::UIASMRLevel);
  if (screen) screen->close->GetNode()->SetActive(options.mayQuit);
  return screen;
}

UIASMRLevel* UIASMRLevel::Opened() {
  return UIManager::Instance().GetOpenedWindowByPath<UIASMRLevel>(UINameConst::UIASMRLevel);
}

TaskHandle UIASMRLevel::PlayDisappear() {
  auto* screen = Opened();
  if (!screen) return {};
  return screen->Run(CommonUtils::PlayAnimationAsync(screen->animator, std::string(UIAnimationConst::DisAppear)));
}

void UIASMRLevel::CloseUI() { UIManager::Instance().CloseWindow(UINameConst::UIASMRLevel, true); }

void UIASMRLevel::ShowGroups(const std::vector<int>& stepCounts) {
  cells.Show(stepCounts, [](LevelCell& cell, int steps) {
    cell.SetProgress(0, steps);
    cell.SetState(LevelCell::Normal);
  });
  // The cells stand evenly along the bar, from one end to the other.
  constexpr float kGap = 104;
  // Four cells make three gaps: the width is 312, and the cells stand at -156, -52, 52 and 156.
  // The max keeps the unsigned subtraction from wrapping when there are no cells.
  const float width = kGap * static_cast<float>(std::max<std::size_t>(cells.size(), 1) - 1);
  content->SetSize({width, content->Size().y});
  for (std::size_t i = 0; i < cells.size(); ++i)
    cells[i].GetNode()->SetAnchoredPosition({kGap * static_cast<float>(i) - width / 2, 0});
}

void UIASMRLevel::SetCellsProgress(int groupIndex, int stepCount, int total) {
  Cell(groupIndex).SetState(LevelCell::Actvie);
  Cell(groupIndex).SetProgress(stepCount, total);
}

void UIASMRLevel::SetGroupProgressUI(int index, int complete) {
  FinishCell(index, complete);
  if (index + 1 < std::ssize(cells)) Cell(index + 1).SetState(LevelCell::Actvie);
}

void UIASMRLevel::ShowProgressBar(bool show) {
  progressBar->GetNode()->SetActive(show);
  // Set back on hiding too, so the bar doesn't come up with the value of earlier work.
  OnProgressChanged(0);
}

void UIASMRLevel::OnProgressChanged(float value) { progressBar->SetValue(value); }

void UIASMRLevel::ShowSteps(int count) {
  ShowGroups(std::vector(static_cast<std::size_t>(count), count));
  // Replaces the 0/count from ShowGroups: three steps read 1/3, 2/3 and 3/3.
  for (int i = 0; i < count; ++i) Cell(i).SetProgress(i + 1, count);
  if (count > 0) Cell(0).SetState(LevelCell::Actvie);
}

void UIASMRLevel::GoToNextStep(int index, int complete, Callback<void()> startNextStep) {
  // `index` is the step to come, so it has to be 1 at least. Its cell turns active only after the
  // pause, just before startNextStep runs.
  FinishCell(index - 1, complete);
  Run(AutoGoToNextStep(index, std::move(startNextStep)));
}

void UIASMRLevel::SetFinishLevel() {
  for (int i = 0; i < std::ssize(cells); ++i) FinishCell(i, 100);
  for (auto* button : {&close, &skip1, &skip2}) (*button)->GetNode()->SetActive(false);
}

void UIASMRLevel::OnClickClose() {
  // The button's visibility doubles as the leave to quit: Open hides it without mayQuit, and
  // SetFinishLevel at the end.
  if (!close->GetNode()->Active()) return;
  CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_quit_game_tips_text",
                                        .OKCallback = {this, [] { ASMRSys::Instance().OnQuitGame(); }},
                                        .OKButtonText = "&key.UI_minigame_leave"});
}

void UIASMRLevel::PrivateAwake() {
  isPlayDefaultAudio = false;
  CommonUtils::NotchAdapte(root);
  Bind(close, &UIASMRLevel::OnClickClose);
  Bind(skip1, &UIASMRLevel::OnClickSkip1);
  Bind(skip2, [] { ASMRSys::Instance().SetFinish(); });
}

void UIASMRLevel::FinishCell(int index, int complete) {
  percent->SetText(Format("{0}%", {complete}));
  Cell(index).SetState(LevelCell::Finished);
  const auto gaps = std::ssize(cells) - 1;
  // The bar runs on to the next cell: with 4 cells, finishing cell 0 fills 1/3, cell 1 2/3, and
  // cells 2 and 3 the whole. A single cell has no gaps and fills it at once, without dividing by
  // 0.
  progress->amount = index < gaps ? static_cast<float>(index + 1) / static_cast<float>(gaps) : 1;
}

Task<> UIASMRLevel::AutoGoToNextStep(int index, Callback<void()> startNextStep) {
  co_await Seconds(0.8);
  Cell(index).SetState(LevelCell::Actvie);
  startNextStep();
}

void UIASMRLevel::OnClickSkip1() {
  // Skipping takes two taps: this one only brings up skip2, which ends the level.
  skip1->GetNode()->SetActive(false);
  skip2->GetNode()->SetActive(true);
}
