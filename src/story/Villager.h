#pragma once
// Villager is one figure on the map and what it does by itself: it stands about, now and then does something, takes a
// step when it arrives, or drives along its way again and again.

#include "decoration/DecorationTables.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"

enum class NpcType { Chief, Majordomo, Dog, StreetCar, Count };

class Villager : public Component {
 public:
  enum Status { Idle, Walk, Free, Run };

  // Appears at the place of a row, unless that row has placed it already.
  void Place(const Decoration::NpcNodeInfo& info);
  const Decoration::NpcNodeInfo* Placement() const { return info_; }
  Status GetStatus() const { return status_; }
  void SetPause(bool isPause);

 protected:
  void Update() override;

 private:
  void Enter(Status status);
  float Play(std::string_view animation);  // its seconds; 0 when it is missing
  void Fade(bool isShow);
  void Drive();

  const Decoration::NpcNodeInfo* info_ = nullptr;
  Status status_ = Idle;
  float wait_ = 0;  // seconds until the next thing
  bool isPaused_ = false, isDriving_ = false;
  Tween move_, fade_;
};

// Three entries of a list from this one on; those that it lacks are 0.
Vec3 PointOf(const std::vector<float>& numbers, std::size_t first = 0);
