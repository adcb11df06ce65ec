#pragma once
// What a player presses, switches, pulls and types into.

#include "engine/scene/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace engine {

// Control is what can be switched off: by itself, or with everything in a CanvasGroup.
class Control : public Component, public PointerListener {
 public:
  bool interactable = true;
  FIELDS(Control, interactable)
  bool Interactable() const { return interactable && CanvasGroup::Interactable(GetNode()); }

  inline static Event<const std::string&> onSound;  // a control wants to be heard; the game knows how
};

// Button answers the finger: it sinks while it is pressed, springs back, is heard, and then rests against a second tap.
class Button : public Control {
 public:
  Ref<Graphic> target;  // darkens while it is pressed and pales while it is off; its own graphic unless told
  float rest = 1;       // seconds of real time after a click in which it takes no other
  bool sinks = true;    // one as wide as the screen never does
  std::string sound = "sfx_button_m";
  FIELDS_MORE(Button, Control, target, rest, sinks, sound)

  Event<> onClick;  // listeners run in the order of adding
  void Click();     // by code: as a press, when it is interactable and doesn't rest
  bool Pressed() const { return pressed_; }
  bool Resting() const;
  bool OnPointer(PointerEvent& event) override;

 protected:
  void Start() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  void Press(bool pressed);
  void ShowState();
  void ShowDepth(float depth);

  bool pressed_ = false;
  double clicked_ = -100;  // real seconds
  double moved_ = -100;    // unscaled seconds, when the finger came or went
  float depth_ = 0;        // 1 is sunk; it springs back beyond 0
  float depthAtMove_ = 0;
  Vec3 upScale_, sunkScale_;  // the node's own, and what the button has last made of it
};

class Toggle : public Control {
 public:
  bool on = false;
  std::string sound = "button_tab_click";
  Ref<Node> mark;     // shown while it is on
  std::string group;  // of the toggles under one parent that share a group, one is on
  FIELDS_MORE(Toggle, Control, on, sound, mark, group)

  Event<bool> onChanged;
  void Set(bool value, bool tell = true);
  bool OnPointer(PointerEvent& event) override;

 protected:
  void Awake() override;
};

class Slider : public Control {
 public:
  float minimum = 0, maximum = 1, value = 0;
  bool whole = false;  // takes whole numbers only
  Ref<Image> fill;     // its amount follows the value
  Ref<Node> handle;    // moves along the slider's width
  FIELDS_MORE(Slider, Control, minimum, maximum, value, whole, fill, handle)

  Slider() { interactable = false; }  // most only show a progress

  Event<float> onChanged;
  void SetValue(float to, bool tell = true);  // clamped
  void SetRange(float low, float high);
  float Part() const;  // 0 to 1
  bool OnPointer(PointerEvent& event) override;

 protected:
  void Awake() override;
  void Show();
};

// ScrollBar shows which part of something long is seen, by the size and the place of its handle.
class ScrollBar : public Control {
 public:
  float value = 0, size = 1;  // 0 to 1
  bool vertical = false;      // with 0 at the lower end
  Ref<Node> handle;
  FIELDS_MORE(ScrollBar, Control, value, size, vertical, handle)

  Event<float> onChanged;
  void Set(float newValue, float newSize, bool tell = true);
  bool OnPointer(PointerEvent& event) override;

 protected:
  void Awake() override;

 private:
  void Show();
};

// InputField is what the player types into, at a caret that the arrows, Home and End move.
class InputField : public Control {
 public:
  Ref<Text> text, placeholder;
  int limit = 0;  // letters; 0 is no limit
  FIELDS_MORE(InputField, Control, text, placeholder, limit)

  Event<const std::string&> onChanged, onSubmit;
  Callback<bool(char32_t)> accepts;  // refuses single letters
  const std::string& Value() const { return value_; }
  void SetValue(std::string value, bool tell = true);  // with the caret at its end
  void Focus();                                        // from now on it gets what is typed; a press elsewhere ends that
  void Leave();
  bool Focused() const { return focused_; }
  bool OnPointer(PointerEvent& event) override;

 protected:
  void Start() override;
  void Update() override;
  void OnDisable() override;

 private:
  void Type(const std::string& typed);
  void Compose(const std::string& typed);
  void Insert(const std::string& typed);
  void Press(const std::string& key);
  void Change(std::string value, bool tell);
  void Show();
  void KeepInSight(const Rect& caret);
  bool IsCaretLit() const;

  std::string value_;
  std::size_t behind_ = 0;    // letters behind the caret
  std::size_t composed_ = 0;  // letters before it that an input method may still change
  std::string late_;          // letters that it hands over again, although they stand here already
  float lifted_ = 0;          // how far the text has been moved up for the caret to be seen
  bool focused_ = false;
  bool caret_ = false;
  double moved_ = 0;  // unscaled seconds, when the caret came where it is
};

}  // namespace engine
