#pragma once
// DecoWorldCamera knows where the camera goes to show a building point or an area, how near and how fast.
//   co_await world.Camera().FocusNode(node);
// A move begins at once. Its signal always comes: on arrival, when another move takes over, or at once when there is
// nothing to look at. In 0 seconds it jumps. A scale is the camera's size as a part of its usual one; smaller is
// nearer.

#include "engine/core/Math.h"
#include "engine/core/Task.h"

class DecoNode;
class DecoWorld;

class DecoWorldCamera : public Object {
 public:
  explicit DecoWorldCamera(DecoWorld& world) : world_(world) {}

  Signal Focus(Vec2 position, float scale, float seconds);
  Signal FocusDefaultCameraSize();  // back to the scale before the last move
  float Scale() const;

  // --- Building points ---
  Signal LookAtSuggestNode(float seconds);  // in a finished world a jump leads to its best view
  // From a point that cost rare coins, the camera doesn't leave the area.
  Signal LookAtSuggestNodeCurrentCameraSize(float seconds, const DecoNode* from);
  Signal LookAtSuggestNodeBySpeed(const DecoNode& node, float scale, float speed = 10);  // jumps when it is far
  Signal FocusNode(const DecoNode& node);  // near enough to choose a design
  Signal FocusNodeList(const std::vector<DecoNode*>& nodes, float scale);

  // --- Areas ---
  Signal FocusAreaOut(int areaId, float seconds);
  Signal FocusAreaIn(int areaId, float seconds);
  Signal FocusArea(int areaId, float seconds = 1);  // the whole of it
  Signal FocusOnFestivalView(int areaId, const Node* target = nullptr);
  void ExistFestivalViewMode(const std::vector<int>& itemIds);
  Signal PlayAreaFinishCameraAnimation(int areaId) { return FocusAreaOut(areaId, 2); }
  Task<> PlayAreaUnlockCameraAnimation(int areaId);
  bool TryWorldIntroduceCameraAnimation();

 private:
  Signal Focus(const Node* target, float scale, float seconds);
  const Node* AreaAnchor(int areaId, std::string_view name) const;
  float UsualScale() const;
  float PreviewScale(int areaId) const;
  Task<> Introduce(int areaId);

  DecoWorld& world_;
};
