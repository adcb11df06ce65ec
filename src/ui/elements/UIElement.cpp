/*
 * Takes an element through its opening, normal and closing states and passes the fixed step down a
 * tree of elements. Create gathers the node's components, lets OnCreate bind parts and then has
 * OnOpen enter UIStateOpen, which hands over to the state that it was given. A root's Tick steps
 * its children first, then drops those in pendingToRemove_, then steps its own state. Closing
 * leads to Remove, which acts once however many paths reach it.
 */
#include "ui/elements/UIElement.h"

#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "engine/animation/Tween.h"
#include "engine/core/ClassName.h"
#include "ui/elements/UIView.h"

namespace Framework::UI {

// --- States ---

void UIStateBase::Enter(const StateData* data) {
  if (auto* own = dynamic_cast<const UIStateData*>(data)) view = own->view;
}

void UIStateBase::FixedUpdate() {
  State::FixedUpdate();
  tickDuration_ += Clock::FixedDelta;
  if (tickDuration_ < 1) return;
  // tickDuration_ starts at 1, so the first step already ticks. Taking 1 off instead of resetting
  // keeps the remainder: a step of 0.02 reaches 1.02, ticks and leaves 0.02.
  tickDuration_ -= 1;
  Guarded("TickUpdate", [&] { TickUpdate(); });
}

std::string UIStateBase::ToString() const {
  return Format("{0}:{1}", {view ? ClassName(typeid(*view)) : "", ClassName(typeid(*this))});
}

void UIStateOpen::Enter(const StateData* data) {
  UIStateBase::Enter(data);
  next_ = std::get<Next>(dynamic_cast<const Data&>(*data).params);
  // A director starts by itself when it is enabled, so only its length is asked for; otherwise the
  // opening clip starts here. A length of 0 ends the state at its first fixed step.
  endTime_ = view->Director() ? view->OpenTimelineTime() : view->PlayOpenAnim();
}

void UIStateOpen::FixedUpdate() {
  UIStateBase::FixedUpdate();
  if (GetElapsedTime() >= endTime_) next_(*view);
}

void UIStateNormal::Enter(const StateData* data) {
  UIStateBase::Enter(data);
  view->OnOpenFinish();
  UIManager::Instance().IsOpening = true;
}

void UIStateStep::FixedUpdate() {
  UIStateNormal::FixedUpdate();
  const auto snaps = TimeSnaps();
  if (next_ < snaps.size() && GetElapsedTime() >= snaps[next_]) OnStep(static_cast<int>(next_++));
}

void UIStateClose::Enter(const StateData* data) {
  UIStateBase::Enter(data);
  endTime_ = view->PlayCloseAnim();
  // With nothing to play, the element goes within this call. Otherwise a root also gets a tween
  // that ends two fixed steps after the clip, so it matters only if FixedUpdate hasn't removed the
  // element by then.
  if (endTime_ == 0) return view->Remove();
  // A hidden node gets no fixed steps, but its tweens run.
  if (!view->Parent()) Tween::Run(view, endTime_ + 2 * Clock::FixedDelta, {}).OnComplete({view, &UIElement::Remove});
}

void UIStateClose::FixedUpdate() {
  UIStateBase::FixedUpdate();
  if (GetElapsedTime() >= endTime_) view->Remove();
}

void UIStateClose::Exit() { view->Remove(); }

// --- TimelineDirector ---

void TimelineDirector::Play() {
  playing_ = Duration() > 0 ? timeline : nullptr;
  time_ = 0;
  if (!playing_) return;
  pose_.Bind(GetNode(), playing_->clips.front());
  pose_.Show(0);
}

void TimelineDirector::Update() {
  if (!playing_) return;
  pose_.Show(time_ += Clock::Delta());
  if (time_ >= playing_->clips.front().length) playing_ = nullptr;
}

// --- An element's life ---

void UIElement::Create(const Data& data) {
  animator_ = Get<Animator>();
  director_ = Get<TimelineDirector>();
  if (animator_) normalAniSpeed_ = animator_->speed;
  // The volumes must be noted before OnCreate, which may already mute the sources; later, 0 would
  // be taken for their own volume.
  for (auto* source : GetNode()->AllBelow<AudioSource>()) volumes_.emplace_back(source, source->Volume());
  OnCreate();
  OnOpen(data, Enter<UIStateNormal>);
}

void UIElement::Adopt(UIElement& element, const Data& data) {
  element.parent_ = this;
  element.Create(data);
  subViews_.emplace_back(&element);
}

void UIElement::OnCreate() { SetAudioSource(SettingManager::Instance().SoundClose()); }

void UIElement::OnOpen(const Data&, UIStateOpen::Next next) {
  const UIStateOpen::Data data(this, next);
  ChangeState<UIStateOpen>(&data);
}

void UIElement::FixedUpdate() {
  if (!parent_) Tick();
}

void UIElement::Tick() {
  std::erase(subViews_, nullptr);
  // A copy, because a child's tick may bind or remove elements and so change the list.
  for (auto& view : std::vector(subViews_))
    if (view) view->Tick();
  // The list is taken out first, so what is asked for during these calls waits for the next tick.
  // Remove follows OnClose at once, without waiting for the closing clip; OnClose may already have
  // removed the view, hence the second test.
  for (auto& view : std::exchange(pendingToRemove_, {})) {
    if (view) view->OnClose();
    if (view) view->Remove();
  }
  if (!removed_) machine_.FixedUpdate();
}

void UIElement::OnClose() {
  for (auto& view : std::vector(subViews_))
    if (view) view->OnClose();
  ChangeState<UIStateClose>();
  // The handlers go as soon as closing starts, not when the clip has played.
  UnRegisterAll();
}

void UIElement::Remove() {
  if (!removed_) {
    // Set before OnRemove, because what that calls may come back here.
    removed_ = true;
    OnRemove();
  }
}

void UIElement::OnRemove() {
  subViews_.clear();
  GetNode()->Destroy();
}

void UIElement::UnRegisterAll() {
  for (auto& noted : std::exchange(handlers_, {})) noted.takeOff();
}

void UIElement::PopEvent(std::string_view name, const Args& args) {
  for (auto* above = parent_.get(); above && above->CheckNeedPopEvent(name, args);) above = above->parent_.get();
}

bool UIElement::IsNormalState() const {
  return dynamic_cast<UIStateNormal*>(CurrentState()) && (!parent_ || parent_->IsNormalState());
}

// --- Clips ---

float UIElement::PlayAnim(std::string_view name) {
  if (animator_) animator_->Play(name);
  return GetAnimTime(name);
}

float UIElement::PlayCloseAnim() {
  if (IgnoreCloseAni()) return 0;
  // With its own clip of 0.2 seconds and a parent's of 0.5 the answer is 0.5, so the child doesn't
  // vanish before its parent.
  return std::max(PlayAnim(CloseAnimName), parent_ ? parent_->GetCloseTime() : 0);
}

float UIElement::GetCloseTime() const {
  if (IgnoreCloseAni() || !animator_) return 0;
  // Has is asked first, since Length answers 1 for a clip that is lacking. The parent's time then
  // counts instead.
  if (animator_->Has(CloseAnimName)) return animator_->Length(CloseAnimName);
  return parent_ ? parent_->GetCloseTime() : 0;
}

void UIElement::PauseAnim() {
  if (animator_) animator_->speed = 0;
}

void UIElement::ResumeAnim() {
  if (animator_) animator_->speed = normalAniSpeed_;
}

float UIElement::DirectorPlay(std::string_view fileName) {
  if (!director_) return 0;
  director_->timeline = LoadAsset<AnimationClips>(fileName);
  director_->Play();
  return director_->Duration();
}

void UIElement::SetAudioSource(bool mute) {
  // Unmuting brings back the volume found at Create: 0.6 goes to 0 and back to 0.6. Sources added
  // since aren't touched.
  for (auto& [source, volume] : volumes_)
    if (source) source->SetVolume(mute ? 0 : volume);
}

// --- Controls ---

Ref<Button> UIElement::BindButtonEvent(std::string_view path, Callback<void()> call, bool playCommonSound,
                                       bool vibrate) {
  const auto button = BindItem<Button>(path);
  ButtonBindEvent(button, std::move(call), playCommonSound, vibrate);
  return button;
}

void UIElement::ButtonBindEvent(Ref<Button> button, Callback<void()> call, bool playCommonSound, bool vibrate) {
  if (!button) return;
  button->sound.clear();
  Bind(button, [=, this] {
    const bool isAccepted = Answers(playCommonSound, vibrate);
    // A press that came too early must not swallow the next one: a rest below 0 keeps its length, but holds nothing up.
    button->rest = std::copysign(button->rest, isAccepted ? 1.0f : -1.0f);
    if (isAccepted) call();
  });
}

Ref<EventTrigger> UIElement::BindTriggerEvent(std::string_view path, Callback<void(PointerEvent&)> call,
                                              PointerEvent::Kind kind) {
  const auto trigger = BindItem<EventTrigger>(path);
  auto listener = [=, this](PointerEvent& event) {
    if (Answers(/*sound=*/true, /*vibrate=*/true)) call(event);
  };
  if (trigger) trigger->On(kind) += {this, listener};
  return trigger;
}

Ref<Toggle> UIElement::BindToggleEvent(std::string_view path, Callback<void(bool)> call) {
  const auto toggle = BindItem<Toggle>(path);
  if (!toggle) return nullptr;
  auto listener = [=, this](bool on) {
    if (Answers(/*sound=*/on, /*vibrate=*/true)) call(on);
  };
  toggle->sound.clear();
  // Earlier listeners go, so a second binding replaces the first, whereas BindTriggerEvent adds to
  // what is there.
  toggle->onChanged.Clear();
  toggle->onChanged += {this, listener};
  return toggle;
}

bool UIElement::Answers(bool sound, bool vibrate) const {
  if (sound) PlayCommonBtnSound();
  if (vibrate) PlayVibrate();
  return IsNormalState();
}

void UIElement::PlayCommonBtnSound() { AudioManager::Instance().PlaySoundByPath("Audio/Common/Sound_common_click"); }
void UIElement::PlayVibrate() { ShakeManager::Instance().ShakeSelection(); }

}  // namespace Framework::UI
