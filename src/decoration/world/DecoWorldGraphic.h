#pragma once
// DecoWorldGraphic is a world's map in the scene, with the camera that looks at it and the touches that it takes.

#include "decoration/world/DecoGraphic.h"
#include "decoration/world/DecoWorldCamera.h"
#include "decoration/world/DecoWorldTouch.h"

class PinchMapComponent;

class DecoWorldGraphic : public DecoGraphic {
 public:
  explicit DecoWorldGraphic(DecoWorld& world) : world_(world), camera_(world), touch_(world) {}

  PinchMapComponent* PinchMap() const;
  DecoWorldCamera& Camera() { return camera_; }
  Vec3 FindAreaBaseAnchor(int areaId) const;

  void Show(bool fromLogin, bool focusToSuggestNode);
  void Hide();
  // Out of sight but alive, while a chapter uses the screen.
  void HideByPosition();
  void ShowByPosition();
  void RefreshAreaStatus();
  void ShowComingSoon();
  void Update();

 protected:
  std::string TemplatePath() const override;
  void OnLoad() override;
  void OnUnload() override;

 private:
  void Park(const Vec3& position, bool isPaused);

  DecoWorld& world_;
  DecoWorldCamera camera_;
  DecoWorldTouch touch_;
  Ref<Node> content_, comingSoon_;
};
