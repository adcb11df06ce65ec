/*
 * Counts the holders of shared call targets and keeps ordered lists of them that are copied on
 * each change. A handler may thus add or remove others while an event is calling through its own
 * copy of the list.
 */
#include "engine/core/Callback.h"

namespace engine::detail {

CallTarget::~CallTarget() = default;
bool CallTarget::Equals(const CallTarget&) const { return false; }
bool CallTarget::Alive() const { return true; }

AnyCallback::AnyCallback(const AnyCallback& other) noexcept : target_(other.target_) {
  if (target_) target_->holders.fetch_add(1, std::memory_order_relaxed);
}

AnyCallback::~AnyCallback() {
  // The copier already holds the target, so counting up needs no order. Counting down does: the
  // last holder must see what the others wrote before it deletes.
  if (target_ && target_->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete target_;
}

bool AnyCallback::Equals(const AnyCallback& other) const {
  return target_ == other.target_ || (target_ && other.target_ && target_->Equals(*other.target_));
}

AnyCallbacks::AnyCallbacks() = default;
AnyCallbacks::AnyCallbacks(const AnyCallbacks&) = default;
AnyCallbacks& AnyCallbacks::operator=(const AnyCallbacks&) = default;
AnyCallbacks::~AnyCallbacks() = default;

void AnyCallbacks::Add(AnyCallback callback) {
  if (!callback) return;
  auto changed = std::make_shared<std::vector<AnyCallback>>();
  // Adding also drops handlers whose owner is gone. Equal ones stay, and are called once for each
  // time they were added.
  for (auto& old : All())
    if (old.Alive()) changed->push_back(old);
  changed->push_back(std::move(callback));
  list_ = std::move(changed);
}

void AnyCallbacks::Remove(const AnyCallback& callback) {
  // Without a list there are no rounds, so list_ is never null inside.
  for (auto i = std::ssize(All()); i-- > 0;) {
    if (!list_->begin()[i].Equals(callback)) continue;
    auto changed = std::make_shared<std::vector<AnyCallback>>(*list_);
    changed->erase(changed->begin() + i);
    list_ = std::move(changed);
    return;
  }
}

bool AnyCallbacks::Has(const AnyCallback& callback) const {
  return std::ranges::any_of(All(), [&](auto& other) { return other.Equals(callback); });
}

std::span<const AnyCallback> AnyCallbacks::All() const {
  return list_ ? std::span<const AnyCallback>(*list_) : std::span<const AnyCallback>();
}

}  // namespace engine::detail
