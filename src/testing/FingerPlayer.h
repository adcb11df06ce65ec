#pragma once
// FingerPlayer plays the whole game with real touches, as somebody who reads nothing: follows the tutorial's hand,
// tries the buttons of whatever window is open and then leaves it, merges, hands in, builds, and looks behind every red
// point. He keeps nothing of the game, so he plays on after a restart.
//   FingerPlayer player;
//   while (player.Act() != FingerPlayer::Idle) trial.Pass(0.3);

#include <random>
#include <set>

#include "engine/ui/Controls.h"

class MergeBoard;
class UIWindow;

class FingerPlayer {
 public:
  struct Habits {
    bool spends = false;  // money and diamonds
    bool watchesVideos = false;
    bool avoidsFrenzy = false;  // else it stays on once he has tried its switch, and small items are never made
    bool browses = false;       // looks into the events of the strip now and then, also without a red point
    bool refills = false;       // buys energy while it is cheap, for diamonds that he has won
    bool collects = false;      // makes items for the events too, and not for orders alone
    int whims = 0;              // of a hundred deeds, so many press any button that he can reach; few in a hand game
    unsigned seed = 1;
  };
  FingerPlayer() : FingerPlayer(Habits{}) {}
  explicit FingerPlayer(Habits habits) : habits_(habits), dice_(habits.seed) {}

  enum Outcome {
    Played,  // on the main board or at home
    Dealt,   // with a window, a story or a step of the tutorial
    Waited,  // nothing takes a touch now
    Idle,    // he stands on the board, and has nothing left to do until time has passed
  };
  Outcome Act();  // one deed, which takes the frames of its touches and no more

  // The topmost window, but for the two screens and what takes no answer; none when the player is free.
  static UIWindow* WindowInTheWay();

 private:
  // What he has done in a window since it opened.
  struct Visit {
    double since = 0;  // Clock::RealTime
    int deeds = 0;
    int grants = 0;       // of the wallet; after a payment every button is worth another try
    std::set<int> tried;  // nodes
  };

  // --- Windows ---
  static void FollowTheHand();
  Outcome DealWith(UIWindow& window);
  bool TryAButton(UIWindow& window, Visit& visit);
  bool IsWorthTrying(const Button& button) const;
  void Leave(UIWindow& window);
  bool FollowAWhim();

  // --- The two screens ---
  Outcome PlayOnTheBoard(Node& screen, MergeBoard& board);
  Outcome PlayAtHome(Node& screen);
  bool LookBehindARedPoint(Node& screen);
  static bool HandIn();
  static bool MergeOrUse(MergeBoard& board);
  static bool OpenAChest(Node& screen, MergeBoard& board);
  static bool MakeRoom(Node& screen, MergeBoard& board);
  bool Produce(MergeBoard& board) const;
  bool MayRefill() const;

  int Roll(int sides) { return static_cast<int>(dice_() % static_cast<unsigned>(sides)); }

  const Habits habits_;
  std::mt19937 dice_;                    // his own, so that he draws nothing from the game's
  std::map<int, Visit> visits_;          // by the window's node
  std::map<std::string, int> lookedAt_;  // the move at which he last pressed a button with a red point
  int moves_ = 0, homeAt_ = 0;
  bool hasWorkedSinceHome_ = true;
};
