#include "engine/ui/Controls.h"

#include <cmath>

#include "engine/animation/Ease.h"
#include "engine/core/Clock.h"
#include "engine/core/Utf8.h"
#include "engine/draw/Screen.h"

namespace engine {

// --- Button ---

bool Button::OnPointer(PointerEvent& event) {
  switch (event.kind) {
    case PointerEvent::Down: Press(Interactable()); break;
    case PointerEvent::Up:
      Press(false);
      if (depth_ != 0 && GetNode()->LocalScale() == sunkScale_) GetNode()->SetLocalScale(sunkScale_ = upScale_);
      break;
    case PointerEvent::Exit: Press(false); break;
    case PointerEvent::Enter: Press(event.pressed.get() == GetNode() && Interactable()); break;
    case PointerEvent::Click: Click(); break;
    default: return false;
  }
  return true;
}

void Button::Click() {
  if (!Running() || !Interactable() || Resting()) return;
  clicked_ = Clock::RealTime();
  if (!sound.empty()) onSound(sound);
  onClick();
}

bool Button::Resting() const { return Clock::RealTime() - clicked_ < rest; }

void Button::Start() {
  if (!target) target = Get<Graphic>();
}

void Button::LateUpdate() {
  constexpr float kDown = 0.06f, kUp = 0.15f;  // seconds
  ShowState();
  const auto since = static_cast<float>(Clock::UnscaledTime() - moved_) + Clock::UnscaledDelta();
  if (pressed_ && sinks && GetNode()->Size().x < Screen::kWidth)
    ShowDepth(Lerp(depthAtMove_, 1, Apply(Ease::OutQuad, std::min(since / kDown, 1.f))));
  else if (depth_ != 0)
    ShowDepth(since < kUp ? Lerp(depthAtMove_, 0, Apply(Ease::OutBack, since / kUp)) : 0);
}

void Button::OnDisable() {
  Press(false);
  if (depth_ != 0) ShowDepth(0);
}

void Button::Press(bool pressed) {
  if (pressed_ == pressed) return;
  pressed_ = pressed;
  moved_ = Clock::UnscaledTime();
  depthAtMove_ = depth_;
  ShowState();
}

void Button::ShowState() {
  constexpr Color kPressed{0.88f, 0.88f, 0.88f, 1}, kOff{0.78f, 0.78f, 0.78f, 0.5f};
  if (!target) return;
  // Some are switched off for a second after a click, against double taps. That is no news to the player.
  const bool off = !interactable && Clock::RealTime() - clicked_ > 1.2;
  target->shade = pressed_ ? kPressed : Color();
  if (off) target->shade = kOff;
}

// A clip or a tween may scale the node meanwhile: the button sinks from wherever they have put it.
void Button::ShowDepth(float depth) {
  constexpr float kSunk = 0.94f;
  if (depth_ == 0 || GetNode()->LocalScale() != sunkScale_) upScale_ = GetNode()->LocalScale();
  depth_ = depth;
  sunkScale_ = upScale_ * Lerp(1, kSunk, depth);
  GetNode()->SetLocalScale(sunkScale_);
}

// --- Toggle ---

void Toggle::Awake() {
  if (mark) mark->SetActive(on);
}

void Toggle::Set(bool value, bool tell) {
  if (on == value) return;
  on = value;
  if (mark) mark->SetActive(on);
  if (on && !group.empty() && GetNode()->Parent())
    for (auto* sibling : GetNode()->Parent()->Children())
      if (auto other = sibling->Get<Toggle>(); other && other.get() != this && other->group == group)
        other->Set(false, tell);
  if (tell) onChanged(on);
}

bool Toggle::OnPointer(PointerEvent& event) {
  if (event.kind == PointerEvent::Click && Interactable()) {
    if (!sound.empty()) onSound(sound);
    Set(group.empty() ? !on : true);
  }
  return event.kind == PointerEvent::Down || event.kind == PointerEvent::Click;
}

// --- Slider ---

void Slider::Awake() {
  value = std::clamp(value, minimum, std::max(minimum, maximum));
  Show();
}

void Slider::SetValue(float to, bool tell) {
  if (whole) to = std::round(to);
  to = std::clamp(to, minimum, std::max(minimum, maximum));
  const bool changed = value != to;
  value = to;
  Show();
  if (changed && tell) onChanged(value);
}

void Slider::SetRange(float low, float high) {
  minimum = low;
  maximum = high;
  SetValue(value);
}

float Slider::Part() const { return maximum > minimum ? (value - minimum) / (maximum - minimum) : 0; }

void Slider::Show() {
  if (fill) fill->amount = Part();
  if (!handle) return;
  auto layout = handle->GetLayout();
  layout.anchorMin.x = layout.anchorMax.x = Part();
  layout.position.x = 0;
  handle->SetLayout(layout);
}

bool Slider::OnPointer(PointerEvent& event) {
  if (!Interactable()) return false;
  switch (event.kind) {
    case PointerEvent::Down:
    case PointerEvent::Drag: {
      const auto bar = GetNode()->LocalRect();
      if (bar.width > 0) SetValue(Lerp(minimum, maximum, (event.In(GetNode()).x - bar.x) / bar.width));
      return true;
    }
    case PointerEvent::BeginDrag:
    case PointerEvent::EndDrag: return true;
    default: return false;
  }
}

// --- ScrollBar ---

void ScrollBar::Awake() { Show(); }

void ScrollBar::Set(float newValue, float newSize, bool tell) {
  size = std::clamp(newSize, 0.0f, 1.0f);
  newValue = std::clamp(newValue, 0.0f, 1.0f);
  const bool changed = value != newValue;
  value = newValue;
  Show();
  if (changed && tell) onChanged(value);
}

void ScrollBar::Show() {
  if (!handle) return;
  const float low = value * (1 - size), high = low + size;
  handle->SetLayout({vertical ? Vec2(0, low) : Vec2(low, 0), vertical ? Vec2(1, high) : Vec2(high, 1)});
}

bool ScrollBar::OnPointer(PointerEvent& event) {
  if (!Interactable()) return false;
  switch (event.kind) {
    case PointerEvent::Down:
    case PointerEvent::Drag: {
      // The handle's middle follows the finger.
      const auto bar = GetNode()->LocalRect();
      const auto place = event.In(GetNode()) - bar.Min();
      const float part = vertical ? place.y / bar.height : place.x / bar.width;
      if (size < 1) Set((part - size / 2) / (1 - size), size);
      return true;
    }
    case PointerEvent::BeginDrag:
    case PointerEvent::EndDrag: return true;
    default: return false;
  }
}

// --- InputField ---

void InputField::Start() { Show(); }

void InputField::SetValue(std::string value, bool tell) {
  if (value == value_) return;
  value_ = std::move(value);
  Show();
  if (tell) onChanged(value_);
}

void InputField::Focus() {
  if (focused_ || !Interactable()) return;
  focused_ = true;
  Input::onText += {this, &InputField::Type};
  Input::onKey += {this, &InputField::Press};
  Show();
}

void InputField::Leave() {
  if (!focused_) return;
  focused_ = false;
  Input::onText -= {this, &InputField::Type};
  Input::onKey -= {this, &InputField::Press};
  Show();
}

void InputField::OnDisable() { Leave(); }

bool InputField::OnPointer(PointerEvent& event) {
  if (event.kind == PointerEvent::Click) Focus();
  return event.kind == PointerEvent::Down || event.kind == PointerEvent::Click;
}

void InputField::Update() {
  if (!focused_) return;
  for (auto& touch : Input::Touches())
    if (touch.phase == Touch::Began && !GetNode()->LocalRect().Contains(Input::PlaceOn(GetNode(), touch.position))) {
      Leave();
      return;
    }
  if (const bool caret = std::fmod(Clock::UnscaledTime(), 1) < 0.5; caret != caret_) Show();
}

void InputField::Type(const std::string& typed) {
  auto letters = FromUtf8(value_);
  for (auto letter : FromUtf8(typed)) {
    if (limit > 0 && letters.size() >= static_cast<std::size_t>(limit)) break;
    if (letter >= ' ' && letter != 0x7f && (!accepts || accepts(letter))) letters += letter;
  }
  SetValue(ToUtf8(letters));
}

void InputField::Press(const std::string& key) {
  if (key == "Backspace" && !value_.empty()) {
    auto letters = FromUtf8(value_);
    letters.pop_back();
    SetValue(ToUtf8(letters));
  } else if (key == "Return") {
    Leave();
    onSubmit(value_);
  }
}

namespace {

// Where the next letter would begin: without width, and as high as the letters are.
Rect PlaceOfNext(const Text& text, const std::string& value) {
  constexpr float kLineHeight = 1.2f;  // of the letters
  const auto letters = FromUtf8(value).size();
  const auto last = letters > 0 ? text.PlacesOf(letters - 1, letters) : std::vector<Rect>();
  if (!last.empty()) {
    const float height = last[0].height / kLineHeight;
    return {last[0].Max().x, last[0].Center().y - height / 2, 0, height};
  }
  const auto room = text.GetNode()->LocalRect();
  float x = room.Center().x;
  if (text.align == Text::Left) x = room.x;
  if (text.align == Text::Right) x = room.Max().x;
  return {x, room.Center().y - text.fontSize / 2, 0, text.fontSize};
}

void ShowCaret(const Text& text, const std::string& value, bool isSeen) {
  constexpr std::string_view kName = "Caret";
  auto node = text.GetNode()->Find(kName);
  if (!node && isSeen) {
    node = Node::Create(std::string(kName), text.GetNode());
    node->SetSize({});
    node->Add<Text>()->SetPlainText("|");
  }
  if (!node) return;
  node->SetActive(isSeen);
  const auto place = PlaceOfNext(text, value);
  node->SetLocalPosition({place.x, place.Center().y, 0});
  const auto caret = node->Get<Text>();
  caret->align = Text::Left;
  caret->font = text.font;
  caret->fontSize = place.height;
  caret->color = text.color;
}

}  // namespace

void InputField::Show() {
  caret_ = std::fmod(Clock::UnscaledTime(), 1) < 0.5;
  if (text) {
    text->SetPlainText(value_);
    ShowCaret(*text, value_, focused_ && caret_);
  }
  if (placeholder) placeholder->GetNode()->SetActive(value_.empty() && !focused_);
}

}  // namespace engine
