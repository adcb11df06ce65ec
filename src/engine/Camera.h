#pragma once
// Camera looks at the world. The scene may have several; canvases draw on the screen after all of them, or in the world
// of one. 100 layout units of a screen canvas are one world unit.

#include <memory>

#include "engine/Assets.h"
#include "engine/Component.h"

namespace engine {

class Camera : public Component {
 public:
  float size = 6.825f;    // half the height that it shows, in world units
  float depth = 0;        // cameras of a lower depth draw first
  Color background{0, 0, 0, 0};
  FIELDS(Camera, size, depth, background)

  static Ref<Camera> Main();  // the active one of the lowest depth that draws to the screen
  static Ref<Camera> Ui();    // the one that screen canvases are seen by
  float Aspect() const;
  Vec2 ToScreen(const Vec3& world) const;
  Vec3 ToWorld(Vec2 screen) const;  // on the plane z = 0

  std::shared_ptr<Texture> target;  // draws there instead of the screen
  void Render();                    // now, into its target
};

}  // namespace engine
