#pragma once
// DecoWorld is one map with its areas, their stages, building points and items. It is built from the tables and the
// save, and needs no graphic for its rules.
//   if (auto* next = world.GetSuggestNode()) co_await world.Camera().FocusNode(*next);

#include "decoration/DecoArea.h"
#include "decoration/DecoLibrary.h"
#include "decoration/world/DecoWorldGraphic.h"

struct StorageWorld;

class DecoWorld : public DecoGraphicHost<DecoWorldGraphic> {
 public:
  enum Status { Lock, Unlock };
  static constexpr int kFirst = 1;  // is open from the start

  // Catches up with whatever the save has earned but not yet opened.
  DecoWorld(const Decoration::Worlds& config, std::shared_ptr<StorageWorld> storage, DecoLibrary& library);

  int Id() const { return config_.Id; }
  DecoLibrary& Library() const { return library_; }
  const std::vector<std::unique_ptr<DecoArea>>& AreaList() const { return areas_; }
  DecoArea* FindArea(int areaId) const;

  bool IsLocked() const;
  void TryUnlock();
  bool TryWorldFinish();  // all areas are finished, and the map says that more will come
  bool IsFinish();        // all but those of live events are; opens the next world

  int GetCurrentAreaId() const;  // 0 when all is built
  int GetCurrentStageId() const;
  // The points at which the player can go on, for each area that is open.
  OrderedMap<int, std::vector<DecoNode*>> GetUnlockAndNotOwnedNodes() const;
  DecoNode* GetSuggestNode() const;  // the best of them
  void UpdateSuggestNode();

  // --- On the screen ---
  DecoWorldCamera& Camera() const { return graphic_->Camera(); }
  PinchMapComponent* PinchMap() const { return graphic_->PinchMap(); }  // none while it isn't loaded

  DecoNode* SelectedNode = nullptr;
  DecoArea* SelectedArea = nullptr;
  // Opens the choice among a point's designs, when its area is unlocked.
  void Select(DecoNode* node, int itemId, bool fromFirstBuy);

 private:
  void OpenWhatIsEarned();

  const Decoration::Worlds& config_;
  std::shared_ptr<StorageWorld> storage_;
  DecoLibrary& library_;
  std::vector<std::unique_ptr<DecoArea>> areas_;
};
