/*
 * RollerController turns a wheel through a row of legs: idle, speeding up, loop, slowing down,
 * bounce and stop. The loop has no end until SetResult names the angle; then its length is chosen
 * so that the legs after it finish there. RollerView::PerformRoller runs the whole show: it starts
 * the wheel, waits for the data, hands over the angle and waits for the signal that StopRolling
 * completes.
 */
#include "library/wheels/Roller.h"

namespace {
constexpr double kTurn = 360;
}  // namespace

// --- RollerController ---

Signal RollerController::StartRolling() {
  // The legs are built once and kept for later spins, so a leg put in by ReplaceState stays.
  if (states_.empty()) BuildRollerStateList();
  stopped_ = {};
  loopDuration_.reset();
  time_ = 0;
  // rotation_ grows against the node's z angle; the sign is turned here and again in Update when
  // the angle is written.
  rotation_ = -roller_->LocalRotation().Euler().z;
  course_.Begin(rotation_);
  updater_.emplace().BindingUpdateAction({this, &RollerController::Update});
  return stopped_;
}

// Slowing down overshoots by the bounce, which then takes it back: for 90 with a bounce of 10 the
// aim is 100, and BounceBack returns to 90.
void RollerController::SetResult(float rotation) { result_ = rotation + config_.bonuceBackRotation; }

void RollerController::StopRolling() {
  course_.Stop();
  if (updater_) updater_->StopUpdater();
  Signal(stopped_).Complete();  // whoever waits may end this object
}

RollerStateDealClass* RollerController::GetState(RollerState state, int index) {
  if (states_.empty()) BuildRollerStateList();
  // The index counts only legs of the same state, so 1 means the second of them. The pointer leads
  // into course_.legs and holds only until a leg is added.
  for (std::size_t i = 0; i < states_.size(); ++i)
    if (states_[i] == state && index-- == 0) return &course_.legs[i];
  return nullptr;
}

bool RollerController::ReplaceState(RollerState state, RollerStateDealClass dealClass, int index) {
  auto* entry = GetState(state, index);
  if (entry) *entry = std::move(dealClass);
  return entry != nullptr;
}

void RollerController::BuildRollerStateList() {
  using enum RollerState;
  const double speed = config_.loopSpeed;
  AddState(Idle, {});
  // Half of speed times time is the way covered while speeding up evenly from rest: 180 degrees
  // for 360 a second over one second. InQuad then ends at exactly the loop's speed, without a
  // jerk.
  AddState(AddSpeed, Leg::Eased(speed * config_.addSpeedTime / 2, config_.addSpeedTime, Ease::InQuad));
  AddState(Loop,
           {.way = [=](double time) { return speed * time; }, .duration = {this, &RollerController::LoopDuration}});
  AddState(ReduceSpeed, Leg::Eased(ReduceSpeedRotation(), config_.reduceSpeedTime, Ease::OutCubic));
  AddState(BounceBack, Leg::Eased(-config_.bonuceBackRotation, config_.bounceBackTime, Ease::Linear));
  AddState(Stop, {});
}

// states_ and course_.legs must grow together, because GetState uses an index of one for the
// other.
void RollerController::AddState(RollerState state, RollerStateDealClass dealClass) {
  states_.push_back(state);
  course_.legs.push_back(std::move(dealClass));
}

// The loop goes on, by less than a turn, until slowing down would end on the result.
double RollerController::LoopDuration(const Leg& loop) {
  if (!result_) return Leg::kEndless;
  // The length is worked out once. Later, loop.spent could have passed the chosen end, and a new
  // calculation would add almost a whole turn.
  if (!loopDuration_) {
    const double least = std::max<double>(loop.spent, config_.leastLoopSpeedTime);
    const double missing = *result_ - (loop.from + least * config_.loopSpeed + ReduceSpeedRotation());
    // floor brings a negative remainder into 0 to 360 too. From 180, one second at 360 and 300 of
    // slowing down reach 840; for a result of 100, -740 is missing, which becomes 340, or 0.94
    // seconds more. The wheel ends at 1180, three turns and 100.
    loopDuration_ = least + (missing - kTurn * std::floor(missing / kTurn)) / config_.loopSpeed;
  }
  return *loopDuration_;
}

void RollerController::Update(SimpleUpdater& updater) {
  // If the wheel is gone the signal is still completed, so that nobody waits for it forever.
  if (!roller_) return StopRolling();
  const double seconds = updater.GetAccumulateTime() - time_;
  time_ += seconds;
  const double before = std::exchange(rotation_, course_.Advance(seconds));
  // The speed is told as a share of the loop's: 1 in the full loop, below 0 while bouncing back. A
  // step without time is left out, as it would divide by zero.
  if (seconds > 0) onSpeed_(static_cast<float>((rotation_ - before) / seconds / config_.loopSpeed));
  roller_->SetLocalRotation(Quat::FromEuler({0, 0, static_cast<float>(-std::fmod(rotation_, kTurn))}));
  if (!course_.Moving()) StopRolling();
}

// --- RollerView ---

void RollerView::Init() {
  rollerElementConfigList = BuildRollerElementConfigList();
  rollerConfig = BuildRollerConfig();
  rollerElementList.clear();
  for (int index = 0; index < GetElementCount(); ++index)
    rollerElementList.push_back(CreateRollerElement(GetWheelElementTransform(index)));
  wheelContent = GetWheelContentTransform();
}

Task<> RollerView::PerformRoller() {
  Show();
  ResetRollerOnShow();
  co_await Open();
  co_await StartSpin();
  co_await OnClickStartBtn();
  const auto controller = CreateRollingController();
  const auto stopped = controller->StartRolling();
  // The wheel already turns while the data is on its way. SetResult must come before the wait for
  // stopped, since the loop wouldn't end without it.
  co_await GetDataReceiveTask();
  controller->SetResult(GetStopRotation());
  co_await stopped;
  co_await OnRollingFinish();
  co_await CollectReward();
}

void RollerView::RefreshRewardState(const Args& args) {
  // Each config names its element by index; at() throws if Init has made no such element.
  for (auto& config : rollerElementConfigList)
    rollerElementList.at(static_cast<std::size_t>(config->index))->RefreshState(*config, args);
}

std::unique_ptr<RollerElement> RollerView::CreateRollerElement(Ref<Node> node) {
  return std::make_unique<RollerElement>(node);
}

std::unique_ptr<RollerController> RollerView::CreateRollingController() {
  return std::make_unique<RollerController>(wheelContent, rollerConfig);
}

void RollerView::ResetRollerOnShow() {
  RefreshRewardState({});
  ResetRotation();
}

Task<> RollerView::Open() {
  Show();
  co_return;
}

float RollerView::GetStopRotation() {
  // Stop index 3 of 8 elements gives 135 degrees. The lower bound of 1 avoids dividing by zero on
  // a wheel without elements.
  return static_cast<float>(GetStopIndex() * kTurn / std::max(GetElementCount(), 1));
}

Task<> RollerView::Close() {
  if (transform) Hide();
  co_return;
}
