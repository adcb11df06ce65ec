/*
 * Keeps one picture up to date through a Repainter, draws the same list afresh into a second one,
 * and expects equal pixels in both after a drag, a newly opened window and a change of screen
 * size.
 */
#include "engine/draw/Renderer.h"
#include "engine/draw/Repainter.h"
#include "testing/GameTest.h"

namespace {

TEST_F(GameTest, WhatIsPaintedBitByBitLooksLikeTheWhole) {
  Repainter repainter;
  Texture picture, whole;
  DrawList list;
  // The part of the screen that had to be painted.
  auto paint = [&](int width, int height) {
    list.Clear();
    Renderer::Draw(list, width, height);
    picture.width = whole.width = width;
    picture.height = whole.height = height;
    float painted = 0;
    for (auto& area : repainter.Paint(list, picture)) painted += area.width * area.height;
    // The second picture begins opaque black, so nothing left from the frame before can hide a
    // difference.
    whole.pixels.assign(picture.pixels.size(), 0xff000000);
    Renderer::Rasterise(list, whole);
    return painted / static_cast<float>(width * height);
  };
  EXPECT_EQ(paint(768, 1365), 1);
  Drag("cell 30", "cell 31");
  float most = 0;
  for (int frame = 0; frame < 40; ++frame) {
    Pass(1 / 60.0);
    most = std::max(most, paint(768, 1365));
    ASSERT_EQ(picture.pixels, whole.pixels) << "in frame " << frame;
  }
  EXPECT_GT(most, 0);
  // A single frame of the drag that was painted whole would bring this to 1.
  EXPECT_LT(most, 0.3f);
  Open("Common/UIPopupNotice");
  paint(768, 1365);
  EXPECT_EQ(picture.pixels, whole.pixels);
  EXPECT_EQ(paint(500, 900), 1);
  EXPECT_EQ(picture.pixels, whole.pixels);
}

}  // namespace
