#pragma once
// ExtendMethods are shorthands for nodes, texts, animators and lists. A missing object does nothing.

#include "engine/core/Args.h"
#include "engine/core/Random.h"
#include "framework/helpers/ExtendMethods.h"

namespace engine {
class Animator;
class Text;
}  // namespace engine

namespace ExtendMethods {

// Shows the text of a key, with values in its places.
void SetString(Ref<Text> text, std::string_view key, const Args& values = {});
// Shows a text as it is, with values in its places.
void SetFormat(Ref<Text> text, const std::string& format, const Args& values = {});

// Shows and plays a state from a part of its length. Calls back at its end, unless another state has begun meanwhile or
// the node is hidden. False, and nothing happens, when there is no such state.
bool Play(Ref<Animator> animator, std::string_view state, Callback<void(Animator&)> onComplete = {}, float from = 0);
// Plays a state of an animator that is shown; does nothing to a hidden one.
void PlayAnim(Ref<Animator> animator, std::string_view state);

inline bool Contains(const std::vector<int>& list, int value) { return std::ranges::find(list, value) != list.end(); }
template <class T> std::vector<T>& Shuffle(std::vector<T>& list) {
  for (std::size_t i = 0; i < list.size(); ++i)
    std::swap(list[i],
              list[static_cast<std::size_t>(Random::Range(static_cast<int>(i), static_cast<int>(list.size())))]);
  return list;
}

// The component of the node at a path below the owner, or of the owner itself for an empty path.
template <class T> Ref<T> GetComponent(Ref<Node> owner, std::string_view path = {}) {
  auto node = owner ? owner->Find(path) : nullptr;
  return node ? node->Get<T>() : nullptr;
}
// The same, added when it is missing.
template <class T> Ref<T> GetComponentDefault(Ref<Node> owner, std::string_view path = {}) {
  auto node = owner ? owner->Find(path) : nullptr;
  return node ? node->GetOrAdd<T>() : nullptr;
}

}  // namespace ExtendMethods
