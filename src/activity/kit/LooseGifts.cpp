#include "activity/kit/LooseGifts.h"

#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {
auto& Notes() { return StorageManager::Instance().GetStorage<StorageCommon>().extensions; }
}  // namespace

void LooseGifts::Keep(const std::string& activityId, const std::vector<ResData>& goods) const {
  const auto key = prefix_ + activityId;
  std::string note;
  for (auto& good : goods) note += Format("{0}{1},{2}", {note.empty() ? "" : ";", good.id, good.count});
  if (!note.empty())
    Notes().Set(key, note);
  else if (Notes().Contains(key))
    Notes().Remove(key);
}

std::vector<ResData> LooseGifts::Of(const std::string& activityId) const {
  return ResData::ParseList(Notes().Get(prefix_ + activityId)).value_or(std::vector<ResData>());
}

std::vector<std::string> LooseGifts::Runs() const {
  std::vector<std::string> runs;
  for (auto& [key, note] : Notes())
    if (key.starts_with(prefix_)) runs.push_back(key.substr(prefix_.size()));
  return runs;
}

void LooseGifts::Clear() const {
  for (auto& run : Runs()) Keep(run, {});
}
