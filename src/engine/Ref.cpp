/*
 * Hands out numbered slots, each with a generation that outlives its user, and throws the error
 * for a missing object. Freed slots are taken again before the table grows.
 */
#include "engine/Ref.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <vector>

namespace engine::detail {

namespace {
// Never destroyed, so that objects with static life may still free their slots at exit.
std::vector<std::uint32_t>& Slots() {
  static auto& slots = *new std::vector<std::uint32_t>;
  return slots;
}
std::vector<std::uint32_t>& FreeSlots() {
  static auto& free = *new std::vector<std::uint32_t>;
  return free;
}
}  // namespace

std::uint32_t* generations = nullptr;

std::uint32_t TakeSlot() {
  auto& free = FreeSlots();
  if (!free.empty()) {
    auto slot = free.back();
    free.pop_back();
    return slot;
  }
  Slots().push_back(0);
  // Growing may move the table, so the shared pointer has to be set anew.
  generations = Slots().data();
  return static_cast<std::uint32_t>(Slots().size() - 1);
}

void FreeSlot(std::uint32_t slot) {
  // Moves on to the next even number, from 4 or 5 to 6, so a generation noted earlier no longer
  // matches.
  generations[slot] = (generations[slot] | 1) + 1;
  FreeSlots().push_back(slot);
}

void ThrowMissing(const std::type_info& type) {
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
  throw MissingObject(std::string(name ? name.get() : type.name()) + " is missing or was destroyed");
}

}  // namespace engine::detail
