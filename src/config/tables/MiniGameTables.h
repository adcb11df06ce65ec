/*
 * Defines the rows that MiniGameConfigManager loads, as plain data without behaviour. Each row
 * lists its columns again in FIELDS, and a column left out of the data keeps the default given
 * here. Rows point to each other by number: a chapter names its nodes and talk groups, an ASMR
 * level its groups, and a group its steps. Parallel lists in a row are joined by position. A
 * field's name is also its key in the data, so its spelling has to stay in step with the config.
 */
#pragma once
// Chapters, their nodes and talks, and the steps of the ASMR mini game.

#include "config/tables/Table.h"

namespace MiniGame {

// The numbers are those in the data, so existing ones must not be renumbered and the gaps do no
// harm. None is 0, so an action row without a Type matches no enumerator.
enum class AsmrActionType {
  ShowObjects = 1,
  PlaySkeleton = 4,
  SetSkin = 5,
  Move = 7,
  PlaySound = 10,
  PauseSkeleton = 11,
  ResumeSkeleton = 12,
  StopSound = 13,
  PlaySkeletonByTime = 14,
  StopAction = 15,
};

// The reward is one id with one count, unlike Chapter, whose reward columns are lists.
struct MiniGameChapter : TableBase {
  int Id = 0;
  std::string Icon;
  int Type = 0;
  std::string DesKey;
  std::string HomeBtn;
  int ResId = 0;
  std::string BgmName;
  int ChapterRewardId = 0;
  int ChapterRewardCnt = 0;
  FIELDS(MiniGameChapter, Id, Icon, Type, DesKey, HomeBtn, ResId, BgmName, ChapterRewardId, ChapterRewardCnt)
};

// A row has room for one cost and one reward, each an id with its count.
struct MiniGameLevel : TableBase {
  int Id = 0;
  int MiniGameId = 0;
  int LevelType = 0;
  int SubLevelId = 0;
  int CostId = 0;
  int CostCount = 0;
  int RewardId = 0;
  int RewardCount = 0;
  std::string Icon;
  FIELDS(MiniGameLevel, Id, MiniGameId, LevelType, SubLevelId, CostId, CostCount, RewardId, RewardCount, Icon)
};

// Nothing in the row ties the lengths of the two lists together.
struct MiniGameSelection : TableBase {
  int Id = 0;
  ListColumn<int> SelectResult;
  ListColumn<std::string> SelectIcons;
  FIELDS(MiniGameSelection, Id, SelectResult, SelectIcons)
};

struct AsmrLevelConfig : TableBase {
  int Id = 0;
  int ResId = 0;
  // Held as float although AsmrGroupConfig::Id is an int: whole numbers are exact up to
  // 16,777,216, while 16,777,217 would become 16,777,216.
  ListColumn<float> GroupIds;
  ListColumn<float> CameraSize_Enter;
  ListColumn<float> CameraSize_Finish;
  ListColumn<std::string> HidePaths_Finish;
  ListColumn<float> CameraInitPos;
  std::string VideoName;
  std::string BgMusic;
  FIELDS(AsmrLevelConfig, Id, ResId, GroupIds, CameraSize_Enter, CameraSize_Finish, HidePaths_Finish, CameraInitPos,
         VideoName, BgMusic)
};

struct AsmrGroupConfig : TableBase {
  int Id = 0;
  std::string Icon;
  // An int here, but a bool in AsmrGroupCfg.
  int FixedOrder = 0;
  ListColumn<int> StepIds;
  FIELDS(AsmrGroupConfig, Id, Icon, FixedOrder, StepIds)
};

struct AsmrStepConfig : TableBase {
  int Id = 0;
  // A list, so a step can depend on several others; empty names none.
  ListColumn<int> DependStepId;
  int ActionType = 0;
  float RequireValue = 0;
  int TipType = 0;
  std::string Target;
  std::string ToolPath;
  ListColumn<std::string> SpinePath;
  ListColumn<std::string> SpineAnimName;
  std::string AnimatorPath;
  std::string AnimatorName;
  ListColumn<std::string> HidePaths_Enter;
  ListColumn<std::string> HidePaths_Exit;
  ListColumn<std::string> ShowPaths_Enter;
  ListColumn<std::string> HidePaths_Player_with_Delay;
  ListColumn<float> CameraPos;
  float CameraSize = 0;
  ListColumn<float> TipPos;
  float TipSize = 0;
  float VideoFrame = 0;
  ListColumn<std::string> Sound;
  ListColumn<float> SoundDelay;
  ListColumn<std::string> ToolsKeepPos;
  bool DontUpdateFirstSpineFrame = false;
  ListColumn<std::string> PlaySpineAnim_Enter;
  ListColumn<std::string> PlaySpineAnimName_Enter;
  ListColumn<std::string> ShowPaths_EnterPlaySpineFinish;
  ListColumn<std::string> Hide_when_start_erase;
  ListColumn<std::string> ShowPaths_SpinePlay;
  ListColumn<std::string> HidePaths_EnterPlaySpineBegin;
  int TransitionAnimationType = 0;
  FIELDS(AsmrStepConfig, Id, DependStepId, ActionType, RequireValue, TipType, Target, ToolPath, SpinePath,
         SpineAnimName, AnimatorPath, AnimatorName, HidePaths_Enter, HidePaths_Exit, ShowPaths_Enter,
         HidePaths_Player_with_Delay, CameraPos, CameraSize, TipPos, TipSize, VideoFrame, Sound, SoundDelay,
         ToolsKeepPos, DontUpdateFirstSpineFrame, PlaySpineAnim_Enter, PlaySpineAnimName_Enter,
         ShowPaths_EnterPlaySpineFinish, Hide_when_start_erase, ShowPaths_SpinePlay, HidePaths_EnterPlaySpineBegin,
         TransitionAnimationType)
};

struct ChapterOrder : TableBase {
  int Id = 0;                      // the order version
  ListColumn<int> ChapterIdOrder;  // as they are played
  FIELDS(ChapterOrder, Id, ChapterIdOrder)
};

struct Chapter : TableBase {
  int Id = 0;
  // A column apart from the row's own Id; the two numbers need not be equal.
  int ChapterId = 0;
  std::string ChapterImage;
  int ChapterType = 0;
  bool IsStartPlot = false;
  // Entry i goes with entry i of RewardCnt: ids 7 and 9 with counts 5 and 1 give five of 7 and one
  // of 9. Both lists therefore need the same length.
  ListColumn<int> RewardId;     // for finishing it
  ListColumn<int> RewardCnt;    // of each
  ListColumn<int> DecoNodeIds;  // Node ids
  // Compared with Plot::PlotGroupId, not with Plot::Id, so one number here can bring in several
  // lines.
  int PlotGroupId1 = 0;         // groups of Plot lines
  int PlotGroupId2 = 0;
  std::string OpenAnimation;
  std::string OpenFinishAnimation;
  std::string ChaperFinishAnimation;
  std::string ChaperFinishIdleAnimation;
  std::string ChapterDescLocaleKey;  // text key
  std::string ChapterDescLocaleKey1;
  FIELDS(Chapter, Id, ChapterId, ChapterImage, ChapterType, IsStartPlot, RewardId, RewardCnt, DecoNodeIds, PlotGroupId1,
         PlotGroupId2, OpenAnimation, OpenFinishAnimation, ChaperFinishAnimation, ChaperFinishIdleAnimation,
         ChapterDescLocaleKey, ChapterDescLocaleKey1)
};

struct Node : TableBase {
  int Id = 0;
  // An empty list leaves the node with nothing to wait for.
  ListColumn<int> Conditions;  // nodes that must be done first
  // The three prices are independent columns: changing one leaves the node's price under the other
  // chapter orders as it was.
  int NeedClover = 0;          // the price; V2 and V3 are those of the later chapter orders
  int NeedCloverV2 = 0;
  int NeedCloverV3 = 0;
  int NodeType = 0;
  int ASMRLevelId = 0;  // of a mini-game node
  std::string StartAvatarAnimation;
  std::string FinishAvatarAnimation;
  std::string StartAvatarSkin;
  std::string FinishAvatarSkin;
  std::string AnimationName;
  int PlotGroupId = 0;
  bool AppearAnimaiton = false;
  int RewardId = 0;
  int RewardCount = 0;
  FIELDS(Node, Id, Conditions, NeedClover, NeedCloverV2, NeedCloverV3, NodeType, ASMRLevelId, StartAvatarAnimation,
         FinishAvatarAnimation, StartAvatarSkin, FinishAvatarSkin, AnimationName, PlotGroupId, AppearAnimaiton,
         RewardId, RewardCount)
};

struct SelectNodeInfo : TableBase {
  int Id = 0;
  ListColumn<int> OptionOrder;
  int CorrectOption = 0;
  // This list and SelectAudio have one entry for each option, so an added option needs an entry in
  // both.
  ListColumn<std::string> OptionAnimtion;  // of each option
  ListColumn<std::string> SelectAudio;     // of each option
  FIELDS(SelectNodeInfo, Id, OptionOrder, CorrectOption, OptionAnimtion, SelectAudio)
};

// One row is one line of a talk. If rows 1 and 2 have group 5 and row 3 has group 6, talk 5 has
// two lines; finding a talk means matching the group, since the row Id identifies a single line.
struct Plot : TableBase {
  int Id = 0;
  int PlotGroupId = 0;  // lines with the same group are one talk
  std::string AvatarName;
  std::string LocaleKey;  // text key
  FIELDS(Plot, Id, PlotGroupId, AvatarName, LocaleKey)
};

// Shares its name with the namespace, so outside it is written MiniGame::MiniGame. Inside the
// namespace, from here on, the plain name means this struct, and MiniGame::Chapter would be looked
// up in the struct and fail.
struct MiniGame : TableBase {
  int Id = 0;
  int LevelID = 0;
  std::string Icon;
  int NeedClover = 0;
  ListColumn<int> RewardId;
  ListColumn<int> RewardCnt;
  FIELDS(MiniGame, Id, LevelID, Icon, NeedClover, RewardId, RewardCnt)
};

struct AsmrLevelCfg : TableBase {
  int Id = 0;
  int LevelId = 0;
  int SubID = 0;
  bool NewLevel = false;
  // Whole numbers here, unlike the float list of AsmrLevelConfig.
  ListColumn<int> GroupIds;  // in their order
  ListColumn<float> CameraSize_Enter;
  ListColumn<float> CameraSize_Finish;
  ListColumn<std::string> HidePaths_Finish;
  ListColumn<float> CameraInitPos;
  std::string VideoName;  // played by its click steps
  std::string Icon;
  int UnlockLevelID = 0;
  int UnlockLevel2 = 0;
  ListColumn<int> LevelRewardsPercentage;
  // The rewards are three numbered sets, each a list with its own amounts list. A fourth set would
  // need two new fields and their entries in FIELDS.
  ListColumn<int> LevelRewards1;
  ListColumn<int> LevelRewardsAmount1;
  ListColumn<int> LevelRewards2;
  ListColumn<int> LevelRewardsAmount2;
  ListColumn<int> LevelRewards3;
  ListColumn<int> LevelRewardsAmount3;
  std::string ResName;  // of its downloads
  FIELDS(AsmrLevelCfg, Id, LevelId, SubID, NewLevel, GroupIds, CameraSize_Enter, CameraSize_Finish, HidePaths_Finish,
         CameraInitPos, VideoName, Icon, UnlockLevelID, UnlockLevel2, LevelRewardsPercentage, LevelRewards1,
         LevelRewardsAmount1, LevelRewards2, LevelRewardsAmount2, LevelRewards3, LevelRewardsAmount3, ResName)
};

struct AsmrGroupCfg : TableBase {
  int Id = 0;
  std::string Icon;
  bool FixedOrder = false;
  ListColumn<int> StepIds;
  FIELDS(AsmrGroupCfg, Id, Icon, FixedOrder, StepIds)
};

// Shares many columns with AsmrStepConfig but is a separate type: it has Unlock where that one has
// DependStepId, and adds columns for the tool and for vibration. A column added to one does not
// appear in the other.
struct AsmrStepNewCfg : TableBase {
  int Id = 0;
  ListColumn<int> Unlock;
  // These numbers are not AsmrActionType values: 1 is a click or video here, but ShowObjects
  // there.
  int ActionType = 0;  // 1 click or video, 2 drag, 3 swipe, 4 two swipes, 5 two long presses
  float RequireValue = 0;
  int TipType = 0;
  std::string Target;
  std::string ToolPath;
  ListColumn<std::string> SpinePath;
  ListColumn<std::string> SpineAnimName;
  float SpineAnimNameTimeScaleFactor = 0;
  std::string AnimatorPath;
  std::string AnimatorName;
  ListColumn<std::string> HidePaths_Enter;
  ListColumn<std::string> HidePaths_Exit;
  ListColumn<std::string> ShowPaths_Enter;
  ListColumn<std::string> HidePaths_Player_with_Delay;
  ListColumn<float> CameraPos;
  float CameraSize = 0;
  ListColumn<float> TipPos;
  float TipSize = 0;
  float VideoFrame = 0;
  ListColumn<std::string> Sound;
  ListColumn<float> SoundDelay;
  ListColumn<std::string> ToolsKeepPos;
  bool ToolResetScale = false;
  bool ToolResetRotation = false;
  int ToolLayer = 0;
  std::string ToolAttachPath;
  bool AutoAttachTool = false;
  int Vib_time_type = 0;
  ListColumn<int> Vib_Player_with_Delay;
  std::string HandTipAnim;
  FIELDS(AsmrStepNewCfg, Id, Unlock, ActionType, RequireValue, TipType, Target, ToolPath, SpinePath, SpineAnimName,
         SpineAnimNameTimeScaleFactor, AnimatorPath, AnimatorName, HidePaths_Enter, HidePaths_Exit, ShowPaths_Enter,
         HidePaths_Player_with_Delay, CameraPos, CameraSize, TipPos, TipSize, VideoFrame, Sound, SoundDelay,
         ToolsKeepPos, ToolResetScale, ToolResetRotation, ToolLayer, ToolAttachPath, AutoAttachTool, Vib_time_type,
         Vib_Player_with_Delay, HandTipAnim)
};

// Unlike the other step rows it has no target, tool or animation columns, only a level, a count
// and two trigger numbers.
struct AsmrStepCfg : TableBase {
  int Id = 0;
  int LevelId = 0;
  int FinishedCount = 0;
  int StartTrigger = 0;
  int FinishedTrigger = 0;
  std::string Icon;
  FIELDS(AsmrStepCfg, Id, LevelId, FinishedCount, StartTrigger, FinishedTrigger, Icon)
};

struct AsmrCustomerTimeLineCfg : TableBase {
  int Id = 0;
  // The first three lists are read side by side. Start times 0 and 2 with action ids 7 and 9 and
  // wait entries 0 and 1 mean that action 9 has start time 2 and wait entry 1. A list that is
  // shorter than the others would leave an action without its value.
  ListColumn<int> ExcuteStartTime;  // of each action
  ListColumn<int> ExcuteActionId;
  ListColumn<int> NeedWatingActionFinished;  // of each action
  bool IsEndTriggerStepCount = false;
  ListColumn<int> FinishedExcuteActionId;
  FIELDS(AsmrCustomerTimeLineCfg, Id, ExcuteStartTime, ExcuteActionId, NeedWatingActionFinished, IsEndTriggerStepCount,
         FinishedExcuteActionId)
};

// One row shape serves all action types: the same number list and two text lists are there
// whatever the Type, so Type has to be known before their entries can be interpreted.
struct AsmrActionCfg : TableBase {
  int Id = 0;
  AsmrActionType Type{};
  ListColumn<int> Parameters;
  ListColumn<std::string> Parameters1;
  ListColumn<std::string> Parameters2;
  int FinishedTrigger = 0;
  FIELDS(AsmrActionCfg, Id, Type, Parameters, Parameters1, Parameters2, FinishedTrigger)
};

}  // namespace MiniGame
