#include "engine/core/Ref.h"

#include <vector>

#include "engine/core/ClassName.h"

namespace engine::detail {

std::atomic<std::uint32_t> generations[kSlots];  // untouched pages cost nothing

namespace {
std::uint32_t used = 0;
// Never destroyed, so that objects with static life may still free their slots at exit.
std::vector<std::uint32_t>& FreeSlots() {
  static auto& free = *new std::vector<std::uint32_t>;
  return free;
}
}  // namespace

std::uint32_t TakeSlot() {
  auto& free = FreeSlots();
  if (free.empty()) {
    if (used == kSlots) throw std::length_error("too many objects at once");
    return used++;
  }
  auto slot = free.back();
  free.pop_back();
  return slot;
}

void FreeSlot(std::uint32_t slot) {
  generations[slot] = (Generation(slot) | 1) + 1;
  FreeSlots().push_back(slot);
}

void ThrowMissing(const std::type_info& type) { throw MissingObject(ClassName(type) + " is missing or was destroyed"); }

}  // namespace engine::detail
