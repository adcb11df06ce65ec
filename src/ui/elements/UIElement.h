#pragma once
// UIElement is a piece of a screen that has a state and owns smaller pieces. It plays "Appear" before its controls act,
// and "Disappear" before it goes.
//   class LevelCell : public UIElement {
//     void OnCreate() override { UIElement::OnCreate(); BindButtonEvent("Play", {this, &LevelCell::Play}); }
//   };
//   auto cell = BindElement<LevelCell>("Root/Cell");
// An element ticks those that it has bound, hidden or not; one without a parent ticks itself.

#include "engine/media/Audio.h"
#include "framework/events/EventBus.h"
#include "ui/UIWindow.h"
#include "ui/elements/UIStates.h"

namespace Framework::UI {

// What an element is opened with; heirs carry the fields.
struct UIData {
  virtual ~UIData() = default;
  bool canvasHeight = false;
};
template <class... P> struct UIDataParams : UIData {
  explicit UIDataParams(P... values) : params(std::move(values)...) {}
  std::tuple<P...> params;
};
using Data = std::shared_ptr<UIData>;

// Plays the first clip of a library once, beside whatever the node's Animator plays, from the moment it is shown.
class TimelineDirector : public Component {
 public:
  std::shared_ptr<AnimationClips> timeline;
  FIELDS(TimelineDirector, timeline)

  void Play();
  float Duration() const { return timeline && !timeline->clips.empty() ? timeline->clips.front().length : 0; }

 private:
  void OnEnable() override { Play(); }
  void Update() override;

  std::shared_ptr<AnimationClips> playing_;
  ClipPose pose_;
  float time_ = 0;
};

class UIElement : public UIWindow {
 public:
  // Makes a node an element, without a parent.
  template <class T> static Ref<T> Create(Ref<Node> node, const Data& data = {}) {
    auto* element = node->Add<T>();
    const Ref<T> held = element;
    element->Create(data);
    return held;
  }
  void Create(const Data& data);
  virtual void OnClose();

  Ref<UIElement> Parent() const { return parent_; }
  void RemoveSubview(UIElement* view) { pendingToRemove_.emplace_back(view); }  // at the next tick
  void RemoveFromParent() { parent_->RemoveSubview(this); }
  // Offers an event to the ancestors, the nearest first, until one keeps it.
  void PopEvent(std::string_view name, const Args& args = {});

  // --- State ---
  UIStateBase* CurrentState() const { return machine_.CurrentState(); }
  bool IsNormalState() const;  // and all its ancestors too
  template <class T> void ChangeState(const UIStateData* data = nullptr) {
    const UIStateData own(this);
    machine_.SetState<T>(data ? data : &own);
  }

  // --- Clips. Their lengths are seconds: 0 without an animator, 1 for a clip that it lacks ---
  float PlayAnim(std::string_view name);
  float GetAnimTime(std::string_view name) const { return animator_ ? animator_->Length(name) : 0; }
  float PlayOpenAnim() { return PlayAnim(OpenAnimName); }
  float PlayCloseAnim();  // no shorter than the parent's
  float GetCloseTime() const;
  void PauseAnim();
  void ResumeAnim();
  Ref<TimelineDirector> Director() const { return director_; }
  float DirectorPlay(std::string_view fileName);
  void SetAudioSource(bool mute);

  std::string OpenAnimName = "Appear", CloseAnimName = "Disappear";

 protected:
  template <class T> static void Enter(UIElement& element) { element.ChangeState<T>(); }

  virtual void OnCreate();
  // An heir that settles in a state of its own calls this with Enter<ThatState>.
  virtual void OnOpen(const Data& data, UIStateOpen::Next next);
  virtual void OnOpenFinish() {}                                                  // whenever it enters a normal state
  virtual void OnRemove();                                                        // once
  virtual bool CheckNeedPopEvent(std::string_view, const Args&) { return true; }  // false keeps the event
  virtual bool IgnoreCloseAni() const { return false; }
  virtual float OpenTimelineTime() const { return director_->Duration(); }

  // --- Parts. An empty path is the element's own node ---
  Ref<Node> BindItem(std::string_view path) const { return Find(path); }
  template <class T> Ref<T> BindItem(std::string_view path, Node* root = nullptr) const {
    return GetItem<T>(path, root);
  }
  template <class T> std::vector<T*> BindItemsInChildren(std::string_view path, Node* root = nullptr) const {
    return (root ? root : GetNode())->Find(path)->AllBelow<T>(false);
  }
  template <class T> Ref<T> BindElement(Ref<Node> node, const Data& data = {}) {
    const Ref<T> element = node->Add<T>();
    Adopt(*element, data);
    return element;
  }
  template <class T> Ref<T> BindElement(std::string_view path, const Data& data = {}) {
    if (auto node = Find(path)) return BindElement<T>(node, data);
    Log::Error("BindElement error path:{0}", path);
    return nullptr;
  }
  template <class T> Ref<T> AddElement(Ref<Node> node, Ref<Node> parent, const Data& data = {}) {
    if (parent) node->SetParent(parent.get());
    return BindElement<T>(node, data);
  }

  // --- Controls. They are always heard and felt, and act while IsNormalState(). A missing one gives none ---
  Ref<Button> BindButtonEvent(std::string_view path, Callback<void()> call, bool playCommonSound = true,
                              bool vibrate = true);
  Ref<Button> BindButtonEvent(Callback<void()> call) { return BindButtonEvent("", std::move(call)); }
  void ButtonBindEvent(Ref<Button> button, Callback<void()> call, bool playCommonSound = true, bool vibrate = true);
  Ref<EventTrigger> BindTriggerEvent(std::string_view path, Callback<void(PointerEvent&)> call,
                                     PointerEvent::Kind kind);
  Ref<Toggle> BindToggleEvent(std::string_view path, Callback<void(bool)> call);
  static void PlayCommonBtnSound();
  static void PlayVibrate();

  // Notes a handler, to be taken off the EventBus when the element closes. Putting it on is the caller's part.
  template <class T> void Register(EventBus::Handler<T> handler) {
    UnRegister<T>(handler);
    handlers_.push_back({handler, [handler] { EventBus::UnRegister<T>(handler); }});
  }
  template <class T> void UnRegister(const EventBus::Handler<T>& handler) {
    std::erase_if(handlers_, [&](const Noted& noted) { return noted.handler.Equals(handler); });
  }
  void UnRegisterAll();

  // Only a view is a window, with a canvas and a mask.
  void Awake() override { View::Awake(); }
  void OnEnable() override {}

 private:
  friend class UIManager;
  friend class UIStateOpen;
  friend class UIStateNormal;
  friend class UIStateClose;
  struct Noted {
    engine::detail::AnyCallback handler;
    Callback<void()> takeOff;
  };

  void FixedUpdate() override;
  void Tick();
  void Adopt(UIElement& element, const Data& data);
  void Remove();
  bool Answers(bool sound, bool vibrate) const;

  Ref<UIElement> parent_;
  std::vector<Ref<UIElement>> subViews_, pendingToRemove_;
  StateMachine<UIStateBase> machine_;
  Ref<Animator> animator_;
  Ref<TimelineDirector> director_;
  std::vector<std::pair<Ref<AudioSource>, float>> volumes_;
  std::vector<Noted> handlers_;
  float normalAniSpeed_ = 1;
  bool removed_ = false;
};

}  // namespace Framework::UI
