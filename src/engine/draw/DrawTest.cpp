/*
 * Draws small scenes in software and compares the pixels with rows of letters. The fixture makes a
 * canvas on a screen where one unit is one pixel, Put and Place fill it, and Shown takes a
 * screenshot and spells out its lower left corner. Other tests step the engine's clock, measure
 * texts through the places of their letters, or ask for absurd amounts and check that the result
 * stays bounded. The last one needs no scene: it rasterises the same random quads with and without
 * the coverage shortcuts.
 */
#include <gtest/gtest.h>

#include "engine/core/Format.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

// Packed with alpha in the top byte, then blue, green and red, so red is the lowest byte.
constexpr std::uint32_t kRed = 0xff0000ff, kGreen = 0xff00ff00, kBlue = 0xffff0000, kWhite = 0xffffffff;

// The pixels go row by row from the upper left, and there must be width * height of them. The
// sprite spans its whole texture.
std::shared_ptr<Sprite> MakeSprite(int width, int height, std::vector<std::uint32_t> pixels) {
  auto sprite = std::make_shared<Sprite>();
  sprite->texture = std::make_shared<Texture>();
  sprite->texture->width = sprite->width = width;
  sprite->texture->height = sprite->height = height;
  sprite->texture->pixels = std::move(pixels);
  return sprite;
}

// Pictures on a small screen, a layout unit a pixel, told as rows of letters.
struct DrawTest : testing::Test {
  DrawTest() {
    Screen::SetSize({Screen::kWidth, Screen::kHeight});
    canvas->Add<Canvas>();
  }
  ~DrawTest() override { Engine::Shutdown(); }

  // Places count from the lower left of the screen.
  Node* Place(Rect where, Node* parent = nullptr) {
    auto* node = Node::Create("Picture", parent ? parent : canvas);
    // With anchors and pivot at 0, the position is the lower left corner, measured from that of
    // the parent.
    node->SetLayout({{0, 0}, {0, 0}, {0, 0}, where.Min(), where.Size()});
    return node;
  }
  Image* Put(Rect where, Color color = {}, Node* parent = nullptr) {
    auto* image = Place(where, parent)->Add<Image>();
    image->color = color;
    return image;
  }

  // The lower left corner of the screen, its upper row first.
  static std::string Shown(int width, int height) {
    auto picture = Renderer::Screenshot(static_cast<int>(Screen::kWidth), static_cast<int>(Screen::kHeight));
    std::string rows;
    // The screenshot's first row is the top one, so the lowest rows are the last ones of the
    // picture.
    for (int y = picture->height - height; y < picture->height; ++y) {
      for (int x = 0; x < width; ++x) {
        const auto pixel = picture->pixels[static_cast<std::size_t>(y * picture->width + x)];
        // Only exact colours get a letter. A blend of any kind becomes a question mark, so these
        // tests don't depend on how it is rounded.
        rows += pixel == kRed         ? 'r'
                : pixel == kGreen     ? 'g'
                : pixel == kBlue      ? 'b'
                : pixel == kWhite     ? 'w'
                : pixel == 0xff000000 ? '.'
                                      : '?';
      }
      rows += ' ';
    }
    return rows;
  }

  Node* canvas = Node::Create("Canvas");
};

TEST_F(DrawTest, ImagesAreStretchedSlicedAndFilled) {
  auto* image = Put({0, 0, 4, 2});
  image->sprite = MakeSprite(2, 2, {kRed, kGreen, kBlue, kWhite});
  EXPECT_EQ(Shown(5, 3), "..... r??g. b??w. ") << "pixels in between are mixed";
  // To cover 4x2, the 2x2 sprite grows to 4x4. It stands on the lower edge, where the pivot is,
  // and its surplus rows stick out above: hence paint in the third row.
  image->cover = true;
  EXPECT_EQ(Shown(4, 3), "???? ???? b??w ") << "one that covers its rectangle keeps its shape, and its pivot's side";
  image->cover = false;

  image->GetNode()->SetSize({5, 4});
  image->sprite = MakeSprite(3, 3, {kRed, kGreen, kRed, kGreen, kWhite, kGreen, kRed, kGreen, kRed});
  // With borders of 1, the 3x3 sprite keeps its four corner pixels, while its middle column is
  // stretched to 3 pixels and its middle row to 2.
  image->sprite->left = image->sprite->right = image->sprite->top = image->sprite->bottom = 1;
  EXPECT_EQ(Shown(5, 4), "rgggr gwwwg gwwwg rgggr ") << "corners keep their size";
  image->fill = Image::FromLeft;
  // 0.6 of 5 pixels is 3: left border, one pixel of the middle, right border. The bar is drawn
  // narrower, not cut off, or the third column would be green.
  image->amount = 0.6f;
  EXPECT_EQ(Shown(5, 4), "rgr.. gwg.. gwg.. rgr.. ") << "so does the end of a bar";
  image->fill = Image::Whole;

  image->sprite = nullptr;
  image->GetNode()->SetSize({4, 4});
  EXPECT_EQ(Shown(4, 1), ".... ") << "a picture that nobody has set isn't seen";
  image->color = {1, 0, 0, 1};
  const std::pair<Image::Fill, const char*> fills[] = {{Image::FromLeft, "r... r... r... r... "},
                                                       {Image::FromRight, "...r ...r ...r ...r "},
                                                       {Image::FromTop, "rrrr .... .... .... "},
                                                       {Image::FromBottom, ".... .... .... rrrr "},
                                                       {Image::Clockwise, "..rr ..rr .... .... "}};
  // A quarter of 4 pixels is one column or row. Clockwise starts at the top, so its first quarter
  // is the upper right one.
  image->amount = 0.25f;
  for (auto& [fill, rows] : fills) {
    image->fill = fill;
    EXPECT_EQ(Shown(4, 4), rows) << fill;
  }
}

TEST_F(DrawTest, ATurnedPictureKeepsItsPixels) {
  auto* image = Put({});
  std::vector<std::uint32_t> pixels(20, kBlue);
  // Pixel 0 is the upper left corner, 1 the upper right and 19 the lower right. A quarter turn
  // counterclockwise brings the top to the left, so green ends above red and white at the far end
  // of the upper row.
  pixels[0] = kRed;
  pixels[1] = kGreen;
  pixels[19] = kWhite;
  image->SetSprite(MakeSprite(2, 10, pixels));
  image->GetNode()->SetLayout({{0, 0}, {0, 0}, {0.5f, 0.5f}, {5, 1}, {2, 10}});
  image->GetNode()->SetLocalRotation(Quat::FromEuler({0, 0, 90}));
  EXPECT_EQ(Shown(11, 3), "........... gbbbbbbbbw. rbbbbbbbbb. ");
}

TEST_F(DrawTest, LaterOnesCoverEarlierOnesUnlessACanvasHasAnOrder) {
  // The two share only the pixel at x = 1, whose colour tells which one is in front.
  auto* red = Put({0, 0, 2, 1}, {1, 0, 0, 1});
  auto* green = Put({1, 0, 2, 1}, {0, 1, 0, 1});
  EXPECT_EQ(Shown(3, 1), "rgg ");
  red->GetNode()->SetLast();
  EXPECT_EQ(Shown(3, 1), "rrg ");
  // The order outweighs the place among siblings: red is still the last child, yet green comes out
  // in front.
  green->GetNode()->Add<Canvas>()->SetOrder(5);
  EXPECT_EQ(Shown(3, 1), "rgg ");
  green->GetNode()->SetActive(false);
  EXPECT_EQ(Shown(3, 1), "rr. ");
}

TEST_F(DrawTest, GroupsFadeAndMasksHideWhatLiesBelowThem) {
  auto* group = Place({1, 1, 2, 2});
  // The child reaches from the canvas's corner far beyond its 2x2 parent, so without a mask it
  // fills all that is looked at, and with one only the middle.
  Put({-1, -1, 9, 9}, {0, 1, 0, 1}, group);
  EXPECT_EQ(Shown(4, 3), "gggg gggg gggg ");
  group->Add<Mask>();
  EXPECT_EQ(Shown(4, 4), ".... .gg. .gg. .... ");
  group->Add<CanvasGroup>()->alpha = 0;
  EXPECT_EQ(Shown(4, 4), ".... .... .... .... ");
}

TEST_F(DrawTest, CamerasShowTheWorldBehindTheCanvases) {
  auto* camera = Node::Create("Camera")->Add<Camera>();
  camera->background = {0, 0, 1, 1};
  auto* first = Node::Create("First")->Add<SpriteRenderer>();
  first->sprite = MakeSprite(1, 1, {kRed});
  first->extent = {0.02f, 0.02f};
  auto* second = first->GetNode()->Clone()->Get<SpriteRenderer>().get();
  second->sprite = MakeSprite(1, 1, {kGreen});
  // Both lie around the corner between four pixels, so each covers the same 2x2 of them. The clone
  // comes later and hides the first until that one gets a higher order.
  for (auto* sprite : {first, second}) sprite->GetNode()->SetPosition(camera->ToWorld({2, 1}));
  Put({0, 0, 1, 1})->sprite = MakeSprite(1, 1, {kWhite});
  EXPECT_EQ(Shown(4, 3), "bbbb bggb wggb ");
  first->order = 1;
  EXPECT_EQ(Shown(4, 3), "bbbb brrb wrrb ");
}

TEST_F(DrawTest, ACameraDrawsIntoATexture) {
  auto* camera = Node::Create("Camera")->Add<Camera>();
  camera->target = std::make_shared<Texture>();
  camera->target->width = camera->target->height = 2;
  camera->target->pixels.resize(4);
  auto* sprite = Node::Create("Sprite")->Add<SpriteRenderer>();
  sprite->sprite = MakeSprite(1, 1, {0x80ff0000});
  sprite->extent = {100, 100};
  // Taking the screenshot also makes the camera draw. Its picture goes to the target alone, so the
  // screen stays black.
  EXPECT_EQ(Shown(2, 1), ".. ");
  EXPECT_EQ(camera->target->pixels, std::vector<std::uint32_t>(4, 0x80ff0000))
      << "the colour stays whole where it is thin";

  sprite->sprite = MakeSprite(1, 1, {kRed});
  sprite->extent = {camera->halfHeight, 100};  // half a pixel on each side of the middle
  // The setting is shared by all tests, so it is put back before anything is checked.
  const auto usual = std::exchange(Renderer::antiAliasing, 4);
  camera->Render();
  Renderer::antiAliasing = usual;
  // The view is 2 * halfHeight high on 2 pixels, so the sprite is one pixel wide and covers half
  // of each column. Half of 255 gives the alpha 0x7f, and the red stays whole.
  EXPECT_EQ(camera->target->pixels, std::vector<std::uint32_t>(4, 0x7f0000ff)) << "edges are smooth when asked";
}

TEST_F(DrawTest, ParticlesBurstAndFade) {
  auto* sparks = Place({2, 0, 0, 0})->Add<Particles>();
  sparks->burst = 1;
  sparks->speed = {10, 10};
  sparks->direction = {90, 90};
  sparks->grain = {2, 2};
  sparks->life = {1, 1};
  sparks->Play();
  // At 10 units a second upwards, 0.1 seconds lift the spark from (2, 0) to (2, 1), where its 2x2
  // grain covers columns 1 and 2 of the two lowest rows.
  Engine::Step(0.1);
  EXPECT_EQ(Shown(4, 3), ".... .ww. .ww. ");
  // With the first step this makes 1.1 seconds, more than the life of 1.
  for (int i = 0; i < 10; ++i) Engine::Step(0.1);
  EXPECT_FALSE(sparks->Playing());
}

TEST_F(DrawTest, TextsWrapShrinkAndTellTheirSize) {
  auto* text = Place({0, 0, 200, 40})->Add<Text>();
  text->text = "Seedlings grow";
  text->fontSize = 20;
  const auto line = text->PreferredSize();
  EXPECT_FALSE(text->CutOff());
  text->SetText("Seedlings grow\n");
  EXPECT_EQ(text->PreferredSize(), Vec2(line.x, 2 * line.y));
  text->SetText("Seedlings grow <color=#ff0000>Seedlings</color> grow");
  EXPECT_EQ(text->PreferredSize().y, 2 * line.y);
  EXPECT_GT(text->PreferredSize().x, 2 * line.x) << "the width is that of one line";
  text->align = Text::Left;
  // Marks don't count as letters: "Seedlings grow " takes 0 to 14, so the second "Seedlings" is 15
  // up to, but not including, 24.
  const auto red = text->PlacesOf(15, 24);
  ASSERT_EQ(red.size(), 1u);
  // The box is 40 high and the two lines are centred on 20, so the second one reaches from 20 -
  // line.y up to 20.
  EXPECT_EQ(red[0].Min(), Vec2(0, 20 - line.y)) << "the marked word begins the second line";
  text->SetText("It grows in the sun all day");
  EXPECT_EQ(text->PreferredSize().y, 2 * line.y);
  // Letters 16 to 26 are "sun all day". One rectangle means that they share a line.
  EXPECT_EQ(text->PlacesOf(16, 27).size(), 1u) << "the last line gets its share";
  text->SetText("Seedlings grow into trees, and trees into woods");
  EXPECT_TRUE(text->CutOff());
  text->fit = true;
  EXPECT_FALSE(text->CutOff());
  text->SetText("苗が大きな木になります苗が大きな木になります");
  EXPECT_GT(text->PreferredSize().y, line.y) << "scripts without blanks wrap too";

  struct {
    const char *fits, *whole;
    std::size_t kept;  // the first letter of what stays together
  } french[] = {{"Encore une fois", "Encore une fois !", 11}, {"Elle me dit «", "Elle me dit « oui »", 12}};
  for (const auto& [fits, whole, kept] : french) {
    text->SetText(fits);
    // The box has room for `fits` and one unit more, so a break right before the last sign would
    // be possible. French typography forbids it: "fois !" and "« oui »" have to move down
    // together, which shows as a single rectangle.
    auto* narrow = Place({0, 0, text->PreferredSize().x + 1, 60})->Add<Text>();
    narrow->fontSize = text->fontSize;
    narrow->text = whole;
    EXPECT_EQ(narrow->PlacesOf(kept, 19).size(), 1u) << whole;
  }
}

TEST_F(DrawTest, WhatAsksForTooMuchGetsASaneLimit) {
  auto* text = Place({0, 0, 700, 40})->Add<Text>();
  text->SetText("<size=40000>A");
  EXPECT_LT(text->PreferredSize().y, 2 * text->fontSize) << "the mark counts as text";
  text->SetText("<size=500>" + std::string(1000, 'W'));
  EXPECT_GT(text->PlacesOf(0, 1).at(0).width, 200);
  EXPECT_LT(text->PlacesOf(999, 1000).at(0).width, 2 * text->fontSize) << "only so many letters are large";
  std::string accents = "a";
  // U+0301 is a combining accent, so all 50,000 pile up on one letter.
  for (int i = 0; i < 50'000; ++i) accents += "\u0301";
  text->SetText(accents);
  EXPECT_TRUE(text->PlacesOf(100, 50'000).empty());

  auto* sparks = Place({})->Add<Particles>();
  sparks->burst = INT_MAX;
  sparks->rate = 1e30f;
  sparks->Play();
  Engine::Step(0.1);
  DrawList drawn;
  Renderer::Draw(drawn, 768, 1365);
  EXPECT_LT(drawn.vertices.size(), 50'000u);

  // The widths are the limits of an int, where -2147483648 has no positive counterpart.
  for (auto* pattern : {"{0:D2147483647}", "{0:X2147483647}", "{0,-2147483648}", "{0,2147483647}"})
    EXPECT_LE(Format(pattern, {7}).size(), 1000u) << pattern;
}

// Textures that change are drawn whole, clear or hidden as their pixels may be.
TEST(RasteriserTest, LeavingOutWhatIsClearOrHiddenChangesNoPixel) {
  // Neither 61 nor 70 is a multiple of the block size 4, so the blocks at the right and lower
  // edges are only partly filled.
  const auto still = std::make_shared<Texture>();
  still->width = 61;
  still->height = 70;
  for (int i = 0; i < 61 * 70; ++i) {
    const float away = (Vec2(static_cast<float>(i % 61), static_cast<float>(i / 61)) - Vec2(36, 30)).Length();
    // A disc that is solid up to a distance of 24, half clear up to 26 and clear beyond. The lower
    // 24 bits vary from texel to texel, even in the clear part, so a wrongly read texel would
    // show.
    still->pixels.push_back((away < 24 ? 0xff000000 : away < 26 ? 0x80000000 : 0) | (i * 2654435761u >> 8));
  }
  const auto changing = std::make_shared<Texture>(*still);
  // For any version but 0, Coverage::Of returns nothing, so this copy is drawn without shortcuts.
  changing->version = 1;
  // The seed is taken by value, so both textures get the same sequence of numbers and thus the
  // same quads.
  const auto draw = [](const std::shared_ptr<Texture>& texture, std::uint32_t seed) {
    Texture picture;
    picture.width = 101;
    picture.height = 99;
    picture.pixels.assign(101 * 99, kBlue);
    DrawList list;
    Painter painter(list, {}, {101, 99});
    const auto number = [&](float low, float high) {
      // The upper 24 bits of the state, divided by 2^24, give a fraction from 0 up to 1.
      return Lerp(low, high, static_cast<float>((seed = seed * 1664525 + 1013904223) >> 8) / 0x1000000);
    };
    for (int i = 0; i < 8; ++i) {
      painter.additive = number(0, 8) < 1;
      painter.clip = number(0, 4) < 1 ? Rect{number(0, 40), number(0, 40), 50, 50} : Rect{0, 0, 101, 99};
      painter.Quad(texture, number(0, 3) < 1 ? Rect{1, 0, -1, 1} : Rect{0, 0, 1, 1}, {},
                   {number(-30, 70), number(-30, 70), number(40, 150), number(10, 150)},
                   {1, 0.8f, 1, number(0, 4) < 1 ? 0.5f : 1});
    }
    Renderer::Rasterise(list, picture);
    return picture.pixels;
  };
  for (std::uint32_t seed = 0; seed < 200; ++seed) ASSERT_TRUE(draw(still, seed) == draw(changing, seed)) << seed;
}

}  // namespace
}  // namespace engine
