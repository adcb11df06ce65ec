/*
 * Moves a figure on the map through four states with one countdown and one movement tween. Place
 * puts it at its row's position and enters the first state; Update counts wait_ down and then
 * swaps Idle and Free, or starts the next Drive in Run. Walk ends with its tween instead. Enter
 * kills the movement of the state before, and isDriving_ keeps Update away until a drive is done.
 */
#include "story/Villager.h"

#include "engine/core/Random.h"
#include "engine/ui/Graphic.h"
#include "ui/guide/StoryHooks.h"

namespace {

constexpr int kArrivalMovie = 10001;  // the street car drives until the player has arrived
constexpr float kSpeed = 1;           // world units a second

struct Habits {
  std::string_view idle;
  std::vector<std::string_view> free;
};

// The index is the NpcType of the row, so the entries must keep the order of that enum and type
// must be 0 to 3.
const Habits& HabitsOf(int type) {
  static const Habits all[] = {{"dedault", {"think1", "idle1", "think2", "idle0", "phonecall"}},
                               {"default", {"talk", "happy"}},
                               {"idle", {"happy", "scare"}},
                               {"idle", {"talk", "think"}}};
  return all[type];
}

}  // namespace

void Villager::Place(const Decoration::NpcNodeInfo& info) {
  // Compares addresses, not contents: the same row again leaves state, position and pause as they
  // are.
  if (info_ == &info) return;
  info_ = &info;
  isPaused_ = false;
  GetNode()->SetActive(true);
  GetNode()->SetLocalPosition(PointOf(info.Position));
  Fade(true);
  if (!info.IsMoveShow) return Enter(Idle);
  Enter(info.Type == static_cast<int>(NpcType::StreetCar) ? Run : Walk);
}

void Villager::SetPause(bool isPause) {
  isPaused_ = isPause;
  if (status_ == Run)
    move_.Kill();  // and stands until it is placed anew
  else if (isPause)
    move_.Pause();
  else
    move_.Resume();
}

void Villager::Update() {
  if (!info_) return;
  if (status_ == Run && IsMovieFinished(kArrivalMovie)) return GetNode()->SetActive(false);
  // Walk must be left out: its wait_ is 0, so the countdown would turn it into Idle on the next
  // frame.
  if (isPaused_ || isDriving_ || status_ == Walk) return;
  wait_ -= Clock::Delta();
  if (wait_ > 0) return;
  if (status_ == Run)
    Drive();
  else
    Enter(status_ == Idle ? Free : Idle);
}

void Villager::Enter(Status status) {
  move_.Kill();
  status_ = status;
  isDriving_ = false;
  auto& habits = HabitsOf(info_->Type);
  wait_ = 0;
  if (status == Idle) {
    Play(habits.idle);
    wait_ = static_cast<float>(Random::Range(5, 10));
  } else if (status == Free) {
    // Free lasts for one round of the animation. Without a skeleton that is 0, and Idle follows on
    // the next frame.
    wait_ = Play(Random::Pick(habits.free));
  } else {
    Play("walk");
  }
  if (status != Walk) return;
  move_ = MoveTo(GetNode(), GetNode()->LocalPosition() - Vec3{kSpeed, 0}, 1).SetEase(Ease::Linear);
  move_.OnComplete({this, [this] { Enter(Idle); }});
}

float Villager::Play(std::string_view animation) {
  const auto figure = GetNode()->GetBelow<Skeleton>();
  if (!figure) return 0;
  figure->Set(animation, true);
  return figure->Length(animation);
}

void Villager::Fade(bool isShow) {
  auto setAlpha = [this](float alpha) {
    for (auto* graphic : GetNode()->AllBelow<Graphic>()) graphic->SetAlpha(alpha);
  };
  fade_.Kill();
  // The flags serve as alphas: showing goes from 0 to 1, hiding from 1 to 0. Setting the start at
  // once avoids a frame with the old alpha.
  setAlpha(!isShow);
  fade_ = TweenFloat(this, !isShow, isShow, 1, setAlpha);
}

void Villager::Drive() {
  // Set before the check, so that a way that can't be used is warned about once and not on every
  // frame.
  isDriving_ = true;
  auto& way = info_->DestPosition;
  if (way.empty() || way.size() % 3 != 0) return Log::Warning("NpcStatusRun: DestPosition Error, must be 3N!");
  auto from = PointOf(info_->Position);
  GetNode()->SetLocalPosition(from);
  Fade(true);
  Sequence legs(this);
  for (std::size_t i = 0; i < way.size(); i += 3) {
    const auto to = PointOf(way, i), leg = to - from;
    legs.AppendCallback({this, [this, leg] { Play(leg.x < 0 && leg.y >= 0 ? "angry" : "walk"); }});
    // A leg of (-3, 4, 0) is 5 long and takes 5 seconds at kSpeed 1; as it leads left and not
    // down, it is driven "angry".
    legs.Append(MoveTo(GetNode(), to, leg.Length() / kSpeed).SetEase(Ease::Linear));
    from = to;
  }
  move_ = legs.OnComplete({this, [this] {
                             Fade(false);
                             // The figure stays faded out for this long, until Update calls Drive
                             // and it starts from its first position again.
                             wait_ = Random::Range(1.0f, 10.0f);
                             isDriving_ = false;
                           }});
}

// From {4, 5} it makes (4, 5, 0).
Vec3 PointOf(const std::vector<float>& numbers, std::size_t first) {
  auto at = [&](std::size_t i) { return first + i < numbers.size() ? numbers[first + i] : 0; };
  return {at(0), at(1), at(2)};
}
