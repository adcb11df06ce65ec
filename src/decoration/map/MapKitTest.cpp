/*
 * Checks the small tools of the map one by one, on nodes and pictures made in code: curves,
 * walkers, the pool and the runtime atlas. The inputs are so small that the expected values can be
 * worked out by hand. Each test builds what it needs through the helpers of MapKit or in its own
 * body.
 */
#include "decoration/map/GameObjectPool.h"
#include "decoration/map/PathMap.h"
#include "decoration/map/PathMoveLogic.h"
#include "decoration/map/RuntimeAtlas.h"
#include "engine/testing/LogRecorder.h"
#include "testing/GameTest.h"

namespace {

struct MapKit : GameTest {
  static Ref<PathPoint> PointAt(Vec2 place) {
    auto* node = Node::Create();
    node->SetPosition(place);
    return node->Add<PathPoint>();
  }
  // Of a colour that tells its place.
  static SpriteRenderer* Picture(Node* parent, int side, std::string name = "rose") {
    auto sprite = std::make_shared<Sprite>();
    sprite->name = std::move(name);
    sprite->texture = std::make_shared<Texture>();
    sprite->width = sprite->height = sprite->texture->width = sprite->texture->height = side;
    // The first half of the rows is opaque, with the side in the lowest byte, and the rest is
    // clear. The atlas test reads both back.
    for (int i = 0; i < side * side; ++i)
      sprite->texture->pixels.push_back(i < side * side / 2 ? 0xff000000 | side : 0);
    auto* renderer = Node::Create("Picture", parent)->Add<SpriteRenderer>();
    renderer->sprite = sprite;
    return renderer;
  }
};

TEST_F(MapKit, AWayBendsTowardsItsControlPointsInBothDirections) {
  const auto from = PointAt({0, 0}), to = PointAt({4, 0});
  const Ref<Node> left = PointAt({0, 4})->GetNode(), right = PointAt({4, 4})->GetNode();
  // With one control point, half way is half of the control and a quarter of each end: (0,4)/2 +
  // (4,0)/4 = (1,2). With two, a quarter of the way gives y = 0.421875*4 + 0.140625*4 = 2.25. A
  // percent above 1 stops at the end, reverse counts from the other end, and a segment without an
  // end stays at its start.
  const struct {
    PathSegment segment;
    float percent;
    bool reverse;
    Vec2 place;
  } cases[] = {{{from, to}, 1.5, false, {4, 0}},
               {{from, to}, 0.25, true, {3, 0}},
               {{from, to, nullptr, left}, 0.5, false, {1, 2}},
               {{from, to, left, right}, 0.25, false, {0.625, 2.25}},
               {{from, to, left, right}, 0.25, true, {3.375, 2.25}},
               {{from, nullptr, left}, 0.5, false, {0, 0}}};
  for (auto& [segment, percent, reverse, place] : cases)
    EXPECT_EQ(PathMap::GetBezierPoint(segment, percent, reverse), place);

  float percent = 0;
  EXPECT_NEAR(PathMap::GetBezierPointWithDistance({from, to}, {}, percent, 1, false).x, 1, 0.02);
  percent = 0;
  EXPECT_EQ(PathMap::GetBezierPointWithDistance({to, to}, to->Position(), percent, 1, false), to->Position());
  EXPECT_GE(percent, 1) << "a way of no length is over at once";
}

TEST_F(MapKit, AWandererGoesOnWhereItCanAndTurnsBackOnlyInADeadEnd) {
  const auto gate = PointAt({0, 0}), well = PointAt({1, 0}), door = PointAt({1, 1}), shed = PointAt({2, 0});
  // With the shed closed, the door is the one way on from the well, though that segment is listed
  // from door to well. At the door the hen turns back just when MoveNext gets false.
  shed->_closeForWander = true;
  PathWanderer hen({{gate, well}, {door, well}, {well, shed}}, 4);
  const auto arrives = [&](const Ref<PathPoint>& point) {
    hen.Walk(1.1f);
    return hen.HasArrived() && hen.Position() == point->Position();
  };
  EXPECT_TRUE(arrives(well));
  EXPECT_TRUE(hen.MoveNext(true) && arrives(door));
  EXPECT_FALSE(hen.MoveNext(true));
  EXPECT_TRUE(hen.MoveNext(false) && arrives(well));
}

TEST_F(MapKit, ARecordedPathIsWalkedAPointAFrameWithItsWaitsRoundAndRound) {
  PathMapConfigManager::Instance().SetPaths(
      {{{"round", {{._points = {{1, 0, 7}, {2, 0, 9}}}, {._waitTime = 0.25, ._points = {{3}, {4}}}}},
        {"empty", {{}}}}});
  const auto walk = [](const std::string& id) {
    auto* made = Node::CreatePrototype("Hen");
    made->Add<PathMoveLogic>()->_pathId = id;
    auto* hen = made->Clone();
    made->Discard();
    std::string places;
    for (int frame = 0; frame < 8; ++frame) {
      Engine::Step(0.1);
      places += Format("{0}", {hen->Position().x});
    }
    return places + Format(" at {0}", {hen->Position().z});
  };
  // Steps of 0.1 use up the wait of 0.25, so 2 shows for two frames more before 3 and 4, and then
  // the round begins again. The point reached last has 9 as its third number, yet z is the 7 of
  // the first point.
  EXPECT_EQ(walk("round"), "12223412 at 7");
  EXPECT_EQ(walk("empty"), "00000000 at 0");
  EXPECT_EQ(walk("unknown"), "00000000 at 0");
}

TEST_F(MapKit, APoolDoublesWhenItRunsDryAndHandsOutWhatCameBack) {
  auto& pools = GameObjectPoolManager::Instance();
  auto& pool = pools.GetGameObjectPool("Prefabs/Home/LongPressArrow");
  const auto first = pool.SpawnObject();
  pool.SpawnObject();
  // The first call made one copy and the second made two, of which one is left.
  EXPECT_EQ(pool.CountIdle(), 1u);
  // Destroyed while it was lent, so it must drop out of the pool: at the end 2 are idle, not 3.
  pool.SpawnObject()->Destroy();
  LogRecorder log;
  pools.RecycleGameObject(first);
  pools.RecycleGameObject(first);
  EXPECT_EQ(pool.CountIdle(), 1u) << "it can't be given back twice";
  EXPECT_EQ(pool.SpawnObject().get(), first.get());
  pools.RecycleAllSpawnedObjects();
  EXPECT_EQ(pool.CountIdle(), 2u);

  log.lines.clear();
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(pools.SpawnGameObject("Prefabs/Home/Nothing"));
  EXPECT_EQ(std::ranges::count(log.lines, '\n'), 1);
}

TEST_F(MapKit, SpritesThatMoveToAnAtlasLookAsBeforeAndABatchEndsAtItsBudget) {
  auto *small = Picture(nullptr, 20), *twin = Picture(nullptr, 20), *middle = Picture(nullptr, 30);
  auto* large = Picture(nullptr, 100);
  twin->sprite = small->sprite;
  // Weak, so that the test doesn't keep the source alive. It expires once both renderers that
  // share it show the new sprite.
  const std::weak_ptr<Texture> source = small->sprite->texture;
  RuntimeAtlas atlas(4000, {.maxSize = 64, .textureCount = 2});
  for (auto* each : {small, middle, twin, large}) atlas.AddToAtlas(*each);
  atlas.GenerateLast();
  ASSERT_EQ(atlas.TextureList().size(), 2u);
  EXPECT_EQ(twin->sprite, small->sprite);
  EXPECT_EQ(middle->sprite->texture, small->sprite->texture);
  EXPECT_TRUE(source.expired());
  for (auto [each, side] : {std::pair{small, 20}, {middle, 30}, {large, 100}}) {
    auto& sprite = *each->sprite;
    EXPECT_FLOAT_EQ(each->Bounds().width, side / 100.0f) << "also what had to shrink";
    EXPECT_EQ(sprite.texture->pixels[sprite.y * sprite.texture->width + sprite.x], 0xff000000 | side);
    // At 100 pixels to a unit, 0.05 is 5 pixels from the middle, inside even the side of 20. Above
    // lies the opaque half, below the clear one.
    EXPECT_TRUE(each->Covers({0, 0.05f}) && !each->Covers({0, -0.05f}));
  }
}

TEST(RuntimeTextureSettingTest, WeakPhonesGetSmallerAtlases) {
  // A row holds memory, model, and the side and number of textures. 1999 and 2000 lie on either
  // side of a limit, and a memory of 0 gets the same as 3000. The named model gets a single
  // texture, and at 4000 a smaller one than others get at 3000.
  const std::tuple<int, const char*, RuntimeTextureSetting> cases[] = {
      {1999, "", {2048, 2}}, {2000, "", {4096, 1}},   {2100, "", {4096, 2}},  {3000, "", {8192, 1}},
      {0, "", {8192, 1}},    {1999, "Y7", {2048, 1}}, {4000, "Y7", {4096, 1}}};
  for (auto& [memory, model, setting] : cases)
    EXPECT_EQ(RuntimeTextureSetting::For({.model = model, .operatingSystem = "Android 12", .memoryMb = memory}),
              setting);
}

}  // namespace
