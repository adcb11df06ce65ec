/*
 * Turns pointer events, keys and typed text into the state of five controls, and shows it on the
 * nodes they are given. Toggle, Slider, ScrollBar and InputField store a new value and redraw
 * before they tell their listeners, so a listener finds the new state. Button events note the
 * press and its time, and LateUpdate animates the scale from there. InputField hears typing only
 * between Focus and Leave, and counts its caret from the end of the value.
 */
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
      // Whatever reads the scale before the next LateUpdate finds the full size. Both scales are
      // made equal so that ShowDepth doesn't take this for a change by someone else; depth_ stays,
      // and the way up is still played.
      if (depth_ != 0 && GetNode()->LocalScale() == sunkScale_) GetNode()->SetLocalScale(sunkScale_ = upScale_);
      break;
    case PointerEvent::Exit: Press(false); break;
    // A finger that comes back sinks the button again only if its press began here.
    case PointerEvent::Enter: Press(event.pressed.get() == GetNode() && Interactable()); break;
    case PointerEvent::Click: Click(); break;
    default: return false;
  }
  return true;
}

// The time is noted before the listeners run, so a second click from within them already falls
// into the rest. onClick comes last, and no member is touched after it.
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
  // The frame's own length is added so that the first frame after a press already moves: at 60
  // frames a second it stands at 0.017 of the 0.06 seconds.
  const auto since = static_cast<float>(Clock::UnscaledTime() - moved_) + Clock::UnscaledDelta();
  if (pressed_ && sinks && GetNode()->Size().x < Screen::kWidth)
    ShowDepth(Lerp(depthAtMove_, 1, Apply(Ease::OutQuad, std::min(since / kDown, 1.f))));
  else if (depth_ != 0)
    ShowDepth(since < kUp ? Lerp(depthAtMove_, 0, Apply(Ease::OutBack, since / kUp)) : 0);
}

// LateUpdate won't finish the way up any more, so the scale is put back at once.
void Button::OnDisable() {
  Press(false);
  if (depth_ != 0) ShowDepth(0);
}

void Button::Press(bool pressed) {
  if (pressed_ == pressed) return;
  pressed_ = pressed;
  moved_ = Clock::UnscaledTime();
  // The next movement starts from the depth reached so far, so a quick tap doesn't make the button
  // jump.
  depthAtMove_ = depth_;
  ShowState();
}

void Button::ShowState() {
  constexpr Color kPressed{0.88f, 0.88f, 0.88f, 1}, kOff{0.78f, 0.78f, 0.78f, 0.5f};
  if (!target) return;
  // Some are switched off for a second after a click, against double taps. That is no news to the player.
  const bool off = !interactable && Clock::RealTime() - clicked_ > 1.2;
  target->shade = pressed_ ? kPressed : Color();
  // Comes last, for being off outweighs being pressed.
  if (off) target->shade = kOff;
}

// A clip or a tween may scale the node meanwhile: the button sinks from wherever they have put it.
void Button::ShowDepth(float depth) {
  constexpr float kSunk = 0.94f;
  // Must come before depth_ is overwritten: at depth 0, or when the scale isn't the one set here
  // last, the present scale is the new full size. If a tween sets 1.2 during a press, full depth
  // gives 1.2 * 0.94 = 1.128.
  if (depth_ == 0 || GetNode()->LocalScale() != sunkScale_) upScale_ = GetNode()->LocalScale();
  depth_ = depth;
  sunkScale_ = upScale_ * Lerp(1, kSunk, depth);
  GetNode()->SetLocalScale(sunkScale_);
}

// --- Toggle ---

void Toggle::Awake() {
  if (mark) mark->SetActive(on);
}

// Switching on switches off the siblings of the same group. Their calls pass false and so go no
// further, and their onChanged comes before this one's.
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
    // In a group a click can only switch on; another member has to be chosen to switch this one
    // off.
    Set(group.empty() ? !on : true);
  }
  return event.kind == PointerEvent::Down || event.kind == PointerEvent::Click;
}

// --- Slider ---

void Slider::Awake() {
  // std::clamp needs an upper bound that isn't below the lower one, hence the max.
  value = std::clamp(value, minimum, std::max(minimum, maximum));
  Show();
}

void Slider::SetValue(float to, bool tell) {
  // Rounds before clamping, so the range has the last word.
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
  // Pulls the value into the new range, and redraws even if it stays: 5 is half of 0 to 10 but a
  // quarter of 0 to 20.
  SetValue(value);
}

float Slider::Part() const { return maximum > minimum ? (value - minimum) / (maximum - minimum) : 0; }

void Slider::Show() {
  if (fill) fill->amount = Part();
  if (!handle) return;
  auto layout = handle->GetLayout();
  // The handle hangs on its anchors, so it keeps its share of the bar when the bar changes width.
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
      // On a bar from -100 to 100 with a range of 0 to 10, a finger at 50 gives 150 / 200, thus
      // 7.5. Places beyond the ends are clamped by SetValue.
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
  // The value is spread over the room the handle leaves: with size 0.25 and value 0.5 it reaches
  // from 0.375 to 0.625.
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
      // Undoes the reckoning in Show: with size 0.25, a finger at 0.8 gives 0.675 / 0.75 = 0.9. A
      // handle that fills the bar has nowhere to go, and would divide by zero.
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
  // Both count letters of the old value and would mean nothing in the new one.
  behind_ = composed_ = 0;
  Change(std::move(value), tell);
}

// Also runs for keys that only move the caret: the blinking starts afresh, but onChanged stays
// quiet as the value is the same.
void InputField::Change(std::string value, bool tell) {
  const bool isNew = value != value_;
  value_ = std::move(value);
  moved_ = Clock::UnscaledTime();
  Show();
  if (isNew && tell) onChanged(value_);
}

// The early return keeps the field from being subscribed twice. Leave takes back the same three
// subscriptions.
void InputField::Focus() {
  if (focused_ || !Interactable()) return;
  focused_ = true;
  behind_ = 0;
  late_.clear();
  moved_ = Clock::UnscaledTime();
  Input::onText += {this, &InputField::Type};
  Input::onComposition += {this, &InputField::Compose};
  Input::onKey += {this, &InputField::Press};
  Show();
}

void InputField::Leave() {
  if (!focused_) return;
  focused_ = false;
  // Letters still being composed stay in the value and become final.
  composed_ = 0;
  Input::onText -= {this, &InputField::Type};
  Input::onComposition -= {this, &InputField::Compose};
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
  // Redraws only when the blinking turns, not in each frame.
  if (IsCaretLit() != caret_) Show();
}

// When Press has already decided the composed letters, the input method still sends them; they are
// dropped once here, or they would stand there twice.
void InputField::Type(const std::string& typed) {
  if (typed == late_) {
    late_.clear();
    return;
  }
  Insert(typed);
  // Only after Insert, which replaces the composed letters by the typed ones and counts those as
  // composed.
  composed_ = 0;
}

// What isn't decided yet belongs to the value: it isn't lost when the player leaves the field, or the game.
void InputField::Compose(const std::string& typed) {
  // A new composition means that the awaited letters won't be mistaken for it. An empty one may
  // just precede them, so they are still awaited.
  if (!typed.empty()) late_.clear();
  Insert(typed);
}

// The value is what's decided, then composed_ letters, the caret, and behind_ letters. With
// "abXYc", 2 composed and 1 behind, start is 5 - 1 - 2 = 2, so "de" replaces "XY" and gives
// "abdec". The old composition is erased first and doesn't count towards the limit.
void InputField::Insert(const std::string& typed) {
  auto letters = FromUtf8(value_);
  const auto start = letters.size() - behind_ - composed_;
  letters.erase(start, composed_);
  std::u32string taken;
  for (auto letter : FromUtf8(typed)) {
    if (limit > 0 && letters.size() + taken.size() >= static_cast<std::size_t>(limit)) break;
    if (letter >= ' ' && letter != 0x7f && (!accepts || accepts(letter))) taken += letter;
  }
  letters.insert(start, taken);
  // Counts what was taken, not what was typed, since the filter or the limit may have refused
  // letters.
  composed_ = taken.size();
  Change(ToUtf8(letters), true);
}

void InputField::Press(const std::string& key) {
  if (key == "Return") {
    // Leaves first, so that a listener of onSubmit may focus the field again.
    Leave();
    onSubmit(value_);
    return;
  }
  auto letters = FromUtf8(value_);
  const auto before = letters.size() - behind_;
  // A key that an input method leaves to the field, such as the space behind a word, decides what was composed. The
  // input method says so only after the key.
  const bool isModifier = key.starts_with("Left ") || key.starts_with("Right ");
  // The modifier names have a space after the side, so "Left Shift" keeps the composition open
  // while the arrow "Left" decides it.
  if (composed_ > 0 && !isModifier) {
    late_ = ToUtf8(std::u32string_view(letters).substr(before - composed_, composed_));
    composed_ = 0;
  }
  if (key == "Backspace" && before > 0) {
    letters.erase(before - 1, 1);
  } else if (key == "Delete" && behind_ > 0) {
    letters.erase(before, 1);
    // The erased letter was behind the caret. Backspace needs no such step, because the count runs
    // from the end.
    --behind_;
  } else if (key == "Left" && before > 0) {
    ++behind_;
  } else if (key == "Right" && behind_ > 0) {
    --behind_;
  } else if (key == "Home") {
    behind_ = letters.size();
  } else if (key == "End") {
    behind_ = 0;
  }
  Change(ToUtf8(letters), true);
}

namespace {

constexpr float kLineHeight = 1.2f;  // of the letters

// Where the caret stands behind so many letters: without width, and as high as its line.
Rect PlaceBehind(const Text& text, std::size_t letters) {
  // Prefers the right edge of the letter before the caret, then the left edge of the one after it.
  // Without either, as in an empty text, the alignment decides, and a font size of 40 gives a
  // caret 48 high.
  const auto last = letters > 0 ? text.PlacesOf(letters - 1, letters) : std::vector<Rect>();
  if (!last.empty()) return {last[0].Max().x, last[0].y, 0, last[0].height};
  const auto next = text.PlacesOf(letters, letters + 1);
  if (!next.empty()) return {next[0].x, next[0].y, 0, next[0].height};
  const auto room = text.GetNode()->LocalRect();
  const float height = text.fontSize * kLineHeight;
  float x = room.Center().x;
  if (text.align == Text::Left) x = room.x;
  if (text.align == Text::Right) x = room.Max().x;
  return {x, room.Center().y - height / 2, 0, height};
}

// The caret is a child of the text's node, made when first seen and found by its name later, so it
// moves along when KeepInSight shifts the text.
void ShowCaret(const Text& text, const Rect& place, bool isSeen) {
  constexpr std::string_view kName = "Caret";
  auto node = text.GetNode()->Find(kName);
  if (!node && isSeen) {
    node = Node::Create(std::string(kName), text.GetNode());
    node->SetSize({});
    node->SetLocalScale({0.5f, 1, 1});  // thin enough to stand between two letters
    node->Add<Text>()->SetPlainText("|");
  }
  if (!node) return;
  node->SetActive(isSeen);
  node->SetLocalPosition({place.x, place.Center().y, 0});
  const auto caret = node->Get<Text>();
  caret->font = text.font;
  caret->fontSize = place.height / kLineHeight;
  caret->color = text.color;
}

}  // namespace

void InputField::Show() {
  caret_ = IsCaretLit();
  if (text) {
    text->SetPlainText(value_);
    // The text has to be set first, for the caret's place is read from its letters.
    const auto caret = PlaceBehind(*text, FromUtf8(value_).size() - behind_);
    KeepInSight(caret);
    ShowCaret(*text, caret, caret_);
  }
  if (placeholder) placeholder->GetNode()->SetActive(value_.empty() && !focused_);
}

// A text that is higher than its field shows the line in which the player writes.
void InputField::KeepInSight(const Rect& caret) {
  auto* node = text->GetNode();
  const auto room = node->LocalRect();
  // In a room from -50 to 50, a caret from -98 to -50 lifts the text by 48; one above the room
  // lowers it. Only the difference from the last lift is applied, so a position set by others is
  // kept.
  const float lifted = std::max(0.0f, room.y - caret.y) - std::max(0.0f, caret.Max().y - room.Max().y);
  node->SetAnchoredPosition(node->AnchoredPosition() + Vec2(0, lifted - lifted_));
  lifted_ = lifted;
}

// Lit for the first half of each second since the last change, so it is visible right after a key.
bool InputField::IsCaretLit() const { return focused_ && std::fmod(Clock::UnscaledTime() - moved_, 1) < 0.5; }

}  // namespace engine
