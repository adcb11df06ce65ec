/*
 * Builds the root canvas with its layers, makes windows on it and turns positions between pixels
 * and layout units. Controllers have to be registered first: CreateWindow picks a template, finds
 * the type by name and adds it to a new node under windows_, which InitImmediately must have made.
 * Local positions are counted from the middle of the canvas.
 */
#include "ui/UIRoot.h"

#include <cmath>

#include "engine/draw/Screen.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIWindow.h"
#include "ui/WindowShades.h"

namespace {

constexpr int kSignOrder = 1000;   // above all that stands on the map
constexpr float kPadScale = 0.8f;  // of popups on screens of a tablet's shape

std::map<std::string, const ComponentType*, std::less<>>& Controllers() {
  // Made at the first call, so a registration during static initialisation already finds it.
  static std::map<std::string, const ComponentType*, std::less<>> controllers;
  return controllers;
}

// A window lies with the other templates, or among those that the start needs.
std::shared_ptr<NodeTemplate> LoadWindow(std::string_view path) {
  for (auto* folder : {"", "Loading/"})
    if (auto file = std::string(folder).append(path); HasAsset<NodeTemplate>(file))
      return LoadAsset<NodeTemplate>(file);
  return nullptr;
}

std::shared_ptr<NodeTemplate> ChooseTemplate(std::string_view path) {
  const auto size = Screen::Size();
  const float ratio = std::max(size.x, size.y) / std::min(size.x, size.y);
  // The board keeps its plain template at a ratio of 1.6, as on 1280 x 800, even where other
  // windows take their _Pad one.
  const bool plainBoard = path == "Merge/MergeMain" && std::abs(ratio - 1.6f) <= 0.001f;
  if (CommonUtils::IsLE_16_10() && !plainBoard)
    if (auto pad = LoadWindow(std::string(path) + "_Pad")) return pad;
  return LoadWindow(path);
}

// What fills the screen gets the more room inside, so that it still does.
void ShrinkForPad(Node& window) {
  window.SetLocalScale(kPadScale);
  const auto& layout = window.GetLayout();
  // (1 / 0.8 - 1) / 2 is 0.125 on each side: the anchors then span 1.25 of the parent, which at
  // scale 0.8 is the full size again.
  constexpr float kSpare = (1 / kPadScale - 1) / 2;
  if (layout.anchorMin == Vec2(0, 0) && layout.anchorMax == Vec2(1, 1))
    window.SetAnchors({-kSpare, -kSpare}, {1 + kSpare, 1 + kSpare});
}

std::string ControllerName(std::string_view path, std::string_view controller) {
  // "Shop/UIBag" gives "UIBagController". Without a slash rfind returns npos, and npos + 1 is 0,
  // so the whole path is taken.
  return controller.empty() ? std::string(path.substr(path.rfind('/') + 1)) + "Controller" : std::string(controller);
}

Node* AddLayer(Node* parent, std::string name, int order) {
  auto* layer = Node::Create(std::move(name), parent);
  layer->Stretch();
  layer->Add<Canvas>()->SetOrder(order);
  return layer;
}

}  // namespace

void UIWindows::Register(std::string_view controller, const ComponentType& type) {
  // Keeps the address, so the type must outlive the map. The same name again replaces the earlier
  // entry.
  Controllers().insert_or_assign(std::string(controller), &type);
}

const ComponentType* UIWindows::Find(std::string_view controller) {
  auto found = Controllers().find(controller);
  return found == Controllers().end() ? nullptr : found->second;
}

Task<> UIRoot::Preload(std::string_view path) {
  ChooseTemplate(path);
  co_await NextFrame();
}

void UIRoot::InitImmediately() {
  GetNode()->SetName("Canvas");
  GetNode()->Add<Canvas>();
  windows_ = Node::Create("Windows", GetNode());
  windows_->Stretch();
  Node::Create("Shades", GetNode())->Add<WindowShades>();
  effects_ = AddLayer(GetNode(), "EffectRoot", kEffectOrder);
  guide_ = AddLayer(GetNode(), "GuideRoot", kGuideOrder);
  blackMask_ = AddLayer(GetNode(), "BlackMask", kBlackMaskOrder);
  blackMask_->Add<CanvasGroup>();
  blackMask_->Add<Image>()->color = {0, 0, 0, 1};
  blackMask_->SetActive(false);
  world_ = Node::Create("WorldUI");
  world_->KeepAcrossScenes();
  auto* signs = world_->Add<Canvas>();
  signs->inWorld = true;
  signs->order = kSignOrder;
  world_->Add<CanvasGroup>();
}

bool UIRoot::CanCreate(std::string_view path, std::string_view controller) const {
  return UIWindows::Find(ControllerName(path, controller)) &&
         (HasAsset<NodeTemplate>(path) || HasAsset<NodeTemplate>("Loading/" + std::string(path)));
}

UIWindow* UIRoot::CreateWindow(std::string_view path, std::string_view controller) {
  const auto name = ControllerName(path, controller);
  auto prefab = ChooseTemplate(path);
  if (!prefab) {
    Log::Error("UIRoot.CreateWindow, cannot find window resource : {0}", path);
    return nullptr;
  }
  auto* type = UIWindows::Find(name);
  if (!type) {
    Log::Error("Cant find UIWindow: {0}, check the name or !!!  REMOVE any OUTTER NAMESPACE !!!", name);
    return nullptr;
  }
  // Made only after both lookups have succeeded, so a failure leaves no empty node under windows_.
  auto* node = prefab->Create(windows_.get());
  // The cast isn't checked: whatever is registered has to derive from UIWindow.
  auto* window = static_cast<UIWindow*>(node->Add(*type));
  if (CommonUtils::IsLE_16_10() && path.find("UIPopup") != path.npos) ShrinkForPad(*node);
  return window;
}

// --- Points on the screen ---

void UIRoot::SwitchCanvasScaler(ECanvasScaler scaler) {
  Screen::SetReference(scaler == S1334_750 ? Vec2(750, 1334) : Vec2(Screen::kWidth, Screen::kHeight));
}

Vec2 UIRoot::GetScreenCanvasScale() const {
  const auto pixels = Screen::Size(), units = GetNode()->Size();
  return {pixels.x / units.x, pixels.y / units.y};
}

Vec2 UIRoot::ScreenToLocal(Vec2 screen) const {
  const auto scale = GetScreenCanvasScale(), size = GetNode()->Size();
  // Pixels start at a corner, local points in the middle: on a canvas of 750 x 1334 units pixel
  // (0, 0) becomes (-375, -667).
  return {screen.x / scale.x - size.x / 2, screen.y / scale.y - size.y / 2};
}

bool UIRoot::IsPointInArea(Vec2 screen, const Node* area) const {
  const auto point = GetNode()->ToWorld(ScreenToLocal(screen));
  const auto corners = area->WorldCorners();
  return Rect::Between(corners[0], corners[2]).Contains(point);
}

bool UIRoot::FitUIPos(Node* ui, Margins margins) const {
  if (!ui) return false;
  auto at = GetNode()->ToLocal(ui->Position());
  // The farthest the node's centre may go from the middle: 300 for a node 150 wide on a canvas of
  // 750. With a right margin of 20, x = 350 comes back to 280. The x scale serves both axes.
  const auto room = (GetNode()->Size() - ui->Size() * std::abs(ui->LocalScale().x)) / 2;
  bool reached = false;
  // Each side holds back what lies on its half of the screen.
  auto hold = [&](float& place, float high, float low) {
    if (place > 0 ? place < high : place > -low) return;
    place = place > 0 ? high : -low;
    reached = true;
  };
  hold(at.x, room.x - margins.right, room.x - margins.left);
  hold(at.y, room.y - margins.top, room.y - margins.bottom);
  ui->SetPosition(GetNode()->ToWorld(at));
  return reached;
}

bool UIRoot::FitUIPos(Node* ui, const Node* safeArea) const {
  if (!ui || !safeArea) return FitUIPos(ui, Margins());
  const auto at = GetNode()->ToLocal(safeArea->Position());
  const float width = std::abs(safeArea->Size().x - GetNode()->Size().x);
  const float height = std::abs(safeArea->Size().y - GetNode()->Size().y);
  Margins margins;
  // Up to one unit of difference counts as none. An area 700 wide, centred at x = 10 on a canvas
  // of 750, leaves 50: 10 + 25 = 35 on the left and 25 - 10 = 15 on the right.
  if (width > 1) {
    margins.left = at.x + width / 2;
    margins.right = width / 2 - at.x;
  }
  if (height > 1) {
    margins.top = height / 2 - at.y;
    margins.bottom = at.y + height / 2;
  }
  return FitUIPos(ui, margins);
}

// --- BubbleLabelInfo ---

BubbleLabelInfo::BubbleLabelInfo(const Node* ui, const Node* rootArea) {
  const auto at = rootArea->ToLocal(ui->Position());
  const auto half = rootArea->Size() / 2;
  // A point on an axis belongs to the lower right.
  area = RightBottom;
  if (at.x < 0 && at.y < 0) area = LeftBottom;
  if (at.x < 0 && at.y > 0) area = LeftTop;
  if (at.x > 0 && at.y > 0) area = RightTop;
  const float x = area == LeftTop || area == LeftBottom ? -1.0f : 1.0f,
              y = area == LeftTop || area == RightTop ? 1.0f : -1.0f;
  CornerPos = {half.x * x, half.y * y};
  const auto away = at - CornerPos;
  const float distance = away.Length(), ratio = distance / (distance + L);
  const Vec2 inside{half.x - std::abs(at.x), half.y - std::abs(at.y)};
  // For a point inside the area this is a step of length L, leading on from the corner through the
  // point. With the point 120 and 160 away from the upper right corner, distance is 200, ratio 0.5
  // and LabelPos (-120, -160).
  if (ratio > 0) LabelPos = {-x * (inside.x / ratio - inside.x), -y * (inside.y / ratio - inside.y)};
  DragOrgPos = {-x * L, -y * L};
  // The angle between the vertical and the line from the corner, in degrees: 160 / 200 gives 36.9.
  // Rounding may push the cosine past 1, which acos can't take, hence the clamp.
  const float turn = std::acos(std::clamp(distance > 1e-5f ? -y * away.y / distance : 0.0f, -1.0f, 1.0f)) * 57.29578f;
  // Angle counts counterclockwise from straight down to the direction from corner to point, so
  // 36.9 becomes 323.1 at the upper right.
  switch (area) {
    case LeftTop:
      Angle = turn;
      Angle45 = -45;
      break;
    case RightTop:
      Angle = 360 - turn;
      Angle45 = 45;
      break;
    case LeftBottom:
      Angle = 180 - turn;
      Angle45 = -135;
      break;
    case RightBottom:
      Angle = 180 + turn;
      Angle45 = 135;
      break;
  }
}
