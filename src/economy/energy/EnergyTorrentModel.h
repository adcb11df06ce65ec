#pragma once
// EnergyTorrentModel is the energy frenzy: at x2 or x4 some generators cost that many times their energy, and give an
// item one or two levels higher.
//   price *= EnergyTorrentModel::Instance().GetMultiply();

#include "framework/Singleton.h"

class EnergyTorrentModel : public Singleton<EnergyTorrentModel> {
 public:
  int GetMultiply() const;  // 1, 2 or 4
  bool IsOpen() const { return GetMultiply() > 1; }

  // By level, and earlier for a player who has paid enough.
  bool IsUnlock() const;
  bool IsUnlock4Multiply() const;

  void SetMultiply();   // 1, 2, 4 and 1 again; ask IsUnlock4Multiply first
  void SetOpenState();  // on at x2, or off

  // The window that introduces it is shown once.
  bool IsShowStart() const;
  void RecordShowStart();
  bool CanShowUI() const;  // opens that window when it is due
};
