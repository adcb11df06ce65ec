#pragma once
// The world that the player decorates: areas, their stages, the nodes to build, and the choices for each node.

#include "config/tables/Table.h"

namespace Decoration {

struct GlobalConfigNumber : TableBase {
  int Id = 0;
  std::string Key;
  float Value = 0;
  std::string Desc;
  std::string Log;
  FIELDS(GlobalConfigNumber, Id, Key, Value, Desc, Log)
};

struct Item : TableBase {
  int Id = 0;
  std::string Comment;
  std::string Name;          // text key
  std::string BuildingIcon;  // icon shown in the choice view
  int QualityLevel = 0;
  int OpenResource = 0;
  int Price = 0;
  std::string BuildingInArea;   // an area's id, as text: it follows another point's design without being owned
  float AnimShowStepTime = 0;   // seconds
  int AnimShowType = 0;         // its figures move before its parts (0), after them (1) or with them (2)
  float AnimCleanStepTime = 0;  // seconds
  std::string ActiveObjName;    // a child that is on only while it comes or goes
  int Source = 0;               // not 0: a live event gives it, and it is hidden until then
  std::string SourceParam;      // the type of that event
  FIELDS(Item, Id, Comment, Name, BuildingIcon, QualityLevel, OpenResource, Price, BuildingInArea, AnimShowStepTime,
         AnimShowType, AnimCleanStepTime, ActiveObjName, Source, SourceParam)
};

struct Worlds : TableBase {
  int Id = 0;
  ListColumn<int> AreaIds;  // in their order
  FIELDS(Worlds, Id, AreaIds)
};

struct Areas : TableBase {
  int Id = 0;                   // area id
  int ShowArea = 0;             // the extension slot in which this area is one variant; 0: none
  bool HideAreaInDeco = false;  // its nodes show no bubbles and are not suggested
  bool IsDefaultShow = false;   // the variant that its slot shows before the player chooses
  float DarkColor = 0;          // how dark it is while locked
  ListColumn<int> Stages;       // in their order
  int NextAreaId = 0;           // unlocked when this one is finished
  int StoryId = 0;
  int IsDefaultUnlock = 0;  // 1: open from the start
  std::string AreaName;     // text key
  std::string AreaUnlockDesc;
  std::string AreaDesc;    // text key
  std::string BigIcon;     // in the task views
  float PreviewScale = 0;  // camera scale when the area is shown
  std::string Icon;
  ListColumn<int> RewardId;   // for finishing the area
  ListColumn<int> RewardNum;  // of each reward
  FIELDS(Areas, Id, ShowArea, HideAreaInDeco, IsDefaultShow, DarkColor, Stages, NextAreaId, StoryId, IsDefaultUnlock,
         AreaName, AreaUnlockDesc, AreaDesc, BigIcon, PreviewScale, Icon, RewardId, RewardNum)
};

struct Stages : TableBase {
  int Id = 0;  // stage id
  std::string Beizhu;
  int NextStageId = 0;  // unlocked when this one is finished
  int NpcCheckCD = 0;
  ListColumn<int> NpcCountMax;
  ListColumn<int> NpcPoints;
  ListColumn<int> Nodes;  // in their order
  FIELDS(Stages, Id, Beizhu, NextStageId, NpcCheckCD, NpcCountMax, NpcPoints, Nodes)
};

struct Nodes : TableBase {
  int Id = 0;  // node id
  std::string Comment;
  ListColumn<int> DependNodeIds;  // must be finished before this node unlocks
  std::string Title;              // text key
  std::string Icon;
  int CostId = 0;  // resource id of the price
  int Price = 0;
  ListColumn<int> RewardId;         // for building it
  ListColumn<int> RewardNumber;     // of each reward
  int NodeDepends = 0;              // a node whose choice changes together with this one's; 0: none
  ListColumn<int> ViewDependNodes;  // must be finished before this node is shown
  ListColumn<int> HideNodes;        // hidden once this node is owned or previewed
  int DefaultItem = 0;              // installed before the player chooses
  ListColumn<int> ItemList;         // the choices
  float CameraFocus = 0;
  float CameraFocusPad = 0;
  std::string CameraFocusbeizhu;
  int SuggestLevel = 0;        // the order in which the world suggests what to build next
  bool HideAfterShow = false;  // its graphic is hidden again after its show animation
  bool IsLockShow = false;     // its graphic is there even while the area is locked
  int NpcConfigId = 0;
  bool TouchAnim = false;  // its graphic moves when touched
  int InteractLogic = 0;   // played when it is first bought; 0: none
  FIELDS(Nodes, Id, Comment, DependNodeIds, Title, Icon, CostId, Price, RewardId, RewardNumber, NodeDepends,
         ViewDependNodes, HideNodes, DefaultItem, ItemList, CameraFocus, CameraFocusPad, CameraFocusbeizhu,
         SuggestLevel, HideAfterShow, IsLockShow, NpcConfigId, TouchAnim, InteractLogic)
};

struct NpcBaseInfo : TableBase {
  int Id = 0;
  int Type = 0;  // of character
  std::string PrefabPath;
  FIELDS(NpcBaseInfo, Id, Type, PrefabPath)
};

struct NpcNode : TableBase {
  int Id = 0;
  int NodeId = 0;
  ListColumn<int> NpcInfos;  // NpcNodeInfo ids of the characters that appear with the node
  FIELDS(NpcNode, Id, NodeId, NpcInfos)
};

struct Days : TableBase {
  int Id = 0;
  int NodeNumber = 0;                // nodes to build on that day
  ListColumn<int> RewardIndex;       // steps of the day, from 1, that pay a reward
  ListColumn<std::string> RewardId;  // of each of these steps
  ListColumn<std::string> RewardNum;
  ListColumn<int> RetrieveRewardId;  // for a missed day that is retrieved
  ListColumn<int> RetrieveRewardNum;
  FIELDS(Days, Id, NodeNumber, RewardIndex, RewardId, RewardNum, RetrieveRewardId, RetrieveRewardNum)
};

struct NpcNodeInfo : TableBase {
  int Id = 0;
  int Type = 0;  // of character
  ListColumn<float> Position;
  ListColumn<float> DestPosition;
  bool IsMoveShow = false;  // walks from Position to DestPosition instead of standing there
  FIELDS(NpcNodeInfo, Id, Type, Position, DestPosition, IsMoveShow)
};

struct NpcConfig : TableBase {
  int Id = 0;
  int LeadInfoId = 0;
  int ButlerInfoId = 0;
  int BoyfInfoId = 0;
  int MasterInfoId = 0;
  int MusicInfoId = 0;
  int MaidInfoId = 0;
  int TutorInfoId = 0;
  int UncleInfoId = 0;
  int SecretaryInfoId = 0;
  int DogInfoId = 0;
  int UnknownInfoId = 0;
  FIELDS(NpcConfig, Id, LeadInfoId, ButlerInfoId, BoyfInfoId, MasterInfoId, MusicInfoId, MaidInfoId, TutorInfoId,
         UncleInfoId, SecretaryInfoId, DogInfoId, UnknownInfoId)
};

struct NpcInfo : TableBase {
  int Id = 0;
  bool IsShow = false;
  ListColumn<float> Position;
  ListColumn<float> Rotation;
  std::string AnimName;
  ListColumn<float> DecoPosition;
  ListColumn<float> DecoRotation;
  std::string DecoAnimName;
  int PlayAnimNum = 0;
  float WaitHeroTime = 0;
  ListColumn<float> FinishPosition;
  ListColumn<float> FinishRotation;
  std::string FinishAnimName;
  std::string LinkPath;
  FIELDS(NpcInfo, Id, IsShow, Position, Rotation, AnimName, DecoPosition, DecoRotation, DecoAnimName, PlayAnimNum,
         WaitHeroTime, FinishPosition, FinishRotation, FinishAnimName, LinkPath)
};

struct InteractLogic : TableBase {
  int Id = 0;
  int ElementId = 0;
  std::string StartAnim;
  std::string EndAnim;
  FIELDS(InteractLogic, Id, ElementId, StartAnim, EndAnim)
};

struct InteractElement : TableBase {
  int Id = 0;
  std::string Path;
  std::string DefaultAnim;
  FIELDS(InteractElement, Id, Path, DefaultAnim)
};

}  // namespace Decoration
