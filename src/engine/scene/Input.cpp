/*
 * Turns fed touches, wheel turns and typed text into events, once a frame. The Feed calls only
 * queue; Update lets TakeTouches pick what this frame shows of each finger, and Deliver passes it
 * to Press, Move or Release. These find the topmost node through Hits and tell it alone or, with
 * Send, its parents too until one handles the event. A Finger remembers who took the press and the
 * drag, so later events reach the same nodes. While an InputBlock lives, presses are cancelled and
 * new fingers stay unheard.
 */
#include "engine/scene/Input.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "engine/core/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Mouse.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace engine {

namespace {

constexpr float kDragStart = 10;  // layout units that a finger may tremble before it drags

// Lives in the list from the touch that begins it to the one that ends or cancels it. The entered
// nodes run from the innermost up to the root.
struct Finger {
  int id = 0;
  Vec2 position, delta, pressPosition;
  double pressTime = 0;
  Ref<Node> touched;  // the topmost node at the press
  Ref<Node> pressed;  // whoever took the press
  Ref<Node> dragged;  // whoever took the drag
  std::vector<Ref<Node>> entered;
  bool dragging = false;
  bool clicks = true;  // until somebody takes the drag, or the touch is spent
  bool idle = false;   // is the mouse's mirror, or comes from a time when touches rested: nobody hears of it
};

// Refers to the event it is meant for, so keys, text and compositions share one queue and are told
// in the order in which they came.
struct Typed {
  Event<const std::string&>& listeners;
  std::string text;
};

// How many InputBlocks are alive; touches rest while it is above 0.
int blocks = 0;
bool multiTouch = true;
// The first holds what was fed and still waits, the second what the current frame shows.
std::vector<Touch> fed, touches;
std::vector<std::shared_ptr<Finger>> fingers;  // shared, because a handler may end the whole game
std::vector<Typed> typed;
float fedWheel = 0, wheel = 0;
Vec2 wheelPosition;

// --- What lies under a finger ---

// The place on the node's plane, unless the node has shrunk to nothing.
std::optional<Vec2> Local(const Node* node, const Vec3& world) {
  auto& placement = node->World();
  if (placement.right.Length() == 0 || placement.up.Length() == 0) return std::nullopt;
  return Vec2(node->ToLocal(world));
}

// Canvases on the screen stay where they are, whatever the cameras do.
Vec3 WorldPlace(const Canvas* layer, Vec2 position) {
  // A missing layer is treated like one in the world. Without a main camera such a place is the
  // origin.
  if (layer && !layer->InWorld()) return Screen::ToWorld(position);
  auto camera = Camera::Main();
  return camera ? camera->ToWorld(position) : Vec3();
}

bool SilentGroup(const Component* component) {
  return component->Type().group && component->Enabled() && !static_cast<const CanvasGroup*>(component)->blocksTouches;
}

// True takes the node and everything below it out of the search. A group does so wherever the
// finger is, a mask only outside its rectangle, a filter when it refuses the place.
bool LetsThrough(const Node* node, const Vec3& world) {
  for (auto* component : node->Components()) {
    auto& type = component->Type();
    if (!component->Enabled()) continue;
    if (SilentGroup(component)) return true;
    if (!type.mask && !type.touchFilter) continue;
    const auto place = Local(node, world);
    if (!place || (type.mask && !node->LocalRect().Contains(*place))) return true;
    // Stays true if the filter throws, so a failing filter doesn't open the way to what lies
    // behind.
    bool takes = true;
    if (type.touchFilter)
      Guarded("touch filter", [&] { takes = dynamic_cast<TouchFilter*>(component)->Takes(*place); });
    if (!takes) return true;
  }
  return false;
}

struct HitTest {
  Vec3 world;
  const Canvas* layer;
  bool all;
  std::vector<Node*>& hits;

  // Visits from the top down; true when it has found enough.
  bool Visit(Node* node) {
    // Returning false means "go on searching", not only "nothing here"; the branch is simply
    // passed over.
    if (!node->ActiveInScene()) return false;
    for (auto* component : node->Components())
      if (component->Type().canvas && component != layer) {
        auto* canvas = static_cast<Canvas*>(component);
        // A nested canvas with an order of its own isn't searched as part of this layer. One that
        // is disabled or takes no touches closes its whole branch.
        if (canvas->ownOrder || !canvas->takesTouches || !canvas->Enabled()) return false;
      }
    if (LetsThrough(node, world)) return false;
    auto& children = node->Children();
    // Later children lie over earlier ones, and children over their parent, so the search runs
    // backwards and comes to the node itself last.
    for (auto i = children.size(); i-- > 0;)
      if (Visit(children[i])) return true;
    for (auto* component : node->Components()) {
      if (!component->Type().graphic || !component->Enabled()) continue;
      auto* graphic = static_cast<Graphic*>(component);
      if (!graphic->touchable) continue;
      if (const auto place = Local(node, world); !place || !graphic->Covers(*place)) continue;
      hits.push_back(node);
      // One covering graphic is enough, so a node is listed once at most. When all hits are
      // wanted, false sends the search on to what lies beneath.
      return !all;
    }
    return false;
  }
};

std::vector<Node*> Hits(Vec2 position, bool all) {
  std::vector<Node*> hits;
  auto layers = Canvas::Layers();
  // From the topmost layer down; if one hit is enough, the first layer that yields it ends the
  // loop.
  for (auto i = layers.size(); i-- > 0 && (all || hits.empty());) {
    auto* layer = layers[i];
    if (!layer->takesTouches) continue;
    // Groups reach into canvases with an order of their own, masks and filters don't.
    bool through = false;
    for (auto node = layer->GetNode()->Parent(); node && !through; node = node->Parent())
      through = std::ranges::any_of(node->Components(), &SilentGroup);
    if (!through) HitTest{WorldPlace(layer, position), layer, all, hits}.Visit(layer->GetNode());
  }
  return hits;
}

Ref<Node> TopHit(Vec2 position) {
  auto hits = Hits(position, false);
  return hits.empty() ? nullptr : hits.front();
}

// --- Who hears of it ---

// All listeners of one node hear an event, whoever handles it.
bool Tell(const Ref<Node>& node, PointerEvent& event) {
  if (!node || !node->ActiveInScene()) return false;
  // Gathered by Ref before anyone is told, since a listener may destroy or switch off the others.
  // Each is checked again right before its turn.
  std::vector<Ref<Component>> listeners;
  for (auto* component : node->Components())
    if (component->Type().listener) listeners.emplace_back(component);
  bool handled = false;
  for (auto& listener : listeners) {
    if (!listener || !listener->Running()) continue;
    // The |= doesn't cut the loop short, so a listener is called even if one before it has handled
    // the event.
    Guarded("touch", [&] { handled |= dynamic_cast<PointerListener&>(*listener).OnPointer(event); });
  }
  if (handled) event.taker = node;
  return handled;
}

PointerEvent EventOf(const Finger& finger, PointerEvent::Kind kind) {
  return {.kind = kind,
          .finger = finger.id,
          .position = finger.position,
          .delta = finger.delta,
          .pressPosition = finger.pressPosition,
          .hit = TopHit(finger.position),
          .pressed = finger.pressed,
          .pressTime = finger.pressTime};
}

// Takes the event by value: the kind is set on a copy, and what listeners write into it doesn't
// come back to the caller.
bool TellOne(const Ref<Node>& node, PointerEvent event, PointerEvent::Kind kind) {
  event.kind = kind;
  return Tell(node, event);
}

// Gives the node that handled the event, which may be a parent of the one it was sent to, or null
// if nobody did.
Ref<Node> SendUp(const Ref<Node>& node, PointerEvent event, PointerEvent::Kind kind) {
  event.kind = kind;
  return node && Input::Send(node.get(), event) ? event.taker : nullptr;
}

// Tells the nodes that the finger has left and those that it has come to.
void MoveOver(Finger& finger, const PointerEvent& event, const Ref<Node>& over) {
  std::vector<Ref<Node>> now;
  for (auto node = over; node; node = node->Parent()) now.push_back(node);
  // The new chain is stored before anyone is told. Going from a button to its neighbour in the
  // same panel, only the two buttons hear Exit and Enter, as the panel is in both chains. All
  // exits come before the enters.
  auto before = std::exchange(finger.entered, now);
  for (auto& node : before)
    if (!std::ranges::count(now, node)) TellOne(node, event, PointerEvent::Exit);
  for (auto& node : now)
    if (!std::ranges::count(before, node)) TellOne(node, event, PointerEvent::Enter);
}

void Press(Finger& finger) {
  auto event = EventOf(finger, PointerEvent::Down);
  finger.touched = event.hit;
  MoveOver(finger, event, event.hit);
  finger.pressed = SendUp(event.hit, event, PointerEvent::Down);
  event.pressed = finger.pressed;
  // Sent after Down, when it is known who took the press, and from the touched node upwards. It
  // goes through Input::Send directly, because spent has to be read back from this very event; a
  // spent touch makes no click.
  event.kind = PointerEvent::Catch;
  Input::Send(finger.touched.get(), event);
  finger.clicks = !event.spent;
}

void Move(Finger& finger) {
  const auto event = EventOf(finger, PointerEvent::Drag);
  MoveOver(finger, event, event.hit);
  if (!finger.dragging) {
    const auto way = finger.position - finger.pressPosition;
    // The distance from the press counts, not the length of the way. At 2 pixels per unit the
    // finger must be 20 pixels off.
    if (way.Length() < kDragStart * Screen::PixelsPerUnit()) return;
    // Set even if nobody takes the drag, so BeginDrag is offered once per press.
    finger.dragging = true;
    finger.dragged = SendUp(finger.touched, event, PointerEvent::BeginDrag);
    // A finger that wanders without anyone taking its drag may still click.
    finger.clicks &= !finger.dragged;
    // A pressed button is let go when the list around it begins to move.
    if (finger.dragged && finger.dragged != finger.pressed)
      TellOne(std::exchange(finger.pressed, nullptr), event, PointerEvent::Up);
  }
  // Follows BeginDrag in the same move, so the taker gets its first Drag at once. With no taker
  // this does nothing.
  TellOne(finger.dragged, event, PointerEvent::Drag);
}

void Release(Finger& finger, bool canceled) {
  auto event = EventOf(finger, PointerEvent::Up);
  TellOne(finger.pressed, event, PointerEvent::Up);
  event.hit = TopHit(finger.position);  // a button that has sunk from under the finger is back now
  // If nobody took the press, the click starts from the node that was touched. It also needs the
  // finger to lift over that node's branch, so sliding off a button calls the click off.
  const auto target = finger.pressed ? finger.pressed : finger.touched;
  if (!canceled && finger.clicks && target && event.hit && event.hit->IsBelow(target.get()))
    SendUp(target, event, PointerEvent::Click);
  TellOne(finger.dragged, event, PointerEvent::EndDrag);
  // With no node under it any more, the finger leaves everything it had entered.
  MoveOver(finger, event, nullptr);
}

auto Find(int finger) {
  return std::ranges::find_if(fingers, [&](auto& known) { return known->id == finger; });
}

void Deliver(const Touch& touch) {
  if (touch.phase == Touch::Began) {
    // Whether the finger is idle is settled here. One that comes down during a block stays unheard
    // after the block has ended, but it is listed, so its later touches are recognised.
    auto finger = std::make_shared<Finger>(Finger{.id = touch.finger,
                                                  .position = touch.position,
                                                  .pressPosition = touch.position,
                                                  .pressTime = Clock::UnscaledTime(),
                                                  .idle = InputBlock::Any() || touch.finger == Mouse::kMirroredFinger});
    fingers.push_back(finger);
    if (!finger->idle) Press(*finger);
    return;
  }
  const auto at = Find(touch.finger);
  if (touch.phase == Touch::Stationary || at == fingers.end()) return;
  // A copy of the pointer, since a handler may call Reset and empty the list while this finger is
  // still in use.
  const auto finger = *at;
  finger->position = touch.position;
  if (touch.phase == Touch::Moved) {
    finger->delta = touch.delta;
    if (!finger->idle) Move(*finger);
  } else {
    // Must come before Release, whose handlers may change the list and leave the iterator
    // dangling.
    fingers.erase(at);
    if (!finger->idle) Release(*finger, touch.phase == Touch::Canceled);
  }
}

// Takes what one frame can show of a finger: one coming or going, or all its moves as one.
void TakeTouches() {
  // If a finger comes, moves and lifts between two frames, the next three frames show one of these
  // each. If it stood at x 10 and moves to 20 and then 30, one frame shows a single move to 30
  // with a delta of 20.
  touches.clear();
  std::vector<Touch> later;
  for (auto& next : fed) {
    const bool down = Find(next.finger) != fingers.end();
    auto mine = std::ranges::find(touches, next.finger, &Touch::finger);
    // Once one touch of a finger is put off, its later ones must wait too, or they would overtake
    // it.
    const bool waits = std::ranges::count(later, next.finger, &Touch::finger) > 0;
    if (waits || (mine != touches.end() && (mine->phase != Touch::Moved || next.phase != Touch::Moved))) {
      later.push_back(next);
    } else if (mine != touches.end()) {
      mine->position = next.position;
    } else if (down != (next.phase == Touch::Began) && (down || multiTouch || (fingers.empty() && touches.empty()))) {
      touches.push_back(next);
    }
  }
  fed = std::move(later);
  // Fingers without news are listed as stationary. For the others the delta is taken from where
  // the last frame left them.
  for (auto& finger : fingers) {
    auto mine = std::ranges::find(touches, finger->id, &Touch::finger);
    if (mine == touches.end())
      touches.push_back({Touch::Stationary, finger->id, finger->position, {}});
    else
      mine->delta = mine->position - finger->position;
  }
}

}  // namespace

Vec2 PointerEvent::In(const Node* node) const { return Input::PlaceOn(node, position); }

bool EventTrigger::OnPointer(PointerEvent& event) {
  auto& listeners = events_[event.kind];
  // Having any listener for this kind counts as handling it. Read before the call, since a
  // listener may remove itself.
  const bool handled = static_cast<bool>(listeners);
  listeners(event);
  return handled;
}

// Blocks add up: touches come back only when the last one is gone.
InputBlock::InputBlock() { ++blocks; }
InputBlock::~InputBlock() { --blocks; }
bool InputBlock::Any() { return blocks > 0; }

void Input::Feed(int finger, Touch::Phase phase, Vec2 position) { fed.push_back({phase, finger, position, {}}); }
void Input::FeedKey(std::string_view key) { typed.push_back({onKey, std::string(key)}); }
void Input::FeedText(std::string_view text) { typed.push_back({onText, std::string(text)}); }
void Input::FeedComposition(std::string_view text) { typed.push_back({onComposition, std::string(text)}); }

void Input::FeedWheel(float turns, Vec2 position) {
  // Turns add up until the next update, while the last position wins.
  fedWheel += turns;
  wheelPosition = position;
}

const std::vector<Touch>& Input::Touches() { return touches; }
float Input::Wheel() { return wheel; }
void Input::SetMultiTouch(bool on) { multiTouch = on; }

bool Input::IsOverUI(Vec2 position) { return TopHit(position) != nullptr; }
std::vector<Node*> Input::HitAll(Vec2 position) { return Hits(position, true); }

bool Input::Send(Node* node, PointerEvent& event) {
  for (Ref<Node> next = node; next;) {
    // Read before the node is told, because a listener may destroy it and the way up would be
    // lost.
    const auto parent = next->Parent();
    if (Tell(next, event)) return true;
    next = parent;
  }
  return false;
}

Vec2 Input::PlaceOn(const Node* node, Vec2 position) {
  return node->ToLocal(WorldPlace(Canvas::LayerOf(node).get(), position));
}

// The way back from PlaceOn: a place on the node becomes a position on the screen, through the
// screen or the main camera depending on the node's layer.
Vec2 Input::PositionOf(const Node* node, Vec2 place) {
  const auto world = node->ToWorld(place);
  if (auto layer = Canvas::LayerOf(node); layer && !layer->InWorld()) return Screen::FromWorld(world);
  auto camera = Camera::Main();
  return camera ? camera->ToScreen(world) : Vec2();
}

void Input::Update() {
  // A press ends where touches begin to rest, and its finger has to come down anew. One finger may bring that about
  // for another that lifts in the same frame.
  auto endBlockedPresses = [] {
    if (!InputBlock::Any()) return;
    // Works on a copy, as Release runs handlers that may change the list.
    for (auto& finger : std::vector(fingers))
      if (!finger->idle) {
        // The finger stays listed until it lifts, but only unheard from here on. Released as
        // cancelled, it ends its press and drag without a click.
        finger->idle = true;
        Release(*finger, true);
      }
  };
  endBlockedPresses();
  TakeTouches();
  for (auto& touch : std::vector(touches)) {
    endBlockedPresses();
    Deliver(touch);
  }

  // The turns are readable through Wheel for this one frame, even during a block; only the event
  // is held back then.
  wheel = std::exchange(fedWheel, 0);
  if (wheel != 0 && !InputBlock::Any()) {
    PointerEvent event{.kind = PointerEvent::Wheel, .position = wheelPosition, .delta = {0, wheel}};
    event.hit = TopHit(wheelPosition);
    if (event.hit) Send(event.hit.get(), event);
  }

  // What a listener feeds in meanwhile goes into a fresh queue and is told in the next frame.
  // Blocks don't hold back typed input.
  for (auto& [listeners, text] : std::exchange(typed, {})) {
    Guarded("key", [&listeners = listeners, &text = text] { listeners(text); });
    // The listeners of onKey hear "Back" like any other key, and then onBackKey follows.
    if (&listeners == &onKey && text == "Back") Guarded("back key", [] { Engine::onBackKey(); });
  }
}

// Fingers are dropped without a Release, so nobody hears an Up or Exit. The count of blocks stays,
// as it belongs to the InputBlocks still alive.
void Input::Reset() {
  fed.clear();
  touches.clear();
  fingers.clear();
  typed.clear();
  onText.Clear();
  onComposition.Clear();
  onKey.Clear();
  fedWheel = wheel = 0;
}

}  // namespace engine
