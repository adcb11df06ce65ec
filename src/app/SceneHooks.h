#pragma once
// SceneHooks are what the scene states ask of the features above the shell. A feature fills in its part when it is
// registered; until then there is nothing to show, to hide or to wait for, and the scenes go on.
//   SceneHooks::Instance().board.PlayAnimation = [](bool isAppear) { return BoardWindow().Play(isAppear); };

#include "framework/Hook.h"
#include "framework/OrderedMap.h"

// The parts of the home screen that slide in and out, each by itself.
enum class AnimKey { Main_Bottom, Main_Group, Main_ResBar, Der_Select, Der_BuyNode, Der_Lockode };

// How the home screen comes and goes.
enum class HomeMove {
  Slide,  // its parts slide in or out
  Jump,   // its parts are there, or gone, at once
  Whole,  // at once too, but its parts stay where they are in it; only the currency bar comes or goes by itself
};

struct SceneHooks : Singleton<SceneHooks> {
  // Moments, in the order in which a player lives through them.
  Hooks<void()> onLoadTables;  // each feature loads its own
  Hooks<void(bool)> onReady;   // the tables and the save are there: after loading and, with true, after each login
  Hooks<void()> onArriveHome;  // after loading, and from the board
  Hooks<void()> onTransition;  // sets out for the board, or home
  Hooks<void()> onBackLogin;   // everything of this player's visit is to be cleared away

  // The work behind the loading screen, in this order, with onLoadTables after the downloads. All of it is done again
  // after a return to login, and for another save.
  struct {
    Hooks<OrderedMap<std::string, std::string>()> neededFiles;  // bundles of the server, with their sums
    Hooks<void()> onServices;                                   // the tables are there: ask the server, start models
    std::vector<std::string> atlases;  // of the first screens; they are unpacked beside the frames, before `preload`
    Hooks<Task<>()> preload;           // what would hold up a frame later on
  } loading;

  struct {
    Hook<void()> Begin;       // by itself, and on to SceneFsm::EnterGame
    Hook<void()> ShowWindow;  // where the player begins it
  } login;

  struct {
    Hook<void(int board)> Refresh;  // makes it the current board
    Hook<bool()> Open;
    Hook<void()> Close;
    Hook<Task<>(bool isAppear)> PlayAnimation;
    Hook<void()> RefreshGridsStatus, CloseAllMergeInfo;
  } board;

  struct {
    Hook<void()> AutoTryCreateOrder;
    Hook<void(int orderType)> LocationOrder;
  } orders;

  struct {
    Hook<void(HomeMove move)> ShowUI, HideUI;
    Hook<Task<>(AnimKey key, bool isShow, bool isImmediately)> AnimShow;
    Hook<bool(AnimKey key)> IsShow;
    Hook<void(bool atHome)> UpdateShowType;  // of the currency bar
  } home;

  struct {
    Hook<bool()> IsWorldReady;
    Hook<void(bool isActive)> SetActive;  // its camera, its signs and its frames
    Hook<void(float seconds)> Update;
    Hook<void()> HideControls;
  } world;

  struct {
    Hook<Task<bool>()> WelcomeBack;  // true when a gift was due: it has been taken, and the opening story told
    Hook<Task<>()> TellMissed;       // what closing the game has cut short
  } story;

  struct {
    Hook<bool()> InPlotScene;  // a chapter has the screen
    Hook<void()> LeavePlotScene;
    Hook<bool()> GuideFirstChapter;  // true while it leads a newcomer
    Hook<Task<>()> PlayStarCg;       // the film that opens a chapter, once
    Hook<Task<>()> PlayArrival;      // the first movie, and the way from it into the first chapter
  } plot;

  // Guidance and automatic popups, one after another.
  struct {
    Hook<Task<>()> EnterHome, BackHome, EnterGame;
    Hook<Task<>()> Announcement;  // the server's, before all others after loading
    Hook<Task<>()> Guide;         // the movie or step of the tutorial that is due at home
  } popups;
};
extern template class Singleton<SceneHooks>;
