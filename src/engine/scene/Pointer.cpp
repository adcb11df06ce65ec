/*
 * Plays a finger by feeding touches to Input and running one engine frame after each, so a call
 * returns only when its frames are over. The last place of each finger is remembered between the
 * steps, since Up and the start of MoveTo depend on an earlier Down.
 */
#include "engine/scene/Pointer.h"

#include <algorithm>
#include <map>

#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Input.h"

namespace engine {

namespace {
std::map<int, Vec2> places;

void Step(int finger, Touch::Phase phase) {
  Input::Feed(finger, phase, places[finger]);
  Engine::Step(Pointer::kFrame);
}
}  // namespace

Pointer::Place::Place(const Node* node) : position(Input::PositionOf(node, node->LocalRect().Center())) {}

void Pointer::Press(Place at, double hold) {
  Down(at);
  for (double time = 0; time < hold; time += kFrame) Engine::Step(kFrame);
  Up();
}

void Pointer::Drag(Place from, Place to, double seconds) {
  Down(from);
  MoveTo(to, seconds);
  Up();
}

bool Pointer::Reaches(const Node* node) {
  const auto place = Place(node).position, screen = Screen::Size();
  if (!Rect{0, 0, screen.x, screen.y}.Contains(place)) return false;
  // The front hit decides, and a hit on a part below the node counts too.
  auto hits = Input::HitAll(place);
  return !hits.empty() && hits.front()->IsBelow(node);
}

void Pointer::Down(Place at, int finger) {
  places[finger] = at.position;
  Step(finger, Touch::Began);
}

void Pointer::MoveTo(Place to, double seconds, int finger) {
  const auto from = places[finger];
  // Rounds to whole frames, at least one: 0.2 seconds give 12, and 0 still sends one Moved.
  const int frames = std::max(1, static_cast<int>(seconds / kFrame + 0.5));
  for (int i = 1; i <= frames; ++i) {
    places[finger] = Lerp(from, to.position, static_cast<float>(i) / static_cast<float>(frames));
    Step(finger, Touch::Moved);
  }
}

void Pointer::Up(int finger) { Step(finger, Touch::Ended); }

}  // namespace engine
