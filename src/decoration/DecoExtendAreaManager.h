#pragma once
// Some places of the map have several versions: areas that share a slot, of which one is shown at a time.
// DecoExtendAreaManager remembers which.

#include "decoration/DecorationTables.h"

class DecoArea;

class DecoExtendAreaManager : public Singleton<DecoExtendAreaManager> {
 public:
  void Init();  // gives every slot that the save doesn't know its default area

  std::vector<const Decoration::Areas*> GetExtendAreas(int slot) const;
  bool IsExtendArea(int areaId) const;
  int GetCurrentAreaByStorage(int slot) const;  // -1 for no slot
  int GetCurrentExtendArea(int areaId) const;   // the one that is shown in this area's place
  bool CanShowArea(int areaId) const { return !IsExtendArea(areaId) || GetCurrentExtendArea(areaId) == areaId; }

  void UpdateAreaShow(int slot, int areaId);
  bool ReceiveExtendArea(const DecoArea& area);  // shows it in its slot; true when another one stood there
};
