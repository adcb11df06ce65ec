#pragma once
// DecorationHooks are what the decoration world tells and asks of its map and of the features above it. Until a feature
// fills in its part nothing has to be downloaded or waited for, and the player builds on.
//   DecorationHooks::Instance().onWorldShown += [](DecoWorld& world) { PlaceVillagers(world); };

#include "engine/core/Math.h"
#include "framework/Hook.h"

class DecoArea;
class DecoNode;
class DecoWorld;

struct DecorationHooks : Singleton<DecorationHooks> {
  // Moments, in the order in which they come.
  Hooks<void(DecoWorld&)> onWorldLoaded;  // its map stands, still without areas
  Hooks<void(DecoArea&)> onAreaLoaded;
  Hooks<void(DecoWorld&)> onWorldShown;  // anew or in place of another: all areas stand, and the camera is at its place
  Hooks<void(DecoArea&)> onAreaRefreshed;  // it is shown, or its state or its files have changed
  Hooks<void(DecoNode&)> onNodeBuilt;      // its first design has just grown
  Hooks<void()> onCameraMoved;             // by the player's finger, or on to the next building point
  Hooks<void(DecoArea&)> onAreaUnloaded;
  Hooks<void()> onWorldUnloaded;

  struct {
    Hook<bool(int areaId)> NeedsDownload;
    Hook<void()> ForceLoadCurrentChunk;
    Hook<void(bool isPaused)> PauseStreaming;
    Hook<Task<>(int areaId)> LiftFog;
    Hook<void(int interactLogicId)> Interact;
    Hook<void(bool isShow, Vec2 screen)> ShowLongPressArrow;
  } map;

  struct {
    Hook<void(int nodeId)> CheckMainGuide;  // the home screen is back after a panel
    Hook<Task<>()> LevelUpPopUIViewLogic;   // the popups after a building has brought a level
    Hook<void()> PlayUnLockRoomEffect;      // stars and leaves over an area that opens
  } home;

  struct {
    Hook<bool()> CanGoOn;                              // something waits there that the player can do now
    Hook<Task<bool>(DecoNode& built)> EnterAfterNode;  // true when a chapter takes over from here
    Hook<bool(Node& panel, bool isAsked)> AddPage;  // true when the list of chapters takes that of the repairs' place
    Hook<bool(DecoNode& listed)> LeaveFor;          // true when a chapter is on show, and leads there itself
  } chapters;
};
