#pragma once
// Hook and Hooks are the way up: what a lower subsystem asks of the features above it, or tells them. They stand in one
// struct for each subsystem, a Singleton, and features fill them in when they are registered.
//   struct WellHooks : Singleton<WellHooks> {
//     Hook<bool()> isFrozen;           // one feature knows
//     Hooks<bool(int coin)> isLucky;   // several may: isLucky.Any(coin)
//     Hooks<void(int coins)> onEmptied;
//   };
// A hook that nobody has filled in answers no, 0 or nothing. So does one that throws: the error is logged, and costs
// its own step and never the caller's.

#include "framework/Singleton.h"

// The same task, run on its own: when it fails, or ends with its object, whoever waits for it goes on all the same.
Task<> GuardedTask(Task<> task);
template <class T> Task<> KeepResult(Task<T> task, std::shared_ptr<T> result) { *result = co_await task; }
template <class T> Task<T> GuardedTask(Task<T> task) {
  const auto result = std::make_shared<T>();
  co_await GuardedTask(KeepResult(std::move(task), result));
  co_return std::move(*result);
}

template <class Signature> class Hook;

template <class R, class... A> class Hook<R(A...)> : public Callback<R(A...)> {
  using Plain = Callback<R(A...)>;

 public:
  Hook& operator=(Plain answer) {
    Plain::operator=(std::move(answer));
    return *this;
  }
  R operator()(A... args) const { return Ask(*this, std::forward<A>(args)...); }

  static R Ask(const detail::AnyCallback& hook, A... args) {
    try {
      if constexpr (requires { typename R::promise_type; })
        return GuardedTask(Plain::CallAny(hook, std::forward<A>(args)...));
      else
        return Plain::CallAny(hook, std::forward<A>(args)...);
    } catch (...) {
      LogError("hook", std::current_exception());
      return R();
    }
  }
};

template <class Signature> class Hooks;

// Asked in the order of adding.
template <class R, class... A> class Hooks<R(A...)> {
 public:
  Hooks& operator+=(Callback<R(A...)> hook) {
    hooks_.Add(std::move(hook));
    return *this;
  }
  Hooks& operator-=(const Callback<R(A...)>& hook) {
    hooks_.Remove(hook);
    return *this;
  }
  explicit operator bool() const { return !hooks_.All().empty(); }

  // Tells all of them.
  void operator()(A... args) const requires std::is_void_v<R> {
    const auto current = hooks_;
    for (auto& hook : current.All()) Hook<R(A...)>::Ask(hook, args...);
  }
  // The first answer that is not no, 0 or none; the later ones aren't asked.
  R First(A... args) const {
    const auto current = hooks_;
    for (auto& hook : current.All())
      if (auto answer = Hook<R(A...)>::Ask(hook, args...)) return answer;
    return R();
  }
  bool Any(A... args) const { return static_cast<bool>(First(args...)); }
  auto Answers(A... args) const {
    std::vector<R> answers;
    const auto current = hooks_;
    for (auto& hook : current.All()) answers.push_back(Hook<R(A...)>::Ask(hook, args...));
    return answers;
  }

 private:
  detail::AnyCallbacks hooks_;
};
