#pragma once
// DecoManager owns the decoration worlds: it builds them from the tables and the save, brings one on the screen, and is
// where other features ask what is built and what could be.
//   if (DecoManager::Instance().CanBuyOrGet()) redPoint->SetActive(true);
//   DecoManager::Instance().SelectNode(*node);
// Worlds are built anew at each loading: keep an id or a Ref to a point, not the pointer.

#include "decoration/DecoWorld.h"
#include "engine/core/Args.h"

enum class DecoOperationType;

// Of the decoration's part of the home screen: not there yet, idle, or with an open panel.
enum class DecoUIStatus { Hide, Normal, Decoration };

class DecoManager : public Singleton<DecoManager>, public Object {
 public:
  // --- Worlds ---
  void LoadWorlds();               // the model of all, without graphics
  Task<> EnterWolrd(int worldId);  // the graphics of one
  bool IsWorldReady() const { return isWorldReady_; }
  void ShowWorld(int worldId, bool fromLogin, bool focusToSuggestNode);
  void BringUp();                     // all of that for the first world, while the game loads
  void SetOnScreen(bool isOnScreen);  // its camera, its signs and its frames
  // While a chapter's stage is on show the map stands aside, without camera, signs or frames.
  void SetParked(bool isParked);
  bool IsParked() const { return isParked_; }
  void CleanCurrentWorld();
  void CleanAll();
  DecoWorld* CurrentWorld() const { return currentWorld_; }

  bool EnableUpdate = false;
  void Update();

  // --- Touches on the map ---
  DecoUIStatus UIStatus = DecoUIStatus::Hide;
  bool TakesTouches() const;
  bool CanMoveMap() const;
  void PauseAll() { isPauseMove_ = true; }
  void ResumeAll() { isPauseMove_ = false; }
  bool IsPauseMove() const { return isPauseMove_; }

  // --- What there is; none for an unknown id ---
  const DecoLibrary& Library() const { return library_; }
  DecoArea* FindArea(int id) const { return library_.AreaLib.Find(id); }
  DecoNode* FindNode(int id) const { return library_.NodeLib.Find(id); }
  DecoItem* FindItem(int id) const { return library_.ItemLib.Find(id); }
  DecoNode* FindNodeByItem(int itemId) const;

  // --- Progress ---
  bool IsAreaUnLock(int areaId) const;
  DecoArea* GetLockArea() const;  // the next to open
  float GetAreaDecorationRate(int areaId) const;
  bool IsOwnedNode(int nodeId) const;
  bool IsOwnedDecoBuilding(int itemId) const;
  int GetOwnedNodeNum() const;  // of the main progress
  bool IsFinishLastNode() const;
  bool CanBuyOrGet() const;  // something here or in a chapter
  bool CanBuyOrGet_Deco() const;
  bool CanBuyOrGet_Mini() const;

  // --- Building ---
  // Moves the camera to a point and opens what comes next there: its price, its lock or its designs.
  void SelectNode(DecoNode& node);
  void SelectNodeByRv(DecoNode& node);  // after a video, which pays for a point without a price
  // Goes on with what the player has come home for: a Ref<DecoNode> to buy, or item ids and what follows them.
  void Carry(DecoOperationType operation, const Args& what);

  // Designs on trial. One point's or a group's, and the next trial ends the one before.
  void PreviewItem(DecoNode& node, int itemId);
  void OnNodePreView(const std::vector<int>& itemIds);
  void EndPreviews();

  // Items that another feature gives.
  void InstallItem(std::vector<int> itemIds, Callback<void()> installed = {});  // with camera and stories
  void ApplyItem(const std::vector<int>& itemIds);                              // at once, where the point is owned
  void UnlockDecoBuilding(int itemId, bool unlockNode);
  void LockDecoBuilding(int itemId);
  void BuildingPlayAnimation(int itemId, std::string_view animation);

 private:
  friend Singleton;
  DecoManager();
  Task<> Approach(DecoNode* node, bool byVideo);
  Task<> Install(std::vector<DecoItem*> items, bool isSingle, Callback<void()> installed);
  void OnPreviewItem(const Args& choice);

  DecoLibrary library_;
  std::vector<std::unique_ptr<DecoWorld>> worlds_;
  DecoWorld* currentWorld_ = nullptr;
  std::vector<DecoNode*> previewNodes_;
  TaskHandle approach_;
  bool isWorldReady_ = false;
  bool isOnScreen_ = false;
  bool isParked_ = false;
  bool isPauseMove_ = false;
};
