#pragma once
// Input turns fingers, mouse and keys into events on nodes. The window, tests and scripts feed it in screen pixels.
// A press goes to the topmost node under the finger that takes touches, and up its parents until one handles it.
// Order of a touch: down, begin drag, drag ..., up, click (when no drag began), end drag.

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {

struct PointerEvent {
  enum Kind { Down, Up, Click, BeginDrag, Drag, EndDrag, Enter, Exit } kind;
  int finger = 0;
  Vec2 position, delta, pressPosition;  // in screen pixels, from the lower left
  Ref<Node> hit;      // the topmost node under the finger now
  Ref<Node> pressed;  // the node that took the press
  double pressTime = 0;  // unscaled
  // The place on a node's plane, in its own coordinates.
  Vec2 In(const Node* node) const;
};

// A component that also derives from PointerListener hears of touches on its node and below.
class PointerListener {
 public:
  virtual ~PointerListener() = default;
  // True: handled, and no parent hears of it. Whoever handles BeginDrag gets that finger's drags and their end.
  virtual bool OnPointer(PointerEvent& event) = 0;
};

// Touches rest while anybody holds an InputBlock. Keep it in the task, window or flight that needs it.
class InputBlock {
 public:
  InputBlock();
  InputBlock(const InputBlock&) : InputBlock() {}
  InputBlock& operator=(const InputBlock&) { return *this; }
  ~InputBlock();
  static bool Any();
};

struct Touch {
  enum Phase { Began, Moved, Stationary, Ended, Canceled } phase = Began;
  int finger = 0;
  Vec2 position, delta;
};

class Input {
 public:
  // Fed from outside; the frame's pointer step delivers them in order.
  static void Feed(int finger, Touch::Phase phase, Vec2 position);
  static void FeedKey(std::string_view key);      // "Back", "Left", ...
  static void FeedText(std::string_view text);    // typed into the focused text field
  static void FeedWheel(float turns);

  // Raw touches of this frame, which no InputBlock holds back.
  static const std::vector<Touch>& Touches();
  static bool IsOverUI(Vec2 position);
  static std::vector<Node*> HitAll(Vec2 position);  // everything that takes touches there, topmost first
  static void SetMultiTouch(bool on);
  static float Wheel();
  // Sends an event to one node and up its parents, as if the finger had touched it.
  static bool Send(Node* node, PointerEvent& event);

 private:
  friend class Engine;
  static void Update();
};

}  // namespace engine
