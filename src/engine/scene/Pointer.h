#pragma once
// Pointer plays a finger for tests and scripts: it steps the frames itself.
//   Pointer::Press(shop->Find("Root/ButtonBuy").get());
//   Pointer::Drag(cell, otherCell, 0.3);

#include "engine/scene/Node.h"

namespace engine {

class Pointer {
 public:
  // A place on the screen in pixels from the lower left, or the middle of a node.
  struct Place {
    Place(Vec2 position) : position(position) {}
    Place(const Node* node);
    Place(const Ref<Node>& node) : Place(&*node) {}
    Vec2 position;
  };

  static void Press(Place at, double hold = 0);  // down and up
  static void Drag(Place from, Place to, double seconds = 0.2);

  // Whether a press on its middle would come to the node: it is shown, on the screen, and nothing lies over it.
  static bool Reaches(const Node* node);

  // The single steps, of one or several fingers.
  static void Down(Place at, int finger = 0);
  static void MoveTo(Place to, double seconds = 0, int finger = 0);
  static void Up(int finger = 0);

  static constexpr double kFrame = 1.0 / 60;
};

}  // namespace engine
