/*
 * Runs the packer on small contents and checks what comes out: the bundles, the list of mistakes,
 * the cache of drawn atlases and the folder for a server. A test writes its source files, calls
 * Pack or CanPack, and then reads the result through the same manager that the game uses or
 * straight from the files. The expected mistakes name lines, so the line breaks within the written
 * texts matter.
 */
#include "assets/AssetUtils.h"
#include "assets/testing/PackedContent.h"
#include "assets/versions/VersionInfo.h"
#include "engine/core/Json.h"
#include "engine/io/BundleFile.h"

namespace {

struct Packer : PackedContent {
  // A key with all languages, but for those that `others` gives.
  static std::string Line(const std::string& key, const std::string& others = R"("de": "{0} Rosen")") {
    // By default German has its own text and the nine other languages share the English one.
    // `others` takes the place of the German entry, so without "de" in it the key lacks German.
    auto line = "\"" + key + "\": {" + others;
    for (auto* language : {"en", "fr", "es", "pt", "ru", "tr", "jp", "kr", "zh"})
      line += std::string(", \"") + language + "\": \"{0} roses\"";
    return line + "}";
  }
  // One sprite, filled by a single rectangle, so that one pixel is enough to tell its colour.
  // `fill` is a colour or, after "@", the name of one.
  static std::string Garden(const std::string& fill) {
    return "<Atlas size='200'><Svg name='Rose'><rect width='200' height='200' fill='" + fill + "'/></Svg></Atlas>";
  }
  std::string Mistakes() const {
    // Throws when there is no such file, so Pack must have run before.
    auto lines = Files::Read(folder + "/shipped/mistakes.txt").value();
    const auto content = folder + "/content/";
    // Takes the folder of this test out of the lines, which leaves paths that the expected texts
    // can spell out.
    for (auto at = lines.find(content); at != lines.npos; at = lines.find(content)) lines.erase(at, content.size());
    return lines;
  }
  std::uint32_t ColorOfTheRose() {
    Restart();
    return ResourcesManager::Instance().GetSpriteVariant("Garden", "Rose")->texture->pixels[0];
  }
};

TEST_F(Packer, TheTextsOfAllFeaturesBecomeATableForEachLanguage) {
  Write("Texts/Garden.json", "{" + Line("roses") + "}");
  Write("Texts/Loading.json", "{" + Line("wait", R"("de": "Noch {0}")") + "}");
  Pack();
  EXPECT_EQ(Mistakes(), "");
  EXPECT_EQ(ResourcesManager::Instance().LoadResource<TextAsset>("Configs/LocaleConfig/locale_de")->text,
            R"([{"Key":"roses","Value":"{0} Rosen"},{"Key":"wait","Value":"Noch {0}"}])");
  // The texts of Loading.json stand in the common table like the others, and once more in a
  // built-in table of their own.
  EXPECT_EQ(LoadBuiltIn<TextAsset>("Export/Configs/LocaleConfig/locale_loading_de")->text,
            R"([{"Key":"wait","Value":"Noch {0}"}])");
}

// The second run finds the files unchanged and must still report the same mistakes: work that was
// done before may not hide them.
TEST_F(Packer, MistakesAreNamedWithFileAndLineUntilTheyAreMended) {
  Write("Configs/Well/Well.json", "{\n\"a\": 1\n\"b\": 2}");
  Write("SpriteAtlas/Garden.xml", "\n" + Garden("@nothing"));
  Write("Texts/A.json", "{\n" + Line("roses") + ",\n" + Line("tulips", R"("ge": "Tulpen")") + "}");
  Write("Texts/B.json", "{" + Line("roses") + ",\n" + Line("daisies", R"("de": "Blumen")") + "}");
  for (int run = 0; run < 2; ++run) {
    Pack();
    EXPECT_TRUE(Mistakes().starts_with("Configs/Well/Well.json:3: ")) << Mistakes();
    // The wording of the first mistake is left open, so the comparison begins after its line. From
    // there on the text must match to the letter.
    EXPECT_EQ(Mistakes().substr(Mistakes().find('\n') + 1),
              "SpriteAtlas/Garden.xml:2: there is no colour '@nothing'\n"
              "Texts/A.json:3: 'tulips' has the unknown language 'ge'\n"
              "Texts/A.json:3: 'tulips' lacks de\n"
              "Texts/B.json:1: 'roses' stands in Texts/A.json:2 already\n"
              "Texts/B.json:2: 'daisies' has other places for values in 'de' than in 'en'\n");
  }
}

TEST_F(Packer, TheRowsOfEachFeatureJoinTheirDocument) {
  Write("Configs/Well/Well.json", R"({"deep": [{"Id": 1}], "dry": []})");
  // A name joined with "+" stands for several tables, so the row with the Id 3 goes into "deep"
  // and into "dry".
  Write("Configs/Well/Well.Frog.json", R"({"deep+dry": [{"Id": 3}]})");
  Write("Configs/Well/Well.Bucket.json", "{\"deep\": [{\"Id\": 2}],\n\"wet\": []}");
  Write("Configs/Well/Pond.Frog.json", "{}");
  Pack();
  // The document's own rows come first, then those of Bucket and Frog, although Frog was written
  // before Bucket.
  EXPECT_EQ(ResourcesManager::Instance().LoadResource<TextAsset>("Configs/Well/Well")->text,
            R"({"deep":[{"Id":1},{"Id":2},{"Id":3}],"dry":[{"Id":3}]})");
  EXPECT_EQ(Mistakes(),
            "Configs/Well/Pond.Frog.json:1: there is no Pond.json to add these rows to\n"
            "Configs/Well/Well.Bucket.json:2: Well.json has no table 'wet'\n");
}

TEST_F(Packer, TwoFeaturesCannotTakeTheSameId) {
  Write("Configs/Global/GlobalConfig.A.json", R"({"guideminigame": [{"Id": 7}]})");
  // The clash lies in "guideminigame", which this file reaches through the joined name. The 7 in
  // "sound" belongs to another table and has no rival.
  Write("Configs/Global/GlobalConfig.B.json", R"({"sound": [{"Id": 7}], "guide+guideminigame": [{"Id": 7}]})");
  Pack();
  EXPECT_NE(Mistakes().find("GlobalConfig.B.json:1: the Id 7 stands in GlobalConfig.A.json too"), std::string::npos)
      << Mistakes();
}

TEST_F(Packer, WhatTheGameWouldRefuseInATableIsNamedWithFileAndLine) {
  // From the third line on each line holds one mistake: a text for a number, a misspelt column, a
  // column given twice, an Id given twice, and an object in place of a list.
  Write("Configs/Order/OrderConfig.json", R"({"orderitem": [
      {"Id": 1}, {"Id": 2,
        "Price": "dear"},
      {"Id": 3, "Prize": 4},
      {"Id": 4, "Price": 1, "Price": 2},
      {"Id": 4}],
      "orderfix": {}})");
  Pack();
  for (auto* mistake :
       {"1: the table 'orderhead' is missing", "3: Price: \"dear\" is no ", "4: 'orderitem' has no column 'Prize'",
        "5: 'Price' stands twice", "6: the Id 4 stands twice", "7: a table is a list"})
    EXPECT_NE(Mistakes().find(std::string("Configs/Order/OrderConfig.json:") + mistake), std::string::npos)
        << Mistakes();
}

TEST_F(Packer, AnAtlasIsDrawnAgainOnlyWhenItOrOneOfItsColoursChanges) {
  auto pack = [&](const std::string& rose, const std::string& moss) {
    Write("Styles/Look.xml",
          "<Look><Color name='rose' value='" + rose + "'/><Color name='moss' value='" + moss + "'/></Look>");
    std::filesystem::remove_all(folder + "/shipped");  // as in another work tree
    Pack();
    // Counts the files without an extension in the cache, which outlives the removal of the
    // shipped folder. Their number grows by one when an atlas is drawn anew.
    return std::ranges::count_if(std::filesystem::recursive_directory_iterator(folder + "/cache"),
                                 [](auto& file) { return file.is_regular_file() && !file.path().has_extension(); });
  };
  Write("SpriteAtlas/Garden.xml", Garden("@rose"));
  EXPECT_EQ(pack("#ff0000", "#00ff00"), 1);
  // Only moss has changed, which this atlas doesn't use, so the drawing from the cache serves
  // again.
  EXPECT_EQ(pack("#ff0000", "#008800"), 1);
  // A pixel has alpha in its highest byte and red in its lowest: #ff0000 reads as 0xff0000ff and
  // #0000ff as 0xffff0000.
  EXPECT_EQ(ColorOfTheRose(), 0xff0000ffu);
  // The new drawing lies beside the old one, hence 2.
  EXPECT_EQ(pack("#0000ff", "#008800"), 2);
  EXPECT_EQ(ColorOfTheRose(), 0xffff0000u);
}

TEST_F(Packer, AMistakeInTheMapCostsOnlyTheThingThatItIsAbout) {
  const std::string world = "Decoration/Worlds/World1/";
  Write(
      "Resources/Settings/AssetConfigPrototype.json",
      R"({"Groups": [{"GroupName": "All", "Paths": [{"Path": "Styles"}, {"Path": "Decoration\\/.*"}, {"Path": "Configs\\/.*"}]}]})");
  // Node 7 has a row and a default item with an icon. There is no node 8, on which the first
  // mistake below rests.
  Write("Configs/Decoration/DecorationConfig.json", R"({"worlds": [{"Id": 1}],
      "nodes": [{"Id": 7, "DefaultItem": 70}], "item": [{"Id": 70, "BuildingIcon": "Rose"}]})");
  Write(world + "Prefabs/Map/WorldMap.xml", R"(<Node><Node name="MinPosition" position="0 -13"/>
      <Node name="MaxPosition" position="40 0"/><Node name="5" position="20 0"/></Node>)");
  Write(world + "Atlases/Area5Atlas.xml", Garden("#ff0000"));
  Write(world + "Atlases/Ground5.xml",
        "<Atlas size='8'><Svg name='ground' pivot='0 1'><rect width='8' height='8'/></Svg></Atlas>");
  // Point 8 has no row, and the thistle of point 7 has no sprite. Point 7 itself is in order and
  // has to reach the map all the same.
  Write("Map/World1/Area5.xml", R"(<Area id="5" ground="7 13">
      <Point id="8" at="1 1"/>
      <Point id="7" at="9.5 3"><Neglected><thistle at="1 1"/></Neglected></Point></Area>)");
  Pack();
  EXPECT_EQ(Mistakes().substr(Mistakes().find("Map/")),  // after the tables that this small document lacks
            "Map/World1/Area5.xml:2: the table nodes has no row 8\n"
            "Map/World1/Area5.xml:3: there is no sprite 'thistle' in Build5Atlas\n");
  auto& resources = ResourcesManager::Instance();
  // The item's icon got its atlas in spite of the two mistakes.
  EXPECT_TRUE(resources.GetSpriteVariant("Design70", "Rose-1"));
  std::string chunks;  // the nodes of each
  const auto map = Json::Parse(resources.LoadResource<TextAsset>("Configs/Decoration/DynamicMap_1")->text);
  for (auto& chunk : map["_chunks"].Elements()) {
    for (auto& block : chunk["_blocks"].Elements()) chunks += block["_nodeId"].Write();
    chunks += "|";
  }
  // An empty chunk comes first, then three whose ids read 0, 70 and 7. The refused point 8 stands
  // nowhere.
  EXPECT_EQ(chunks, "|0|70|7|");
}

TEST_F(Packer, PlayersGetNothingOfTheWorkshop) {
  Write("Texts/Garden.json", "{" + Line("roses") + "}");
  Write("Texts/Pretend.json", "{" + Line("advert") + "}");
  Write("Prefabs/Pretend/UIAdvert.xml", "<Node name='UIAdvert'/>");
  Pack();
  // Shows that an ordinary run does pack the prefab; without this the checks below would pass even
  // if it had never been packed.
  ASSERT_TRUE(std::filesystem::exists(FileOf("prefabs/pretend.ab")));
  // The release goes into the folder that the first run filled, so it also has to clear away what
  // that run left there.
  Pack("release " + folder + "/shipped");
  EXPECT_FALSE(std::filesystem::exists(FileOf("prefabs/pretend.ab")));
  EXPECT_FALSE(std::filesystem::exists(folder + "/shipped/packed.json"));
  // The key "advert" of Pretend.json is gone from the texts as well.
  EXPECT_EQ(ResourcesManager::Instance().LoadResource<TextAsset>("Configs/LocaleConfig/locale_en")->text,
            R"([{"Key":"roses","Value":"{0} roses"}])");
}

TEST_F(Packer, AReleaseWithAServerNeedsItsPublishersPages) {
  // With a server set, only the web address is taken; the two page names and the empty setting are
  // refused. The terms keep a web address throughout, so the privacy page alone decides.
  const std::pair<const char*, bool> cases[] = {
      {"https://example.org/privacy", true}, {"Pages/OfflinePrivacy", false}, {"Pages/Forgotten", false}, {"", false}};
  for (auto [page, isTaken] : cases) {
    const Json settings = Json::Object{{"API_Server_URL_Release", "https://example.org"},
                                       {"PrivacyPolicyURL", page},
                                       {"TermsOfServiceURL", "https://example.org/terms"}};
    Write("Resources/Settings/ConfigurationController.json", settings.Write());
    EXPECT_EQ(CanPack("release " + folder + "/shipped"), isTaken) << page;
  }
}

TEST_F(Packer, AServerOffersTheSameBundlesCompressedAndEachReleaseItsOwn) {
  Write("SpriteAtlas/Garden.xml", Garden("#ff0000"));
  Pack("publish " + folder + "/shipped " + folder + "/server");
  const std::string name = "spriteatlas/garden.ab", file = folder + "/server/android/v1_0_0/" + name;
  VersionInfo shipped, offered;
  ReadJson(LoadBuiltIn<TextAsset>("VersionFile/Version")->text, shipped);
  ReadJson(Files::Read(folder + "/server/android/Version.1.txt").value(), offered);
  // The hash is the same on both sides, while the MD5 is that of the file as the server offers it,
  // compressed.
  EXPECT_EQ(offered.Find(name)->HashString, shipped.Find(name)->HashString);
  EXPECT_EQ(offered.Find(name)->Md5, AssetUtils::BuildFileMd5(file));
  // The picture has a single colour, so it shrinks to less than a tenth.
  EXPECT_LT(std::filesystem::file_size(file) * 10, std::filesystem::file_size(FileOf(name)));
  EXPECT_TRUE(BundleFile::Open(file, name)->Load("garden", SpriteAtlas::kAsset));

  // VersionCode is new in both cases, so RootVersion decides: v1_0_0 was published above and is
  // refused, v1_1_0 is still free.
  for (auto [version, isTaken] : {std::pair{"v1_0_0", false}, {"v1_1_0", true}}) {
    const Json settings = Json::Object{{"RootVersion", version}, {"VersionCode", "2"}};
    Write("Resources/Settings/AssetConfigController.json", settings.Write());
    EXPECT_EQ(CanPack("publish " + folder + "/shipped " + folder + "/server"), isTaken) << version;
  }
}

}  // namespace
