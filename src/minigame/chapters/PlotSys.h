#pragma once
// PlotSys keeps the chapters: their order, how far the player has come, what a node costs, and the one chapter whose
// scene is loaded. Everything that takes time in a chapter runs as its task, since a hand game switches the scene off.
//   if (PlotSys::Instance().CanGoOn()) redPoint->SetActive(true);
//   PlotSys::Instance().OpenChapter(chapter);

#include "app/UserData.h"
#include "config/tables/MiniGameTables.h"
#include "framework/Singleton.h"
#include "sdk/storage/StoragePlot.h"

class DecoNode;
class PlotScene;

using ChapterNode = MiniGame::Node;

class PlotSys : public Manager<PlotSys> {
 public:
  using Chapter = MiniGame::Chapter;
  static constexpr int kCostItem = ResourceId::Coin;  // the tables call it clovers

  void Init();  // for each save

  // --- Chapters; none, or -1, for what isn't there ---

  int GetChapterCount() const;
  int GetChapterIndex(int chapterId) const;
  const Chapter* GetChapterInfoFromIndex(int index) const;
  const Chapter* GetChapter(int chapterId) const;
  const Chapter* GetActiveChapter() const;  // the last that has been entered, else the first
  bool IsFirstChapter() const;              // is the active one
  int GetCanPlayChapterIndex() const;       // the active one until its reward is taken, then the next
  const Chapter* GetPlayableChapter() const { return GetChapterInfoFromIndex(GetCanPlayChapterIndex()); }
  bool IsMiniGameAllFinish() const { return GetCanPlayChapterIndex() < 0; }
  bool HasNewChapter() const;

  // --- The save ---

  std::shared_ptr<StoragePlotChapter> GetChapterStorageInfo(int chapterId) const;  // none before it is entered
  std::shared_ptr<StoragePlotChapter> GetPlotChapterStorage(int chapterId);        // which makes it the active one
  int GetChapterFinishNodeCount(int chapterId) const;
  void GmClear();

  // --- Nodes and rewards ---

  const ChapterNode* GetNodeInfo(int nodeId) const;  // a missing one is logged
  int GetNeedColver(const ChapterNode& node) const;
  int GetCostItemCount() const;
  bool CanAfford(const ChapterNode& node) const { return GetCostItemCount() >= GetNeedColver(node); }
  static bool IsOffered(const ChapterNode& node, const StoragePlotChapter& record);  // not finished, but all before it
  // Something waits in the playable chapter: a node that is paid or can be, or the chapter's end and its reward.
  bool CanGoOn() const;
  // Takes the price and grants the node's reward. False, and no change, when the coins don't suffice.
  bool BuyNode(const ChapterNode& node, StoragePlotChapter& record);
  // Pays and shows the reward of the active chapter, if that is finished and still owes it. `shown` runs when the
  // player has seen it and the levels that it brings.
  bool CheckAndClaimChapterReward(Callback<void()> shown);
  Task<> ShowPaidRewards(std::vector<ResData> rewards);  // and then the levels that they bring
  void ShowNextChapter();                                // opens the list, in which it is unlocked
  bool JustFinishLastChapter = false;                    // until the list has shown that

  // --- The scene ---

  // Leads from the village or the board onto a chapter's stage.
  void OpenChapter(const Chapter& chapter);
  // Begins to play a chapter, the active one unless told, wherever its stage is. False when there is no scene, or when
  // the list of chapters opens instead.
  bool EnterPlotScene(const Chapter* chapter = nullptr);
  // Leads to the village; `left` runs at once when no chapter is entered. Whoever has more to tell at home lets it stay
  // bare, and brings the bars back afterwards.
  enum Home { WithBars, Bare };
  void LeavePlotScene(Callback<void()> left = {}, Home home = WithBars);
  bool InPlotScene() const { return state_ != Outside; }  // until the village is back
  bool IsInNode() const;                                  // a node is being paid, played or celebrated
  bool ShowByPosition();                                  // false when there is no scene
  void HideByPosition();
  void Unload();  // at once, with whatever goes on in it
  Ref<PlotScene> Scene() const { return scene_; }
  Ref<DecoNode> SelectDecNode;  // the repair from which the player has come

  static void ShowHomeBars();  // and the signs of the village
  Task<> PlayStarCg();         // the film before the first chapter, once for a save

 private:
  enum State { Outside, Entered, Leaving };

  const std::vector<int>& Order() const;
  Task<> ShowChapterReward(std::vector<ResData> rewards, Callback<void()> shown);

  void Awake() override;
  bool LoadPlotScene(const Chapter& chapter);
  void EnterShown(const Chapter* chapter);
  Task<> Leave(Callback<void()> left, Home home);
  void LookAtVillage(bool isSeen);

  Ref<PlotScene> scene_;
  State state_ = Outside;
};
