#pragma once
// What the chapters and their games tell on the EventBus. The two that frame a level are in handgames/HandGames.h.

struct EventRefreshMiniGameEntrance {};  // a chapter was left, or its reward taken
struct EventToggleHomeUIState {
  bool enable = false;  // false when a chapter takes the screen, true when it gives the screen back
};

struct EventMiniGameStoryFinished {};
struct EventMiniGameLevelWin {};
struct EventMiniGameLevelWinClaimed {};  // the reward of a level or a node has been shown
struct EventMiniGameLevelFailRetryClicked {};
struct EventASMRLevelFinished {};
