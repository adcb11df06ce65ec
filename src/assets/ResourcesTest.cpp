/*
 * Packs small made-up assets into bundles, loads them through the manager and checks what comes
 * back after some seconds or frames. A test writes its sources first and then packs them, since
 * the loads read the packed bundles. Many tests then delete or repack a bundle file, which shows
 * whether an answer came from a cache, from an open bundle or from the disk. Weak pointers watch
 * for the moment when the manager lets go of a sprite, as a strong one would keep it alive.
 */
#include "assets/testing/PackedContent.h"
#include "engine/core/Worker.h"
#include "engine/media/Video.h"
#include "engine/ui/Image.h"
#include "framework/events/EventBus.h"
#include "library/assets/LoadVideoClip.h"

namespace {

auto& Resources() { return ResourcesManager::Instance(); }

TEST_F(PackedContent, AssetsOutliveTheirBundles) {
  Write("Configs/Well/Prices.json", "[3]");
  Write("Configs/Well/Names.txt", "Old well");
  Pack();
  const auto prices = Resources().LoadResource<TextAsset>("Configs/Well/Prices");
  ASSERT_TRUE(prices);
  EXPECT_EQ(prices->text, "[3]");
  EXPECT_EQ(Resources().LoadResource<TextAsset>("configs\\well\\PRICES"), prices) << "whatever the case";

  // With the file gone, the open bundle alone can still give Names. The false keeps Names out of
  // the asset cache, so the same load has to fail once the bundle closes.
  std::filesystem::remove(FileOf("configs/well.ab"));
  EXPECT_TRUE(Resources().LoadResource<TextAsset>("Configs/Well/Names", false)) << "the bundle is still open";
  // Just past the 20 seconds of a bundle and far below the 120 of a cached asset, so the two
  // lifetimes can be told apart.
  Pass(21);
  EXPECT_EQ(Resources().LoadResource<TextAsset>("Configs/Well/Prices"), prices) << "for two minutes from the cache";
  EXPECT_FALSE(Resources().LoadResource<TextAsset>("Configs/Well/Names")) << "the bundle has been closed";
  EXPECT_EQ(log.lines, "Asset not found at path:Configs/Well/Names\n");
  Pass(120);
  EXPECT_EQ(prices.use_count(), 1) << "the cache has let go";
  EXPECT_EQ(prices->text, "[3]");

  Pack();
  EXPECT_TRUE(Resources().LoadResource<TextAsset>("Configs/Well/Names")) << "the next call tries again";
}

TEST_F(PackedContent, EncipheredBundlesOpenWithTheKeyOfTheSettings) {
  Write("Resources/Settings/AssetConfigController.json", R"({"EnhancedEncryptionSecret": "behind the gate"})");
  Write("Configs/Well/Prices.json", "[3]");
  Pack();
  // Without the manager the same file throws, either on opening or on loading, which proves that
  // it really is enciphered.
  EXPECT_ANY_THROW(BundleFile::Open(FileOf("configs/well.ab"), "configs/well.ab")->Load("prices", TextAsset::kAsset));
  EXPECT_TRUE(Resources().LoadResource<TextAsset>("Configs/Well/Prices"));
  // The key belongs to the class and not to one bundle, so it would outlast this test.
  BundleFile::SetKey("");
}

TEST_F(PackedContent, AWindowFindsItsPicturesAndPiecesInOtherBundles) {
  RegisterEngineComponents();
  Write("SpriteAtlas/Garden.xml",
        "<Atlas size='8'><Svg name='Rose'><rect width='8' height='8' fill='#ff0000'/></Svg></Atlas>");
  Write("Prefabs/Common/Petal.xml", "<Image sprite='Garden/rose'/>");
  Write("Prefabs/Home/UIGarden.xml", "<Node><Use template='Common/Petal' name='Petal'/></Node>");
  Pack();
  auto* window = Resources().LoadResource<NodeTemplate>("Prefabs/Home/UIGarden")->Create();
  const auto sprite = window->Find("Petal")->Get<Image>()->sprite;
  ASSERT_TRUE(sprite);
  // Finds the sprite's first pixel within the atlas page, row times page width plus column. Pixels
  // keep alpha in the top byte and red in the lowest, so #ff0000 reads 0xff0000ff.
  EXPECT_EQ(sprite->texture->pixels[static_cast<std::size_t>(sprite->y * sprite->texture->width + sprite->x)],
            0xff0000ff);

  std::filesystem::remove(FileOf("spriteatlas/garden.ab"));
  // Longer than both cache times and the half minute of an idle atlas. The sprite held here is
  // what keeps the atlas, and after the forced unload below the deleted file can't bring it back.
  Pass(200);
  EXPECT_EQ(Resources().GetSpriteVariant("Garden", "Rose"), sprite) << "an atlas is kept";
  EXPECT_FALSE(Resources().GetSpriteVariant("Garden", "Thorn"));
  EXPECT_EQ(log.lines, "sprite load error, atlas : Garden, sprite name : Thorn\n");
  Resources().UnloadSpriteAtlasImmediateVariant("Garden");
  EXPECT_FALSE(Resources().GetSpriteVariant("Garden", "Rose"));
}

TEST_F(PackedContent, AnAtlasIsFreedWhenNothingHasShownItForAWhileUnlessItIsSpared) {
  for (const std::string name : {"Shown", "Idle", "Spared"})
    Write("SpriteAtlas/" + name + ".xml", R"(<Atlas size="8"><Svg name="Dot"><circle r="4"/></Svg></Atlas>)");
  Pack();
  Resources().SpareAtlas("Spared");
  auto shown = Resources().GetSpriteVariant("Shown", "Dot");
  const std::weak_ptr<Sprite> idle = Resources().GetSpriteVariant("Idle", "Dot");
  const std::weak_ptr<Sprite> spared = Resources().GetSpriteVariant("Spared", "Dot");
  Pass(200);
  EXPECT_TRUE(idle.expired());
  EXPECT_FALSE(spared.expired());
  const std::weak_ptr<Sprite> justClosed = std::exchange(shown, nullptr);
  // The half minute counts from the last use, not from the loading: after 200 seconds on show, 15
  // idle ones aren't enough to free it.
  Pass(15);
  EXPECT_FALSE(justClosed.expired());
}

TEST_F(PackedContent, ASpriteOfALooseAtlasCostsItsOwnPixelsAndOnlyWhileItIsUsed) {
  Write("SpriteAtlas/People.xml", R"(<Atlas size="8 6" loose="true">
      <Svg name="Rosie"><rect width="8" height="6" fill="#ff0000"/></Svg>
      <Svg name="Percy"><rect width="8" height="6" fill="#0000ff"/></Svg></Atlas>)");
  Pack();
  const std::weak_ptr<Sprite> percy = Resources().GetSpriteVariant("People", "Percy");
  ASSERT_FALSE(percy.expired());
  // Exactly 8 * 6 = 48 pixels, so the texture holds Percy alone and shares no page with Rosie.
  // Blue sits below alpha, hence 0xffff0000.
  EXPECT_EQ(percy.lock()->texture->pixels, std::vector<std::uint32_t>(8 * 6, 0xffff0000));
  Pass(200);
  EXPECT_TRUE(percy.expired());
}

TEST_F(PackedContent, WhatIsWrongInsideABundleGivesNone) {
  // The atlas has no pages, so index 1 lies past the end and -1 before the start.
  for (auto* page : {"1", "-1"})
    Write("Configs/Odd/Page" + std::string(page) + ".spriteatlas",
          Format(R"({{"pages": 0, "sprites": [{{"page": {0}}}]}})", {page}));
  // The length is given because a plain literal would end at its first zero byte.
  Write("Configs/Odd/Huge.tga", std::string("\0\0\2\0\0\0\0\0\0\0\0\0\xff\xff\xff\xff\x20\x28", 18));
  Pack();
  EXPECT_FALSE(Resources().LoadResource<SpriteAtlas>("Configs/Odd/Page1"));
  EXPECT_FALSE(Resources().LoadResource<SpriteAtlas>("Configs/Odd/Page-1"));
  EXPECT_FALSE(Resources().LoadResource<Texture>("Configs/Odd/Huge"));

  const auto builtIn = Files::ShippedFolder() + "/resources.ab";
  auto bytes = *Files::Read(builtIn);
  // Flips one bit beyond the 23 letters of the name, so the entry is still found by name and the
  // size stays the same.
  bytes[bytes.find("versionfile/version.txt") + 40] ^= 1;
  Files::Write(builtIn, bytes);
  EXPECT_FALSE(LoadBuiltIn<TextAsset>("versionfile/Version"));
}

TEST_F(PackedContent, AVideoThatCameWithTheGameGoesRound) {
  const auto films = BundleFile::Open(gamesOwn + "/assetpack/cg/thekey.ab", "cg/thekey.ab");
  Write("Resources/Video/Brook.bytes", static_cast<TextAsset&>(*films->Load("film", TextAsset::kAsset)).text);
  Pack();
  PreLoadVideoManager::Instance().PreLoadVideo("Brook");
  // From here on only what was preloaded can supply the film.
  std::filesystem::remove(Files::ShippedFolder() + "/resources.ab");
  for (auto [path, plays] : {std::pair("Video/Brook", true), {"Video/Missing", false}}) {
    auto* player = Node::Create()->Add<VideoPlayer>();
    int rounds = 0;
    player->onStarted += [&] { ++rounds; };
    player->GetNode()->Add<LoadVideoClip>()->videoClipPath = path;
    Pass(60);
    // A second start means that the film ended and began again.
    EXPECT_EQ(rounds > 1, plays) << path;
    player->GetNode()->Destroy();
  }
}

TEST_F(PackedContent, ManyBundlesOpenWithoutHoldingUpAFrame) {
  Worker::worksAtOnce = false;
  // Ten more than the 50 bundles that may open at once, so some have to wait for a free place.
  for (int i = 0; i < 60; ++i) Write("Configs/Bed" + std::to_string(i) + "/Flower.txt", "Tulip");
  // Two that need each other.
  Write("Prefabs/A/Left.xml", "<Node><Node name='Hand' text='B/Right'/></Node>");
  Write("Prefabs/B/Right.xml", "<Node><Node name='Hand' text='A/Left'/></Node>");
  Pack();
  int tulips = 0, others = 0;
  // A missing asset arrives as a null pointer and counts among the others, as a wrong text would.
  auto count = [&](std::shared_ptr<TextAsset> text) { ++(text && text->text == "Tulip" ? tulips : others); };
  for (int i = 0; i < 60; ++i)
    Resources().LoadResourceAsync<TextAsset>("Configs/Bed" + std::to_string(i) + "/Flower", count);
  // Two ways to fail: here the bundle exists without the asset, and in the next call there is no
  // bundle at all.
  Resources().LoadResourceAsync<TextAsset>("Configs/Bed0/Weed", count);
  Resources().LoadResourceAsync<TextAsset>("Configs/Nowhere/Flower", count);
  bool left = false;
  Resources().LoadResourceAsync<NodeTemplate>("Prefabs/A/Left", [&](auto hand) { left = hand != nullptr; });
  EXPECT_EQ(tulips, 0);
  // Waits for 60 tulips, 2 failures and the template. The sleep gives the worker real time, since
  // a step only moves the game's clock, and the limit ends the test if an answer never comes.
  for (int i = 0; i < 60'000 && (tulips + others < 62 || !left); ++i) {
    Engine::Step(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(tulips, 60);
  EXPECT_EQ(others, 2) << "what doesn't exist is told, too";
  EXPECT_TRUE(left);

  Write("Configs/Bed0/Flower.txt", "Rose");
  Pack();
  EventBus::Send(DownloadFileEvent{"configs/bed0.ab", "finish"});
  // A finished download leaves cached assets alone, and false only stops storing, not looking in
  // the cache. The new text shows once the path is removed.
  EXPECT_EQ(Resources().LoadResource<TextAsset>("Configs/Bed0/Flower", false)->text, "Tulip") << "from the cache";
  Resources().RemoveCacheByPath("Configs/Bed0/Flower");
  EXPECT_EQ(Resources().LoadResource<TextAsset>("Configs/Bed0/Flower")->text, "Rose");
}

}  // namespace
