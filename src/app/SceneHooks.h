#pragma once
// SceneHooks are what the scene states ask of the features above the shell. A feature fills in its part when it is
// registered; until then there is nothing to show, to hide or to wait for, and the scenes go on.
//   SceneHooks::Instance().board.PlayAnimation = [](bool isAppear) { return BoardWindow().Play(isAppear); };

#include "framework/Singleton.h"

// The parts of the home screen that slide in and out, each by itself.
enum class AnimKey { Main_Bottom, Main_Group, Main_ResBar, Der_Select, Der_BuyNode, Der_Lockode };

struct SceneHooks : Singleton<SceneHooks> {
  // Moments, in the order in which a player lives through them.
  Event<bool> onReady;   // the tables and the save are there: after loading and, with true, after each login
  Event<> onArriveHome;  // after loading, and from the board
  Event<> onTransition;  // sets out for the board, or home
  Event<> onBackLogin;   // everything of this player's visit is to be cleared away

  struct {
    // Tells success or failure, or that the player has cancelled. Each comes in a later frame.
    Callback<void(Callback<void(bool)> done, Callback<void()> cancelled)> Login;
  } account;

  struct {
    Callback<void(int board)> Refresh;  // makes it the current board
    Callback<bool()> Open;
    Callback<void()> Close;
    Callback<Task<>(bool isAppear)> PlayAnimation;
    Callback<void()> RefreshGridsStatus, CloseAllMergeInfo, CheckMergeGuide;
  } board;

  struct {
    Callback<void()> AutoTryCreateOrder;
    Callback<void(int orderType)> LocationOrder;
  } orders;

  struct {
    Callback<void(bool isAnim, bool isImmediately)> ShowUI, HideUI;
    Callback<Task<>(AnimKey key, bool isShow, bool isImmediately)> AnimShow;
    Callback<bool(AnimKey key)> IsShow;
    Callback<void(bool atHome)> UpdateShowType;  // of the currency bar
  } home;

  struct {
    Callback<bool()> IsWorldReady;
    Callback<void(bool isActive)> SetActive;  // its camera, its signs and its frames
    Callback<void(float seconds)> Update;
    Callback<void()> HideControls;
  } world;

  struct {
    Callback<void(bool isSkip)> FinishCurrent;
    Callback<void()> FinishPlayButton;
    Callback<bool()> StoryEnd;  // true when it starts a step for a player who comes back
  } guide;

  struct {
    Callback<bool()> ShowWelcomeBack;
    Callback<Task<>()> FirstEnterGame;  // the story of a first arrival
  } story;

  struct {
    Callback<bool()> InPlotScene;
    Callback<Task<>()> PlayStarCg;  // the film that opens a chapter, once
  } plot;

  // Guidance and automatic popups, one after another.
  struct {
    Callback<Task<>()> EnterHome, BackHome, EnterGame;
  } popups;
};
