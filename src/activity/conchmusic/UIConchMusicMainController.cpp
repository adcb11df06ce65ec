#include "activity/conchmusic/UIConchMusicMainController.h"

#include "app/SceneFsm.h"
#include "app/audio/AudioManager.h"

namespace {

constexpr float kBeachHeight = 300, kTopHeight = 260, kStageHeight = 160;  // a piece of dune holds two stages
constexpr float kShellAside = 172, kDogOnBeach = 190;
constexpr float kSeaBelow = 30;  // the first look leaves that much of it out, and shows two whole shells
constexpr float kWholePanel = 1060, kWithoutButton = 940;

// Of a shell's middle, from the foot of the picture.
float HeightOf(int stage) { return kBeachHeight + kStageHeight * (static_cast<float>(stage) - 0.5f); }

}  // namespace

void UIConchMusicMainController::PrivateAwake() {
  BindClose(close);
  Bind(start, &UIConchMusicMainController::OnStartBtn);
  Every(1, &UIConchMusicMainController::UpdateTime, 1);
}

void UIConchMusicMainController::OnOpenWindow(const Args& args) {
  const bool hasFailed = args.Get<DogMainShowType>(0, DogMainShowType::Open) == DogMainShowType::Failed;
  const bool isComplete = model_.IsComplete();
  if (model_.IsRunning()) model_.Join();
  if (hasFailed) model_.EndActivity();

  timeLeft->SetText(model_.CountDown());
  timeLeft->GetNode()->Parent()->SetActive(!hasFailed);
  start->GetNode()->SetActive(!hasFailed && !isComplete && !args.Get<bool>(1, false));
  panel->SetSize({panel->Size().x, start->GetNode()->Active() ? kWholePanel : kWithoutButton});
  if (hasFailed) {
    line->SetTerm("story_105");
    dog->Set("sad", true);
  } else if (isComplete) {
    line->SetTerm("ui_conch_complete");
    dog->Set("happy", true);
    AudioManager::Instance().PlaySound("sfx_dog_encore");
  } else {
    line->SetTerm("story_77");
  }
  ShowDune(hasFailed);
  const auto stages = model_.Stages();
  const int stage = model_.GetCurIndex() + 1;
  bar->Show(stages.Towards(stage, model_.TotalScore()), stages.RewardsAt(stage));
}

void UIConchMusicMainController::OnStartBtn() {
  AnimCloseWindow([] {
    if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
  });
}

void UIConchMusicMainController::UpdateTime() {
  timeLeft->SetText(model_.CountDown());
  if (model_.IsRunning()) return;
  model_.EndActivity();
  AnimCloseWindow();
}

void UIConchMusicMainController::ShowDune(bool hasFailed) {
  const int reached = model_.Stages().LevelAt(model_.TotalScore());
  shells.Show(Ladder::StepsOf(model_.Stages(), reached), [&](LadderStep& shell, LadderStep::Step step) {
    if (hasFailed && step.level > reached) step.state = LadderStep::State::Missed;
    shell.Show(step);
    shell.GetNode()->SetAnchoredPosition({step.level % 2 == 1 ? kShellAside : -kShellAside, HeightOf(step.level)});
  });

  dunes.Resize((shells.size() + 1) / 2);
  float height = kBeachHeight;
  for (auto& dune : dunes) {
    dune->SetAnchoredPosition({0, height});
    height += 2 * kStageHeight;
  }
  height += kTopHeight;
  area->content->SetSize({area->content->Size().x, height});

  dog->GetNode()->SetAnchoredPosition({0, reached > 0 ? HeightOf(reached) : kDogOnBeach});
  const float lowest = std::min(0.0f, area->Viewport()->Size().y - height);
  const float below = reached > 0 ? HeightOf(reached) - kDogOnBeach : kSeaBelow;
  area->content->SetAnchoredPosition({0, std::max(lowest, -below)});
}
