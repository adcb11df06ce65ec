/*
 * Keeps entries in a list, which gives the order, and a sorted map from each key to its list
 * place, which gives the lookup. Both hold the same keys at all times, so additions go through
 * try_emplace and removals through erase or clear. List iterators stay valid while other entries
 * come and go, which lets the map store them.
 */
#pragma once
// OrderedMap is a map that is walked in the order of adding. Setting a key that it has keeps the key's place. Entries
// stay where they are in memory until they are erased.

#include <list>
#include <map>
#include <stdexcept>

#include "engine/core/Schema.h"

template <class K, class V> class OrderedMap {
  using Entries = std::list<std::pair<const K, V>>;

 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<const K, V>;
  using iterator = typename Entries::iterator;
  using const_iterator = typename Entries::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    // Of duplicate keys the first wins: {1,a}, {2,b}, {1,c} gives 1 with a, then 2 with b.
    for (auto& [key, value] : entries) try_emplace(key, value);
  }
  OrderedMap(const OrderedMap& other) { *this = other; }
  // Moving a list keeps its iterators valid, so the moved places still point at the moved entries.
  OrderedMap(OrderedMap&&) = default;
  OrderedMap& operator=(OrderedMap&&) = default;
  // Adds the entries anew, since copied places would point into the other map's list. Without the
  // check for itself, clear would empty the source too.
  OrderedMap& operator=(const OrderedMap& other) {
    if (this == &other) return *this;
    clear();
    for (auto& [key, value] : other) try_emplace(key, value);
    return *this;
  }
  // Order counts: the same entries added in another order are not equal.
  bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

  iterator begin() { return entries_.begin(); }
  iterator end() { return entries_.end(); }
  const_iterator begin() const { return entries_.begin(); }
  const_iterator end() const { return entries_.end(); }
  std::size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }

  // The transparent std::less lets a key be looked up by another type that compares with K, such
  // as a string_view for a string.
  template <class Key> iterator find(const Key& key) {
    auto found = places_.find(key);
    return found == places_.end() ? end() : found->second;
  }
  template <class Key> const_iterator find(const Key& key) const {
    auto found = places_.find(key);
    return found == places_.end() ? end() : const_iterator(found->second);
  }
  template <class Key> bool contains(const Key& key) const { return places_.contains(key); }
  template <class Key> const V& at(const Key& key) const {
    auto found = find(key);
    if (found == end()) throw std::out_of_range("the map has no such key");
    return found->second;
  }
  template <class Key> V& at(const Key& key) { return const_cast<V&>(std::as_const(*this).at(key)); }

  // A missing key is added at the end with a value-initialized V, such as 0 for an int.
  V& operator[](const K& key) { return try_emplace(key).first->second; }
  template <class... A> std::pair<iterator, bool> try_emplace(const K& key, A&&... value) {
    // Returns before the value arguments are touched, so a value passed as an rvalue is still
    // whole when the key exists. insert_or_assign relies on this to move it a second time.
    if (auto found = find(key); found != end()) return {found, false};
    entries_.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                          std::forward_as_tuple(std::forward<A>(value)...));
    return {places_.emplace(key, std::prev(end())).first->second, true};
  }
  std::pair<iterator, bool> insert_or_assign(const K& key, V value) {
    auto [place, added] = try_emplace(key, std::move(value));
    if (!added) place->second = std::move(value);
    return {place, added};
  }

  iterator erase(const_iterator place) {
    // The place must go first: its key is read from the entry that the next line destroys.
    places_.erase(place->first);
    return entries_.erase(place);
  }
  template <class Key>
  requires(!std::convertible_to<Key, const_iterator>) std::size_t erase(const Key& key) {
    auto found = find(key);
    if (found == end()) return 0;
    erase(found);
    return 1;
  }
  void clear() {
    places_.clear();
    entries_.clear();
  }

 private:
  Entries entries_;
  std::map<K, iterator, std::less<>> places_;
};

template <class K, class V> struct engine::SchemaFor<OrderedMap<K, V>> : engine::MapSchema<OrderedMap<K, V>, K, V> {};
