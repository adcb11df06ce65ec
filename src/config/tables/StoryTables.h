#pragma once
// The tutorial, the dialogues with their speakers, the scripted movies, and the sounds.

#include "config/tables/Table.h"

enum class StoryTrigger {
  BuyNodeSuccess = 1,
  BuyNodeShowSuccess,
  UnLockNewArea,
  OpenActivity,
  FirstEnterMerge,
  FirstGetNetMergeItem,
  FirstMergeItem,
  StoryMovieEnd,
  LevelUp,
  Asmr,
  CloseUI,
  FirstEnterGame,
  GetDecoItem = 20,
  DecoItemSuccess,
};

enum class StoryMovieTrigger {
  FirstEnterGame = 1,
  StoryEnd,
  CGEnd,
  FinishNode,
  StartNode,
  FirstEnterGame02,
  FirstEnterGame03,
};

enum class StoryActionType {
  None,
  PlayAnimation,
  Move,
  Show,
  Preview,
  EndPreview,
  AddReward,
  AddTask,
  ShowBubble,
  CameraScale,
  SetActive,
  PlayVideo,
};

namespace Global {

struct Guide : TableBase {
  int Id = 0;
  int GuideType = 0;             // 0 on the board, 4 in the shoot-mouse window; elsewhere any type starts
  bool IsWeak = false;           // shown after half a second; does not count as a guide being shown
  bool SaveFlag = false;         // finished for good; otherwise only until the game closes
  int TriggerPosition = 0;       // a GuideTriggerPosition
  int TargetType = 0;            // a GuideTargetType; only an action on such a target finishes the guide
  bool AutoSetIndex = false;     // the two cells come from the board's merge hint
  int MergeStartIndex = 0;       // cell of the item to drag; 0: none
  int MergeEndIndex = 0;         // cell of the item to drop on; 0: none
  bool CheckEmptyGrid = false;   // after another guide it starts only when the board has an empty cell
  std::string TriggerParam;      // must be what the trigger carries
  std::string FinishParam;       // must be what the finishing action carries; for merges, the item to point at
  ListColumn<int> SaveGuideIds;  // finished for good together with this one
  int NextGuideid = 0;           // starts as soon as this one finishes
  bool PreFinish = false;        // the row before it must be finished too
  int PreGuideId = 0;            // must be finished first
  bool AutoChose = false;
  bool DelaySkip = false;      // the skip button comes after 3 seconds
  int Skip = 0;                // 1 shows the skip button
  ListColumn<int> SkipGuides;  // finished together with this one when it is skipped
  bool BackGame = false;       // a game that was closed during the guide returns to the board
  bool ShieldDecoClose = false;
  bool IsWorldPos = false;  // the target lies in the world, not on the screen
  bool BlockAll = false;    // no touch gets through, not even on the target
  bool RayCast = false;     // touches beside the target are caught
  bool ClearMask = false;   // the screen does not darken
  float Radius = 0;         // factor on the size of the bright hole
  bool ShowMergeMask = false;
  bool CanBackHome = false;     // the player may go home meanwhile
  bool CanProduct = false;      // generators work meanwhile
  bool MaskEnterGame = false;   // the player cannot enter the board meanwhile
  float ExpandMultiple = 0;     // factor on the distance of the tip from the target; 0 counts as 1
  int HandsGuide = 0;           // 1 shows the pointing hand
  ListColumn<int> ArrowOffset;  // x, y, z of the hand
  int ArrowAngle = 0;           // degrees
  int TipType = 0;              // 0: the character speaks; 1: a small tip
  int NpcHeadId = 0;            // Roles id whose RoleAniName the character plays; "happy" without one
  float LockTime = 0;           // seconds before the guide can be finished
  float WaitTime = 0;           // seconds before it shows; 0 counts as 0.3
  bool IsImmedShow = false;     // shows without that wait
  std::string TextGuide;        // text key
  std::string SpineAnimName;
  std::string TiggerBi;  // analytics event of its start
  std::string FinishBi;  // analytics event of its end
  FIELDS(Guide, Id, GuideType, IsWeak, SaveFlag, TriggerPosition, TargetType, AutoSetIndex, MergeStartIndex,
         MergeEndIndex, CheckEmptyGrid, TriggerParam, FinishParam, SaveGuideIds, NextGuideid, PreFinish, PreGuideId,
         AutoChose, DelaySkip, Skip, SkipGuides, BackGame, ShieldDecoClose, IsWorldPos, BlockAll, RayCast, ClearMask,
         Radius, ShowMergeMask, CanBackHome, CanProduct, MaskEnterGame, ExpandMultiple, HandsGuide, ArrowOffset,
         ArrowAngle, TipType, NpcHeadId, LockTime, WaitTime, IsImmedShow, TextGuide, SpineAnimName, TiggerBi, FinishBi)
};

// The same for players who began with the mini games.
struct GuideMiniGame : Guide {
  static constexpr std::string_view kName = "GuideMiniGame";
};
struct Guide2 : Guide {
  static constexpr std::string_view kName = "Guide2";
};

struct Story : TableBase {
  int Id = 0;
  int Next_id = 0;               // the next step of the dialogue; 0 ends it
  bool ImmediatelySave = false;  // counts as seen when it starts, not when it ends
  bool RepeatTrigger = false;    // may start again
  bool HideUI = false;           // the other windows stay hidden afterwards
  std::string Desc;
  StoryTrigger TriggerPosition{};  // 0 for steps that start nothing
  std::string TriggerParam;        // must be what the trigger carries
  std::string Bi;                  // analytics event of its start
  int Role_id = 0;                 // who speaks
  int Position = 0;                // 1 speaks on the left, 2 on the right, 3 to 6 are pictures
  bool Skip = false;
  std::string En;       // text key
  std::string PicName;  // sprite in UIStoryAtlas for position 6
  FIELDS(Story, Id, Next_id, ImmediatelySave, RepeatTrigger, HideUI, Desc, TriggerPosition, TriggerParam, Bi, Role_id,
         Position, Skip, En, PicName)
};

struct StoryMovie : TableBase {
  int Id = 0;
  int Next_id = 0;  // the next step; 0 ends the movie
  std::string Desc;
  StoryMovieTrigger TriggerPosition{};   // 0 for steps that start nothing
  ListColumn<std::string> TriggerParam;  // each of them starts the movie
  bool CheckDecoNode = false;            // every TriggerParam is a decoration node that must be owned
  bool AutoSave = false;                 // the movie and SaveIds count as seen at its end
  ListColumn<int> SaveIds;
  bool HideOtherNpc = false;
  bool PauseNpcStatus = false;    // the character stops what it does by itself
  bool RecoverNpcStatus = false;  // and goes on with it afterwards
  std::string Bi;
  float TimeLine = 0;        // seconds from the start of the movie
  float MovieTime = 0;       // seconds that the action takes
  ListColumn<int> UiLogic;   // first entry: 1 hides the windows, 2 shows them; second entry: not 0 does it at once
  bool RestoreUI = false;    // the windows return afterwards
  int ControlType = 0;       // 1 chief character, 3 camera, 5 street car, 10 the object at ControlNames
  std::string ControlNames;  // path in the decoration map
  std::string LinkPath;      // path in the decoration map to which the object is attached meanwhile
  bool IsLoop = false;       // of the animation
  std::string AnimationName;
  StoryActionType ActionType{};
  int EaseType = 0;                      // of a move
  ListColumn<float> Position;            // x, y, z at the start; absent: where it is
  ListColumn<float> Rotation;            // degrees around x, y, z
  std::string ActionParam;               // points "x,y,z,x,y,z" of a move, seconds of a cross-fade, ...
  ListColumn<std::string> OtherNpcList;  // paths of further characters
  ListColumn<float> OtherNpcPosition;    // x, y, z of each of them
  ListColumn<float> OtherNpcRotation;    // degrees around x, y, z of each
  ListColumn<std::string> OtherNpcAnim;  // of each
  FIELDS(StoryMovie, Id, Next_id, Desc, TriggerPosition, TriggerParam, CheckDecoNode, AutoSave, SaveIds, HideOtherNpc,
         PauseNpcStatus, RecoverNpcStatus, Bi, TimeLine, MovieTime, UiLogic, RestoreUI, ControlType, ControlNames,
         LinkPath, IsLoop, AnimationName, ActionType, EaseType, Position, Rotation, ActionParam, OtherNpcList,
         OtherNpcPosition, OtherNpcRotation, OtherNpcAnim)
};

struct Roles : TableBase {
  int Id = 0;
  std::string RoleName;        // text key
  std::string RolePicName;     // sprite in UIStoryAtlas, for a role without RolePrefabName
  std::string RolePrefabName;  // portrait under Prefabs/PortraitSpine/
  std::string RoleAniName;
  int Offset = 0;  // of the portrait, to the side
  int RoleColor = 0;
  FIELDS(Roles, Id, RoleName, RolePicName, RolePrefabName, RoleAniName, Offset, RoleColor)
};

struct RoleColor : TableBase {
  int Id = 0;
  std::string HeadBg;  // sprites in UIStoryAtlas
  std::string NameBg;
  std::string ContentBg;
  std::string NameMaterial;  // font material; missing: the text's own
  std::string ContentMaterial;
  FIELDS(RoleColor, Id, HeadBg, NameBg, ContentBg, NameMaterial, ContentMaterial)
};

struct Sound : TableBase {
  int Id = 0;
  std::string Sound_name;
  std::string Sound_path;  // folder; empty or "none": none
  std::string DESC;
  FIELDS(Sound, Id, Sound_name, Sound_path, DESC)
};

}  // namespace Global
