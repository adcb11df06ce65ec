#pragma once
// CityRacingTrack shows a round as buses on a road of ten stops. Who has filled the bar stands on the box of that
// place, or parks behind the finish line.

#include "activity/cityracing/CityRacingUtils.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/Cells.h"

struct TrackPlace {
  int stop = 0;  // from 0; the finish is one behind the last
  Vec2 position;
  bool facesLeft = false;
  bool isLeftOfStop = false;  // of one that several share
  bool isOnBox = false;
};

// One bus, with the head and the rank of its driver above it.
class PlayerNodeController : public View {
 public:
  void BindPlayer(const CityRacingPlayer& player, const StorageCityRacingRound& round);
  void ShowRank(int rank) { rank_->SetText(rank); }
  const TrackPlace& Place() const { return place_; }

  void StandAt(const TrackPlace& place);
  Task<> JumpAlong(std::vector<TrackPlace> way);
  Task<> SlideTo(TrackPlace place);

 private:
  Part<Animator> animator_{this, ""};
  Part<Image> bus_{this, "Root/Bus"}, pin_{this, "Root/Pin"}, head_{this, "Root/Pin/Head"};
  Part<Node> rankBead_{this, "Root/Pin/Rank"};
  Part<Text> rank_{this, "Root/Pin/Rank/Text"};

  TrackPlace place_;
};

class CityRacingTrack : public View {
 public:
  using Round = StorageCityRacingRound;
  static constexpr int kStops = 10, kBoxes = 3;

  void Show(const Round& round);  // all stand at their places at once
  // Shows the ranks, and gives the moves of those who aren't at their places.
  std::vector<Task<>> MovesTo(const Round& round);

  Ref<Node> MyBus() const { return buses[0].GetNode(); }
  Ref<Node> Box(int rank) const { return GetItem("Reward" + std::to_string(rank)); }

 private:
  Cells<PlayerNodeController> buses{this, "Players/Player"};
  Part<Node> parking{this, "Parking"};

  void ShowRanks(const std::vector<CityRacingPlayer>& players);
  std::vector<TrackPlace> PlacesOf(const std::vector<CityRacingPlayer>& players, int maxScore) const;
  TrackPlace PlaceOfStop(int stop) const;
  Vec2 PositionOfStop(int stop) const;
};
