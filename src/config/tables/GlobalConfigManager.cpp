/*
 * Answers lookups of numbers, stories, products, sounds and tutorial steps. Trim indexes the
 * numbers and the story triggers once the tables are loaded, and the lookups by key read those
 * maps. The maps point at rows inside the tables, so they have to be rebuilt whenever the rows are
 * replaced.
 */
#include "config/tables/GlobalConfigManager.h"

#include "config/tables/TableLoading.h"
#include "framework/text/StringExtension.h"
#include "framework/text/StringUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageGlobal.h"

GlobalConfigManager::GlobalConfigManager() : TableTrimSingleton("configs/global/globalconfig") {}
GlobalConfigManager::~GlobalConfigManager() = default;

namespace {

// Storing and finding both build their key here, so its form can change in one place. Position 3
// with "a" gives "Pos3_Parama".
template <class Trigger> std::string StoryKey(Trigger trigger, std::string_view param) {
  return Format("Pos{0}_Param{1}", {static_cast<int>(trigger), param});
}

// The first row with a key wins, since emplace doesn't overwrite; a later one is logged and can
// then be found only by its id.
template <class Row> void AddStory(std::map<std::string, const Row*>& stories, const Row& row, std::string_view param) {
  auto key = StoryKey(row.TriggerPosition, param);
  if (!stories.emplace(key, &row).second) Log::Error("重复key {0}\t{1}", row.Id, key);  // "The key stands twice"
}

template <class Row> const Row* FindStory(const std::map<std::string, const Row*>& stories, const std::string& key) {
  auto found = stories.find(key);
  return found == stories.end() ? nullptr : found->second;
}

}  // namespace

void GlobalConfigManager::Trim() {
  numbers_.clear();
  for (auto& number : GlobalConfigNumberList) numbers_.emplace(number.Key, &number);

  stories_.clear();
  for (auto& story : StoryList) {
    // A position of zero or less means that nothing triggers the story, so it gets no key.
    if (story.TriggerPosition > StoryTrigger{}) AddStory(stories_, story, story.TriggerParam);
  }
  movies_.clear();
  for (auto& movie : StoryMovieList) {
    if (movie.TriggerPosition <= StoryMovieTrigger{}) continue;
    // A row without the column is stored under the empty parameter, but one with an empty list
    // gets no key at all. A row with "a" and "b" is stored twice, once under each.
    if (!movie.TriggerParam) AddStory(movies_, movie, "");
    for (auto& param : movie.TriggerParam) AddStory(movies_, movie, param);
  }
}

// The whole text has to be an integer: " 7" gives 7, but "1.5" gives 0. A result of 0 therefore
// doesn't tell whether the key exists.
int GlobalConfigManager::GetNumValue(const std::string& key) const {
  return StringUtils::ReadWhole<int>(GetGlobal_Config_Number_Value(key)).value_or(0);
}

std::string GlobalConfigManager::GetGlobal_Config_Number_Value(const std::string& key) const {
  auto found = numbers_.find(key);
  return found == numbers_.end() ? "" : found->second->Value;
}

std::vector<const Global::Shop*> GlobalConfigManager::GetTableShopByType(ShopProductType type) const {
  std::vector<const Global::Shop*> products;
  for (auto& product : ShopList) {
    if (product.ProductType == type) products.push_back(&product);
  }
  return products;
}

const Global::Shop* GlobalConfigManager::GetTableShopByPruchaseId(std::string_view purchaseId) const {
  return ShopList.First([&](auto& product) { return product.Product_id == purchaseId; });
}

const Global::Bundle* GlobalConfigManager::GetTableBundleByShopID(int shopId) const {
  return BundleList.First([&](auto& bundle) { return bundle.ShopItemId == shopId; });
}

std::string GlobalConfigManager::GetSoundName(int soundId) const {
  auto* sound = SoundList.Find(soundId);
  if (!sound) return "";
  auto& folder = sound->Sound_path;
  // A folder written as "none" counts as empty too, so the name then stands alone.
  return StringExtension::IsEmptyString(folder) ? sound->Sound_name : folder + "/" + sound->Sound_name;
}

std::string GlobalConfigManager::GetSoundPath(int soundId) const {
  auto* sound = SoundList.Find(soundId);
  return sound ? sound->Sound_path : "";
}

const Global::Story* GlobalConfigManager::GetTableStory(StoryTrigger trigger, std::string_view param) const {
  return FindStory(stories_, StoryKey(trigger, param));
}

const Global::StoryMovie* GlobalConfigManager::GetTableStoryMovie(StoryMovieTrigger trigger,
                                                                  std::string_view param) const {
  return FindStory(movies_, StoryKey(trigger, param));
}

std::vector<const Global::Guide*> GlobalConfigManager::GetGuides() const {
  constexpr int kMiniAndMerge = 2;
  std::vector<const Global::Guide*> guides;
  auto add = [&](auto& table) {
    for (auto& guide : table) guides.push_back(&guide);
  };
  // The mode is read on each call, so a change of mode shows in the next result.
  if (StorageManager::Instance().GetStorage<StorageGlobal>().gameMode == kMiniAndMerge)
    add(GuideMiniGameList);
  else
    add(GuideList);
  return guides;
}

std::vector<const Global::Guide*> GlobalConfigManager::GetGuidesByPosition(int position) const {
  auto guides = GetGuides();
  // GetGuides returns a new vector, so filtering and sorting it leave the table's own order alone.
  std::erase_if(guides, [&](auto* guide) { return guide->TriggerPosition != position; });
  std::ranges::sort(guides, {}, &Global::Guide::Id);
  return guides;
}
