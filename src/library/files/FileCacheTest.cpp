/*
 * Checks the picture, file and table caches against servers on this machine and a data folder of
 * the test's own. The fixture points Files at that folder and afterwards takes down the engine and
 * the singletons, so what one test leaves in memory or on the device doesn't reach the next.
 * Within a test, resetting the singletons or clearing the memory cache stands for a new run, which
 * shows what comes from the device.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "engine/draw/Pictures.h"
#include "engine/io/Files.h"
#include "engine/testing/EchoServer.h"
#include "library/files/FacebookPicMgr.h"
#include "library/files/NetworkFileIOManager.h"
#include "sdk/ConfigurationController.h"
#include "sdk/TableManager.h"

struct TableBell {
  int Id = 0;
  std::string Sound;
  FIELDS(TableBell, Id, Sound)
  int GetID() const { return Id; }
};

namespace {

class FileCacheTest : public testing::Test {
 protected:
  // The member initialisers have already run, so data_ and shipped_ hold the folders that were set
  // before this call.
  FileCacheTest() { Files::SetFolders(folder_, shipped_); }
  ~FileCacheTest() override {
    // The engine and the managers go before the folder they use is deleted. The process id in its
    // name keeps test runs at the same time apart.
    Engine::Shutdown();
    ResetSingletons();
    std::filesystem::remove_all(folder_);
    Files::SetFolders(data_, shipped_);
  }
  std::string data_ = Files::DataFolder(), shipped_ = Files::ShippedFolder();
  std::string folder_ = testing::TempDir() + "files" + std::to_string(getpid());
};

TEST_F(FileCacheTest, AFriendsStoredPictureComesFirstAndAFreshOneAfterIt) {
  int served = 0;  // each picture is one pixel wider than the one before
  LocalServer server([&](const std::string&) {
    Texture picture;
    picture.width = ++served;
    picture.height = 1;
    picture.pixels.resize(static_cast<std::size_t>(picture.width));
    return LocalServer::Found(Pictures::EncodePng(picture));
  });
  auto widthsOf = [&](const std::string& id) {
    ConfigurationController::Instance().Facebook_Picture_URL = server.url;
    // The callback writes into this local vector, so the reply has to arrive in the single step
    // below, before the return.
    std::vector<int> widths;
    FacebookPicMgr::Instance().GetFacebookPic(id, [&](const std::string&, std::shared_ptr<Texture> picture) {
      widths.push_back(picture ? picture->width : 0);
    });
    Http::waitsForReplies = true;
    Engine::Step(0.01);
    Http::waitsForReplies = false;
    return widths;
  };
  EXPECT_EQ(widthsOf("7"), std::vector{1});
  EXPECT_EQ(widthsOf("7"), std::vector{1}) << "from memory";
  // Empties the memory but leaves the folder. The stored picture of width 1 comes first, then the
  // server's second one of width 2.
  Engine::Shutdown();
  ResetSingletons();
  EXPECT_EQ(widthsOf("7"), (std::vector{1, 2}));
  // One call with no picture is expected for each: the first three are refused as a whole, the
  // others for a slash, a question mark or an equals sign.
  for (auto* id : {"", "0", "..", "../me", "7?fields=email", "7/8"}) EXPECT_EQ(widthsOf(id), std::vector{0}) << id;
}

TEST_F(FileCacheTest, AFileIsFetchedOnceForAllAndAFailureIsNotKept) {
  EchoServer server;
  std::vector<std::string> got;
  auto ask = [&](const std::string& path) {
    NetworkFileIOManager::Instance().GetFileBytesWithUrl(
        server.url + path, [&](bool success, const NetworkFileIOManager::Data& bytes, int status) {
          got.push_back((success ? "got " : "failed ") + std::to_string(status) + " " + bytes->substr(0, 5));
        });
  };
  auto wait = [&](std::size_t answers) {
    // Gives up after 15000 turns of at least 2 ms, about 30 seconds, so a lost answer fails the
    // expectations instead of hanging the test.
    for (int i = 0; i < 15000 && got.size() < answers; ++i) {
      Engine::Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  };
  ask("/face");
  // Joins the download that the first call began, hence two answers from one request.
  ask("/face");
  wait(2);
  EXPECT_EQ(server.requests, 1);
  ask("/face");  // in memory
  FileMemoryCacheManager::Instance().ClearMemoryCache();
  ask("/face");  // on the device
  EXPECT_EQ(server.requests, 1);
  // Status 200 marks the answers of the download, 0 those from memory or the device.
  EXPECT_EQ(got, (std::vector<std::string>{"got 200 GET /", "got 200 GET /", "got 0 GET /", "got 0 GET /"}));

  got.clear();
  ask("/missing");
  ask("/missing");
  wait(2);
  ask("/missing");
  wait(3);
  // The count goes on from the one request for /face: the two calls together add one, and the call
  // after the failure adds another.
  EXPECT_EQ(server.requests, 3);
  EXPECT_EQ(got, std::vector<std::string>(3, "failed 404 none"));
}

TEST_F(FileCacheTest, TheFileUsedLongestAgoMakesRoom) {
  auto& cache = FileMemoryCacheManager::Instance();
  auto file = std::make_shared<const std::string>(4 << 20, 'x');
  // Twelve files of 4 MiB make 48 of the 50 MiB. Reading "0" leaves "1" as the oldest, so "1" goes
  // when "12" comes. Adding "12" again replaces it and pushes nobody out, and "large" is exactly
  // at the limit for one file and is refused.
  for (int i = 0; i < 12; ++i) cache.AddDataToMemoryCache(std::to_string(i), file);
  cache.GetDataFromMemoryCache("0");
  cache.AddDataToMemoryCache("12", file);
  cache.AddDataToMemoryCache("12", file);
  cache.AddDataToMemoryCache("large", std::make_shared<const std::string>(5 << 20, 'x'));
  EXPECT_TRUE(cache.GetDataFromMemoryCache("0"));
  EXPECT_FALSE(cache.GetDataFromMemoryCache("1"));
  EXPECT_FALSE(cache.GetDataFromMemoryCache("large"));
  EXPECT_EQ(cache.CurrentMemoryCacheSize(), 48u << 20);
}

TEST_F(FileCacheTest, ATableIsAListUnderTheNameOfItsRows) {
  auto& tables = TableManager::Instance();
  std::string rows = R"([{"Id": 1, "Sound": "ding"}, {"Id": 2, "Sound": "dong"}])";
  EXPECT_EQ(TableManager::DeSerialize<TableBell>(rows).size(), 2u);
  // Rows wrapped in an object are read just like a bare list.
  EXPECT_EQ(TableManager::DeSerialize<TableBell>("{\"v\": " + rows + "}").size(), 2u);
  // What lies in the test folder takes the place of the shipped tables.
  ASSERT_TRUE(Files::Write(folder_ + "/TestConfig/bell.json", rows));
  EXPECT_EQ(tables.GetTableByID<TableBell>(2)->Sound, "dong");
  EXPECT_FALSE(tables.GetTableByID<TableBell>(3));
}

}  // namespace
