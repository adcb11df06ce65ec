/*
 * Keeps started coroutines in one list and resumes each when its wait is over. Tasks::Start wraps
 * a task in a Routine and steps it to its first wait; Suspend then records the waiting coroutine,
 * its Wait and a new ticket. Tasks::Update resumes those whose frame, time or condition has come,
 * Tasks::EndFrame those that wait for the end of the frame, and Signal::Complete steps its waiters
 * directly. Ended routines stay in the list until RemoveEnded erases them after a pass, so indices
 * hold while tasks start or stop others.
 */
#include "engine/core/Task.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Engine.h"

namespace engine {

class Routine : public std::enable_shared_from_this<Routine> {
 public:
  Routine(Object* owner, Task<> task) : owner_(owner), hasOwner_(owner != nullptr), task_(std::move(task)) {
    task_.handle_.promise().routine = this;
    at_ = task_.handle_;
    atPromise_ = &task_.handle_.promise();
  }

  void Suspend(std::coroutine_handle<> at, const detail::PromiseBase& promise, Wait wait) {
    at_ = at;
    atPromise_ = &promise;
    wait_ = std::move(wait);
    ticket_ = ++tickets;
  }

  // atPromise_ is read only while at_ is set: during a step the frame that holds the promise may
  // already be gone.
  bool Orphaned() const { return (hasOwner_ && !owner_) || (at_ && atPromise_->Orphaned()); }
  bool OwnedBy(const Object* owner) const { return hasOwner_ && owner_.get() == owner; }
  bool Ended() const { return !task_ || stopped_; }

  // Ends the run. While one of its own steps is running, the frames are freed when that step suspends.
  void Stop() {
    stopped_ = true;
    if (!running_) Free();
  }

  void Step() {
    if (Orphaned()) Stop();
    if (Ended() || running_ || !at_) return;
    auto keep = shared_from_this();
    running_ = true;
    // at_ is emptied before resuming, and a new wait fills it again through Suspend. If it is
    // still empty afterwards, the outermost task has run to its end.
    std::exchange(at_, {}).resume();
    running_ = false;
    if (stopped_ || !at_) {
      auto error = stopped_ ? nullptr : task_.handle_.promise().error;
      Free();
      if (error) LogError("task", error);
    }
  }

  Signal End() { return end_ ? *end_ : end_.emplace(); }
  void Doom() { stopped_ = true; }  // takes no further step; Stop follows

  Wait wait_;
  double due_ = 0;
  std::uint64_t ticket_ = 0;  // tells one wait from the next, in the order of asking
  inline static std::uint64_t tickets = 0;

 private:
  // The swap in Task's assignment empties task_ before the old frame is destroyed, so a Stop from
  // a destructor in that frame finds nothing left to free. The end is signalled last, when Ended()
  // already holds.
  void Free() {
    at_ = {};
    task_ = {};
    if (end_) end_->Complete();
  }

  Ref<Object> owner_;
  bool hasOwner_;
  Task<> task_;
  std::coroutine_handle<> at_;
  const detail::PromiseBase* atPromise_ = nullptr;
  std::optional<Signal> end_;  // once somebody waits for it
  bool running_ = false;
  bool stopped_ = false;
};

namespace {
std::vector<std::shared_ptr<Routine>> routines;
double now = 0, realNow = 0;
constexpr double kRounding = 1e-6;  // ten frames of 0.1 seconds are a second

bool Ready(const Routine& routine) {
  switch (routine.wait_.kind) {
    case Wait::Frame: return true;
    case Wait::Seconds: return now + kRounding >= routine.due_;
    case Wait::RealSeconds: return realNow + kRounding >= routine.due_;
    case Wait::Until: return routine.wait_.condition();
    case Wait::EndOfFrame:
    case Wait::Signal: return false;
  }
  return false;
}

// All at once: one that waits for another of them must not go on when that one ends.
void StopWhere(auto isMeant) {
  for (auto& routine : routines)
    if (isMeant(*routine)) routine->Doom();
  // Stopping completes end signals, whose waiters may start routines and make the vector grow.
  // Hence the index, the copied pointer and the size read anew each round.
  for (std::size_t i = 0; i < routines.size(); ++i)
    if (auto routine = routines[i]; isMeant(*routine)) routine->Stop();
}

void RemoveEnded() {
  // Whoever waits for one that ends may start others.
  for (std::size_t i = 0; i < routines.size(); ++i)
    if (routines[i]->Orphaned()) std::shared_ptr(routines[i])->Stop();
  std::erase_if(routines, [](auto& routine) { return routine->Ended(); });
}
}  // namespace

void detail::Suspend(Routine* routine, std::coroutine_handle<> at, const PromiseBase& promise, Wait wait) {
  // Both clocks stand at the latest Update, so Seconds(0.2) asked for at now = 5 is due at 5.2,
  // however late in the frame it is asked.
  routine->due_ = wait.seconds + (wait.kind == Wait::RealSeconds ? realNow : now);
  routine->Suspend(at, promise, std::move(wait));
}

// Called when an awaited task finishes but the one awaiting it has lost its object. That happens
// inside a step, so Stop only marks the routine, and Step frees the frames once control is back.
void detail::Abandon(Routine* routine) { routine->Stop(); }

void Signal::AddWaiter(Routine* routine) const {
  state_->waiters.emplace_back(routine->weak_from_this(), routine->ticket_);
}

void Signal::Complete() const {
  if (state_->completed) return;
  state_->completed = true;
  // The waiters are moved out first, because a resumed one may destroy this signal. The ticket
  // skips a routine that has meanwhile gone on to another wait.
  for (auto& [waiter, ticket] : std::exchange(state_->waiters, {}))
    if (auto routine = waiter.lock(); routine && routine->ticket_ == ticket) routine->Step();
}

// The runs have no owner; the destructor of Runs, which lives in this task's frame, stops them
// when the frame goes. Runs of 1, 3 and 2 seconds end it after 3, as awaiting the ended third one
// does not suspend.
Task<> All(std::vector<Task<>> tasks) {
  struct Runs : std::vector<TaskHandle> {
    ~Runs() {
      for (auto& run : *this) run.Stop();
    }
  } runs;
  for (auto& task : tasks) runs.push_back(Tasks::Start(nullptr, std::move(task)));
  for (auto& run : runs) co_await run;
}

bool TaskHandle::Running() const {
  auto routine = routine_.lock();
  return routine && !routine->Ended() && !routine->Orphaned();
}

void TaskHandle::Stop() {
  if (auto routine = routine_.lock()) routine->Stop();
}

Signal TaskHandle::operator co_await() const {
  if (Running()) return routine_.lock()->End();
  Signal ended;
  ended.Complete();
  return ended;
}

TaskHandle Tasks::Start(Object* owner, Task<> task) {
  if (!task) return {};
  if (owner && (!Ref<Object>(owner) || !owner->TakesTasks())) {
    Log::Warning("task: dropped, its owner is switched off");
    return {};
  }
  if (owner) owner->ownsTasks_ = true;
  auto routine = std::make_shared<Routine>(owner, std::move(task));
  routines.push_back(routine);
  routine->Step();
  return TaskHandle(routine);
}

void Tasks::StopAll(const Object* owner) {
  if (owner && owner->ownsTasks_) StopWhere([=](const Routine& routine) { return routine.OwnedBy(owner); });
}

void Tasks::StopEvery() {
  StopWhere([](const Routine&) { return true; });
}

void Tasks::Update(double time, double realTime) {
  now = time;
  realNow = realTime;
  // A wait that begins in this pass is looked at in the next frame.
  const auto last = Routine::tickets;
  for (std::size_t i = 0, count = routines.size(); i < count; ++i) {
    auto routine = routines[i];
    if (routine->Orphaned()) routine->Stop();
    // With last = 40, a routine that a signal resumed earlier in this pass holds ticket 41 or
    // higher and is left for the next frame.
    if (routine->Ended() || routine->ticket_ > last) continue;
    try {
      if (Ready(*routine)) routine->Step();
    } catch (...) {
      LogError("condition of a task", std::current_exception());
      routine->Stop();
    }
  }
  RemoveEnded();
}

void Tasks::EndFrame() {
  std::vector<std::shared_ptr<Routine>> waiting;
  for (auto& routine : routines)
    if (!routine->Ended() && routine->wait_.kind == Wait::EndOfFrame) waiting.push_back(routine);
  if (waiting.empty()) return;
  // Sorted by ticket, the routines go on in the order in which they asked, not in the order in
  // which they were started.
  std::ranges::sort(waiting, {}, [](auto& routine) { return routine->ticket_; });
  // A wait that is asked for meanwhile ends with the next frame.
  std::vector<std::uint64_t> tickets;
  for (auto& routine : waiting) tickets.push_back(routine->ticket_);
  for (std::size_t i = 0; i < waiting.size(); ++i)
    if (waiting[i]->ticket_ == tickets[i]) waiting[i]->Step();
  RemoveEnded();
}

}  // namespace engine
