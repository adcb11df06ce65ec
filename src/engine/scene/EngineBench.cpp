// What a frame costs. The scene is as large as the merge board: 63 cells of 32 nodes, each with pictures and a text.

#include <benchmark/benchmark.h>

#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "engine/testing/PictureBench.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

// 7 by 9 cells of 32 nodes make 2016 nodes, besides the canvas and its background.
constexpr int kColumns = 7, kRows = 9, kNodes = 32;  // of a cell
constexpr float kCell = 104;

// Pixels go row by row, with alpha in the top byte and the colour below it. At a side of 88, a
// distance of 43.5 from the centre gives alpha 0.5, stored as 127, and from 44 outwards the
// picture is clear.
std::shared_ptr<Sprite> MakeSprite(int side) {
  auto sprite = std::make_shared<Sprite>();
  sprite->texture = std::make_shared<Texture>();
  sprite->texture->width = sprite->texture->height = sprite->width = sprite->height = side;
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {  // a disc with a soft edge
      const float from = std::hypot(static_cast<float>(x - side / 2), static_cast<float>(y - side / 2));
      const float alpha = std::clamp(static_cast<float>(side) / 2 - from, 0.0f, 1.0f);
      sprite->texture->pixels.push_back(0x4080ff + (static_cast<std::uint32_t>(alpha * 255) << 24));
    }
  return sprite;
}

// A cell shows a tile, an item, a mark and a number; most of its nodes wait for their turn, as on the board.
Node* MakeCell(Node* parent, const std::shared_ptr<Sprite>& picture) {
  auto* cell = Node::Create("Cell", parent);
  cell->SetSize({kCell, kCell});
  auto add = [&](Node* below, const char* name, float side) {
    auto* node = Node::Create(name, below);
    node->SetSize({side, side});
    return node;
  };
  add(cell, "Tile", 100)->Add<Image>()->color = {0.95f, 0.9f, 0.8f, 1};
  auto* item = add(cell, "Item", 88);
  item->Add<Image>()->sprite = picture;
  add(item, "Mark", 24)->Add<Image>()->sprite = picture;
  auto* text = add(item, "Count", 40)->Add<Text>();
  text->text = "12";
  text->fontSize = 24;
  auto* waiting = add(cell, "Waiting", 88);
  // Switched off with all that it holds, so the effects count as nodes of the scene without being
  // active.
  waiting->SetActive(false);
  // Six nodes exist by now, the cell included, so 26 effects fill it up to 32.
  for (int i = 6; i < kNodes; ++i) add(waiting, "Effect", 40)->Add<Image>()->sprite = picture;
  return cell;
}

// The scene shared by most of the benchmarks. The picture is a member with an initializer, so it
// is ready before the constructor's body hands it to the prototype.
struct Board {
  Board() {
    auto* canvas = Node::Create("Canvas");
    canvas->Add<Canvas>();
    auto* back = Node::Create("Back", canvas);
    back->Stretch();
    back->Add<Image>()->color = {0.4f, 0.7f, 0.4f, 1};
    auto* prototype = MakeCell(canvas, picture);
    for (int i = 0; i < kColumns * kRows; ++i) {
      auto* cell = prototype->Clone(canvas);
      // Centres the grid on the canvas: cell 0 lands at (-312, -416) and cell 62 at (312, 416).
      cell->SetAnchoredPosition({static_cast<float>(i % kColumns - kColumns / 2) * kCell,
                                 static_cast<float>(i / kColumns - kRows / 2) * kCell});
      items.push_back(cell->Find("Item").get());
    }
    prototype->Destroy();
    // One step outside the measured loop: it runs the first layout and frees the prototype, whose
    // removal waits for the end of a frame.
    Engine::Step(0.02);
  }
  // The engine's state is global, so the next benchmark would otherwise find this board still in
  // the scene.
  ~Board() { Engine::Shutdown(); }

  std::shared_ptr<Sprite> picture = MakeSprite(88);
  std::vector<Node*> items;
};

// The baseline: nothing moves between the steps.
void StillFrame(benchmark::State& state) {
  Board board;
  for (auto _ : state) Engine::Step(0.016);
}
BENCHMARK(StillFrame)->Unit(benchmark::kMicrosecond);

void FrameWithAThirdMoving(benchmark::State& state) {
  Board board;
  float turn = 0;
  for (auto _ : state) {
    ++turn;
    // Every third of 63 items makes 21. They circle at a radius of 8, so their position differs
    // from that of the frame before.
    for (std::size_t i = 0; i < board.items.size(); i += 3)
      board.items[i]->SetAnchoredPosition({std::sin(turn / 10) * 8, std::cos(turn / 10) * 8});
    Engine::Step(0.016);
  }
}
BENCHMARK(FrameWithAThirdMoving)->Unit(benchmark::kMicrosecond);

// No Step in the loop, so the layout version stays the same from one list to the next. Read it
// beside ListAfterAChange.
void ListOfAFrame(benchmark::State& state) {
  Board board;
  DrawList list;
  for (auto _ : state) {
    list.Clear();
    Renderer::Draw(list, 768, 1365);
  }
}
BENCHMARK(ListOfAFrame)->Unit(benchmark::kMicrosecond);

void ListAfterAChange(benchmark::State& state) {
  Board board;
  DrawList list;
  for (auto _ : state) {
    // Raises the layout version before each drawing, so no list can lean on an unchanged layout.
    Engine::LayoutChanged();
    list.Clear();
    Renderer::Draw(list, 768, 1365);
  }
}
BENCHMARK(ListAfterAChange)->Unit(benchmark::kMicrosecond);

// The range is the side of the picture in pixels; the items show it at 88.
void DrawnInSoftware(benchmark::State& state) {
  Board board;
  // Each item gets a sprite and texture of its own, made before the measuring; the marks keep
  // theirs.
  for (auto* item : board.items) item->Get<Image>()->sprite = MakeSprite(static_cast<int>(state.range(0)));
  MeasurePictures(state);
}
BENCHMARK(DrawnInSoftware)->Arg(88)->Arg(120)->Unit(benchmark::kMicrosecond);

void BuildingTheNodes(benchmark::State& state) {
  for (auto _ : state) {
    Board board;
    state.PauseTiming();
    board.items.clear();
    state.ResumeTiming();
  }
}
BENCHMARK(BuildingTheNodes)->Unit(benchmark::kMicrosecond);

void TextChanging(benchmark::State& state) {
  auto* text = Node::Create()->Add<Text>();
  text->GetNode()->SetSize({200, 50});
  int number = 0;
  for (auto _ : state) {
    // The number grows, so no two rounds measure the same text.
    text->SetText(++number);
    benchmark::DoNotOptimize(text->PreferredSize());
  }
  // There is no Board here whose destructor would do this.
  Engine::Shutdown();
}
BENCHMARK(TextChanging)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
