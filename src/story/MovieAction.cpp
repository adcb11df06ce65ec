/*
 * Carries out one row of a movie. The constructor reads the row, finds the object it controls and
 * makes the changes that hold from the beginning; Update counts the time and calls Start once, at
 * the row's TimeLine; Exit takes back link and windows. Without an object, posing, moving and
 * zooming do nothing, while rewards, previews and films don't need one.
 */
#include "story/MovieAction.h"

#include "decoration/DecoManager.h"
#include "decoration/world/DecoSceneRoot.h"
#include "decoration/world/PinchMapComponent.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "framework/events/EventDispatcher.h"
#include "framework/text/StringExtension.h"
#include "merge/MergeManager.h"
#include "net/GameBIManager.h"
#include "story/CGVideoManager.h"
#include "story/NpcManager.h"
#include "ui/UIManager.h"

using StringExtension::IsEmptyString;
using StringExtension::ReadReal;
using StringExtension::ToInt;

namespace {

constexpr float kUsualCameraSize = 14;

PinchMapComponent* Map() {
  auto* world = DecoManager::Instance().CurrentWorld();
  return world ? world->PinchMap() : nullptr;
}

Ref<Node> FindOnMap(std::string_view path) { return Map() ? Map()->Find(path) : nullptr; }

}  // namespace

MovieAction::MovieAction(const Global::StoryMovie& row, Callback<void()> onRewardLanded)
    : row_(&row), onRewardLanded_(std::move(onRewardLanded)) {
  // The order counts: ReadNumbers may throw and so runs before anything in the scene is changed,
  // and Link needs object_.
  ReadNumbers();
  object_ = FindObject();
  Link();
  // A missing second number counts as 0: {1} passes false and true, {2, 1} passes true and false.
  if (ChangesWindows())
    UIManager::Instance().SetCanvasGroupAlpha(row.UiLogic[0] == Show, row.UiLogic.size() < 2 || row.UiLogic[1] == 0);
  if (const auto npc = object_ ? object_->Get<Villager>() : nullptr; npc && row.PauseNpcStatus) npc->SetPause(true);
}

void MovieAction::Update(float seconds) {
  time_ += seconds;
  // The flag is touched only once the time has come, so Start runs a single time. A long frame
  // loses nothing: with a TimeLine of 2 and a MovieTime of 0.5, a step from 1.9 to 3 still starts
  // the row, and IsStop is true right after.
  if (time_ >= row_->TimeLine && !std::exchange(isStarted_, true)) Start();
}

void MovieAction::Exit() {
  move_.Kill(true);
  // The reverse of the constructor: a row that hid the windows shows them again, and one that
  // showed them hides them.
  if (ChangesWindows() && row_->RestoreUI) UIManager::Instance().SetCanvasGroupAlpha(row_->UiLogic[0] == Hide, true);
  // parentBefore_ is set only if Link has really moved the object.
  if (object_ && parentBefore_) object_->SetParent(parentBefore_.get(), Node::KeepWorld);
  if (row_->RecoverNpcStatus) NpcManager::Instance().SetPause(NpcType::Chief, false);
}

void MovieAction::ReadNumbers() {
  using enum StoryActionType;
  const auto type = row_->ActionType;
  if (type < None || type > PlayVideo) throw std::invalid_argument("there is no such action");
  // The other types read their parameter themselves when they start.
  if (type != StoryActionType::Move && type != AddReward) return;
  for (std::string_view rest = row_->ActionParam; !IsEmptyString(rest);) {
    // The last number has no comma after it, so the end of the text takes its place. "1.5,2,3"
    // gives three numbers, and a comma at the very end is accepted.
    const auto comma = std::min(rest.find(','), rest.size());
    const auto number = ReadReal(rest.substr(0, comma));
    if (!number) throw std::invalid_argument("its parameter is no list of numbers");
    numbers_.push_back(static_cast<float>(*number));
    rest.remove_prefix(std::min(comma + 1, rest.size()));
  }
  // AddReward reads the second number without a further test and relies on this one.
  if (type == AddReward && numbers_.size() < 2) throw std::invalid_argument("its reward has no count");
}

Ref<Node> MovieAction::FindObject() const {
  if (row_->ControlType == SceneCamera) return DecoSceneRoot::Instance().mSceneCamera->GetNode();
  if (row_->ControlType == Chief || row_->ControlType == StreetCar) {
    const auto npc = NpcManager::Instance().GetNpc(row_->ControlType == Chief ? NpcType::Chief : NpcType::StreetCar);
    return npc ? npc->GetNode() : nullptr;
  }
  if (row_->ControlType != MapObject) return nullptr;
  const auto found = FindOnMap(row_->ControlNames);
  // A wrong path is only logged; the row still runs and lasts its time.
  if (!found) Log::Error("Obj is Null {0}\t{1}", row_->Id, row_->ControlNames);
  return found;
}

void MovieAction::Link() {
  const auto holder = object_ && !IsEmptyString(row_->LinkPath) ? FindOnMap(row_->LinkPath) : nullptr;
  // An object can't hang below its own descendant. In this case, and when it already has the right
  // parent, parentBefore_ stays empty and Exit leaves the object where it is.
  if (!holder || holder->IsBelow(object_.get()) || object_->Parent() == holder) return;
  parentBefore_ = object_->Parent();
  object_->SetParent(holder.get(), Node::KeepWorld);
}

bool MovieAction::ChangesWindows() const {
  // Other values, like an empty list, leave the windows alone.
  return !row_->UiLogic.empty() && (row_->UiLogic[0] == Hide || row_->UiLogic[0] == Show);
}

void MovieAction::Start() {
  using Type = StoryActionType;
  switch (row_->ActionType) {
    case Type::PlayAnimation:
    case Type::Show: return Pose();
    case Type::Move: return Move();
    case Type::Preview: return Preview(true);
    case Type::EndPreview: return Preview(false);
    case Type::AddReward: return AddReward();
    case Type::ShowBubble: return (void)EventDispatcher::Instance().DispatchEventImmediately(EventEnum::HIDE_NODE_BUY);
    case Type::CameraScale: return Zoom();
    case Type::SetActive: return object_ ? object_->SetActive(ToInt(row_->ActionParam) == 1) : void();
    // The player can't skip this film. The row doesn't wait for its end either: it lasts for its
    // own MovieTime.
    case Type::PlayVideo: return CGVideoManager::Instance().TryStartCG({}, {}, row_->ActionParam, false);
    case Type::None:
    case Type::AddTask: return;
  }
}

void MovieAction::Pose() const {
  if (!object_) return;
  object_->SetActive(true);
  // A place or a turn without exactly three numbers leaves the object as it stands.
  if (row_->Position.size() == 3) object_->SetLocalPosition(PointOf(row_->Position));
  if (row_->Rotation.size() == 3) object_->SetLocalRotation(Quat::FromEuler(PointOf(row_->Rotation)));
  if (IsEmptyString(row_->AnimationName)) return;
  // Only PlayAnimation keeps a fade time in its parameter. Move comes through here too, and there
  // the text holds the goal.
  const double fade = row_->ActionType == StoryActionType::PlayAnimation ? ReadReal(row_->ActionParam).value_or(0) : 0;
  if (auto animator = object_->Get<Animator>()) animator->CrossFade(row_->AnimationName, static_cast<float>(fade));
  if (auto figure = object_->GetBelow<Skeleton>()) figure->Set(row_->AnimationName, row_->IsLoop);
}

void MovieAction::Move() {
  Pose();
  if (!object_ || numbers_.empty()) return;
  const auto goal = PointOf(numbers_);
  move_ = MoveToWorld(object_.get(), goal, row_->MovieTime);
  // A number outside the known curves leaves the tween with its default.
  if (row_->EaseType > 0 && row_->EaseType <= static_cast<int>(Ease::InOutFlash)) move_.SetEase(Ease(row_->EaseType));
  if (row_->ControlType == SceneCamera && Map()) Map()->UpdateTargetPosition(goal);
}

void MovieAction::Zoom() const {
  if (!object_) return;
  const auto camera = DecoSceneRoot::Instance().mSceneCamera;
  // A parameter that is no number gives the usual size of 14.
  const auto size = static_cast<float>(ReadReal(row_->ActionParam).value_or(kUsualCameraSize));
  TweenFloat(camera.get(), camera->halfHeight, size, row_->MovieTime, [camera](float now) {
    camera->halfHeight = now;
    // From further away it would see past the edge of the map.
    if (auto* map = Map()) map->FocusTargetPosition(map->CameraPosition(), map->CurrentCameraScale());
  });
}

void MovieAction::Preview(bool isBeginning) const {
  auto* node = DecoManager::Instance().FindNode(ToInt(row_->ActionParam));
  if (!node) return;
  auto& graphic = node->GetGraphic();
  if (!isBeginning) return graphic.EndPreview(false);
  // The preview shows the first design of the node; a node without designs shows nothing.
  if (auto& designs = node->Config().ItemList; !designs.empty())
    Tasks::Start(&graphic, graphic.PreviewItem(designs[0], /*playShowAnim=*/true, /*playHideAnim=*/false));
}

void MovieAction::AddReward() const {
  // Ids are too long for the numbers of a place.
  const std::string_view param = row_->ActionParam;
  // The id is cut from the text again because a float is exact for whole numbers only up to
  // 16777216. "100004,3" gives the id 100004 and the count 3.
  const int id = ToInt(param.substr(0, param.find(','))), count = static_cast<int>(numbers_[1]);
  FlyGameObjectManager::Instance().FlyObject(std::vector<ResData>{{id, count}}, onRewardLanded_);
  GameBIManager::Instance().SendMergeEvent({.itemAId = id, .itemALevel = count, .isChange = true});
  auto& boards = MergeManager::Instance();
  boards.AddRewardItem(*boards.GetEmptyItem(id, MergeItemStatus::open), MergeBoardEnum::Main, count, true);
  // Sent after the reward has been added, so that those who listen find it there.
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
}
