/*
 * Carries one step from the player's touch to its result. Entering a state collects the targets,
 * tool, figures and framing; its Update reads the fingers and either finishes the step or changes
 * to a result state, which plays sound and animation and then finishes it. In a group of free
 * order the step that gets finished may be another than the one the state was made for, so the
 * reached target carries its own step. Overrides call the base version, which fills the members
 * that they use.
 */
#include "minigame/handgames/steps/StepStates.h"

#include "app/SettingManager.h"
#include "app/audio/AudioPlayer.h"
#include "engine/animation/Animator.h"
#include "engine/media/Video.h"
#include "engine/scene/Mouse.h"
#include "minigame/handgames/ASMRSys.h"
#include "minigame/handgames/UIASMRLevel.h"

namespace {

// A missing entry means no delay. The unit depends on the caller: seconds for results, a share of
// the progress for rubbing and holding.
float SoundDelay(const MiniGame::AsmrStepNewCfg& step, std::size_t index) {
  return index < step.SoundDelay.size() ? step.SoundDelay[index] : 0;
}

}  // namespace

// ["0.3", "World/Crumb"] gives 0.3 seconds and one path. The paths are a view into the row, so the
// row must outlive this object. Text that is no number reads as 0 and hides at once.
DelayedHide::DelayedHide(const MiniGame::AsmrStepNewCfg& step) {
  auto& column = step.HidePaths_Player_with_Delay;
  if (column.empty()) return;
  seconds = std::strtof(column.front().c_str(), nullptr);
  paths = std::span(column).subspan(1);
}

// --- Every step ---

void AsmrState_Base::OnEnter() {
  auto& group = level_.CurrentGroup();
  // A fixed order offers this step's target alone; a free one offers those of all steps still
  // open, in the group's order.
  for (auto& step : group.Steps)
    if (group.Config.FixedOrder ? &step == &step_ : !step.Finish) InitTarget(step);
  players_ = level_.PlayersOf(step_);

  tool_ = level_.ToolOf(step_);
  if (!tool_ && !row_.ToolPath.empty()) Log::Error("dragToolPath:{0}  not found", row_.ToolPath);
  if (tool_) tool_->Show();
  if (tool_ && row_.AutoAttachTool) tool_->Attach(level_.Scene(), row_);
  // Hiding comes before showing, so a path in both lists ends up shown.
  level_.Show(row_.HidePaths_Enter, false);
  level_.Show(row_.ShowPaths_Enter, true);

  // The move starts from where the camera is now, so a state entered halfway through an earlier
  // move goes on without a jump. A row without a position or size keeps the present one.
  from_ = level_.GetFraming();
  to_ = from_;
  if (row_.CameraPos.size() == 2) to_.place = {row_.CameraPos[0], row_.CameraPos[1]};
  if (row_.CameraSize != 0) to_.size = row_.CameraSize;
}

void AsmrState_Base::Update(float deltaTime) {
  constexpr float kSecondsToFrame = 0.5f;
  for (auto& player : players_) player.Update(deltaTime);
  level_.SetFraming(from_.Towards(to_, ElapsedTime() / kSecondsToFrame));
}

void AsmrState_Base::OnExit() {
  ShowTargets(false);
  level_.hints.ShowGuideHand(false);
  level_.hints.ShowDoubleHand(false);
  if (tool_ && !row_.ToolAttachPath.empty()) tool_->Detach();
}

void AsmrState_Base::ShowTargets(bool show) const {
  for (auto& target : targets_) target.outline->GetNode()->SetActive(show);
}

void AsmrState_Base::ShowMarker(const Target& target, bool show) const {
  // Only the drawing is switched, so the node and its collider stay in use. ShowTargets switches
  // the whole node.
  if (const auto marker = target.outline->Get<Graphic>()) marker->SetEnabled(show);
}

Vec2 AsmrState_Base::PlaceOf(const Target& target) const {
  return level_.Scene().ToLocal(target.outline->GetNode()->Position());
}

// An animator takes precedence over a figure's animation, and a step with neither is finished on
// the spot.
void AsmrState_Base::PlayResult(AsmrStep& step) {
  if (!step.Config.AnimatorName.empty())
    level_.ChangeState<AsmrState_PlayAnimator>(step);
  else if (!step.Config.SpineAnimName.empty())
    level_.ChangeState<AsmrState_PlaySpine>(step);
  else
    level_.FinishStep(step);
}

void AsmrState_Base::InitTarget(AsmrStep& step) {
  auto& path = step.Config.Target;
  if (path.empty()) return;
  const auto thing = level_.Thing(path);
  const auto outline = thing ? thing->Get<PolygonCollider>() : nullptr;
  // A target that can't be used is logged and left out, so the states must cope with an empty
  // targets_.
  if (!outline) {
    Log::Error("The target {0} is missing, or has no collider", path);
    return;
  }
  thing->SetActive(true);
  // When several open steps share a target, it is listed once and belongs to the first of them.
  if (std::ranges::count(targets_, outline, &Target::outline) == 0) targets_.push_back({outline, &step});
}

// --- Tapping ---

void AsmrState_Click::OnEnter() {
  enum TipType { Markers = 1, Effect };
  AsmrState_Base::OnEnter();
  // With nothing to tap the step acts as if tapped, or the level would wait here for good.
  if (targets_.empty()) return HandleClick(step_);
  if (row_.TipType == Markers || row_.TipType == Effect)
    for (auto& target : targets_) ShowMarker(target, row_.TipType == Markers);
  if (row_.TipType == Effect) level_.hints.PlayTapTip(PlaceOf(targets_.front()), row_.TipSize);
}

void AsmrState_Click::Update(float deltaTime) {
  AsmrState_Base::Update(deltaTime);
  const auto* finger = level_.fingers.First();
  if (!finger || finger->phase != Touch::Began) return;
  // The sound answers each new touch, also one that misses the target.
  HandGames::PlayCommonSound(HandGames::kTapSound);
  if (targets_.empty()) return;
  auto& [outline, step] = targets_.front();
  // In free order too, only the first listed target takes a tap, and it is that target's step
  // which goes on.
  if (outline->Running() && outline->Contains(level_.WorldPlaceOf(*finger))) HandleClick(*step);
}

void AsmrState_VideoPlayer::Update(float deltaTime) {
  constexpr double kNearTheEnd = 0.1;  // seconds
  AsmrState_Click::Update(deltaTime);
  if (!started_) return;
  const auto video = level_.Video();
  // A video that is missing or no longer playing falls through to the finish, so the step can't
  // hang on it. Without a VideoFrame the stop lies 0.1 seconds before the end: 7.9 for a length of
  // 8.
  if (video && video->Playing()) {
    const double stop = row_.VideoFrame > 0 ? row_.VideoFrame : video->Length() - kNearTheEnd;
    if (video->Time() < stop) return;
  }
  level_.FinishStep(step_);
}

void AsmrState_VideoPlayer::HandleClick(AsmrStep&) {
  started_ = true;
  // With the targets hidden, further taps don't start the video and its sound again.
  ShowTargets(false);
  level_.hints.ShowGuideHand(false);
  const auto video = level_.Video();
  if (!video) return;
  video->Resume();
  // The sound starts at the video's present time, which keeps the two together when an earlier
  // step has already played a part.
  if (const auto sound = Sound(); sound && !SettingManager::Instance().SoundClose()) sound->Play(video->Time());
}

void AsmrState_VideoPlayer::OnExit() {
  AsmrState_Click::OnExit();
  // The video is paused, not stopped, so the next step can resume it from here.
  if (const auto video = level_.Video()) video->Pause();
  if (const auto sound = Sound()) sound->Stop();
}

Ref<AudioSource> AsmrState_VideoPlayer::Sound() const {
  const auto sound = level_.Thing("audio");
  return sound ? sound->Get<AudioSource>() : nullptr;
}

// --- Dragging ---

void AsmrState_Drag::OnEnter() {
  AsmrState_Base::OnEnter();
  const bool canBeMoved = tool_ && tool_->Collider();
  if (tool_ && !canBeMoved) Log::Error("dragToolPath:{0}  has no collider2d", row_.ToolPath);
  // Staying in this state promises a tool with a collider and at least one target; Update and the
  // hint use them unchecked. Otherwise the result plays at once.
  if (canBeMoved && !targets_.empty())
    PlayDragTip();
  else
    level_.ChangeState<AsmrState_PlaySpine>(step_);
}

void AsmrState_Drag::Update(float deltaTime) {
  AsmrState_Base::Update(deltaTime);
  if (const auto* finger = level_.fingers.First()) {
    // held_ is still false on the first frame of a touch, so the sound plays once for each hold.
    if (!held_) HandGames::PlayCommonSound(HandGames::kTapSound);
    held_ = true;
    // The grip jumps to the finger wherever it comes down, so the player needn't hit the tool
    // itself.
    tool_->MoveGripTo(level_.WorldPlaceOf(*finger));
    level_.hints.ShowGuideHand(false);
    return;
  }
  if (!held_) return;
  // Targets are looked for only on the frame of letting go. Passing over one with the finger down
  // does nothing.
  held_ = false;
  if (const auto* target = ReachedTarget())
    level_.ChangeState<AsmrState_PlaySpine>(*target->step);
  else
    PlayDragTip();
}

const AsmrState_Drag::Target* AsmrState_Drag::ReachedTarget() const {
  // If the tool touches several targets, the first in the list wins.
  for (auto& target : targets_)
    if (target.outline->Running() && target.outline->Overlaps(*tool_->Collider())) return &target;
  return nullptr;
}

void AsmrState_Drag::PlayDragTip() {
  // The hint starts from where the tool lies now, which after a failed try is not its first place.
  level_.hints.PlayDragTip(level_.Scene().ToLocal(tool_->Grip()), PlaceOf(targets_.front()), row_.TipSize);
}

// --- Rubbing, spreading and holding ---

void AsmrState_Process::OnEnter() {
  constexpr Vec2 kUsualTipPlace{0, -5};
  AsmrState_Base::OnEnter();
  if (row_.RequireValue <= 0) Log::Error("The step {0} has no RequireValue", row_.Id);
  const Vec2 place = row_.TipPos.size() == 2 ? Vec2{row_.TipPos[0], row_.TipPos[1]} : kUsualTipPlace;
  if (step_.Action() == AsmrActionType::Swipe_Single) level_.hints.PlayHandAnim("right_left", place, row_.TipSize);
  if (step_.Action() == AsmrActionType::Swipe_Double) level_.hints.PlayHandAnim("loop2", place, row_.TipSize);
  ShowTip(true);
  // Spreading and holding need two touches, so the mouse stands in for both until OnExit turns
  // this off.
  Mouse::SetTwoFingers(step_.Action() != AsmrActionType::Swipe_Single);
  if (auto* screen = UIASMRLevel::Opened()) screen->ShowProgressBar(true);
}

void AsmrState_Process::Update(float deltaTime) {
  constexpr float kFillsASecond = 0.06f;  // the last tenth takes a hundred frames
  AsmrState_Base::Update(deltaTime);
  const bool lifted = level_.fingers.TouchEnd();
  // Read before this frame's work, so the fill begins on the frame after 0.9 is reached. From then
  // on work_ no longer counts, and the finger isn't needed.
  const bool fillsByItself = progress_ >= SpinePlayer::kRunOnFrom;
  if (fillsByItself) {
    progress_ += kFillsASecond * deltaTime;
  } else if (!lifted) {
    work_ += Measure(deltaTime);
    // With a RequireValue of 0.5, rubbing over a quarter of the width gives 0.5. Without a usable
    // value the first touch fills the bar, so the step can still end.
    progress_ = row_.RequireValue > 0 ? work_ / row_.RequireValue : 1;
  }
  // The cap makes the value exactly 1, which the comparison below depends on.
  progress_ = std::min(progress_, 1.0f);

  ShowTip(lifted && !fillsByItself);
  CheckAudio();
  if (auto* screen = UIASMRLevel::Opened()) screen->OnProgressChanged(progress_);
  for (auto& player : players_) player.WindTo(progress_);
  // The finger must be up as well, so a touch from this step doesn't run on into the next.
  if (progress_ == 1 && PlayersFinished() && lifted) level_.FinishStep(step_);
}

void AsmrState_Process::OnExit() {
  Mouse::SetTwoFingers(false);
  if (firstSound_) Audio::AudioManager::Instance().StopSoundById(*firstSound_);
  if (auto* screen = UIASMRLevel::Opened()) screen->ShowProgressBar(false);
  AsmrState_Base::OnExit();
}

float AsmrState_Process::Measure(float deltaTime) {
  if (step_.Action() == AsmrActionType::Swipe_Single) {
    // There has to be a finger here; Update asks only while the touch hasn't ended.
    auto& finger = *level_.fingers.First();
    return finger.phase == Touch::Moved ? finger.delta.Length() / Fingers::ReachableWidth() : 0;
  }
  // One finger or three add nothing.
  if (level_.fingers.Touches().size() != 2) return 0;
  return step_.Action() == AsmrActionType::LongPress_Double ? deltaTime : SpreadChange() / Fingers::ReachableWidth();
}

float AsmrState_Process::SpreadChange() {
  auto& touches = level_.fingers.Touches();
  const auto phase = touches[0].phase;
  if (phase != touches[1].phase || (phase != Touch::Began && phase != Touch::Moved)) return 0;
  // The distance is stored when both fingers come down, adding nothing, and compared when both
  // move: from 100 to 400 pixels counts 300, and back to 350 another 50. Frames in which the two
  // phases differ leave it untouched.
  const float before = std::exchange(spread_, (touches[0].position - touches[1].position).Length());
  return phase == Touch::Moved ? std::abs(spread_ - before) : 0;
}

void AsmrState_Process::ShowTip(bool show) {
  constexpr float kFirstProgress = 0.001f;
  ShowTargets(show);
  if (step_.Action() == AsmrActionType::LongPress_Double) return level_.hints.ShowDoubleHand(show);
  level_.hints.ShowGuideHand(show);
  // Once work has begun the target's marker stays hidden, even though the target returns with the
  // hint.
  if (progress_ >= kFirstProgress && !targets_.empty()) ShowMarker(targets_.front(), false);
}

// The first sound goes round while a finger is down. The second plays once, from a part of the work on.
void AsmrState_Process::CheckAudio() {
  // After the second sound has started nothing changes here any more, and OnExit stops the first.
  if (row_.Sound.empty() || secondSoundStarted_) return;
  const bool works = !level_.fingers.TouchEnd();
  if (works && !firstSound_) firstSound_ = ASMRSys::Instance().PlayLevelSound(row_.Sound[0], true);
  if (auto* sound = firstSound_ ? Audio::AudioManager::Instance().GetAudio(*firstSound_) : nullptr) {
    if (works && sound->Paused()) sound->Resume();
    if (!works && !sound->Paused()) sound->Pause();
  }
  // The delay is a share of the progress: with [0, 0.8] the second sound starts once the bar is
  // past 0.8.
  secondSoundStarted_ = works && row_.Sound.size() > 1 && progress_ > SoundDelay(row_, 1);
  if (secondSoundStarted_) ASMRSys::Instance().PlayLevelSound(row_.Sound[1]);
}

// --- Results ---

void AsmrState_Result::OnEnter() {
  AsmrState_Base::OnEnter();
  // The base has just switched the targets on, so hiding them has to come after it.
  ShowTargets(false);
}

void AsmrState_Result::Update(float deltaTime) {
  AsmrState_Base::Update(deltaTime);
  // A faster result sounds sooner: a delay of 0.6 at double speed is 0.3 seconds. The delay for
  // hiding below is not scaled.
  if (!sounded_ && !row_.Sound.empty() && ElapsedTime() > SoundDelay(row_, 0) / timeScale_) {
    sounded_ = true;
    ASMRSys::Instance().PlayLevelSound(row_.Sound[0], false, timeScale_);
  }
  // An empty column gives zero seconds and no paths, so this passes on the first frame and hides
  // nothing.
  if (const DelayedHide hide(row_); !wiped_ && ElapsedTime() >= hide.seconds) {
    wiped_ = true;
    level_.Show(hide.paths, false);
  }
  if (IsOver()) level_.FinishStep(step_);
}

void AsmrState_PlaySpine::OnEnter() {
  AsmrState_Result::OnEnter();
  timeScale_ = SpinePlayer::TimeScale(row_);
  // A step without figures has no players, which counts as all finished, so it ends as soon as the
  // fingers are up.
  for (auto& player : players_) player.RunOn();
  if (!tool_) return;
  tool_->Attach(level_.Scene(), row_);
  if (const auto picture = tool_->GetNode().Get<Graphic>(); picture && row_.ToolLayer > 0)
    picture->order = row_.ToolLayer;
}

void AsmrState_PlaySpine::OnExit() {
  AsmrState_Result::OnExit();
  if (tool_) tool_->Raise();
}

void AsmrState_PlayAnimator::OnEnter() {
  AsmrState_Result::OnEnter();
  const auto thing = level_.Scene().Find(row_.AnimatorPath);
  const auto animator = thing ? thing->Get<Animator>() : nullptr;
  if (!animator) {
    // animTime_ stays 0, so the step is over at its next Update.
    Log::Error("The step {0} lacks its animator {1}", row_.Id, row_.AnimatorPath);
    return;
  }
  // The thing may be inactive in the scene until now, so it is switched on before its clip plays.
  thing->SetActive(true);
  animator->Play(row_.AnimatorName);
  animTime_ = animator->Length(row_.AnimatorName);
}
