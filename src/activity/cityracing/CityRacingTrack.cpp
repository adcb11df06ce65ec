/*
 * Turns the record of a round into places on the road and moves the buses there. CityRacingUtils
 * gives the players in the order of their rank, PlacesOf finds a place for each in that same
 * order, and seats link both to the buses. Show has to come first, because it makes the buses and
 * puts them down; MovesTo then compares the place that each bus remembers with its new one and
 * returns the jumps and slides between them. Those moves end in StandAt, which keeps the
 * remembered place up to date for the next comparison.
 */
#include "activity/cityracing/CityRacingTrack.h"

#include "app/audio/AudioManager.h"
#include "economy/HeadIconUtils.h"
#include "engine/animation/Tween.h"

namespace {

constexpr double kCrouchSeconds = 0.083, kJumpSeconds = 0.167, kRestSeconds = 0.3, kSlideSeconds = 0.3;
constexpr float kJumpHeight = 50, kUnitDistanceX = 30;
constexpr float kSlope = 0.5f;  // of the road, which always leads down
constexpr float kRivalPinScale = 0.8f;
constexpr std::size_t kRivalBuses = 4;  // pictures; the first of all is the player's

// Those who share a stop stand in line along the road: at 0, -30, 30, -60, 60 and so on.
Vec2 GetPointOffset(int before, bool facesLeft) {
  // With 0, 1, 2 and 3 standing there before, the steps are 0, 1, 1 and 2, and the shifts 0, -30,
  // 30 and -60.
  const int steps = (before + 1) / 2;
  const float aside = kUnitDistanceX * static_cast<float>(before % 2 == 1 ? -steps : steps);
  // Height follows the road: one that leads right and down is 15 higher at 30 to the left, and one
  // that leads left and down is 15 lower there.
  return {aside, facesLeft ? aside * kSlope : -aside * kSlope};
}

}  // namespace

// --- A bus ---

void PlayerNodeController::BindPlayer(const CityRacingPlayer& player, const StorageCityRacingRound& round) {
  auto avatar = HeadIconUtils::GetMyViewState();
  std::size_t picture = 1;
  if (!player.IsMe()) {
    // Seat 0 is the player, so robot lists are one behind the seats.
    avatar = {.HeadIconId = round.robotList[player.seat - 1]->avatarIconId, .UserName = {}};
    // Seats 1 to 4 get the pictures 2 to 5, and seat 5 begins again with 2.
    picture = 2 + (player.seat - 1) % kRivalBuses;
  }
  avatar.HeadIconId = std::max(avatar.HeadIconId, 0);
  head_->SetSprite(HeadIconUtils::GetHeadIcon(avatar));
  bus_->SetSprite("EventCityRacing/city_racing_bus_" + std::to_string(picture));
  pin_->SetSprite(player.IsMe() ? "EventShared/event_pin_me" : "EventShared/event_pin");
  pin_->GetNode()->SetLocalScale(player.IsMe() ? 1 : kRivalPinScale);
}

void PlayerNodeController::StandAt(const TrackPlace& place) {
  // A tween that is still running would carry the bus away from the place it is given here.
  Tweens::Kill(this);
  place_ = place;
  GetNode()->SetAnchoredPosition(place.position);
  bus_->GetNode()->SetLocalScale({place.facesLeft ? -1.0f : 1.0f, 1, 1});
  // On a box the pin stands alone.
  bus_->GetNode()->SetActive(!place.isOnBox);
  // On the outer side of a line of buses, where no other pin hides it.
  const auto bead = rankBead_->AnchoredPosition();
  rankBead_->SetAnchoredPosition({place.isLeftOfStop ? -std::abs(bead.x) : std::abs(bead.x), bead.y});
}

// The way is taken by value, because the coroutine outlives the vector of its caller. A way of
// three stops takes 3 jumps of 0.25 seconds and 2 rests of 0.3, so 1.35 seconds.
Task<> PlayerNodeController::JumpAlong(std::vector<TrackPlace> way) {
  for (auto& next : way) {
    if (&next != &way.front()) co_await Seconds(kRestSeconds);
    animator_->Play("jump_succeed");
    co_await Seconds(kCrouchSeconds);
    AudioManager::Instance().PlaySound("sfx_race_hop");
    auto jump = Tween::Run(this, kJumpSeconds, [this, from = place_.position, to = next.position](float part) {
      // The added height is a parabola: nothing at both ends, and the full 50 at the middle, where
      // 4 * 0.5 * 0.5 is 1.
      GetNode()->SetAnchoredPosition(Lerp(from, to, part) + Vec2{0, kJumpHeight * 4 * part * (1 - part)});
    });
    co_await jump.SetEase(Ease::Linear).Wait();
    // Sets the place from which the next jump starts, and turns the bus towards the stop after it.
    StandAt(next);
  }
}

Task<> PlayerNodeController::SlideTo(TrackPlace place) {
  auto slide = Tween::Run(this, kSlideSeconds, [this, from = place_.position, to = place.position](float part) {
    GetNode()->SetAnchoredPosition(Lerp(from, to, part));
  });
  co_await slide.SetEase(Ease::Linear).Wait();
  StandAt(place);
}

// --- The road ---

void CityRacingTrack::Show(const Round& round) {
  const auto players = CityRacingUtils::Players(round);
  const auto places = PlacesOf(players, round.maxScore);
  buses.Resize(players.size());
  for (std::size_t i = 0; i < players.size(); ++i) {
    // Buses belong to seats, not to ranks, so that each keeps its driver when the order changes.
    auto& bus = buses[players[i].seat];
    bus.BindPlayer(players[i], round);
    bus.StandAt(places[i]);
  }
  ShowRanks(players);
}

std::vector<Task<>> CityRacingTrack::MovesTo(const Round& round) {
  const auto players = CityRacingUtils::Players(round);
  const auto places = PlacesOf(players, round.maxScore);
  // Ranks change at once, before a bus has moved.
  ShowRanks(players);
  std::vector<Task<>> moves;
  for (std::size_t i = 0; i < players.size(); ++i) {
    auto& bus = buses[players[i].seat];
    bus.BindPlayer(players[i], round);
    if (bus.Place().stop != places[i].stop) {
      std::vector<TrackPlace> way;
      // From stop 0 to stop 3 the way is 1, 2 and then the final place with its shift. If the new
      // stop lies behind the bus, the loop adds nothing and one jump leads straight back.
      for (int stop = bus.Place().stop + 1; stop < places[i].stop; ++stop) way.push_back(PlaceOfStop(stop));
      way.push_back(places[i]);
      moves.push_back(bus.JumpAlong(std::move(way)));
    } else if (bus.Place().position != places[i].position) {
      moves.push_back(bus.SlideTo(places[i]));
    }
  }
  return moves;
}

// Better places are drawn over worse ones.
void CityRacingTrack::ShowRanks(const std::vector<CityRacingPlayer>& players) {
  int rank = 0;
  for (auto& player : players) {
    ++rank;
    buses[player.seat].ShowRank(rank);
    // The list begins with the best, and each bus goes beneath those before it, so the worst ends
    // up at the bottom.
    buses[player.seat].GetNode()->SetFirst();
  }
}

std::vector<TrackPlace> CityRacingTrack::PlacesOf(const std::vector<CityRacingPlayer>& players, int maxScore) const {
  std::vector<TrackPlace> places;
  std::map<int, int> standingAt;
  for (auto& player : players) {
    // Each player adds exactly one place, so the number of places so far gives the rank. This
    // needs players sorted from best to worst.
    const int rank = static_cast<int>(places.size()) + 1;
    // Whole tenths of the bar: 37 of 100 stars give stop 3, 99 give stop 9, and just a full bar
    // gives the finish, 10. The product is made in 64 bits so that it can't overflow.
    const auto reached = std::int64_t{player.stars} * kStops / std::max(maxScore, 1);
    const int stop = static_cast<int>(std::clamp<std::int64_t>(reached, 0, kStops));
    if (stop == kStops && rank <= kBoxes) {
      places.push_back({.stop = stop, .position = Box(rank)->AnchoredPosition(), .isOnBox = true});
      continue;
    }
    // Also for a full bar without a box: the fourth and later ones share the parking place like
    // any stop.
    auto place = PlaceOfStop(stop);
    const auto offset = GetPointOffset(standingAt[stop], place.facesLeft);
    place.position += offset;
    place.isLeftOfStop = offset.x < 0;
    places.push_back(place);
    ++standingAt[stop];
  }
  return places;
}

// A bus looks towards the next stop.
TrackPlace CityRacingTrack::PlaceOfStop(int stop) const {
  const auto position = PositionOfStop(stop);
  // Behind the finish both positions are the parking place, so a parked bus faces right.
  return {.stop = stop, .position = position, .facesLeft = PositionOfStop(stop + 1).x < position.x};
}

Vec2 CityRacingTrack::PositionOfStop(int stop) const {
  // Stops count from 0 but their nodes from "1", so stop 9 is the node "10".
  return stop < kStops ? GetItem(std::to_string(stop + 1))->AnchoredPosition() : parking->AnchoredPosition();
}
