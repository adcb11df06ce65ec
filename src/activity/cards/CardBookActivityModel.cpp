#include "activity/cards/CardBookActivityModel.h"

#include "activity/cards/CardBookModel.h"
#include "activity/cards/CardThemeFiles.h"
#include "activity/cards/CardUIName.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

constexpr std::int64_t kHourMs = 3'600'000;

const Cards::CardCollectionThemeConfig* ThemeConfig() {
  auto& rows = CardBookActivityConfigManager::Instance().CardCollectionThemeConfigList;
  return rows.empty() ? nullptr : &rows[0];
}

ActivityInfo Row() {
  return {.guid = "OPS_EVENT_TYPE_CARD_COLLECTION",
          .unlock = FuncUnlockType::CardCollection,
          .tables = &CardBookActivityConfigManager::Instance(),
          .keyPrefix = ""};
}

}  // namespace

CardBookActivityModel::CardBookActivityModel()
    : ActivityOf(StorageManager::Instance().GetStorage<StorageHome>().cardCollectionActivity, Row()) {}

// --- The theme ---

// A run whose theme the game doesn't have never opens.
std::optional<CardBookThemeState> CardBookActivityModel::CurrentTheme() const {
  auto* config = IsInitFromServer() ? ThemeConfig() : nullptr;
  if (!config || !CardTables().CardTheme.Find(config->ThemeId)) return std::nullopt;
  return CardBookThemeState(config->ThemeId);
}

std::optional<CardBookThemeState> CardBookActivityModel::GetThemeOnOpened() const {
  return IsRunning() ? CurrentTheme() : std::nullopt;
}

bool CardBookActivityModel::TakesSecondWeights(std::uint64_t getTime) const {
  const std::int64_t from = Saved().freeWeightTime1;
  return from > 0 && getTime > static_cast<std::uint64_t>(from);
}

bool CardBookActivityModel::IsReady() const {
  const auto theme = CurrentTheme();
  return theme && CardThemeFiles::Instance().IsResReady(theme->Id());
}

void CardBookActivityModel::OnSecond() {
  if (!IsInitFromServer()) return;
  const auto theme = CurrentTheme();
  const std::pair wanted{ActivityId(), theme ? theme->Id() : 0};
  if (fetched_ == wanted) return;
  fetched_ = wanted;
  if (theme)
    CardThemeFiles::Instance().TryDownloadRes(theme->Id());
  else
    Log::Warning("The card event {0} has no theme that the game knows", ActivityId());
}

std::string CardBookActivityModel::PathOf(std::string_view path) const {
  const auto theme = CurrentTheme();
  return theme ? theme->GetCardUIName(path) : std::string(path);
}

// --- The record ---

void CardBookActivityModel::OnRunBegun() {
  KeepTheme(Edit());
  if (CardCollection().isInit || !CurrentTheme()) return;
  CardCollection().isInit = true;
  ConsumeSpareCardsOfOtherThemes();
}

void CardBookActivityModel::OnPeriodBegun(StorageCardCollectionActivity&) {
  CardCollection().unOpenPackageList.RemoveAll(
      [](auto& package) { return package->id == CardBookModel::kGuideCardPackageId; });
}

// The record of a run that another has displaced keeps its own theme.
void CardBookActivityModel::KeepTheme(StorageCardCollectionActivity& record) {
  const auto theme = CurrentTheme();
  if (!theme || record.activityId != ActivityId()) return;
  record.themeId = theme->Id();
  record.freeWeightTime1 = CurrentRun().startTime + ThemeConfig()->WeightTime1 * kHourMs;
  auto& opened = CardCollection().openThemeList;
  if (!opened.Contains(theme->Id())) opened.Add(theme->Id());
}

void CardBookActivityModel::ConsumeSpareCardsOfOtherThemes() {
  for (auto theme : CardBookModel::Instance().Themes()) {
    if (theme == CurrentTheme()) continue;
    for (auto card : theme.CardItemStateList())
      if (card.SpareCount() > 0) card.ConsumeCard(card.SpareCount());
  }
}

void CardBookActivityModel::Clear() {
  ClearStorage(CardCollection());
  ActivityOf::Clear();
}
