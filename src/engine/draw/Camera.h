#pragma once
// Camera looks at the world. The scene may have several; the screen's canvases draw on top of all of them, and need
// none.

#include <memory>

#include "engine/io/Assets.h"
#include "engine/scene/Component.h"

namespace engine {

class Camera : public Component {
 public:
  float halfHeight = 6.825f;  // of what it shows, in world units; the screen's canvases have that height too
  float depth = 0;            // cameras of a lower depth draw first
  Color background{0, 0, 0, 0};
  FIELDS(Camera, halfHeight, depth, background)

  static Ref<Camera> Main();             // the active one of the lowest depth that draws to the screen
  static std::vector<Camera*> Active();  // by depth

  float Aspect() const;
  // Pixels count from the lower left of the screen, or of the target.
  Vec2 ToScreen(const Vec3& world) const;
  Vec3 ToWorld(Vec2 screen) const;      // on the plane z = 0
  Matrix ToPixels(Vec2 picture) const;  // from the upper left of a picture of that size

  std::shared_ptr<Texture> target;  // draws there instead of the screen
  void Render();                    // now, into its target

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Vec2 PictureSize() const;
};

}  // namespace engine
