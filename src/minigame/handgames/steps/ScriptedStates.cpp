/*
 * Runs the stretches of a level that go by the clock alone, moving the camera between two framings
 * by the state's elapsed time. The intro reads where the camera stands, zooms, and hands over with
 * Begin. The finish opens the curtain screen, brings out the untouched copy while the curtain
 * covers it, and passes that copy on to the comparison. The comparison plays the closing clip and
 * then reports the level as finished.
 */
#include "minigame/handgames/steps/ScriptedStates.h"

#include "engine/animation/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "minigame/handgames/ASMRSys.h"
#include "minigame/handgames/UIASMRFinish.h"
#include "minigame/handgames/steps/LevelIds.h"

namespace {

// A row without its two sizes keeps the one that the camera has.
float SizeOf(const ListColumn<float>& sizes, std::size_t index, const Framing& now) {
  return sizes.size() >= 2 ? sizes[index] : now.size;
}

}  // namespace

void AsmrState_Intro::OnEnter() {
  if (level_.HasVideo()) return level_.Begin();
  const auto now = level_.GetFraming();
  auto& sizes = level_.Config().CameraSize_Enter;
  from_ = {.place = now.place, .size = SizeOf(sizes, 0, now)};
  to_ = {.place = {}, .size = SizeOf(sizes, 1, now)};
  level_.SetFraming(from_);
}

void AsmrState_Intro::Update(float) {
  constexpr float kStill = 1, kZoom = 1, kHold = 1;  // seconds
  // The share is negative in the first second and above 1 while holding, so this relies on Towards
  // to stay at either end.
  level_.SetFraming(from_.Towards(to_, (ElapsedTime() - kStill) / kZoom));
  if (ElapsedTime() >= kStill + kZoom + kHold) level_.Begin();
}

void AsmrState_Finish::OnEnter() {
  constexpr float kTwoMissingClips = 2;  // seconds
  const auto* curtain = UIASMRFinish::Open();
  // Without the curtain screen a fixed two seconds stands in, so the ending still goes on.
  uiAnimTime_ = curtain ? curtain->SecondsMoving() : kTwoMissingClips;
  const auto now = level_.GetFraming();
  auto& sizes = level_.Config().CameraSize_Finish;
  // The column lists the far size first, so it is read backwards here: [7, 4] starts at 4 and ends
  // at 7.
  from_ = {.place = now.place, .size = SizeOf(sizes, 1, now)};
  to_ = {.place = {}, .size = SizeOf(sizes, 0, now)};
}

void AsmrState_Finish::Update(float) {
  constexpr float kCameraAnimTime = 0.5f;
  constexpr float kHiddenFrom = 0.3f;  // of the curtain's time
  level_.SetFraming(from_.Towards(to_, ElapsedTime() / kCameraAnimTime));
  const float curtainTime = ElapsedTime() - UIASMRFinish::kSecondsShut;
  // copy_ doubles as the mark that the copy was made, so it is asked for once. With two seconds of
  // curtain it appears 0.6 seconds after the shut time.
  if (!copy_ && curtainTime > kHiddenFrom * uiAnimTime_) copy_ = &level_.ShowUntouchedCopy();
  // The next state uses the copy without a null check, so it must exist before the change.
  if (copy_ && curtainTime >= uiAnimTime_) level_.ChangeState<AsmrState_Diff>(copy_);
}

void AsmrState_Diff::OnEnter() {
  constexpr std::string_view kClip = "finish";
  auto animator = level_.Scene().Get<Animator>();
  // The length comes from the finished scene even where the copy plays the clip. Without an
  // animator there, animTime_ keeps its one second.
  if (animator) animTime_ = animator->Length(kClip);
  if (std::ranges::count(LevelIds::kLevelsWhoseCopyMoves, level_.Config().ResName) > 0)
    animator = copy_->Get<Animator>();
  else
    copy_->Get<SortingGroup>()->order = -1;
  if (animator) animator->Play(kClip);
  HandGames::PlayCommonSound(HandGames::kBlingSound);
}

void AsmrState_Diff::Update(float) {
  if (ElapsedTime() > animTime_) ASMRSys::Instance().ProcessLevelFinish();
}
