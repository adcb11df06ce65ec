/*
 * Runs a Dear ImGui context of its own inside a node. Each Update feeds it the pointer and keys,
 * lets Compose build the widgets and closes the frame; Draw then turns the finished frame into
 * triangles for the painter. ImGui counts in layout units from the top left, while touches and
 * named places are in pixels from the bottom left, so these are scaled and flipped in between.
 * ImGui knows one current context at a time, so Update and Draw each select theirs first.
 */
#include "debug/ImGuiSheet.h"

#include <imgui.h>
#include <imgui_internal.h>

#include <cstring>

#include "engine/draw/Screen.h"
#include "engine/io/Files.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Input.h"

namespace {

constexpr auto kFontFile = "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc";
constexpr int kSimplifiedChineseFace = 2;
constexpr float kFontSize = 34;
constexpr unsigned kLastLatin = 0xff;
constexpr float kDragBegins = 14;  // layout units

// Just these keys reach the widgets; OnKey drops the others.
constexpr std::pair<std::string_view, ImGuiKey_> kKeys[] = {
    {"Return", ImGuiKey_Enter},        {"Keypad Enter", ImGuiKey_Enter},
    {"Backspace", ImGuiKey_Backspace}, {"Delete", ImGuiKey_Delete},
    {"Left", ImGuiKey_LeftArrow},      {"Right", ImGuiKey_RightArrow},
    {"Home", ImGuiKey_Home},           {"End", ImGuiKey_End},
};

void SetStyleForFingers() {
  auto& style = ImGui::GetStyle();
  ImGui::StyleColorsDark();
  style.WindowPadding = {16, 12};
  style.FramePadding = {14, 10};
  style.ItemSpacing = {12, 8};
  style.ScrollbarSize = 24;
  style.FrameRounding = 8;
  style.TabRounding = 8;
  style.WindowBorderSize = 0;
  style.Colors[ImGuiCol_WindowBg].w = 0.95f;
}

}  // namespace

// Notes each letter beyond Latin that the font doesn't have yet, and the next Update bakes it. The
// result points into the given string, so it is good only for as long as that string lives.
const char* ImGuiSheet::Letters(const std::string& text) {
  for (const char* next = text.c_str(); *next;) {
    unsigned letter = 0;
    next += ImTextCharFromUtf8(&letter, next, nullptr);
    if (letter <= kLastLatin || letters_.contains(letter)) continue;
    letters_.insert(letter);
    lacksLetters_ = true;
  }
  return text.c_str();
}

// Must directly follow its widget, as it takes the rectangle of the last item. With a scale of 2
// and a screen 2000 pixels high, a middle of (100, 50) is stored as (200, 1900). If a name comes
// twice in a frame, the first place stays.
void ImGuiSheet::NameWidget(std::string_view name) {
  const auto middle = ImRect(ImGui::GetItemRectMin(), ImGui::GetItemRectMax()).GetCenter();
  const float scale = Screen::PixelsPerUnit();
  places_.try_emplace(std::string(name), Vec2{middle.x * scale, Screen::Size().y - middle.y * scale});
}

std::optional<Vec2> ImGuiSheet::PlaceOf(std::string_view name) const {
  const auto found = places_.find(name);
  if (found == places_.end()) return std::nullopt;
  return found->second;
}

void ImGuiSheet::BeginWindow(const char* name, const Rect& place) {
  ImGui::SetNextWindowPos({place.x, place.y});
  ImGui::SetNextWindowSize({place.width, place.height});
  ImGui::Begin(name, nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove);
}

void ImGuiSheet::EndWindow() { ImGui::End(); }

// Scrolls the current window, so it is called between its begin and end. The drag must have begun
// inside it and gone more than 14 units up or down; sideways movement doesn't count. The largest
// distance is compared, so coming back to the start doesn't end the drag.
void ImGuiSheet::ScrollByDrag() {
  auto* window = ImGui::GetCurrentWindow();
  const auto& io = ImGui::GetIO();
  const bool beganInside = window->InnerRect.Contains(io.MouseClickedPos[0]);
  const bool isDragging = io.MouseDown[0] && io.MouseDragMaxDistanceAbs[0].y > kDragBegins;
  if (!beganInside || !isDragging || ImGui::IsPopupOpen("", ImGuiPopupFlags_AnyPopup)) return;
  ImGui::ClearActiveID();  // the button under the finger isn't pressed
  // Moving down gives a positive delta and lowers the scroll, so the content follows the finger.
  ImGui::SetScrollY(ImGui::GetScrollY() - io.MouseDelta.y);
}

void ImGuiSheet::Awake() {
  context_ = ImGui::CreateContext();
  ImGui::SetCurrentContext(context_);
  auto& io = ImGui::GetIO();
  // Keeps ImGui from writing its window settings to a file.
  io.IniFilename = nullptr;
  // Allows a list to hold more vertices than 16-bit indices reach, in return for which Draw must
  // add each command's VtxOffset.
  io.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
  // Each key is mapped to its own number, so FeedKeys can use ImGuiKey values as places in
  // KeysDown.
  for (auto [name, key] : kKeys) io.KeyMap[key] = key;
  SetStyleForFingers();
  Input::onKey += {this, &ImGuiSheet::OnKey};
}

void ImGuiSheet::Update() {
  ImGui::SetCurrentContext(context_);
  // Before NewFrame, which needs a finished font and locks it for the frame.
  if (lacksLetters_) BakeFont();
  auto& io = ImGui::GetIO();
  io.DisplaySize = {Screen::LayoutSize().x, Screen::LayoutSize().y};
  // ImGui demands a time above zero, so a frame without any counts as 0.0001 seconds.
  io.DeltaTime = std::max(Clock::UnscaledDelta(), 1e-4f);
  FeedPointer();
  FeedKeys();

  places_.clear();
  composing_ = this;
  ImGui::NewFrame();
  Guarded("debug panel", [this] { Compose(); });
  ImGui::ErrorCheckEndFrameRecover(nullptr);  // closes what an error has left open
  ImGui::Render();
  composing_ = nullptr;
  // The list is emptied before its deeds run, outside the ImGui frame. A deed that adds another
  // leaves it for the next Update instead of changing the list being walked.
  for (auto& deed : std::exchange(later_, {})) Guarded("debug row", deed);
}

void ImGuiSheet::OnDestroy() { ImGui::DestroyContext(std::exchange(context_, nullptr)); }

void ImGuiSheet::Draw(Painter& painter) {
  ImGui::SetCurrentContext(context_);
  const auto* data = ImGui::GetDrawData();
  // There is nothing to draw before the first frame has been rendered.
  if (!data) return;
  const float scale = Screen::PixelsPerUnit();
  const Painter::Placement place{.right = {scale, 0}, .up = {0, scale}, .origin = {}};
  const Rect screen = painter.clip;
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  for (auto* list : std::span(data->CmdLists, static_cast<std::size_t>(data->CmdListsCount)))
    for (auto& command : list->CmdBuffer) {
      if (command.ElemCount == 0) continue;
      const std::span used(list->IdxBuffer.Data + command.IdxOffset, command.ElemCount);
      // Commands share one vertex buffer, so only the stretch that this one uses is copied, and
      // its indices are moved to match: 40 to 43 become 0 to 3.
      const auto [first, last] = std::ranges::minmax(used);
      vertices.clear();
      for (auto& vertex : std::span(list->VtxBuffer.Data + command.VtxOffset + first, last - first + 1u))
        vertices.push_back({{vertex.pos.x, vertex.pos.y}, vertex.col, {vertex.uv.x, vertex.uv.y}});
      indices.clear();
      for (auto index : used) indices.push_back(index - first);
      const auto& clip = command.ClipRect;
      // Cut with the clip that the painter came with, so a sheet never draws beyond it; that clip
      // is put back at the end.
      painter.clip = screen.Intersection(Rect::Between(place.Point({clip.x, clip.y}), place.Point({clip.z, clip.w})));
      painter.Triangles(font_, place, vertices, indices);
    }
  painter.clip = screen;
}

void ImGuiSheet::BakeFont() {
  std::vector<ImWchar> ranges{' ', kLastLatin};
  // ImGui reads ranges as pairs of first and last letter, so each letter goes in twice, as a range
  // of one. The zero added after them ends the list.
  for (unsigned letter : letters_) ranges.insert(ranges.end(), 2, static_cast<ImWchar>(letter));
  ranges.push_back(0);

  auto& atlas = *ImGui::GetIO().Fonts;
  atlas.Clear();
  ImFontConfig config;
  config.SizePixels = kFontSize;
  config.OversampleH = 1;
  auto file = Files::Read(kFontFile);
  if (file) {
    config.FontNo = kSimplifiedChineseFace;
    // The bytes belong to the local file, so the atlas must not free them. They and the ranges
    // have to live until GetTexDataAsRGBA32 builds the font, and ClearInputData then drops the
    // atlas's hold on them.
    config.FontDataOwnedByAtlas = false;
    atlas.AddFontFromMemoryTTF(file->data(), static_cast<int>(file->size()), kFontSize, &config, ranges.data());
  } else {
    // Without the font file the panel still works, but the built-in font has no Chinese letters.
    atlas.AddFontDefault(&config);
  }

  font_ = std::make_shared<Texture>();
  unsigned char* pixels = nullptr;
  atlas.GetTexDataAsRGBA32(&pixels, &font_->width, &font_->height);
  font_->pixels.resize(static_cast<std::size_t>(font_->width * font_->height));
  std::memcpy(font_->pixels.data(), pixels, font_->pixels.size() * sizeof(std::uint32_t));
  atlas.ClearInputData();
  lacksLetters_ = false;
}

void ImGuiSheet::FeedPointer() {
  auto& io = ImGui::GetIO();
  io.MouseWheel = Input::Wheel();
  const auto& touches = Input::Touches();
  // Of several fingers the one with the lowest number leads.
  const auto touch = std::ranges::min_element(touches, {}, &Touch::finger);
  // The button follows the place by a frame: a tab takes only the press of a pointer that has hovered over it.
  io.MouseDown[0] = isFingerDown_;
  isFingerDown_ = touch != touches.end() && touch->phase < Touch::Ended;
  // Of a mouse only its presses are known, so the wheel turns what lies in the middle.
  if (io.MouseWheel != 0) io.MousePos = {io.DisplaySize.x / 2, io.DisplaySize.y / 2};
  // The pointer stays at its last place once the finger is gone, so the release, which comes a
  // frame later, still falls on the pressed widget.
  if (touch == touches.end()) return;
  const float scale = Screen::PixelsPerUnit();
  io.MousePos = {touch->position.x / scale, (Screen::Size().y - touch->position.y) / scale};
}

void ImGuiSheet::FeedKeys() {
  auto& io = ImGui::GetIO();
  // The device shows its keyboard for as long as anybody listens.
  if (io.WantTextInput && !hearsText_) Input::onText += {this, &ImGuiSheet::OnText};
  if (!io.WantTextInput && hearsText_) Input::onText -= {this, &ImGuiSheet::OnText};
  // Remembers the last answer, so that OnText is added or removed only when it changes, not in
  // every frame.
  hearsText_ = io.WantTextInput;
  io.AddInputCharactersUTF8(std::exchange(typed_, {}).c_str());

  // ImGui notices a key by its change between frames, so each call takes one step: the first
  // presses the front key, the next releases and removes it. Two Backspaces thus take four frames.
  if (keys_.empty()) return;
  bool& isDown = io.KeysDown[keys_.front()];
  isDown = !isDown;
  if (!isDown) keys_.pop_front();
}

void ImGuiSheet::OnKey(const std::string& key) {
  for (auto [name, code] : kKeys)
    if (name == key) keys_.push_back(code);
}
