#pragma once
// Object is everything the engine owns and can destroy: scene objects, components, assets.
// Ref is how all other code holds one: it turns empty when the object is destroyed.

#include <atomic>
#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <typeinfo>

namespace engine {

class Object;

namespace detail {
// One generation counter for each object's slot. It is even while the object lives; a Ref is alive while it matches.
// The table never moves, so other threads may hold and test a Ref; objects are made and destroyed on the main thread.
constexpr std::uint32_t kSlots = 1 << 22;
extern std::atomic<std::uint32_t> generations[kSlots];
inline std::uint32_t Generation(std::uint32_t slot) { return generations[slot].load(std::memory_order_relaxed); }
std::uint32_t TakeSlot();
void FreeSlot(std::uint32_t slot);
[[noreturn]] void ThrowMissing(const std::type_info& type);
}  // namespace detail

// Thrown when code reaches through an empty or outlived Ref. The frame loop logs it and goes on.
struct MissingObject : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Object {
 public:
  Object() : slot_(detail::TakeSlot()) {}
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object() { detail::FreeSlot(slot_); }

  // False while tasks may not run on this object, as on a hidden component.
  virtual bool TakesTasks() const { return true; }

 protected:
  // Every Ref turns empty now, and new ones are empty too; the memory lives on.
  void Expire() { detail::generations[slot_] |= 1; }

 private:
  template <class T> friend class Ref;
  friend class Tasks;
  std::uint32_t slot_;
  bool ownsTasks_ = false;
};

template <class T> class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : object_(object) {
    if (object) {
      slot_ = static_cast<const Object*>(object)->slot_;
      generation_ = detail::Generation(slot_);
      if (generation_ & 1) object_ = nullptr;
    }
  }
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& other)
      : object_(other.get()), slot_(other.slot_), generation_(other.generation_) {}

  T* get() const { return object_ && detail::Generation(slot_) == generation_ ? object_ : nullptr; }
  explicit operator bool() const { return get() != nullptr; }
  T* operator->() const {
    if (T* object = get()) return object;
    detail::ThrowMissing(typeid(T));
  }
  T& operator*() const { return *operator->(); }
  template <class U> bool operator==(const Ref<U>& other) const { return get() == other.get(); }
  bool operator==(std::nullptr_t) const { return get() == nullptr; }

 private:
  template <class U> friend class Ref;
  T* object_ = nullptr;
  std::uint32_t slot_ = 0;
  std::uint32_t generation_ = 0;
};

}  // namespace engine
