/*
 * Turns a building point or an area into a position and a scale and hands both to the world's
 * PinchMapComponent, which does the moving. The place is a node of the scene, and the private
 * Focus passes its position on to the public one. Where the map, the point or its place is
 * missing, the result is a signal that is already complete, so a caller can await a move without
 * asking first whether there is anything to see. No move is kept here; the map holds the state of
 * the flight.
 */
#include "decoration/world/DecoWorldCamera.h"

#include "app/audio/AudioManager.h"
#include "decoration/DecoWorld.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/world/PinchMapComponent.h"
#include "framework/helpers/CommonUtils.h"

namespace {

constexpr float kFarthestGlide = 50;                        // world units
constexpr float kShortestGlide = 0.02f, kLongestGlide = 2;  // seconds; a move without a way may still zoom

// Completed before it is handed out, so an await on it doesn't wait for a move that nobody
// started.
Signal Arrived() {
  Signal arrived;
  arrived.Complete();
  return arrived;
}

// Null for no node, which the Focus that takes a Node then answers with Arrived. The callers can
// therefore pass a missing point straight through.
const Node* PlaceOf(const DecoNode* node) { return node ? node->GetGraphic().CameraTipTransform() : nullptr; }

}  // namespace

Signal DecoWorldCamera::Focus(Vec2 position, float scale, float seconds) {
  auto* map = world_.PinchMap();
  if (!map) return Arrived();
  // The jump shows the place within this call. The FocusPosition after it is still needed for its
  // signal, which on a running map comes with the next update.
  if (seconds <= 0) map->FocusTargetPosition(position, scale);
  return map->FocusPosition(position, scale, seconds);
}

Signal DecoWorldCamera::FocusDefaultCameraSize() {
  auto* map = world_.PinchMap();
  return map ? map->FocusDefaultCameraSize() : Arrived();
}

float DecoWorldCamera::Scale() const { return world_.PinchMap() ? world_.PinchMap()->CurrentCameraScale() : 1; }

// --- Building points ---

Signal DecoWorldCamera::LookAtSuggestNode(float seconds) {
  // A point to suggest wins, however long the move takes. Without one, a timed move stays where it
  // is, and only a jump goes on to FinishPosition. If the map has no such node, the camera stays
  // too.
  if (auto* node = world_.GetSuggestNode()) return Focus(PlaceOf(node), UsualScale(), seconds);
  if (seconds > 0 || !world_.PinchMap()) return Arrived();
  return Focus(world_.PinchMap()->Find("FinishPosition").get(), UsualScale(), 0);
}

Signal DecoWorldCamera::LookAtSuggestNodeCurrentCameraSize(float seconds, const DecoNode* from) {
  auto* node = world_.GetSuggestNode();
  // Staying counts as arrival. Without a suggested point the test is skipped, and the null place
  // leads to the same result in Focus.
  if (node && from && from->CanPassTest() && &from->Area() != &node->Area()) return Arrived();
  return Focus(PlaceOf(node), Scale(), seconds);
}

// The time follows from the way: at speed 10, 5 units take 0.5 seconds, 30 units would take 3 but
// are cut to 2, and 60 units are beyond kFarthestGlide and become a jump. The speed divides the
// distance, so it must be above zero.
Signal DecoWorldCamera::LookAtSuggestNodeBySpeed(const DecoNode& node, float scale, float speed) {
  auto* map = world_.PinchMap();
  auto* place = PlaceOf(&node);
  if (!map || !place) return Arrived();
  // Measured to where the camera can really stop. Near the edge of the map the place itself may
  // lie further off than the camera will travel.
  const Vec2 target = map->BoundaryPosition(place->Position(), scale);
  const float distance = (target - map->CameraPosition()).Length();
  if (distance > kFarthestGlide) return Focus(target, scale, 0);
  return Focus(target, scale, std::clamp(distance / speed, kShortestGlide, kLongestGlide));
}

// The point's own scale counts when it is above zero; otherwise the global one for the same shape
// of screen is taken, or 1 if that isn't configured.
Signal DecoWorldCamera::FocusNode(const DecoNode& node) {
  const bool isPad = CommonUtils::IsLE_16_10();
  const float own = isPad ? node.Config().CameraFocusPad : node.Config().CameraFocus;
  const float usual = DecorationConfigManager::Instance().GetGlobalConfigNumber(
      isPad ? "deco_camera_focus_default_pad" : "deco_camera_focus_default", 1);
  return Focus(PlaceOf(&node), own > 0 ? own : usual, 1);
}

// Aims at the average of the places. Points without a place, null ones included, are left out of
// both sum and count, so they don't pull the middle towards zero; with none left, the camera
// stays.
Signal DecoWorldCamera::FocusNodeList(const std::vector<DecoNode*>& nodes, float scale) {
  Vec2 sum;
  float count = 0;
  for (auto* node : nodes)
    if (auto* place = PlaceOf(node)) {
      sum += place->Position();
      ++count;
    }
  return count > 0 ? Focus(sum / count, scale, 1) : Arrived();
}

// --- Areas ---

Signal DecoWorldCamera::FocusAreaOut(int areaId, float seconds) {
  return Focus(AreaAnchor(areaId, "CameraOut"), UsualScale(), seconds);
}

Signal DecoWorldCamera::FocusAreaIn(int areaId, float seconds) {
  return Focus(AreaAnchor(areaId, "CameraIn"), UsualScale(), seconds);
}

Signal DecoWorldCamera::FocusArea(int areaId, float seconds) {
  return Focus(AreaAnchor(areaId, "CameraPreview"), PreviewScale(areaId), seconds);
}

// A given target is shown at the area's preview scale; without one the area's own CameraPreview
// anchor serves. Both take half a second.
Signal DecoWorldCamera::FocusOnFestivalView(int areaId, const Node* target) {
  return target ? Focus(target, PreviewScale(areaId), 0.5f) : FocusArea(areaId, 0.5f);
}

void DecoWorldCamera::ExistFestivalViewMode(const std::vector<int>& itemIds) {
  // Ids that the library doesn't know are skipped, so the list may hold items of other worlds.
  for (int itemId : itemIds)
    if (auto* item = world_.Library().ItemLib.Find(itemId)) item->OwnerNode().GetGraphic().EndPreview(true);
}

// The mask goes only after the move has ended. The signal comes as well when another move takes
// over, so the area still loses its mask then. The area is looked up after the wait, not held
// across it.
Task<> DecoWorldCamera::PlayAreaUnlockCameraAnimation(int areaId) {
  co_await FocusAreaIn(areaId, 1.5f);
  if (auto* area = world_.FindArea(areaId)) {
    area->RemoveMask();
    AudioManager::Instance().PlaySound("sfx_ui_area_unlock");
  }
}

// True means that the introduction was started, not that it is over. It needs the first world and
// at least one area, since the front of the list is shown.
bool DecoWorldCamera::TryWorldIntroduceCameraAnimation() {
  if (world_.Id() != DecoWorld::kFirst || world_.AreaList().empty()) return false;
  Tasks::Start(this, Introduce(world_.AreaList().front()->Id()));
  return true;
}

Signal DecoWorldCamera::Focus(const Node* target, float scale, float seconds) {
  return target ? Focus(Vec2(target->Position()), scale, seconds) : Arrived();
}

float DecoWorldCamera::UsualScale() const { return world_.PinchMap() ? world_.PinchMap()->UsualScale() : 1; }

const Node* DecoWorldCamera::AreaAnchor(int areaId, std::string_view name) const {
  auto* area = world_.Library().AreaLib.Find(areaId);
  return area ? area->GetGraphic().Anchor(name) : nullptr;
}

// An unknown area, or one whose configured scale isn't above zero, is shown at 1.
float DecoWorldCamera::PreviewScale(int areaId) const {
  auto* area = world_.Library().AreaLib.Find(areaId);
  return area && area->Config().PreviewScale > 0 ? area->Config().PreviewScale : 1;
}

Task<> DecoWorldCamera::Introduce(int areaId) {
  // A local of the coroutine, so it lasts through both waits and goes when the coroutine ends.
  const InputBlock block;
  co_await FocusAreaOut(areaId, 0);
  co_await FocusAreaOut(areaId, 1.8f);
}
