#pragma once
// Month lets a FingerPlayer live through the days of the staff's rota, from a fresh install and against the real
// server. He comes a few times a day, plays until the energy is gone, joins what comes and never pays. Designers read
// from its table how far he gets in each event, and how much is pressed upon him.
//   Month month(trial, server, Month::Usual());
//   while (month.Days().size() < 28) month.PlayADay();
//   std::cout << month.Table();

#include "activity/LiveFeature.h"
#include "testing/FingerPlayer.h"

class TestServer;
class Trial;

class Month : LiveFeature {
 public:
  struct Habits {
    std::vector<int> hours;  // of his visits, in UTC
    bool isKeen = false;     // watches videos, spends his diamonds on energy, and works for what events collect
    int firstDay = 1;        // of the rota, on which he installs the game
    unsigned seed = 1;
    std::string pictures = {};  // a folder for his screens; without one none are taken
  };
  static Habits Usual() { return {.hours = {8, 13, 19}}; }
  static Habits Keen() { return {.hours = {7, 12, 17, 21}, .isKeen = true}; }

  // The trial is a newcomer's, and hasn't started.
  Month(Trial& trial, TestServer& server, Habits habits);
  void PlayADay();  // throws std::runtime_error when he gets stuck

  using Row = std::vector<std::string>;  // windows that have opened by themselves, with no move between them
  struct Novelty {
    std::string name;  // of a window, or of the folder that an event's windows share
    int minute = 0;    // of playing, since he installed the game
  };
  struct Day {
    int level = 0, diamonds = 0, purse = 0;  // in the evening; the purse holds coins
    int repairsLeft = 0;                     // in the whole village
    int seconds = 0;
    int energy = 0;  // spent
    int orders = 0, coins = 0;
    int moves = 0, movesWithoutOrder = 0;  // on the board; the latter with no order's card on the screen
    std::vector<Row> rows = {};
    std::vector<Novelty> news = {};  // what has come by itself for the first time
  };
  const std::vector<Day>& Days() const { return days_; }

  struct FirstHour {
    int moves = 0, withThreeOrders = 0;  // or more; on a phone the third may stand half in view
    int withTwins = 0;                   // two orders want the same, or are of one villager
  };
  const FirstHour& InTheFirstHour() const { return firstHour_; }

  // One run of an event.
  struct Run {
    std::string type;
    int firstDay = 0, lastDay = 0;  // on which he has met it
    bool isWhole = false;           // he had all its days
    int have = 0, need = 0;         // on the way to its last prize; a score may go on beyond that
    int doneOnDay = 0;
    int Percent() const { return need > 0 ? 100 * have / need : 0; }
  };
  const std::vector<Run>& Runs() const { return runs_; }

  std::string Table() const;

 private:
  std::int64_t Midnight(int day) const;  // with which that day of his begins
  void Visit(std::int64_t at, int seconds);
  void Rest(double seconds);
  void NoteWindows(bool cameByThemselves);
  void EndRow();
  void NoteMove();
  void NoteRuns();
  void LookAround();
  void TakePicture(const std::string& name);

  void OnCoins(int count) override;
  void OnSpent(int id, int count) override;
  void OnOrderDone(const StorageOrderItem&, OrderStep step, const Vec3&) override;

  Trial& trial_;
  TestServer& server_;
  const Habits habits_;
  FingerPlayer player_;
  std::vector<Day> days_;
  FirstHour firstHour_;
  std::vector<Run> runs_;
  std::map<std::string, std::size_t> runsById_;
  std::set<std::string> met_, pictured_;
  std::map<std::string, int> glances_;  // at each window
  std::set<int> open_;                  // the nodes of the windows that he knows to be open
  Row row_;
  double playedSeconds_ = 0;
};
