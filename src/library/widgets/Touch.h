#pragma once
// Touches that a Button doesn't know.

#include "engine/ui/Image.h"
#include "engine/ui/Scroll.h"

// Tells of every frame in which a finger that came down on it is still there.
class ButtonLongPress : public Component, public PointerListener {
 public:
  Event<> onPress;
  bool OnPointer(PointerEvent& event) override;

 private:
  void Update() override;
  void OnDisable() override { pressing_ = false; }
  bool pressing_ = false;
};

// An unseen button in a CKScrollView.
class CKEmptyButton : public TouchArea {
 public:
  Event<> OnPointClick;
  void OnClick() { OnPointClick(); }
};

// Forgives a finger that slips: a touch that ends near its start clicks every CKEmptyButton under it.
class CKScrollView : public ScrollArea {
 public:
  static constexpr double MinTapTime = 0.05;  // seconds
  static constexpr float MaxTapWay = 120;     // pixels

  Callback<void()> OnTapScreen;  // a finger has come down
  bool IsTouched = false;
  bool OnPointer(PointerEvent& event) override;
};
