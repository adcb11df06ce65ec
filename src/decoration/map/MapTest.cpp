/*
 * Plays through the village as a player meets it: the camera jumps, frames pass, and the tests
 * look at which graphics have nodes, which parts are shown and which textures are still alive.
 * What must be there at once is checked after a single Engine::Step, what takes time after Pass,
 * and what another thread does with Await. Textures are watched through weak pointers, so that a
 * test doesn't keep alive what it wants to see freed. The last test brings its own tables and map
 * instead.
 */
#include <thread>

#include "app/UserData.h"
#include "assets/AssetUtils.h"
#include "assets/FilePathTools.h"
#include "assets/testing/FolderServer.h"
#include "assets/versions/VersionManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "decoration/map/AreaScenery.h"
#include "decoration/map/AssetCheckManager.h"
#include "decoration/map/DecoItemGraphic.h"
#include "decoration/map/FogMap.h"
#include "decoration/map/InteractLogicManager.h"
#include "decoration/world/DecoSceneRoot.h"
#include "decoration/world/PinchMapComponent.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "sdk/ConfigurationController.h"
#include "testing/GameTest.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

namespace {

constexpr int kCottageArea = 101, kGreen = 102, kHarbour = 103;
constexpr int kLetterbox = 101001, kGazebo = 101011, kCottage = 101012, kTeaTable = 102002;

struct VillageMap : GameTest {
  VillageMap() { GoHome(); }

  static DecoManager& Deco() { return DecoManager::Instance(); }
  static DecoNode& Point(int id) { return *Deco().FindNode(id); }
  // The graphic of the design that stands there now. A reference kept over a change of design goes
  // on meaning the old one.
  static DecoItemGraphic& Standing(int id) { return Point(id).CurrentItem()->GetGraphic(); }
  static PinchMapComponent& Map() { return *Deco().CurrentWorld()->PinchMap(); }
  static AreaScenery& Land(int areaId) { return *AreaScenery::Of(Deco().FindArea(areaId)); }
  static Vec3 PlaceOf(int id) { return Point(id).GetGraphic().GetNode()->Position(); }
  static void JumpTo(Vec2 place, float scale = 1) { Map().FocusTargetPosition(place, scale); }
  static Vec2 MiddleOf(int areaId) { return Deco().FindArea(areaId)->GetGraphic().Anchor("CameraPreview")->Position(); }

  static DecoItemGraphic& Loaded(int id, int design) {
    // Takes the design by its place in ItemList without buying it; at() throws when there is no
    // such place.
    auto& graphic = Point(id).FindItem(Point(id).Config().ItemList.at(design))->GetGraphic();
    graphic.Load(Point(id).GetGraphic().GetNode());
    return graphic;
  }
  static std::string PartsShown(const DecoItemGraphic& graphic) {
    // A part is known by the first letter of its parent's name. The set sorts digits before
    // capitals, so the loops and the whole picture come last, as in 123LW.
    std::set<char> numbers;
    for (auto& sprite : graphic.Renders())
      if (auto& name = sprite->GetNode()->Parent()->Name(); sprite->GetNode()->ActiveInScene()) numbers.insert(name[0]);
    return {numbers.begin(), numbers.end()};
  }
  // For what another thread does, however busy the machine is.
  void Await(const Callback<bool()>& condition) {
    // 30,000 rounds of at least 2 ms give the other thread a minute or more of real time, while
    // the game moves on by up to 60 seconds.
    for (int i = 0; i < 30'000 && !condition(); ++i) {
      Engine::Step(0.002);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    // Asked once more after the loop, so the condition must have no side effects. A failure ends
    // Await, but not the test that called it.
    ASSERT_TRUE(condition());
  }
};

TEST_F(VillageMap, WhatIsInViewIsThereAtOnceAndWhatTheCameraHasLeftIsFreedALittleLater) {
  JumpTo(PlaceOf(kGazebo));
  Engine::Step(0.01);
  ASSERT_TRUE(Standing(kGazebo).GetNode());
  EXPECT_FALSE(Land(kHarbour).IsLoaded());
  const std::weak_ptr<Texture> gazebo = Standing(kGazebo).Renders().front()->sprite->texture;
  const std::weak_ptr<Texture> ground = Land(kCottageArea).GetNode()->GetBelow<AreaGround>()->sprite->texture;

  JumpTo(MiddleOf(kHarbour));
  Engine::Step(0.01);
  EXPECT_TRUE(Land(kHarbour).IsLoaded());
  // One second away is too short for the gazebo to be unloaded. The harbour, then left for three,
  // is gone.
  Pass(1);
  JumpTo(PlaceOf(kGazebo));
  Pass(3);
  EXPECT_FALSE(gazebo.expired() || ground.expired()) << "the camera came back in time";
  EXPECT_FALSE(Land(kHarbour).IsLoaded());

  JumpTo(MiddleOf(kHarbour));
  Pass(3);
  EXPECT_TRUE(gazebo.expired());
  EXPECT_TRUE(ground.expired());
}

TEST_F(VillageMap, AWideWindowShowsAllThatStandsInIt) {
  SetScreen({1920, 1080});
  JumpTo(MiddleOf(kGreen), 1.3f);
  Pass(3);
  EXPECT_TRUE(Standing(kGazebo).GetNode());
}

TEST_F(VillageMap, WhatLiesAheadComesBesideTheFramesAndOnlyInItsPresentDesign) {
  JumpTo(MiddleOf(kHarbour));
  // Long enough to free what was loaded before, or the kennel could still be there when the camera
  // comes near again.
  Pass(3);
  JumpTo(MiddleOf(kGreen), 0.6f);
  Engine::Step(0.01);
  constexpr int kKennel = 101010, kPond = 101009;
  ASSERT_FALSE(Standing(kKennel).GetNode());
  // The graphic of the old design, perhaps already on its way. The design changes before it
  // arrives, so it must be dropped and the new one loaded.
  auto& before = Standing(kKennel);
  Point(kKennel).ChangeItemSilence(Point(kKennel).Config().ItemList[0]);
  Await([] { return Standing(kPond).GetNode() && Standing(kKennel).GetNode() && Land(kCottageArea).IsLoaded(); });
  EXPECT_TRUE(Standing(kPond).GetNode()->ActiveInScene());
  EXPECT_TRUE(Standing(kKennel).GetNode()->ActiveInScene());
  EXPECT_FALSE(before.GetNode());
}

TEST_F(VillageMap, ADesignGrowsPartByPartAndComesToLifeLastAlsoAfterItWasUnloaded) {
  // The second round starts from a graphic that Unload has emptied, so the parts must come again
  // after their texture was freed.
  for (int round = 0; round < 2; ++round) {
    auto& cottage = Loaded(kCottage, 0);
    const auto growing = Tasks::Start(&cottage, cottage.PlayShowAnimation());
    const std::weak_ptr<Texture> part = cottage.GetNode()->GetBelow<DesignPart>()->sprite->texture;
    std::vector<std::string> seen;
    ASSERT_TRUE(PassUntil([&] {
      // Notes a view when it differs from the one before, so seen holds the order of growth and
      // not a list of frames.
      if (seen.empty() || seen.back() != PartsShown(cottage)) seen.push_back(PartsShown(cottage));
      return !growing.Running();
    }));
    ASSERT_GT(seen.size(), 5u);
    EXPECT_EQ(std::vector(seen.begin(), seen.begin() + 3), (std::vector<std::string>{"1", "12", "123"}));
    // Together with the next check this means that the whole picture comes with the last view and
    // not earlier.
    EXPECT_EQ(std::ranges::count_if(seen, [](auto& parts) { return parts.ends_with('W'); }), 1);
    EXPECT_EQ(seen.back().substr(seen.back().size() - 2), "LW") << "its loops, and its whole picture";
    EXPECT_TRUE(part.expired());
    cottage.Unload();
  }
}

TEST_F(VillageMap, TheTwelveDesignsOfTheCottageTakeNoMoreThanEightMegabytes) {
  std::size_t bytes = 0;
  // Id 101011 leaves 1 when divided by 3, so Loaded takes ItemList[1], which is Items()[2], as
  // Items() has one more entry in front. The name filter leaves out pictures that aren't the
  // design's own, and a texture behind several sprites counts for each of them.
  for (auto* node : Deco().FindArea(kCottageArea)->Points())
    for (auto& picture : Loaded(node->Id(), node->Id() % 3).Renders())
      if (picture->sprite &&
          picture->sprite->name.starts_with(node->Items()[1 + node->Id() % 3]->Config().BuildingIcon))
        bytes += picture->sprite->texture->pixels.size() * 4;
  // A filter that matched nothing would pass the upper limit, hence the lower one.
  EXPECT_GT(bytes, 1'000'000u);
  EXPECT_LE(bytes, 8'000'000u);
}

TEST_F(VillageMap, WhatIsInterruptedWhileItComesOrGoesIsShownWholeAndKeepsNobodyWaiting) {
  auto& ruin = Standing(kLetterbox);
  const auto whole = PartsShown(ruin);
  const auto going = Tasks::Start(&ruin, ruin.Hide(true));
  Pass(0.5);
  // Show comes while Hide is under way: whoever waits for Hide must be let go, and a scale left
  // half way must return to 1.
  ruin.Show(true);
  Pass(2);
  EXPECT_FALSE(going.Running());
  EXPECT_EQ(PartsShown(ruin), whole);
  for (auto& sprite : ruin.Renders()) EXPECT_EQ(sprite->GetNode()->LocalScale(), Vec3(1, 1, 1));

  auto& built = Loaded(kLetterbox, 1);
  const auto coming = Tasks::Start(&built, built.PlayShowAnimation());
  Pass(0.3);
  // Recording begins before Unload, so a leftover step of the animation that logs in the next 2.6
  // seconds fails the test.
  LogRecorder log;
  built.Unload();
  Pass(0.1);
  EXPECT_FALSE(coming.Running());
  Pass(2.5);
  EXPECT_EQ(log.lines, "");
}

TEST_F(VillageMap, ATouchHitsWhatIsDrawnAndNotItsShadeOrTheAirAroundIt) {
  JumpTo(PlaceOf(kCottage));
  auto& cottage = Loaded(kCottage, 0);
  const auto hits = [&](Vec2 offset) {
    // Offsets are in world units from the cottage's place, and ToScreen depends on where JumpTo
    // has put the camera.
    return cottage.TouchTest(DecoSceneRoot::Instance().mSceneCamera->ToScreen(PlaceOf(kCottage) + offset)).result;
  };
  EXPECT_TRUE(hits({0.5, 2}));
  EXPECT_FALSE(hits({-3, 4}));
  EXPECT_FALSE(hits({2.2, -1.2}));
}

TEST_F(VillageMap, TheGardenWakesWithEachBuildingAndTheFogLiftsFromTheNextAreaAlone) {
  const auto fog = Map().GetNode()->GetBelow<FogMap>();
  const auto cloud = fog->GetAreaParent(kGreen)->GetBelow<SpriteRenderer>();
  const float height = cloud->GetNode()->Position().y;
  JumpTo(MiddleOf(kGreen));
  Pass(0.1);
  EXPECT_FALSE(Standing(kTeaTable).GetNode()) << "under the fog";
  for (auto* node : Deco().FindArea(kCottageArea)->Points()) {
    // Read anew for each building, so every single one must raise the shade, not just all of them
    // together.
    const float before = Land(kCottageArea).Shade().b;
    node->Buy();
    node->BuyFirstItem(node->Config().ItemList[0]);
    node->UnlockNextAfterFirstBuy();
    DecorationHooks::Instance().onNodeBuilt(*node);
    Engine::Step(2);
    EXPECT_GT(Land(kCottageArea).Shade().b, before);
  }
  EXPECT_EQ(Land(kCottageArea).Shade(), Color());
  EXPECT_EQ(cloud->color.a, 1) << "until the player has seen it open";
  EXPECT_TRUE(Standing(kTeaTable).GetNode());

  Deco().FindArea(kGreen)->RemoveMask();
  const auto lifting = Tasks::Start(fog.get(), DecorationHooks::Instance().map.LiftFog(kGreen));
  // The task must end between 0.4 and 1.1 seconds. By then the rise, which takes twice as long as
  // the fade, must have gained its full 2 units.
  Pass(0.4);
  EXPECT_TRUE(lifting.Running());
  Pass(0.7);
  EXPECT_FALSE(lifting.Running());
  EXPECT_EQ(cloud->color.a, 0);
  EXPECT_FLOAT_EQ(cloud->GetNode()->Position().y, height + 2);
  EXPECT_TRUE(fog->IsShow(kHarbour));
}

TEST_F(VillageMap, AnAreaFetchesWhatItLacksAndAsksAgainOnlyForWhatHasFailed) {
  auto& versions = VersionManager::Instance();
  const auto needed = AssetCheckManager::GetResRequired(kCottageArea);
  for (auto& [group, path] : needed) EXPECT_TRUE(versions.GetGroupVersion(group)->Find(path)) << path;

  const auto folder = Files::DataFolder() + "/server";
  const FolderServer server(folder);
  Device::Get().reachability = Reachability::Local;
  ConfigurationController::Instance().Res_Server_URL_Beta = server.url;
  const auto newer = versions.GetLocalVersion()->Clone();
  // The group is copied before its hashes change, as the clone may share it with the local
  // version, and then the two wouldn't differ.
  const auto group = newer->ResGroups["Building"] = std::make_shared<VersionItemInfo>(*newer->ResGroups["Building"]);
  const auto first = needed[needed.size() - 1].resPath, second = needed[needed.size() - 2].resPath;
  // Just the hash changes. Md5 stays, so the old bundle that serve copies still fits the sum in
  // the newer version.
  for (auto& name : {first, second}) group->AssetBundles[name].HashString = "new";
  versions.SetRemoteVersion(newer);
  const auto serve = [&](const std::string& name) {
    FilePathTools::CopyFile(versions.GetBundleFile(name), folder + "/android/" + newer->Version + "/" + name);
  };
  EXPECT_EQ(AssetCheckManager::GetNeedDownloadFiles().size(), 2u);

  // Exactly the price, so that the notice can't come from a lack of coins.
  UserData::Instance().SetRes(ResourceId::Coin, Point(kLetterbox).Price(), {});
  Open(UINameConst::UIPopupTask);
  Press("Root/List/Viewport/Content/Area0/Row0/Button");
  ASSERT_TRUE(Shows(UINameConst::UINotice)) << "it can't be repaired yet";
  for (auto window : {UINameConst::UINotice, UINameConst::UIPopupTask}) UIManager::Instance().CloseWindow(window, true);
  JumpTo(Deco().FindArea(kCottageArea)->GetGraphic().Anchor("LoadingTip")->Position());
  Pass(0.1);
  // Held as a Ref, which turns null when the button is destroyed; the wait after the second
  // download relies on this.
  const Ref<Node> button = UIRoot::Instance().WorldUI()->FindDeep("DownloadButton");
  ASSERT_TRUE(button);
  EXPECT_LT(Standing(kLetterbox).Renders().front()->shade.r, 1);

  serve(first);
  // The second file isn't on the server yet, so the button comes back and that one file is left to
  // fetch.
  Pointer::Press(button.get());
  EXPECT_FALSE(button->Active());
  Await([&] { return button->Active(); });
  EXPECT_EQ(AssetCheckManager::GetAreaResNeedToDownload(kCottageArea), (FileSums{{second, group->Find(second)->Md5}}));

  serve(second);
  Pass(1);
  Pointer::Press(button.get());
  Await([&] { return !button; });
  Pass(1.1);
  EXPECT_EQ(Standing(kLetterbox).Renders().front()->shade, Color());
}

TEST_F(GameTest, AThingOnTheMapAnswersAPurchaseAndKeepsItsState) {
  auto tables = Json::Parse(LoadAsset<TextAsset>("Configs/Decoration/DecorationConfig")->text);
  tables.Set("interactelement", Json::Parse(R"([{"Id": 4, "Path": "Gate", "DefaultAnim": "shut"}])"));
  tables.Set("interactlogic", Json::Parse(R"([{"Id": 1, "ElementId": 4, "StartAnim": "swing"},
                                              {"Id": 2, "ElementId": 4, "StartAnim": "swing", "EndAnim": "open"}])"));
  // Each call reads the tables again and builds a fresh map, as after a start, so a state can
  // carry over through the save alone.
  const auto load = [&] {
    DecorationConfigManager::Instance().InitConfig(tables.Write());
    auto* map = ParseTemplate(R"(<Node><Node name="Gate"><Animator><Clip name="open"/><Clip name="shut"/>
                                 <Clip name="swing" length="1"/></Animator></Node></Node>)",
                              "Map")
                    ->Create();
    InteractLogicManager::Instance().LoadElement(*map);
    return map->GetBelow<Animator>();
  };
  auto gate = load();
  EXPECT_EQ(gate->Current(), "shut");
  // Row 1 has no EndAnim: the gate swings, but the save still says shut. Row 2 stores open at
  // once, without waiting for the clip of one second, so the restart right after it loses nothing.
  InteractLogicManager::Instance().Interact(1);
  EXPECT_EQ(gate->Current(), "swing");
  EXPECT_EQ(load()->Current(), "shut");
  InteractLogicManager::Instance().Interact(2);
  Restart();
  EXPECT_EQ(load()->Current(), "open");
}

}  // namespace
