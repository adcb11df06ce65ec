#pragma once
// Task is a routine that can wait: for a frame, for seconds, for a condition or for another task.
//   Task<> Blink(Ref<Image> image) {
//     image->SetVisible(false);
//     co_await Seconds(0.2f);
//     image->SetVisible(true);
//   }
// A task does nothing until it is awaited by another task or started with Tasks::Start. All tasks run on the
// main thread. A task that is a method of an engine object ends with that object, together with every task that
// waits for it. Parameters are copied into the task, so pass values and Refs, never references; a lambda that is
// itself a task must capture nothing.
// The compiler (GCC 12) breaks a co_await that stands in a condition with && or ||, or that makes a lambda among its
// arguments: put the result, and the lambda, into a variable of their own.
//   auto ready = Until([job] { return job->done; });
//   co_await ready;

#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/Callback.h"

namespace engine {

class Routine;  // one started task with everything that it awaits

struct Wait {
  enum Kind { Frame, EndOfFrame, Seconds, RealSeconds, Until, Signal } kind = Frame;
  double seconds = 0;
  Callback<bool()> condition;
};

namespace detail {

void Abandon(Routine* routine);

struct PromiseBase {
  Routine* routine = nullptr;
  std::coroutine_handle<> awaiting;
  const PromiseBase* awaitingPromise = nullptr;
  std::exception_ptr error;
  Ref<Object> self;  // the object whose method this task is
  bool isMethod = false;

  PromiseBase() = default;
  template <class Self, class... A>
  requires std::is_convertible_v<Self*, Object*>
  explicit PromiseBase(Self& object, A&...) : self(&object), isMethod(true) {}
  template <class First, class... A> explicit PromiseBase(First&, A&...) {}

  bool Orphaned() const { return isMethod && !self; }
  template <class P> void AwaitedBy(std::coroutine_handle<P> by) {
    awaiting = by;
    awaitingPromise = &by.promise();
    routine = by.promise().routine;
  }

  std::suspend_always initial_suspend() noexcept { return {}; }
  struct Final {
    bool await_ready() noexcept { return false; }
    template <class P> std::coroutine_handle<> await_suspend(std::coroutine_handle<P> done) noexcept {
      auto& promise = done.promise();
      if (!promise.awaiting) return std::noop_coroutine();
      if (!promise.awaitingPromise->Orphaned()) return promise.awaiting;
      Abandon(promise.routine);
      return std::noop_coroutine();
    }
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
  void unhandled_exception() { error = std::current_exception(); }
};

void Suspend(Routine* routine, std::coroutine_handle<> at, const PromiseBase& promise, Wait wait);

struct WaitAwaiter {
  Wait wait;
  bool await_ready() const noexcept { return false; }
  template <class P> void await_suspend(std::coroutine_handle<P> at) {
    Suspend(at.promise().routine, at, at.promise(), std::move(wait));
  }
  void await_resume() const noexcept {}
};

}  // namespace detail

template <class T = void> class [[nodiscard]] Task {
 public:
  struct promise_type : detail::PromiseBase {
    using PromiseBase::PromiseBase;
    std::optional<T> value;
    Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
    void return_value(T v) { value = std::move(v); }
  };
  Task() = default;
  Task(Task&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Task() {
    if (handle_) handle_.destroy();
  }

  bool await_ready() const noexcept { return !handle_ || handle_.done(); }
  template <class P> std::coroutine_handle<> await_suspend(std::coroutine_handle<P> by) {
    handle_.promise().AwaitedBy(by);
    return handle_;
  }
  T await_resume() {
    if (!handle_) {  // as an empty callback gives it
      if constexpr (std::is_default_constructible_v<T>) return T();
      throw std::logic_error("an empty task has no result");
    }
    if (handle_.promise().error) std::rethrow_exception(handle_.promise().error);
    return std::move(*handle_.promise().value);
  }

 private:
  explicit Task(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
  std::coroutine_handle<promise_type> handle_;
};

template <> class [[nodiscard]] Task<void> {
 public:
  struct promise_type : detail::PromiseBase {
    using PromiseBase::PromiseBase;
    Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
    void return_void() {}
  };
  Task() = default;
  Task(Task&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  // Any task can be started as one without a result.
  template <class T> Task(Task<T>&& task) : Task(DropResult(std::move(task))) {}
  ~Task() {
    if (handle_) handle_.destroy();
  }

  explicit operator bool() const { return static_cast<bool>(handle_); }
  bool await_ready() const noexcept { return !handle_ || handle_.done(); }
  template <class P> std::coroutine_handle<> await_suspend(std::coroutine_handle<P> by) {
    handle_.promise().AwaitedBy(by);
    return handle_;
  }
  void await_resume() {
    if (handle_ && handle_.promise().error) std::rethrow_exception(handle_.promise().error);
  }

 private:
  friend class Routine;
  template <class T> static Task DropResult(Task<T> task) { co_await task; }
  explicit Task(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
  std::coroutine_handle<promise_type> handle_;
};

inline detail::WaitAwaiter NextFrame() { return {{Wait::Frame, 0, {}}}; }
inline detail::WaitAwaiter EndOfFrame() { return {{Wait::EndOfFrame, 0, {}}}; }
inline detail::WaitAwaiter Seconds(double seconds) { return {{Wait::Seconds, seconds, {}}}; }
inline detail::WaitAwaiter RealSeconds(double seconds) { return {{Wait::RealSeconds, seconds, {}}}; }
inline detail::WaitAwaiter Until(Callback<bool()> condition) { return {{Wait::Until, 0, std::move(condition)}}; }

// Signal completes once and resumes whoever waits for it inside the completing call. Copies are the same signal.
//   Signal closed;  window->onClosed += [closed] { closed.Complete(); };  co_await closed;
class Signal {
 public:
  Signal() : state_(std::make_shared<State>()) {}
  void Complete() const;
  bool Completed() const { return state_->completed; }

  bool await_ready() const noexcept { return state_->completed; }
  template <class P> void await_suspend(std::coroutine_handle<P> at) const {
    detail::Suspend(at.promise().routine, at, at.promise(), {Wait::Signal, 0, {}});
    AddWaiter(at.promise().routine);
  }
  void await_resume() const noexcept {}

 private:
  struct State {
    bool completed = false;
    std::vector<std::pair<std::weak_ptr<Routine>, std::uint64_t>> waiters;  // and which of its waits it is
  };
  void AddWaiter(Routine* routine) const;
  std::shared_ptr<State> state_;
};

// Runs the tasks side by side and ends after the last of them. An error in one is logged and leaves the others alone.
// Stopping it stops them all.
Task<> All(std::vector<Task<>> tasks);

// A started task. Copies name the same run; an empty handle is a run that has ended.
// Awaiting it waits for the end of the run, however that comes.
class TaskHandle {
 public:
  TaskHandle() = default;
  bool Running() const;
  void Stop();
  Signal operator co_await() const;

 private:
  friend class Tasks;
  explicit TaskHandle(std::weak_ptr<Routine> routine) : routine_(std::move(routine)) {}
  std::weak_ptr<Routine> routine_;
};

class Tasks {
 public:
  // Runs the task up to its first wait at once. It ends early when its owner is destroyed or, being a component,
  // switched off; on an owner that is off already it is dropped with a log line.
  static TaskHandle Start(Object* owner, Task<> task);
  // Ends all tasks of one owner, also from inside one of them: that one goes on to its next wait.
  static void StopAll(const Object* owner);
  static void StopEvery();
  // The frame loop's steps.
  static void Update(double time, double realTime);
  static void EndFrame();
};

}  // namespace engine
