#pragma once
// FirstChapter weaves the first chapter into a newcomer's first minutes:
//   the arrival, three nodes, home and on to the board;  the letterbox, the fourth node;  the fifth, and home again.
// What comes next is read from the save, so the game may be closed at any moment. Nothing here concerns a player
// without chapters.

#include "minigame/chapters/PlotSys.h"

class FirstChapter : public Singleton<FirstChapter> {
 public:
  Task<> PlayArrival();  // at each start
  // Goes on where the save has left the introduction. True while that leads the player.
  bool ResumeIntroduction();
  Task<bool> EnterAfterRepair(Ref<DecoNode> built);  // true when the chapter has taken over

  // --- What the chapter's scene asks ---

  // The way back is closed while the village would take the coins that are meant for the first nodes.
  bool KeepsPlayer() const;
  bool MayQuitGames() const;
  Task<> TellOfPurchase(const ChapterNode* node);
  bool LeadsHomeAfter(int place);  // of the node that has just been finished, from 1; true when it does so now

 private:
  bool EnterFromVillage();
  void ComeHome();
  Task<bool> CallAgain();  // true when the chapter is entered
  Task<> ResumeSecondCall();

  TaskHandle onTheWay_;  // home, or back into the theatre
};
