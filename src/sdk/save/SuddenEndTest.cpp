#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <filesystem>
#include <random>

#include "engine/io/Preferences.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageMerge.h"

namespace {

constexpr int kInterval = 20;  // frames between two saves, at one change a frame
constexpr double kFrame = 0.1;

StorageManager& ReadSave(const std::string& file) {
  Preferences::Open(file);
  return StorageManager::Instance();
}

// Each move changes several records together, as a merge does.
struct Game {
  explicit Game(const std::string& file) : save(ReadSave(file)) { save.SetLocalInterval(kInterval * kFrame); }
  ~Game() {
    Engine::Shutdown();
    ResetSingletons();
    Preferences::Open("");
  }

  int Moves() const { return home.energy; }
  void Move() {
    ++home.energy;
    if (items.size() == 300) items.Clear();
    items.Add(Moves());
    home.recordData.Set(std::to_string(Moves() % 50), std::string(Moves() % 70, 'x'));
    if (Moves() % 7 == 0) home.level = Moves();  // is saved at once
  }
  bool Whole() const {
    return home.level == Moves() / 7 * 7 && Moves() == (items.empty() ? 0 : items[items.size() - 1]);
  }

  StorageManager& save;
  StorageHome& home = save.GetStorage<StorageHome>();
  StorageList<int>& items = save.GetStorage<StorageMerge>().mergeUnlockItem.unlockIds;
};

// Plays in a process of its own, which is killed at a random moment. Gives the moves that had been made by then.
int PlayUntilKilled(const std::string& file, int microseconds) {
  auto* moves = static_cast<std::atomic<int>*>(
      mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  auto player = fork();
  if (player == 0) {
    alarm(20);
    Game game(file);
    while (true) {
      game.Move();
      Engine::Step(kFrame);
      *moves = game.Moves();
    }
  }
  usleep(microseconds);
  kill(player, SIGKILL);
  int status = 0;
  waitpid(player, &status, 0);
  EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL);
  int made = *moves;
  munmap(moves, sizeof *moves);
  return made;
}

TEST(SuddenEnd, EveryStartFindsAWholeSaveThatIsNoOlderThanTheInterval) {
  auto folder = testing::TempDir() + "sudden" + std::to_string(getpid());
  std::filesystem::create_directories(folder);
  std::minstd_rand random(std::random_device{}());
  int last = 0;
  // On a busy machine many of the games are killed before their first move.
  for (int times = 0; times < 24 || (last <= kInterval && times < 200); ++times) {
    const int longest = 30'000 * std::max(1, times - 23);  // microseconds; a slow game gets ever more
    int made = std::max(last, PlayUntilKilled(folder + "/save", random() % longest));
    Game game(folder + "/save");
    EXPECT_TRUE(game.Whole()) << game.Moves() << " moves, level " << game.home.level;
    EXPECT_GE(game.Moves(), made - kInterval);
    EXPECT_GE(game.home.level, made / 7 * 7);
    last = game.Moves();
  }
  EXPECT_GT(last, kInterval);
  std::filesystem::remove_all(folder);
}

}  // namespace
