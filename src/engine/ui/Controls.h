#pragma once
// What a player presses, switches, pulls and types into.

#include "engine/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace engine {

class Button : public Component, public PointerListener {
 public:
  bool interactable = true;
  Ref<Graphic> target;   // shows that it is pressed or can't be; its own graphic unless told
  FIELDS(Button, interactable, target)

  Event<> onClick;       // listeners run in the order of adding
  void Click();          // by code: as a press, when it is interactable
  bool OnPointer(PointerEvent& event) override;

 private:
  void ShowState(bool pressed);
};

class Toggle : public Component, public PointerListener {
 public:
  bool on = false;
  bool interactable = true;
  Ref<Node> mark;        // shown while it is on
  std::string group;     // of the toggles under one parent that share a group, one is on
  FIELDS(Toggle, on, interactable, mark, group)

  Event<bool> onChanged;
  void Set(bool value, bool tell = true);
  bool OnPointer(PointerEvent& event) override;
};

class Slider : public Component, public PointerListener {
 public:
  float minimum = 0, maximum = 1, value = 0;
  bool whole = false;
  bool interactable = false;
  Ref<Image> fill;       // its amount follows the value
  Ref<Node> handle;
  FIELDS(Slider, minimum, maximum, value, whole, interactable, fill, handle)

  Event<float> onChanged;
  void SetValue(float to, bool tell = true);  // clamped
  bool OnPointer(PointerEvent& event) override;

 protected:
  void Awake() override;
};

class InputField : public Component, public PointerListener {
 public:
  Ref<Text> text, placeholder;
  int limit = 0;         // characters; 0 is no limit
  bool interactable = true;
  FIELDS(InputField, text, placeholder, limit, interactable)

  Event<const std::string&> onChanged, onSubmit;
  Callback<bool(char32_t)> accepts;  // refuses single characters
  const std::string& Value() const;
  void SetValue(std::string value, bool tell = true);
  void Focus();
  bool Focused() const;
  bool OnPointer(PointerEvent& event) override;

 private:
  std::string value_;
};

}  // namespace engine
