/*
 * Moves a ring of containers along a strip of entries whose position is one number, shift_,
 * counted in rows. Update steps through the states: a course raises the speed, the loop holds it,
 * and near the stop a second course carries the shift to a whole row. Each of these moves goes
 * through MoveTo, which turns the ring and asks the provider for the entries that come in. A spin
 * begins with StartSpinning and slows down only after OnSpinResultReceived.
 */
#include "library/wheels/SingleColumnWheel.h"

#include "engine/ui/Recycler.h"

SingleColumnWheel::SingleColumnWheel(Ref<Node> wheel, float wheelHeight, int rowCount, IElementProvider& provider,
                                     int startIndex, bool isHorizontal, Callback<void(Ref<Node>)> recycle)
    : provider_(provider),
      roll_(wheel->Find("Roll")),
      height_(wheelHeight),
      stepSize_(wheelHeight / static_cast<float>(rowCount)),
      isHorizontal_(isHorizontal),
      recycle_(std::move(recycle)) {
  const auto pattern = roll_->Find("Container");
  pattern->SetActive(false);
  for (int place = 0; place < rowCount + provider.GetElementMaxHeight(); ++place) {
    ring_.push_back({pattern->Clone(roll_.get())});
    ring_.back().node->SetActive(true);
  }
  // While the constructor runs, this reaches the base versions of ForceUpdateElementPosition and
  // ActionAfterUpdate, not those of a derived class.
  ForeUpdateElementContainer(startIndex);
}

void SingleColumnWheel::StartSpinning(const SimpleRollUpdaterEasingConfig& config, Callback<void()> spinEndCallback,
                                      int startIndex, Callback<void()> bounceBack, Callback<void()> startSlowDown,
                                      bool keepSpinning) {
  config_ = config;
  onEnd_ = std::move(spinEndCallback);
  onBounce_ = std::move(bounceBack);
  onSlowDown_ = std::move(startSlowDown);
  // Keeps the part of a row already run, so that a moving strip doesn't jump back to a whole row.
  const double part = keepSpinning ? shift_ - row_ : 0;
  SetIndex(startIndex);
  shift_ += part;
  seconds_ = 0;
  stopIndex_ = -1;
  resultReceived_ = false;
  state_ = STATE_SPEED_UP;
  course_.Begin(0, Leg::Eased(config.spinSpeed, config.speedUpDuration, Ease::InCubic));
}

void SingleColumnWheel::OnQuickStopped() {
  if (!resultReceived_ || state_ == STATE_IDLE || state_ == STATE_SLOWDOWN) return;
  // The provider is offered the nearest entry that can still be reached in slowDownStepCount rows.
  // If it names another, the reel runs on until that one is as near.
  stopIndex_ = provider_.OnReelStopAtIndex(Wrapped(GetCurrentIndex() - config_.slowDownStepCount, maxIndex_));
  config_.leastSpinDuration = 0;
  // Fetches every element anew, in case the provider changed its strip, and drops the part of a
  // row already run.
  ForeUpdateElementContainer(GetCurrentIndex());
  state_ = STATE_SPIN_CHECK_SLOW_DOWN;
}

void SingleColumnWheel::Update() {
  seconds_ += Clock::Delta();
  switch (state_) {
    case STATE_IDLE: break;
    case STATE_SPEED_UP:
      Run(course_.Advance(Clock::Delta()));
      if (!course_.Moving()) state_ = STATE_SPIN_LOOP;
      break;
    case STATE_SPIN_LOOP:
      Run(config_.spinSpeed);
      if (resultReceived_) state_ = STATE_SPIN_CHECK_SLOW_DOWN;
      break;
    case STATE_SPIN_CHECK_SLOW_DOWN:
      if (!BeginsToSlowDown()) Run(config_.spinSpeed);
      break;
    case STATE_SLOWDOWN: SlowDown(); break;
  }
}

int SingleColumnWheel::GetCurrentIndex() const { return Wrapped(-1 - row_, maxIndex_); }

void SingleColumnWheel::ForeUpdateElementContainer(int index) {
  SetIndex(index);
  for (std::size_t place = 0; place < ring_.size(); ++place) Fill(place);
  MoveTo(shift_);
}

void SingleColumnWheel::RemoveAllContainers() {
  // The elements are children of the containers and go with them; none is handed to recycle_.
  roll_->DestroyChildren();
  ring_.clear();
  state_ = STATE_IDLE;
}

double SingleColumnWheel::GetSlowStateByProcess(double process) const {
  // With an overshoot of 1.5 the peak is at -0.4: 0.16 * (1.5 - 1) + 1 = 1.08, so 3 rows are
  // passed by about 0.24.
  return process * process * (config_.overShootAmount + (config_.overShootAmount + 1) * process) + 1;
}

void SingleColumnWheel::ForceUpdateElementPosition() {
  float along = -(height_ + stepSize_) / 2;
  for (auto& container : ring_) container.node->SetLocalPosition(Forward() * std::exchange(along, along + stepSize_));
}

void SingleColumnWheel::SetIndex(int index) {
  maxIndex_ = std::max(provider_.GetReelMaxLength(), 1);
  // The index falls as the rows grow: of 10 entries, index 0 gives row 9, and Wrapped(-10, 10) is
  // 0 again.
  shift_ = row_ = maxIndex_ - 1 - index;
}

// Half a row a frame at most, so that the row at which it has to slow down is never passed by.
void SingleColumnWheel::Run(double rowsPerSecond) { MoveTo(shift_ + std::min(rowsPerSecond * Clock::Delta(), 0.5)); }

bool SingleColumnWheel::BeginsToSlowDown() {
  const int steps = config_.slowDownStepCount;
  if (stopIndex_ < 0 && seconds_ >= config_.leastSpinDuration)
    stopIndex_ = provider_.ComputeReelStopIndex(GetCurrentIndex(), steps);
  // With 3 steps and stop 4, slowing down begins at index 7.
  if (stopIndex_ < 0 || Wrapped(GetCurrentIndex() - steps - stopIndex_, maxIndex_) != 0) return false;
  stopRow_ = row_ + steps;
  state_ = STATE_SLOWDOWN;
  course_.Begin(shift_, Leg::Curved(stopRow_ - shift_, config_.slowDownDuration,
                                    [this](double part) { return GetSlowStateByProcess(part - 1); }));
  std::exchange(onSlowDown_, {})();
  return true;
}

void SingleColumnWheel::SlowDown() {
  const double shift = course_.Advance(Clock::Delta());
  if (course_.Moving()) {
    MoveTo(shift);
    if (shift > stopRow_) std::exchange(onBounce_, {})();
    return;
  }
  MoveTo(stopRow_);
  // Idle comes before the callback, which may start the next spin.
  state_ = STATE_IDLE;
  std::exchange(onEnd_, {})();
}

// The ring turns by whole rows, and the roll slides by the rest.
void SingleColumnWheel::MoveTo(double shift) {
  if (ring_.empty()) return;
  shift_ = shift;
  for (const int row = static_cast<int>(std::floor(shift)); row != row_;) {
    const bool forward = row > row_;
    // Must precede Fill, which derives the entry from row_.
    row_ += forward ? 1 : -1;
    std::rotate(ring_.begin(), forward ? ring_.end() - 1 : ring_.begin() + 1, ring_.end());
    Fill(forward ? 0 : ring_.size() - 1);
  }
  ForceUpdateElementPosition();
  roll_->SetLocalPosition(Forward() * (static_cast<float>(shift_ - row_) * stepSize_));
  ActionAfterUpdate();
}

void SingleColumnWheel::Fill(std::size_t place) {
  auto& [node, element] = ring_[place];
  if (element) {
    element->SetActive(false);
    // The old element goes back first, so a pool can hand it out again in the next line.
    recycle_ ? recycle_(element) : element->Destroy();
  }
  element = provider_.GetElement((GetCurrentIndex() + static_cast<int>(place)) % maxIndex_);
  if (!element) return;
  element->SetParent(node.get());
  element->SetActive(true);
}
