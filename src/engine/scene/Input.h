#pragma once
// Input turns fingers, mouse and keys into events on nodes. The window, tests and scripts feed it in screen pixels.
// A press goes to the topmost node under the finger that takes touches, and up its parents until one handles it.
// Order of a touch: down, begin drag, drag ..., up, click (when no drag began), end drag.

#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

struct PointerEvent {
  // Catch tells whoever would take a drag that a finger has come down, whoever took the press: a rolling list stops.
  enum Kind { Down, Up, Click, BeginDrag, Drag, EndDrag, Enter, Exit, Catch, Wheel } kind = Down;
  int finger = 0;
  Vec2 position, delta, pressPosition;  // in screen pixels, from the lower left
  // The delta is the finger's last step, at the end of a drag too; that of a Wheel counts its turns.
  Ref<Node> hit;         // the topmost node under the finger now
  Ref<Node> pressed;     // the node that took the press
  Ref<Node> taker;       // the node that has handled this event
  double pressTime = 0;  // unscaled
  bool spent = false;    // set at a Catch that has stopped something: this touch makes no click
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

// EventTrigger hands the events of its node to listeners that are added while the game runs. It handles the kinds that
// somebody listens to.
class EventTrigger : public Component, public PointerListener {
 public:
  Event<PointerEvent&>& On(PointerEvent::Kind kind) { return events_[kind]; }
  bool OnPointer(PointerEvent& event) override;

 private:
  Event<PointerEvent&> events_[PointerEvent::Wheel + 1];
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
  // Fed from outside; the frame's pointer step delivers them in order. A finger that comes down and goes up between two
  // frames goes up in the second.
  static void Feed(int finger, Touch::Phase phase, Vec2 position);
  static void FeedKey(std::string_view key);  // "Back", "Return", "Backspace", ...
  static void FeedText(std::string_view text);
  // What an input method hasn't decided yet, such as half a Korean syllable. The next such text or a decided one takes
  // its place.
  static void FeedComposition(std::string_view text);
  static void FeedWheel(float turns, Vec2 position);  // positive turns away from the player

  // Raw touches of this frame, which no InputBlock holds back.
  static const std::vector<Touch>& Touches();
  static float Wheel();
  static void SetMultiTouch(bool on);  // off: only the first finger counts

  static bool IsOverUI(Vec2 position);
  static std::vector<Node*> HitAll(Vec2 position);  // everything that takes touches there, topmost first
  // Sends an event to a node and up its parents until one handles it, as if the finger had touched it.
  static bool Send(Node* node, PointerEvent& event);
  // The place that a point of the screen shows on a node's plane, in the node's own coordinates.
  static Vec2 PlaceOn(const Node* node, Vec2 position);
  // Where the screen shows a point of a node.
  static Vec2 PositionOf(const Node* node, Vec2 place = {});

  // What is typed. While anybody listens to onText, the device shows its keyboard.
  inline static Event<const std::string&> onText, onComposition, onKey;

 private:
  friend class Engine;
  static void Update();
  static void Reset();
};

}  // namespace engine
