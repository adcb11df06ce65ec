#pragma once
// AreaScenery is the ground of an area and what always grows on it. It is loaded while the camera is near. In a
// neglected area it looks dry and dull, and with every building it comes nearer to its own colours.

#include "engine/Component.h"
#include "engine/Tween.h"

class AreaScenery : public Component {
 public:
  std::string path;   // of its template
  std::string atlas;  // that it alone uses
  FIELDS(AreaScenery, path, atlas)

  void Load();
  void LoadSoon();  // over some frames
  void Unload();
  bool IsLoaded() const { return static_cast<bool>(scenery_); }

  void Wake(float part, bool anim);  // from 0, all neglected, to 1

 private:
  Task<> LoadWhenPrepared();
  void ShowColors(float awake);

  Ref<Node> scenery_;
  TaskHandle loading_;
  Tween waking_;
  float awake_ = 0;
};
