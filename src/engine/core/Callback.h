#pragma once
// Callback is a comparable function value; Event is an ordered list of them.
//   Callback<void(int)> a{this, &Panel::OnCount};       equal to every other binding of the same object and method
//   Callback<void(int)> b{this, [this](int n) {...}};   equal to its own copies only
//   Callback<void(int)> c = [](int n) {...};
// A target that takes no arguments will do too: onChanged += {this, &Panel::Refresh}.
// A callback that is bound to an engine object does nothing once that object is destroyed,
// and calling an empty callback does nothing either.

#include <algorithm>
#include <atomic>
#include <memory>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

// What doesn't depend on a signature is compiled once, in Callback.cpp: the game has thousands of callbacks.
namespace detail {

struct CallTarget {
  virtual ~CallTarget();
  virtual bool Equals(const CallTarget& other) const;
  virtual bool Alive() const;
  std::atomic<int> holders = 1;
};

class AnyCallback {
 public:
  AnyCallback() = default;
  AnyCallback(const AnyCallback& other) noexcept;
  AnyCallback(AnyCallback&& other) noexcept : target_(std::exchange(other.target_, nullptr)) {}
  AnyCallback& operator=(AnyCallback other) noexcept {
    std::swap(target_, other.target_);
    return *this;
  }
  ~AnyCallback();

  explicit operator bool() const { return target_ != nullptr; }
  bool Alive() const { return target_ && target_->Alive(); }  // false once the owner is destroyed
  bool Equals(const AnyCallback& other) const;
  CallTarget* Target() const { return target_; }

 protected:
  explicit AnyCallback(CallTarget* target) : target_(target) {}

 private:
  CallTarget* target_ = nullptr;
};

// A list that is replaced at every change, so that a copy stays as it is. Copies are cheap.
class AnyCallbacks {
 public:
  AnyCallbacks();
  AnyCallbacks(const AnyCallbacks& other);
  AnyCallbacks& operator=(const AnyCallbacks& other);
  ~AnyCallbacks();

  void Add(AnyCallback callback);
  void Remove(const AnyCallback& callback);
  bool Has(const AnyCallback& callback) const;
  std::span<const AnyCallback> All() const;

 private:
  std::shared_ptr<const std::vector<AnyCallback>> list_;
};

}  // namespace detail

template <class Signature> class Callback;

template <class R, class... A> class Callback<R(A...)> : public detail::AnyCallback {
  struct Typed : detail::CallTarget {
    virtual R Call(A... args) = 0;
  };

  template <class F> static decltype(auto) Invoke(F& function, A&&... args) {
    if constexpr (std::is_invocable_v<F&, A...>)
      return function(std::forward<A>(args)...);
    else
      return function();
  }

  template <class F> struct Function : Typed {
    explicit Function(F f) : function(std::move(f)) {}
    R Call(A... args) override { return static_cast<R>(Invoke(function, std::forward<A>(args)...)); }
    F function;
  };

  // A function object that can be compared, and tells whether its owner lives.
  template <class F> struct Comparable final : Function<F> {
    using Function<F>::Function;
    bool Equals(const detail::CallTarget& other) const override {
      auto* same = dynamic_cast<const Comparable*>(&other);
      return same && same->function == this->function;
    }
    bool Alive() const override {
      if constexpr (requires(const F& f) { f.Alive(); }) return this->function.Alive();
      return true;
    }
  };
  template <class F> static Typed* Wrap(F f) {
    if constexpr (std::is_pointer_v<F> || std::is_base_of_v<AnyCallback, F>)
      if (!f) return nullptr;
    if constexpr (requires { f.operator==(f); })
      return new Comparable<F>(std::move(f));
    else
      return new Function<F>(std::move(f));
  }

  // Objects of the engine are held by Ref, all others by plain pointer: those must outlive the callback.
  template <class T> using Held = std::conditional_t<std::is_base_of_v<Object, T>, Ref<T>, T*>;

  template <class T, class F> struct Owned final : Typed {
    Owned(T* o, F f) : owner(o), function(std::move(f)) {}
    R Call(A... args) override { return owner ? static_cast<R>(Invoke(function, std::forward<A>(args)...)) : R(); }
    bool Alive() const override { return static_cast<bool>(owner); }
    Held<T> owner;
    F function;
  };

  // Known by its object and the method's own class, whichever heir names it.
  template <class C, class M> struct Method : Typed {
    Method(C* o, M C::*m) : object(o), method(m) {}
    R Call(A... args) final {
      if (!this->Alive()) return R();
      if constexpr (std::is_invocable_v<M C::*, C&, A...>)
        return static_cast<R>((object->*method)(std::forward<A>(args)...));
      else
        return static_cast<R>((object->*method)());
    }
    bool Equals(const detail::CallTarget& other) const final {
      auto* same = dynamic_cast<const Method*>(&other);
      // A new object may stand where a destroyed one stood.
      return same && same->object == object && same->method == method && same->Alive() == this->Alive();
    }
    bool Alive() const final { return isObject ? static_cast<bool>(owner) : object != nullptr; }
    C* object;
    M C::*method;
    Ref<Object> owner;
    bool isObject = false;
  };

 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  template <class F>
  requires(!std::is_base_of_v<Callback, std::remove_cvref_t<F>> &&
           (std::is_invocable_v<F&, A...> || std::is_invocable_v<F&>)) Callback(F&& f)
      : AnyCallback(Wrap<std::decay_t<F>>(std::forward<F>(f))) {}
  template <class T, class F> Callback(T* owner, F f) : AnyCallback(new Owned<T, F>(owner, std::move(f))) {}
  template <class T, class C, class M> Callback(T* owner, M C::*method)
      : AnyCallback(Bind(const_cast<std::remove_const_t<T>*>(owner), method)) {}

  R operator()(A... args) const { return CallAny(*this, std::forward<A>(args)...); }
  bool operator==(const Callback& other) const { return Equals(other); }

  // For lists that keep callbacks of this signature without their type.
  static R CallAny(const AnyCallback& callback, A... args) {
    const AnyCallback held = callback;  // the call may assign another one
    return held ? static_cast<Typed*>(held.Target())->Call(std::forward<A>(args)...) : R();
  }

 private:
  template <class T, class C, class M> static Typed* Bind(T* owner, M C::*method) {
    auto* bound = new Method<C, M>(owner, method);
    if constexpr (std::is_base_of_v<Object, T>) {
      bound->owner = owner;
      bound->isObject = true;
    }
    return bound;
  }
};

template <class... A> class Event {
 public:
  using Handler = Callback<void(A...)>;

  Event& operator+=(Handler handler) {
    handlers_.Add(std::move(handler));
    return *this;
  }
  // Removes the handler that was added last among its equals.
  Event& operator-=(const Handler& handler) {
    handlers_.Remove(handler);
    return *this;
  }
  // Calls the handlers that stood in the list at the time of the call, in order.
  void operator()(const std::type_identity_t<A>&... args) const {
    const auto current = handlers_;
    for (auto& handler : current.All()) Handler::CallAny(handler, args...);
  }
  bool Has(const Handler& handler) const { return handlers_.Has(handler); }
  explicit operator bool() const { return !handlers_.All().empty(); }
  void Clear() { handlers_ = {}; }

 private:
  detail::AnyCallbacks handlers_;
};

}  // namespace engine
