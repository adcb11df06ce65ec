/*
 * Leads the player through the groups of steps that the tables give a level. Init prepares groups,
 * scene, hints, tools and camera and enters the intro; Begin then shows the cells and starts the
 * first step. ToNextStep picks the state that fits a step's action, and FinishStep marks the step,
 * leaves the state and either goes on or ends the level. SetFinish gets to the same end by putting
 * the unfinished steps into their final look.
 */
#include "minigame/handgames/steps/AsmrLevel.h"

#include "config/tables/MiniGameConfigManager.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/media/Video.h"
#include "framework/helpers/CommonUtils.h"
#include "minigame/handgames/ASMRSys.h"
#include "minigame/handgames/UIASMRLevel.h"
#include "minigame/handgames/steps/ScriptedStates.h"
#include "minigame/handgames/steps/StepStates.h"

namespace {

void Show(const Node& scene, std::span<const std::string> paths, bool show) {
  // Empty paths and paths that the scene lacks are passed over, so a table row may leave them
  // blank.
  for (auto& path : paths)
    if (const auto thing = path.empty() ? nullptr : scene.Find(path)) thing->SetActive(show);
}

}  // namespace

Framing Framing::Towards(const Framing& goal, float part) const {
  // Between sizes 5 and 3 a part of 0.5 gives 4, and 1.2 still gives 3.
  part = std::clamp(part, 0.0f, 1.0f);
  return {Lerp(place, goal.place, part), Lerp(size, goal.size, part)};
}

void AsmrLevel::Init(const MiniGame::AsmrLevelCfg& row) {
  constexpr float kVideoSizeOnTablets = 6;
  config_ = &row;
  // Has to come before CreateScene, which hides the tools and targets of the steps found here.
  InitGroups();
  scene_ = CreateScene();
  hints = Hints(*scene_);
  // Steps that name the same path share one Tool, since try_emplace leaves an existing entry
  // alone.
  for (auto& group : groups_)
    for (auto& step : group.Steps)
      if (const auto tool = Thing(step.Config.ToolPath)) tools_.try_emplace(step.Config.ToolPath, *tool);

  camera_ = scene_->Find("Camera")->Get<Camera>();
  auto framing = GetFraming();
  if (row.CameraInitPos.size() >= 2) framing.place = {row.CameraInitPos[0], row.CameraInitPos[1]};
  if (HasVideo() && CommonUtils::IsLE_16_10()) framing.size = kVideoSizeOnTablets;
  SetFraming(framing);
  if (const auto video = Video()) {
    video->clip = LoadAsset<TextAsset>(row.VideoName);
    // Paused right after the start, so the video doesn't run on during the intro.
    video->Play();
    video->Pause();
  }
  ChangeState<AsmrState_Intro>();
}

void AsmrLevel::SetFinish() {
  // The state leaves first, so its OnExit can't disturb what ShowAsDone sets up. The steps follow
  // in playing order, because a later one may show what an earlier one hid.
  fsm_.Leave();
  for (auto& group : groups_)
    for (auto& step : group.Steps)
      if (!step.Finish) ShowAsDone(step);
  // Comes after the steps, whose ShowPaths_Enter may have brought tools or targets back.
  HideToolsAndTargets(*scene_);
  Finish();
}

void AsmrLevel::Begin() {
  std::vector<int> stepCounts;
  for (auto& group : groups_) stepCounts.push_back(static_cast<int>(group.Steps.size()));
  if (auto* screen = ASMRSys::Instance().ShowUI()) screen->ShowGroups(stepCounts);
  // Without a group there is no step to choose, and CurrentGroup would throw.
  if (groups_.empty())
    Finish();
  else
    ToNextStep();
}

void AsmrLevel::FinishStep(AsmrStep& step) {
  // Set before the check below and before ToNextStep, which both go by this flag.
  step.Finish = true;
  fsm_.Leave();
  if (std::ranges::all_of(CurrentGroup().Steps, &AsmrStep::Finish)) {
    // Three groups give 33, 66 and 100; dividing before multiplying would give 0 until the last.
    const auto percent = static_cast<int>((groupIndex_ + 1) * 100 / groups_.size());
    if (auto* screen = UIASMRLevel::Opened()) screen->SetGroupProgressUI(static_cast<int>(groupIndex_), percent);
    if (groupIndex_ + 1 == groups_.size()) return Finish();
    ++groupIndex_;
  }
  // The reference still holds after the change of group, as the lists of steps don't change after
  // InitGroups.
  CleanUpAfter(step);
  ToNextStep();
}

Ref<Node> AsmrLevel::Thing(std::string_view path) const { return path.empty() ? nullptr : scene_->Find(path); }

void AsmrLevel::Show(std::span<const std::string> paths, bool show) const { ::Show(*scene_, paths, show); }

Tool* AsmrLevel::ToolOf(const AsmrStep& step) {
  // The pointer leads into a map that is filled only in Init, so it stays good as long as the
  // level does.
  const auto found = tools_.find(step.Config.ToolPath);
  return found != tools_.end() ? &found->second : nullptr;
}

std::vector<SpinePlayer> AsmrLevel::PlayersOf(const AsmrStep& step) const {
  auto& row = step.Config;
  std::vector<SpinePlayer> players;
  // Paths and animation names pair up by index; of 3 paths with 2 names, the third is left out
  // without a log entry.
  for (std::size_t i = 0; i < std::min(row.SpinePath.size(), row.SpineAnimName.size()); ++i) {
    const auto thing = Thing(row.SpinePath[i]);
    if (const auto figure = thing ? thing->Get<Skeleton>() : nullptr)
      players.emplace_back(figure, row, row.SpineAnimName[i]);
    else
      Log::Error("The step {0} lacks its figure {1}", row.Id, row.SpinePath[i]);
  }
  return players;
}

Ref<VideoPlayer> AsmrLevel::Video() const {
  const auto video = Thing("video");
  return video ? video->Get<VideoPlayer>() : nullptr;
}

Node& AsmrLevel::ShowUntouchedCopy() {
  // Built anew from the template instead of copied from the played scene, so nothing the player
  // did shows in it.
  auto& copy = *CreateScene();
  copy.SetName("Untouched");
  copy.Get<SortingGroup>()->order = 1;
  ::Show(copy, std::array<std::string, 3>{"Camera", "GuideHand", "DoubleHand"}, false);
  ::Show(copy, config_->HidePaths_Finish, false);
  return copy;
}

void AsmrLevel::SetFraming(const Framing& framing) {
  camera_->GetNode()->SetLocalPosition(framing.place);
  camera_->halfHeight = framing.size;
}

void AsmrLevel::Update() {
  fingers.Update();
  fsm_.Update(Clock::Delta());
}

// What the tables lack is logged and left out.
void AsmrLevel::InitGroups() {
  auto& tables = MiniGameConfigManager::Instance();
  for (const int groupId : config_->GroupIds) {
    const auto* row = tables.AsmrGroupCfgList.Find(groupId);
    if (!row) {
      Log::Error("ASMR Group is nil , groupId: {0}", groupId);
      continue;
    }
    AsmrGroup group{*row, {}};
    for (const int stepId : row->StepIds) {
      if (const auto* step = tables.AsmrStepNewCfgList.Find(stepId))
        group.Steps.push_back({*step});
      else
        Log::Error("The group {0} lacks its step {1}", groupId, stepId);
    }
    // An empty group is dropped, as ToNextStep relies on finding an unfinished step. Cells and
    // percent thus count only the groups kept.
    if (!group.Steps.empty()) groups_.push_back(std::move(group));
  }
}

// As it stands before the first step.
Node* AsmrLevel::CreateScene() {
  auto* scene = Create(ASMRSys::TemplatePath(*config_), GetNode());
  scene->GetOrAdd<SortingGroup>();
  for (auto* figure : scene->AllBelow<Skeleton>(false)) {
    // This stops the guide hand as well, so Hints, which sets its hand going again, has to be
    // built after the scene.
    figure->autoAdvance = false;
    if (figure->Has("Normal")) figure->Set("Normal", false);
  }
  HideToolsAndTargets(*scene);
  return scene;
}

void AsmrLevel::HideToolsAndTargets(const Node& scene) const {
  for (auto& group : groups_)
    for (auto& step : group.Steps) ::Show(scene, std::array{step.Config.Target, step.Config.ToolPath}, false);
}

void AsmrLevel::ToNextStep() {
  auto& steps = CurrentGroup().Steps;
  const auto finished = static_cast<int>(std::ranges::count_if(steps, &AsmrStep::Finish));
  if (auto* screen = UIASMRLevel::Opened())
    screen->SetCellsProgress(static_cast<int>(groupIndex_), finished, static_cast<int>(steps.size()));

  // The search can't fail: no group is empty, and FinishStep moves on once a group is done.
  auto& step = *std::ranges::find(steps, false, &AsmrStep::Finish);
  runningStep_ = &step;
  switch (step.Action()) {
    case AsmrActionType::Click:
      return HasVideo() ? ChangeState<AsmrState_VideoPlayer>(step) : ChangeState<AsmrState_Click>(step);
    case AsmrActionType::Drag: return ChangeState<AsmrState_Drag>(step);
    case AsmrActionType::Swipe_Single:
    case AsmrActionType::Swipe_Double:
    case AsmrActionType::LongPress_Double: return ChangeState<AsmrState_Process>(step);
  }
  Log::Error("The step {0} has the unknown ActionType {1}", step.Config.Id, step.Config.ActionType);
  // An unknown action counts as done, so a bad row can't hold up the level.
  FinishStep(step);
}

void AsmrLevel::CleanUpAfter(const AsmrStep& step) {
  Show(step.Config.HidePaths_Exit, false);
  // Sends back the tools of other steps too, except those whose path this step wants kept.
  for (auto& [path, tool] : tools_)
    if (!step.Config.ToolsKeepPos.Has(path)) tool.GoBack();
}

// So that the comparison at the end of a skipped level shows the finished work.
void AsmrLevel::ShowAsDone(const AsmrStep& step) {
  // A path in several lists ends up as the last call leaves it, so hiding at the exit outweighs
  // showing at the entry.
  Show(step.Config.HidePaths_Enter, false);
  Show(step.Config.ShowPaths_Enter, true);
  for (auto& player : PlayersOf(step)) player.JumpToTheEnd();
  Show(DelayedHide(step.Config).paths, false);
  CleanUpAfter(step);
}

// The last step, a skip and a level without groups all end here. The running step is cleared
// first, so that RunningStep gives none from now on.
void AsmrLevel::Finish() {
  runningStep_ = nullptr;
  ASMRSys::Instance().FinishedLevel();
  if (HasVideo())
    ASMRSys::Instance().ProcessLevelFinish();
  else
    ChangeState<AsmrState_Finish>();
}
