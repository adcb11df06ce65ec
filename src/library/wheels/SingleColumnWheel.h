#pragma once
// SingleColumnWheel is one reel of a slot machine: a strip without end that runs downwards, or to the right, and comes
// to rest on a chosen entry. Its node has a child "Roll" with a child "Container"; its owner calls Update every frame.
// The current index is that of the entry just before the first row that is seen.

#include "ui/wheels/Course.h"

struct IElementProvider {
  virtual ~IElementProvider() = default;
  virtual int GetReelMaxLength() = 0;
  virtual Ref<Node> GetElement(int index) = 0;                                    // a new or a pooled one
  virtual int GetElementMaxHeight() = 0;                                          // in rows
  virtual int ComputeReelStopIndex(int currentIndex, int slowDownStepCount) = 0;  // below 0 while it isn't known
  virtual int OnReelStopAtIndex(int index) = 0;                                   // may change that of a quick stop
};

struct SimpleRollUpdaterEasingConfig {  // seconds and rows
  float speedUpDuration = 0.5f;
  float spinSpeed = 25;
  float slowDownDuration = 0.5f;
  int slowDownStepCount = 3;
  float leastSpinDuration = 2;
  float overShootAmount = 1.5f;
};

class SingleColumnWheel {
 public:
  enum State { STATE_IDLE, STATE_SPEED_UP, STATE_SPIN_LOOP, STATE_SPIN_CHECK_SLOW_DOWN, STATE_SLOWDOWN };

  // An element that has left is hidden and handed to `recycle`, or else destroyed.
  SingleColumnWheel(Ref<Node> wheel, float wheelHeight, int rowCount, IElementProvider& provider, int startIndex,
                    bool isHorizontal = false, Callback<void(Ref<Node>)> recycle = {});
  virtual ~SingleColumnWheel() = default;

  void StartSpinning(const SimpleRollUpdaterEasingConfig& config, Callback<void()> spinEndCallback, int startIndex,
                     Callback<void()> bounceBack = {}, Callback<void()> startSlowDown = {}, bool keepSpinning = false);
  void OnSpinResultReceived() { resultReceived_ = true; }
  void OnQuickStopped();  // counts once the result is there, and until it slows down
  void ForceStateToLoop() { state_ = STATE_SPIN_LOOP; }
  void ForceStateToIdle() { state_ = STATE_IDLE; }
  void Update();

  State SpinState() const { return state_; }
  int GetCurrentIndex() const;
  Ref<Node> GetElement(int row) const { return ring_.at(static_cast<std::size_t>(row + 1)).element; }
  void ForeUpdateElementContainer(int index);  // fills all rows anew from that index on
  void RemoveAllContainers();

 protected:
  virtual double GetSlowStateByProcess(double process) const;  // from 0 at -1, beyond 1, to 1 at 0
  virtual void ActionAfterUpdate() {}                          // after every move
  virtual void ForceUpdateElementPosition();

 private:
  struct Container {
    Ref<Node> node, element;
  };
  void SetIndex(int index);
  void Run(double rowsPerSecond);
  bool BeginsToSlowDown();
  void SlowDown();
  void MoveTo(double shift);
  void Fill(std::size_t place);
  Vec2 Forward() const { return isHorizontal_ ? Vec2{1, 0} : Vec2{0, -1}; }

  IElementProvider& provider_;
  Ref<Node> roll_;
  std::deque<Container> ring_;  // the one that comes in next is the first
  float height_, stepSize_;
  bool isHorizontal_;
  Callback<void(Ref<Node>)> recycle_;

  int maxIndex_ = 1;
  double shift_ = 0;  // rows that the strip has run
  int row_ = 0;       // the whole ones among them

  State state_ = STATE_IDLE;
  SimpleRollUpdaterEasingConfig config_;
  Course course_;  // of the speed while it speeds up, of the shift while it slows down
  double seconds_ = 0;
  int stopIndex_ = -1, stopRow_ = 0;
  bool resultReceived_ = false;
  Callback<void()> onEnd_, onBounce_, onSlowDown_;
};
