/*
 * Gathers the tables of the chapter mode in one singleton, with row types from MiniGameTables.
 * Each table registers itself under a key by passing the manager and the key to its constructor.
 * The base class is constructed before these members, so it is ready when they use it.
 */
#pragma once
// MiniGameConfigManager holds the chapter mode and its mini games.

#include "config/tables/MiniGameTables.h"

class MiniGameConfigManager : public TableTrimSingleton<MiniGameConfigManager> {
 public:
  MiniGameConfigManager();
  ~MiniGameConfigManager() override;

  // The key is the row type's name in lower case; it has to match the name of the row array in the
  // config document.
  Table<MiniGame::MiniGameChapter> MiniGameChapterList{this, "minigamechapter"};
  Table<MiniGame::MiniGameLevel> MiniGameLevelList{this, "minigamelevel"};
  Table<MiniGame::MiniGameSelection> MiniGameSelectionList{this, "minigameselection"};
  // The Config and Cfg families of ASMR tables have separate keys and row types, so a row of one
  // cannot stand in for the other.
  Table<MiniGame::AsmrLevelConfig> AsmrLevelConfigList{this, "asmrlevelconfig"};
  Table<MiniGame::AsmrGroupConfig> AsmrGroupConfigList{this, "asmrgroupconfig"};
  Table<MiniGame::AsmrStepConfig> AsmrStepConfigList{this, "asmrstepconfig"};
  Table<MiniGame::ChapterOrder> ChapterOrderList{this, "chapterorder"};
  Table<MiniGame::Chapter> ChapterList{this, "chapter"};
  Table<MiniGame::Node> NodeList{this, "node"};
  Table<MiniGame::SelectNodeInfo> SelectNodeInfoList{this, "selectnodeinfo"};
  Table<MiniGame::Plot> PlotList{this, "plot"};
  Table<MiniGame::MiniGame> MiniGameList{this, "minigame"};
  Table<MiniGame::AsmrLevelCfg> AsmrLevelCfgList{this, "asmrlevelcfg"};
  Table<MiniGame::AsmrGroupCfg> AsmrGroupCfgList{this, "asmrgroupcfg"};
  Table<MiniGame::AsmrStepNewCfg> AsmrStepNewCfgList{this, "asmrstepnewcfg"};
  Table<MiniGame::AsmrStepCfg> AsmrStepCfgList{this, "asmrstepcfg"};
  Table<MiniGame::AsmrCustomerTimeLineCfg> AsmrCustomerTimeLineCfgList{this, "asmrcustomertimelinecfg"};
  Table<MiniGame::AsmrActionCfg> AsmrActionCfgList{this, "asmractioncfg"};
};
