#pragma once
// GrayWhileDeaf takes the colours from the Button of its node for as long as that would not hear a tap: while touches
// are off, and while it rests after a click. So no button looks alive and does nothing. One to which rewards fly keeps
// them: touches are off for its best moment.
//   <Image name="Buy" sprite="UI/ButtonGreen"><Button/><GrayWhileDeaf/></Image>

#include "engine/scene/Component.h"

namespace engine {

class Button;

class GrayWhileDeaf : public Component {
 public:
  bool isTarget = false;  // of rewards
  FIELDS(GrayWhileDeaf, isTarget)

  bool IsGray() const { return isGray_; }

 protected:
  void Awake() override;
  void LateUpdate() override;

 private:
  Ref<Button> button_;
  float rested_ = 0;  // seconds since its click
  bool isGray_ = false;
};

}  // namespace engine
