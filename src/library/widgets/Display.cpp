/*
 * Implements small components that work independently of each other, mostly by comparing or
 * correcting something in every frame. Several note a value at the start, such as a scale, an
 * order or a position, and derive each later value from it, so that nothing adds up over the
 * frames. UIReuseable's objects are tied together by the one CellPool through which they pass
 * their cells.
 */
#include "library/widgets/Display.h"

#include "engine/draw/Particles.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Input.h"
#include "engine/ui/Canvas.h"
#include "framework/Singleton.h"
#include "ui/KeepScaleAndPosition.h"

namespace {

bool IsOnScreen(const Node* node) {
  const auto rect = node->LocalRect();
  // A mirrored node swaps its corners on the screen, hence the minimum and maximum below. A
  // rectangle that just touches the edge counts as on it.
  const auto a = Input::PositionOf(node, rect.Min()), b = Input::PositionOf(node, rect.Max());
  return std::max(a.x, b.x) >= 0 && std::max(a.y, b.y) >= 0 && std::min(a.x, b.x) <= Screen::Size().x &&
         std::min(a.y, b.y) <= Screen::Size().y;
}

struct CellPool : Singleton<CellPool> {
  std::vector<Ref<Node>> cells;
};

}  // namespace

// --- Scale ---

void KeepScale::LateUpdate() {
  // Starts from the noted scale, not the current one, or the correction would multiply with each
  // frame.
  if (const auto undoing = ParentScale::Undoing(*GetNode())) GetNode()->SetLocalScale(scale_ * *undoing);
}

// --- UIRenderVisible ---

void UIRenderVisible::ForceActive() {
  // A further call counts five seconds from then; it doesn't add to the time left.
  forcedUntil_ = Clock::Time() + 5;
  if (firstChild) firstChild->SetActive(true);
}

void UIRenderVisible::Start() {
  if (!firstChild) firstChild = Find("RenderNode");
}

void UIRenderVisible::Update() {
  if (framesToWait_ > 0)
    --framesToWait_;
  else if (firstChild)
    firstChild->SetActive(Clock::Time() < forcedUntil_ || IsOnScreen(GetNode()));
}

// --- UIReuseable ---

void UIReuseable::Init(Ref<Node> childTemplate, Rect availableRect, Callback<void(Ref<Node>)> initChildCallback) {
  template_ = childTemplate;
  area_ = availableRect;
  onCell_ = std::move(initChildCallback);
  cell_ = nullptr;
}

Ref<Node> UIReuseable::GetReusedCell(Ref<Node> childTemplate, Ref<Node> parent) {
  auto& pool = CellPool::Instance().cells;
  // Drops the cells whose node has been destroyed meanwhile.
  std::erase(pool, nullptr);
  if (pool.empty()) pool.emplace_back(childTemplate->Clone(parent.get()));
  const auto cell = pool.back();
  pool.pop_back();
  // A pooled cell still has the parent, size and place of its last use. Its contents are for the
  // caller to fill.
  cell->SetParent(parent.get());
  cell->SetActive(true);
  cell->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  cell->SetSize(parent->Size());
  cell->SetLocalPosition({});
  return cell;
}

void UIReuseable::ClearPool() { CellPool::Instance().cells.clear(); }

void UIReuseable::FixedUpdate() {
  // Once the delay has run out, the first condition fails and every step goes on to the check.
  if (delay_ > 0 && (delay_ -= Clock::FixedDelta) > 0) return;
  const bool inside = area_.Contains(GetNode()->Position());
  if (inside && !cell_)
    onCell_(cell_ = GetReusedCell(template_, GetNode()));
  else if (!inside && cell_)
    CellPool::Instance().cells.push_back(std::exchange(cell_, {}));
}

// --- CircleText ---

void CircleText::PutAroundCircle(float baseDegree) {
  const auto whole = Get<Text>();
  // The whole text remains the source of letters and style, and only its copies are to be seen.
  whole->shade.a = 0;
  auto arc = Find("Letters");
  if (!arc) arc = Node::Create("Letters", GetNode());
  const auto letters = whole->Letters();
  std::size_t shown = 0;
  for (auto& letter : letters) {
    if (letter.empty()) continue;
    if (shown == arc->Children().size()) Node::Create("Letter", arc.get())->Add<Text>();
    auto* node = arc->Children()[shown++];
    const auto text = node->Get<Text>();
    // Has to come before the lines below, which replace some of the copied fields.
    CopyFields(GetSchema<Text>(), text.get(), whole.get());
    text->text = letter;
    text->align = Text::Center;
    text->verticalAlign = Text::Middle;
    text->wrap = text->fit = text->touchable = false;
    const auto turn = Quat::FromEuler({0, 0, baseDegree});
    node->SetLocalRotation(turn);
    node->SetLocalPosition(turn * Vec3(0, radius));
    // Six letters over 180 degrees stand at 90, 60, 30, 0, -30 and -60: the last is one step short
    // of the full arc.
    baseDegree -= totalDegree / static_cast<float>(letters.size());
  }
  // Letters left over from a longer text are hidden and kept for later.
  for (std::size_t i = 0; i < arc->Children().size(); ++i) arc->Children()[i]->SetActive(i < shown);
}

// --- ParticalOrderInLayer ---

void ParticalOrderInLayer::Awake() {
  // The orders are noted once, before LateUpdate overwrites them with the sum.
  for (auto* graphic : GetNode()->AllBelow<Graphic>())
    if (dynamic_cast<Particles*>(graphic) || dynamic_cast<SpriteRenderer*>(graphic))
      orders_.emplace_back(graphic, graphic->order);
}

void ParticalOrderInLayer::LateUpdate() {
  const auto canvas = GetNode()->GetInParents<Canvas>();
  for (auto& [graphic, order] : orders_)
    if (canvas && graphic) graphic->order = canvas->Order() + order;
}

// --- AnimCurvePlayer ---

void AnimCurvePlayer::Start() {
  start_ = GetNode()->Position();
  for (const auto key : TimeAnimationCurve) curve_.keys.push_back({key.x, {key.y}, Ease::Linear});
}

void AnimCurvePlayer::Update() {
  constexpr float kNear = 0.05f;  // world units that aren't worth a way
  seconds_ = isPlay ? seconds_ + Clock::Delta() : 0;
  if (!isPlay) return;
  const auto target = targetTransform ? targetTransform->Position() : start_;
  // Without a target the way has no length, so the play ends in its first frame.
  const bool jumps = (target - start_).Length() <= kNear || curve_.keys.empty();
  const float part = jumps ? 1 : std::clamp(curve_.At(seconds_)[0], 0.0f, 1.0f);
  GetNode()->SetPosition(Lerp(start_, target, part));
  // The clamp makes this exact: a curve arrives as soon as it reaches or passes 1, and one that
  // stays below keeps playing.
  if (part == 1) {
    isPlay = false;
    seconds_ = 0;
  }
}

// --- UIDataCtrl ---

void UIDataCtrl::AddEntry(const std::string& key, Ref<Component> value) {
  if (std::ranges::count(keys, key)) return;
  // Templates may give fewer or more values than keys. Evening them out puts the new value at its
  // own key's index.
  values.resize(keys.size());
  keys.push_back(key);
  values.push_back(value);
  SyncDictionary();
}

void UIDataCtrl::RemoveEntry(const std::string& key) {
  const auto index = std::ranges::find(keys, key) - keys.begin();
  if (index == std::ssize(keys)) return;
  keys.erase(keys.begin() + index);
  if (index < std::ssize(values)) values.erase(values.begin() + index);
  SyncDictionary();
}

void UIDataCtrl::SyncDictionary() {
  uiComponentDict.clear();
  for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i) uiComponentDict.emplace(keys[i], values[i]);
}
