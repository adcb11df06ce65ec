/*
 * Both the queue and the stack append at the back of a std::vector and differ in the end they read
 * and remove. The removing calls go through the peeking ones, so an empty list throws
 * std::logic_error before anything is changed. The map helpers compare the mapped values one by
 * one, and the key lookup and the removal both build on that one search.
 */
#pragma once
// ListExtension uses a plain list as a queue or a stack; DictionaryExtensions looks maps up by value.

#include <stdexcept>
#include <utility>
#include <vector>

namespace ListExtension {

template <class T> void Enqueue(std::vector<T>& list, T item) { list.push_back(std::move(item)); }
template <class T> void Push(std::vector<T>& list, T item) { list.push_back(std::move(item)); }
template <class T> T& QueuePeek(std::vector<T>& list) {
  if (list.empty()) throw std::logic_error("The Queue is empty.");
  return list.front();
}
template <class T> T& StackPeek(std::vector<T>& list) {
  if (list.empty()) throw std::logic_error("The Stack is empty.");
  return list.back();
}
template <class T> T Dequeue(std::vector<T>& list) {
  T item = std::move(QueuePeek(list));
  // Moves all later items down one place, so this takes longer the longer the list is, unlike Pop.
  list.erase(list.begin());
  return item;
}
template <class T> T Pop(std::vector<T>& list) {
  T item = std::move(StackPeek(list));
  list.pop_back();
  return item;
}

}  // namespace ListExtension

namespace DictionaryExtensions {

// Of several entries with the value, the last one counts.
template <class Map, class Value> auto FindByValue(Map& map, const Value& value) {
  auto found = map.end();
  // Goes on after a match, so a search costs a walk through the whole map.
  for (auto i = map.begin(); i != map.end(); ++i)
    if (i->second == value) found = i;
  return found;
}
template <class Map> typename Map::key_type FindKeyByValue(const Map& map, const typename Map::mapped_type& value) {
  auto found = FindByValue(map, value);
  // A value that isn't there gives a default key, 0 for int keys, which looks the same as a real
  // key 0.
  return found == map.end() ? typename Map::key_type() : found->first;
}
template <class Map> bool RemoveByValue(Map& map, const typename Map::mapped_type& value) {
  auto found = FindByValue(map, value);
  if (found == map.end()) return false;
  map.erase(found);
  return true;
}

}  // namespace DictionaryExtensions
