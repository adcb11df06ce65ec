#pragma once
// AreaScenery is the ground of an area and what always grows on it. It is loaded while the camera is near. In a
// neglected area it looks dry and dull, and with every building it comes nearer to its own colours.

#include "engine/animation/Tween.h"
#include "engine/draw/SpriteRenderer.h"

class DecoArea;

class AreaScenery : public Component {
 public:
  std::string path;   // of its template
  std::string atlas;  // that it alone uses
  FIELDS(AreaScenery, path, atlas)

  static Ref<AreaScenery> Of(const DecoArea* area);  // none while the area is not loaded

  void Load();
  void LoadSoon();  // over some frames
  void Unload();
  bool IsLoaded() const { return static_cast<bool>(scenery_); }

  void Wake(float part, bool anim);  // from 0, all neglected, to 1
  Color Shade() const;
  Ref<AreaScenery> leftNeighbour;

 private:
  Task<> LoadWhenPrepared();
  void ShowColors(float awake);

  Ref<Node> scenery_;
  TaskHandle loading_;
  Tween waking_;
  float awake_ = 0;
};

// Its left edge takes on the shade of the area there, so that no line runs between a garden that blooms and a dry one.
class AreaGround : public SpriteRenderer {
 public:
  void Draw(Painter& painter) override;
};
