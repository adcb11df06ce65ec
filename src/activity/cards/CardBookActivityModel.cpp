/*
 * Ties the runs of the card event to the album. The server's config names a theme, KeepTheme
 * copies it into the run's record, and CardBookModel asks here which theme is in use and which one
 * new packages belong to. ThemeOfLastRun can answer before the server does because an earlier
 * session left that record behind. Changes in the album come back through the listeners set up in
 * the constructor, which refresh the tiles. Seeing the start poster marks the run as joined and
 * may hand out the tutorial's package.
 */
#include "activity/cards/CardBookActivityModel.h"

#include "activity/ActivityManager.h"
#include "activity/cards/CardBookEvents.h"
#include "activity/cards/CardBookModel.h"
#include "activity/cards/CardDebugRows.h"
#include "activity/cards/CardThemeFiles.h"
#include "activity/cards/CardUIName.h"
#include "activity/cards/windows/UICardMainController.h"
#include "activity/cards/windows/UICardRewardController.h"
#include "activity/cards/windows/UIOpenCardController.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::int64_t kHourMs = 3'600'000;

// The first row alone counts. Null when the server's config has no row, so test it, or call it
// where CurrentTheme has already given a theme.
const Cards::CardCollectionThemeConfig* ThemeConfig() {
  auto& rows = CardBookActivityConfigManager::Instance().CardCollectionThemeConfigList;
  return rows.empty() ? nullptr : &rows[0];
}

CardBookModel& Album() { return CardBookModel::Instance(); }
auto& Records() { return StorageManager::Instance().GetStorage<StorageHome>().cardCollectionActivity; }

bool IsComplete(const std::optional<CardBookThemeState>& theme) { return theme && theme->IsCompleted(); }

// By the save alone.
std::optional<CardBookThemeState> ThemeOfLastRun() {
  // Compares start times, not activity ids. With no records the result is end(), which has to be
  // tested before its theme is looked up.
  const auto last = std::max_element(Records().begin(), Records().end(), [](auto& one, auto& other) {
    return one.second->startTime() < other.second->startTime();
  });
  if (last == Records().end() || !CardTables().CardTheme.Find(last->second->themeId)) return std::nullopt;
  return CardBookThemeState(last->second->themeId);
}

// The two entry keys are what Entry and OnEntryTap tell the tiles apart by, and the poster's path
// is what OnPosterSeen and AfterPoster compare with. Change them together.
ActivityInfo Row() {
  using namespace CardUIName;
  return {
      .guid = "OPS_EVENT_TYPE_CARD_COLLECTION",
      .unlock = FuncUnlockType::CardCollection,
      .tables = &CardBookActivityConfigManager::Instance(),
      .keyPrefix = "",
      .mainWindow = UICardMain,
      .entries = {{.key = CardBookActivityModel::kPackageEntry,
                   .place = EntryPlace::Strip,
                   .path = "CardBook1/DynamicGame_CardPackage",
                   .guide = GuideTargetType::CardPackageEntrance},
                  {.key = CardBookActivityModel::kCollectionEntry,
                   .place = EntryPlace::Strip,
                   .path = "CardBook1/DynamicGame_CardCollection",
                   .guide = GuideTargetType::CardMergeEntrance}},
      .posters = {{.path = UIPopupCardStart, .joins = ActivityInfo::Poster::AtItsButton}, {.path = UICardHelp}},
      .popups = {{.step = "CardBookActivityModel.CanShowStart",
                  .path = UIPopupCardStart,
                  .onlyAtHome = true,
                  .waitsFor = {UICardBook, UIOpenCard, UICardRewardBook, UICardRewardTheme, UINameConst::UIMainCard}}},
      .guides = {701, 702, 703, 704, 705, 706, 707, 708},
      .debug = {.category = "卡牌",
                .reset = {.name = "ResetCardCollection", .label = "重置卡牌系统"},
                .end = {.name = "CardCollectionSetEnd", .label = "倒计时10秒"}}};
}

}  // namespace

CardBookActivityModel::CardBookActivityModel() : ActivityOf(Records(), Row()) {
  // These four cover what Entry shows: waiting packages, owned cards, unviewed cards and wild
  // cards. Stars appear on neither tile, so their event is left out.
  OnCardEvents<EventGetCardPackage, EventCardCountChange, EventViewNewCard, EventWildCardCountChange>(
      {this, [this] { onChanged(); }});
}

// --- The theme ---

// A run whose theme the game doesn't have never opens.
std::optional<CardBookThemeState> CardBookActivityModel::CurrentTheme() const {
  // The config is read after the server has been heard, and an id without a row in the theme table
  // gives no theme. Whoever holds a theme from here can rely on its row.
  auto* config = IsInitFromServer() ? ThemeConfig() : nullptr;
  if (!config || !CardTables().CardTheme.Find(config->ThemeId)) return std::nullopt;
  return CardBookThemeState(config->ThemeId);
}

std::optional<CardBookThemeState> CardBookActivityModel::GetThemeOnOpened() const {
  return IsRunning() ? CurrentTheme() : std::nullopt;
}

bool CardBookActivityModel::TakesSecondWeights(std::uint64_t getTime) const {
  // A saved time of 0 means that no switch is set, and testing for it first also keeps a negative
  // value out of the unsigned cast. The comparison is strict: a package that came exactly at that
  // millisecond still takes the first weights.
  const std::int64_t from = Saved().freeWeightTime1;
  return from > 0 && getTime > static_cast<std::uint64_t>(from);
}

std::optional<CardBookThemeState> CardBookActivityModel::ThemeOfNewPackages() const {
  // No theme comes out when the list is there but no run is open, and also when the theme is full.
  // CardBookModel then finds no package row and exchanges the package instead of keeping it.
  const auto theme = ActivityManager::Instance().HasList() ? GetThemeOnOpened() : ThemeOfLastRun();
  return IsComplete(theme) ? std::nullopt : theme;
}

bool CardBookActivityModel::IsReady() const {
  const auto theme = CurrentTheme();
  return theme && CardThemeFiles::Instance().IsResReady(theme->Id());
}

// Files that haven't come are asked for again as often as the server is asked for its runs.
void CardBookActivityModel::OnSecond() {
  // The next time is set before the branch, so the warning about an unknown theme is held to the
  // same pace as the downloads. As nextFetch_ starts at 0, the first try doesn't wait.
  if (!IsInitFromServer() || Clock::RealTime() < nextFetch_ || IsReady()) return;
  nextFetch_ = Clock::RealTime() + ActivityManager::kFetchSeconds;
  if (const auto theme = CurrentTheme())
    CardThemeFiles::Instance().TryDownloadRes(theme->Id());
  else
    Log::Warning("The card event {0} has no theme that the game knows", ActivityId());
}

std::string CardBookActivityModel::PathOf(std::string_view path) const {
  const auto theme = CurrentTheme();
  return theme ? theme->GetCardUIName(path) : std::string(path);
}

void CardBookActivityModel::OnPhase(Phase before, Phase) {
  // Leaving Running closes the window, whichever phase follows; a change between two other phases
  // leaves it open.
  auto* store = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMainCardGift);
  if (store && before == Phase::Running) store->AnimCloseWindow();
}

// --- The two tiles ---

EntryState CardBookActivityModel::Entry(const ActivityInfo::Entry& entry) const {
  if (entry.key == kCollectionEntry) {
    // Needs a current theme. The bar counts different cards, not copies: 5 owned out of 9 gives
    // 5/9, however many spares there are.
    const auto cards = CurrentTheme()->CardItemStateList();
    const auto owned = std::ranges::count_if(cards, &CardBookItemState::IsOwned);
    return {.number = Album().GetUnViewedCardCount(),
            .bar = Progress{.have = static_cast<int>(owned), .need = static_cast<int>(cards.size())},
            .reward = Album().WildCardToSpend()};
  }
  const auto packages = Album().GetUnOpenCardPackages();
  if (packages.empty()) return {.isShown = false};
  // The newest package lends its picture, and OnEntryTap opens the package at the same end of the
  // list, so the player gets the one that was shown.
  const int resource = CardBookModel::ResourceOf(*packages.back());
  return {.number = static_cast<int>(packages.size()),
          .text = "&key.ui_cards_open",
          .picture = "CoomonAtlas/" + UserData::GetResourceIconName(resource)};
}

void CardBookActivityModel::OnEntryTap(const ActivityInfo::Entry& entry) {
  if (entry.key == kCollectionEntry) return UICardMainController::Open(*CurrentTheme());
  // The list is read afresh, since the tile may have been drawn before the last package went. With
  // nothing left, the tap just refreshes the tiles.
  const auto packages = Album().GetUnOpenCardPackages();
  if (!packages.empty()) UIOpenCardController::TryOpenSingleCardPackage(packages.back()->Id);
  onChanged();
}

bool CardBookActivityModel::CheckEntryGuide(const ActivityInfo::Entry& entry) {
  return !UIOpenCardController::IsOpening() && ActivityOf::CheckEntryGuide(entry);
}

// --- The poster ---

bool CardBookActivityModel::IsJoined() const { return Saved().isStart || IsComplete(CurrentTheme()); }

// Once the poster has been seen, the step pays the books that were left unpaid when the game closed.
bool CardBookActivityModel::OpenPopup(const Popup& popup) {
  return IsJoined() ? UICardRewardController::DoAllUndoAction() : ActivityOf::OpenPopup(popup);
}

// The first package comes with the tutorial's first step.
void CardBookActivityModel::OnPosterSeen(const Poster& poster) {
  // Leaves the help poster alone and makes a second viewing harmless: isStart, set next, makes
  // IsJoined true, so the tutorial's package isn't given twice. A full album gets none at all.
  if (poster.path != CardUIName::UIPopupCardStart || IsJoined()) return;
  Edit().isStart = true;
  // The window is looked up by its themed path, as PathOf gives it, and must still be there at
  // this point.
  const auto button = UIManager::Instance().GetWindowByPath(PathOf(poster.path))->Find("Root/Start/Button");
  // The button has to be registered before the trigger, so that the tutorial's step finds its
  // target.
  Tutorial().RegisterTarget(GuideTargetType::CardLobbyGuideEntrance, button, {.topLayers = {button}});
  const bool hasBegun = Tutorial().Trigger(GuideTriggerPosition::CardLobbyGuideEntrance);
  // Without a tutorial that really begins there is no package. Adding one sends
  // EventGetCardPackage at once, which refreshes the tiles.
  if (hasBegun) Album().AddCardPackage(CardBookModel::kGuideCardPackageId, 1, "Guide");
}

void CardBookActivityModel::AfterPoster(const Poster& poster, bool byButton) {
  if (poster.path != CardUIName::UIPopupCardStart) return;
  Tutorial().FinishCurrent(GuideTargetType::CardLobbyGuideEntrance);
  // The tutorial's step is finished however the poster was closed, but the move into the game
  // needs the button and the home scene.
  if (byButton && SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
}

// --- The record ---

void CardBookActivityModel::OnRunBegun() {
  // The theme is kept at each run, the rest happens once per save. Without a known theme isInit
  // stays false, so a later run gets another chance.
  KeepTheme(Edit());
  if (CardCollection().isInit || !CurrentTheme()) return;
  CardCollection().isInit = true;
  ConsumeSpareCardsOfOtherThemes();
}

void CardBookActivityModel::OnPeriodBegun(StorageCardCollectionActivity&) {
  // A tutorial package left from before would count for the new theme, because CardBookModel gives
  // it to whichever theme is in use.
  CardCollection().unOpenPackageList.RemoveAll(
      [](auto& package) { return package->id == CardBookModel::kGuideCardPackageId; });
}

// The record of a run that another has displaced keeps its own theme.
void CardBookActivityModel::KeepTheme(StorageCardCollectionActivity& record) {
  const auto theme = CurrentTheme();
  if (!theme || record.activityId != ActivityId()) return;
  record.themeId = theme->Id();
  // Hours after the start, in milliseconds: a WeightTime1 of 24 sets the switch 86,400,000 after
  // startTime. Worked out anew whenever the times change, so a moved start moves the switch too.
  record.freeWeightTime1 = CurrentRun().startTime + ThemeConfig()->WeightTime1 * kHourMs;
  auto& opened = CardCollection().openThemeList;
  // KeepTheme runs repeatedly for one run, hence the test against duplicates.
  if (!opened.Contains(theme->Id())) opened.Add(theme->Id());
}

void CardBookActivityModel::ConsumeSpareCardsOfOtherThemes() {
  for (auto theme : Album().Themes()) {
    // Without a current theme this would match nothing and every theme would lose its spares.
    // OnRunBegun returns earlier in that case.
    if (theme == CurrentTheme()) continue;
    for (auto card : theme.CardItemStateList())
      if (card.SpareCount() > 0) card.ConsumeCard(card.SpareCount());
  }
}

// --- For the debug panel ---

void CardBookActivityModel::Clear() {
  // Empties the album that all runs share, isInit included, so the next run with a known theme
  // consumes spare copies again.
  ClearStorage(CardCollection());
  ActivityOf::Clear();
}

void CardBookActivityModel::AddDebugRows() {
  ActivityOf::AddDebugRows();
  AddCardDebugRows({std::string(Info().debug.category)});
}
