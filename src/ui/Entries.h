#pragma once
// Entries are the small buttons by which features show themselves: in the side bars at home, and in and beside the
// order strip. A feature adds its entry when it is registered; the template is loaded when a screen first asks for it
// and the feature allows it. From then on the entry's own component shows and hides it.
//   Entries().Add({.key = "Dc_HomeWell", .place = EntryPlace::HomeLeft, .path = [] { return "Well/WellEntry"; },
//                  .type = &TypeOf<WellEntry>(), .canCreate = [] { return FunctionUnlock::IsOpen("well_unlock"); }});
//   if (auto entry = Entries().GetDynamicEntry("Dc_HomeWell")) FlyTo(entry);

#include "framework/Hook.h"

enum class EntryPlace {
  HomeLeft,
  HomeRight,
  Strip,
  Board,  // a point at the right edge of the board, for what shows itself for a moment
};

struct ActivityDynamicEntry {
  std::string key;
  EntryPlace place = EntryPlace::HomeLeft;
  Callback<std::string()> path;         // of its template, asked at each creation
  const ComponentType* type = nullptr;  // added to the copy, unless the template brings its own
  Callback<bool()> canCreate;
};

class ActivityDynamicEntryManager : public Singleton<ActivityDynamicEntryManager> {
 public:
  void Add(ActivityDynamicEntry entry);               // the first of a key stays
  void SetParent(EntryPlace place, Ref<Node> under);  // by the screen that has the place

  // The entry, made now if it is absent and may be. None for an unknown key, and while its screen is missing.
  Ref<Node> GetDynamicEntry(std::string_view key);
  template <class T> Ref<T> GetDynamicEntryMonoBehaviour(std::string_view key) {
    const auto entry = GetDynamicEntry(key);
    return entry ? entry->Get<T>() : nullptr;
  }
  // All of a place that there are or may be now, in the order of adding. Each node is named by its key.
  std::vector<Ref<Node>> GetDynamicEntries(EntryPlace place);

 private:
  struct Added : ActivityDynamicEntry {
    Ref<Node> node;
  };
  Ref<Node> NodeOf(Added& entry);

  std::deque<Added> entries_;
  std::map<EntryPlace, Ref<Node>> parents_;
};

inline ActivityDynamicEntryManager& Entries() { return ActivityDynamicEntryManager::Instance(); }
