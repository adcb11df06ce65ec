/*
 * Stores unfetched gifts as one text note per run among the extensions of StorageCommon. Keep
 * writes the note or removes it when there are no goods; the readers each parse their half of it,
 * before or after the colon.
 */
#include "activity/kit/LooseGifts.h"

#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {
auto& Notes() { return StorageManager::Instance().GetStorage<StorageCommon>().extensions; }
}  // namespace

// "2:101,10;40001,1" is ten of 101 and one of 40001, from two packs.
void LooseGifts::Keep(const std::string& activityId, const std::vector<ResData>& goods, int packs) const {
  const auto key = prefix_ + activityId;
  std::string list;
  for (auto& good : goods) list += Format("{0}{1},{2}", {list.empty() ? "" : ";", good.id, good.count});
  if (!list.empty())
    Notes().Set(key, Format("{0}:{1}", {packs, list}));
  else if (Notes().Contains(key))
    Notes().Remove(key);
}

int LooseGifts::PacksOf(const std::string& activityId) const {
  // atoi stops at the colon, so "2:101,10" gives 2.
  return std::atoi(Notes().Get(prefix_ + activityId).c_str());
}

std::vector<ResData> LooseGifts::Of(const std::string& activityId) const {
  const auto note = Notes().Get(prefix_ + activityId);
  return ResData::ParseList(note.substr(note.find(':') + 1)).value_or(std::vector<ResData>());
}

std::vector<std::string> LooseGifts::Runs() const {
  std::vector<std::string> runs;
  for (auto& [key, note] : Notes())
    if (key.starts_with(prefix_)) runs.push_back(key.substr(prefix_.size()));
  return runs;
}

void LooseGifts::Clear() const {
  // Runs returns a list of its own, so removing notes here doesn't disturb the loop.
  for (auto& run : Runs()) Keep(run, {});
}
