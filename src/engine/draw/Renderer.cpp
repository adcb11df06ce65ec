/*
 * Turns the scene tree into draw commands, and those into textures and PNG files. Picture reads
 * the tree into sheets of items and a flat list of groups, linked by index, and reads it again
 * when the layout version or a canvas's kind changes. Each draw first works out the alpha, gray
 * and clip of the groups, then walks one of the two outermost sheets, going down into nested
 * sheets where they stand. Renderer puts the cameras' world sheet first and the screen sheet over
 * it, or draws one camera's view into a texture.
 */
#include "engine/draw/Renderer.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/core/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/GrayWhileDeaf.h"

namespace engine {

namespace {

// What a node passes on to everything drawn below it.
struct Group {
  // Index in groups_, or -1 for none. An outer group is added before those inside it, and Prepare
  // counts on that.
  int outer = -1;
  const CanvasGroup* fade = nullptr;
  const Node* mask = nullptr;
  bool gray = false;
  const GrayWhileDeaf* button = nullptr;
  bool unmasked = false;  // masks further out don't reach it

  // As it is in the picture at hand.
  float alpha = 1;
  bool allGray = false;
  Rect clip;
};

// The scene as it is drawn, in tree order. It holds until the tree changes.
class Picture {
 public:
  enum { World, OnScreen };  // the two sheets that hold everything
  static Picture& Now();
  void Draw(Painter& painter, int sheet);

 private:
  // Things that are drawn together: in tree order below a canvas, else by their order.
  struct Item {
    Graphic* graphic = nullptr;
    int sheet = -1;  // stands for a whole sheet
    int group = -1;
  };
  struct Sheet {
    const Canvas* canvas = nullptr;
    const SortingGroup* sorting = nullptr;
    std::vector<Item> items;
  };
  struct Place {
    int sheet = World;   // where graphics go
    int sorted = World;  // where a canvas with an order of its own goes
    int group = -1;
  };
  struct Known {
    const Canvas* canvas;
    bool ownOrder, inWorld;
  };

  bool UpToDate() const;
  void Read(const Node* node, Place place);
  int AddSheet(int to, const Canvas* canvas, const SortingGroup* sorting);
  int AddGroup(Group group);
  void Prepare(const Painter& painter);
  void DrawSheet(Painter& painter, const Sheet& sheet);
  std::tuple<int, int, float> Order(const Item& item) const;

  std::uint64_t version_ = 0;
  std::vector<Sheet> sheets_;
  std::vector<Group> groups_;
  std::vector<Known> canvases_;
};

Picture& Picture::Now() {
  static Picture picture;
  if (picture.UpToDate()) return picture;
  picture = {};
  // Read needs sheets 0 and 1 to be there. The version is taken first, so that a change during the
  // reading leads to another one.
  picture.version_ = Engine::LayoutVersion();
  picture.sheets_.resize(2);
  for (auto* root : Engine::Roots()) picture.Read(root, {});
  return picture;
}

// The version is compared first, so that canvases kept from an older tree are not looked at. The
// two flags are compared because they decide which sheet a canvas gets in Read.
bool Picture::UpToDate() const {
  return version_ == Engine::LayoutVersion() && std::ranges::all_of(canvases_, [](const Known& known) {
           return known.canvas->ownOrder == known.ownOrder && known.canvas->inWorld == known.inWorld;
         });
}

// The new sheet is also an item of the one it stands in, and takes its turn there as a single
// thing.
int Picture::AddSheet(int to, const Canvas* canvas, const SortingGroup* sorting) {
  const int added = static_cast<int>(sheets_.size());
  sheets_.push_back({canvas, sorting, {}});
  sheets_[static_cast<std::size_t>(to)].items.push_back({nullptr, added, -1});
  return added;
}

int Picture::AddGroup(Group group) {
  groups_.push_back(group);
  return static_cast<int>(groups_.size()) - 1;
}

// The place is a copy: what a node changes in it reaches its children but not its siblings. An
// inactive node ends the whole branch.
void Picture::Read(const Node* node, Place place) {
  if (!node->ActiveInScene()) return;
  const Node* mask = nullptr;
  // Graphics wait until all components are seen, since a group or canvas later in the list still
  // holds for them.
  std::vector<Graphic*> graphics;
  Group own{.outer = place.group};
  for (auto* component : node->Components()) {
    auto& type = component->Type();
    if (!component->Running() || !Ref<Component>(component)) {
      if (type.canvas) return;  // hides all that it draws
    } else if (type.graphic) {
      graphics.push_back(static_cast<Graphic*>(component));
    } else if (type.group) {
      // The earlier fade becomes a group around the later one, so both count: 0.5 and 0.5 give an
      // alpha of 0.25.
      if (own.fade) own.outer = AddGroup({.outer = own.outer, .fade = own.fade});  // a node may have several
      own.fade = static_cast<CanvasGroup*>(component);
    } else if (type.gray) {
      own.gray = true;
    } else if (type.mask) {
      mask = node;
    } else if (type.canvas) {
      auto* canvas = static_cast<Canvas*>(component);
      canvases_.push_back({canvas, canvas->ownOrder, canvas->inWorld});
      const bool inside = sheets_[static_cast<std::size_t>(place.sheet)].canvas;
      if (inside && !canvas->ownOrder) continue;
      if (!inside && !canvas->inWorld) place.sorted = OnScreen;
      // An ordered canvas inside another goes beside it, not into its sheet. Its clip starts anew,
      // while alpha and gray still come through the outer group.
      place.sheet = AddSheet(place.sorted, canvas, nullptr);
      own.unmasked = true;
    } else if (type.sorting && !sheets_[static_cast<std::size_t>(place.sheet)].canvas) {
      // Both places move into the new sheet, so graphics and world canvases below are sorted among
      // themselves, and outside they count as one item.
      place.sheet = place.sorted = AddSheet(place.sorted, nullptr, static_cast<SortingGroup*>(component));
    } else if (auto* button = dynamic_cast<GrayWhileDeaf*>(component)) {
      own.button = button;
    }
  }
  if (own.fade || own.gray || own.button || own.unmasked) place.group = AddGroup(own);
  for (auto* graphic : graphics)
    sheets_[static_cast<std::size_t>(place.sheet)].items.push_back({graphic, -1, place.group});
  // Added after the node's own graphics have taken their group, so the mask cuts the children and
  // not the node itself.
  if (mask) place.group = AddGroup({.outer = place.group, .mask = mask});
  for (auto* child : node->Children()) Read(child, place);
}

// One pass is enough, as outer groups stand before inner ones. It runs for each draw because clips
// depend on the painter and fades may change without a new reading: 0.5 inside 0.8 gives 0.4.
void Picture::Prepare(const Painter& painter) {
  for (auto& group : groups_) {
    const auto* outer = group.outer < 0 ? nullptr : &groups_[static_cast<std::size_t>(group.outer)];
    group.alpha = (outer ? outer->alpha : 1) * (group.fade ? group.fade->alpha : 1);
    group.allGray = group.gray || (group.button && group.button->IsGray()) || (outer && outer->allGray);
    group.clip = outer && !group.unmasked ? outer->clip : painter.clip;
    if (group.mask)
      group.clip = group.clip.Intersection(painter.Narrowed(group.mask->World(), group.mask->LocalRect()));
  }
}

// Compared from left to right, the smaller being drawn first and so further back. The negated z
// puts z = 5 (-5) before z = 1 (-1). A canvas counts as layer 0.
std::tuple<int, int, float> Picture::Order(const Item& item) const {
  if (item.graphic) return {item.graphic->layer, item.graphic->order, -item.graphic->GetNode()->Position().z};
  auto& sheet = sheets_[static_cast<std::size_t>(item.sheet)];
  if (sheet.canvas) return {0, sheet.canvas->order, -sheet.canvas->GetNode()->Position().z};
  return {sheet.sorting->layer, sheet.sorting->order, -sheet.sorting->GetNode()->Position().z};
}

void Picture::Draw(Painter& painter, int sheet) {
  Prepare(painter);
  DrawSheet(painter, sheets_[static_cast<std::size_t>(sheet)]);
}

void Picture::DrawSheet(Painter& painter, const Sheet& sheet) {
  const auto whole = painter.clip;
  auto draw = [&](const Item& item) {
    if (item.sheet >= 0) {
      DrawSheet(painter, sheets_[static_cast<std::size_t>(item.sheet)]);
      return;
    }
    painter.tint = item.graphic->shade;
    if (item.group >= 0) {
      auto& group = groups_[static_cast<std::size_t>(item.group)];
      // Leaves before gray and clip are touched. The tint needs no reset, since the next graphic
      // sets its own.
      if (group.alpha <= 0 || group.clip.width <= 0 || group.clip.height <= 0) return;
      painter.tint.a *= group.alpha;
      painter.gray = group.allGray;
      painter.clip = group.clip;
    }
    Guarded(item.graphic->GetNode()->Name(), [&] { item.graphic->Draw(painter); });
    painter.tint = {};
    painter.gray = painter.additive = false;
    painter.clip = whole;
  };
  if (sheet.canvas) {
    for (auto& item : sheet.items) draw(item);
    return;
  }
  std::vector<std::pair<std::tuple<int, int, float>, const Item*>> sorted;
  sorted.reserve(sheet.items.size());
  for (auto& item : sheet.items) sorted.emplace_back(Order(item), &item);
  // Stable, so that items of equal order stay in tree order.
  std::ranges::stable_sort(sorted, {}, [](auto& entry) { return entry.first; });
  for (auto& [order, item] : sorted) draw(*item);
}

void DrawWorld(DrawList& list, const Camera& camera, Vec2 size) {
  if (camera.background.a > 0) Painter(list, {}, size).Quad(nullptr, {}, {}, {0, 0, size.x, size.y}, camera.background);
  Painter painter(list, camera.ToPixels(size), size);
  Picture::Now().Draw(painter, Picture::World);
}

}  // namespace

void Renderer::Draw(DrawList& list, int width, int height) {
  const Vec2 size{static_cast<float>(width), static_cast<float>(height)};
  for (auto* camera : Camera::Active()) {
    if (camera->target)
      camera->Render();
    else
      DrawWorld(list, *camera, size);
  }
  // Picture pixels per world unit: with screen and reference both 768 by 1365, a picture 384 wide
  // gets 1 * 100 * 384 / 768 = 50. The matrix puts the world's origin in the middle and turns y
  // over, as rows count downwards.
  const float scale = Screen::PixelsPerUnit() * Screen::kUnits * size.x / Screen::Size().x;
  Painter painter(list, {{scale, 0, 0}, {0, -scale, 0}, {0, 0, 1}, {size.x / 2, size.y / 2}}, size);
  Picture::Now().Draw(painter, Picture::OnScreen);
}

namespace {
// Each pixel of the target is the mean of a square of the picture.
void Shrink(const Texture& picture, Texture& target) {
  // The picture has to be a whole multiple of the target. With side 2 and a target 4 wide, i = 5
  // starts at left 2, top 2.
  const int side = picture.width / target.width;
  for (int i = 0; i < target.width * target.height; ++i) {
    const int left = i % target.width * side, top = i / target.width * side;
    int sums[4]{};
    for (int point = 0; point < side * side; ++point) {
      const auto pixel =
          picture.pixels[static_cast<std::size_t>((top + point / side) * picture.width + left + point % side)];
      for (int channel = 0; channel < 4; ++channel) sums[channel] += static_cast<int>(pixel >> 8 * channel & 0xff);
    }
    auto& mean = target.pixels[static_cast<std::size_t>(i)] = 0;
    for (int channel = 0; channel < 4; ++channel)
      mean |= static_cast<std::uint32_t>(sums[channel] / (side * side)) << 8 * channel;
  }
}
}  // namespace

void Renderer::DrawInto(Texture& target, const Camera& camera) {
  // The root is rounded: 2 gives side 1 and so no mixing, 4 gives 2, and 8 gives 3, which is nine
  // points a pixel.
  const int side = std::max(1, static_cast<int>(std::lround(std::sqrt(std::max(antiAliasing, 1)))));
  Texture picture;
  picture.width = target.width * side;
  picture.height = target.height * side;
  picture.pixels.resize(target.pixels.size() * static_cast<std::size_t>(side * side));
  DrawList list;
  DrawWorld(list, camera, {static_cast<float>(picture.width), static_cast<float>(picture.height)});
  Rasterise(list, picture);
  if (side == 1)
    target.pixels = std::move(picture.pixels);
  else
    Shrink(picture, target);
  // What was drawn over nothing has its colours multiplied with alpha.
  for (auto& pixel : target.pixels) {
    // Divides alpha out again: 64 at alpha 128 becomes 64 * 255 / 128 = 127. Alpha 0 can't be
    // divided by, 255 would change nothing, and the limit keeps a channel from running into the
    // next.
    const auto alpha = pixel >> 24;
    if (alpha == 0 || alpha == 255) continue;
    auto whole = [&](int shift) { return std::min((pixel >> shift & 0xff) * 255 / alpha, 255u) << shift; };
    pixel = whole(0) | whole(8) | whole(16) | alpha << 24;
  }
  ++target.version;
}

std::shared_ptr<Texture> Renderer::Screenshot(int width, int height) {
  auto picture = std::make_shared<Texture>();
  picture->width = width;
  picture->height = height;
  picture->pixels.assign(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), 0xff000000);
  DrawList list;
  Draw(list, width, height);  // here texts learn their scale, and are sharp from then on
  list.Clear();
  Draw(list, width, height);
  Rasterise(list, *picture);
  return picture;
}

bool Renderer::SavePng(const Texture& texture, const std::string& file) {
  png_image image{.version = PNG_IMAGE_VERSION,
                  .width = static_cast<png_uint_32>(texture.width),
                  .height = static_cast<png_uint_32>(texture.height),
                  .format = PNG_FORMAT_RGBA,
                  .flags = PNG_IMAGE_FLAG_FAST};
  // The row stride of 0 lets libpng work it out from the width, so rows must lie without gaps. On
  // failure libpng fills in the message.
  if (png_image_write_to_file(&image, file.c_str(), 0, texture.pixels.data(), 0, nullptr)) return true;
  Log::Error("{0} could not be written: {1}", file, image.message);
  return false;
}

}  // namespace engine
