/*
 * Keeps the bars around the home screen up to date by asking again at intervals. A side bar sorts
 * its entries by a fixed list of names every two seconds and shrinks its content to fit in
 * LateUpdate. The top bar works out what is visible from the fold and the unread mail, in one Show
 * that the timer, the mail event and the fold button all use.
 */
#include "home/HomeBars.h"

#include "home/Aux_ItemBase.h"
#include "home/HomeHooks.h"
#include "home/NewAvatarPoint.h"
#include "ui/UIManager.h"

namespace {

// From the top down. An entry that isn't named here stands below those that are.
constexpr std::string_view kLeftOrder[] = {
    "Dc_HomeBattlePass_1",        "Dc_HomeBattlePassII", "Dc_HomeBattlePassIII", "ButtonDailyBonus",
    "Dc_HomeCityRacing",          "Dc_HomeConchMusic",   "Dc_HomeCatSwimming",   "Dc_HomeFishPondCleanup",
    "Dc_HomeCoinCompetition",     "Dc_HomeTreasureHunt", "Dc_HomeShootMouse",    "Dc_HomeWatermellonThree",
    "Dc_HomeWatermellonGiftThree"};
constexpr std::string_view kRightOrder[] = {
    "ButtonIcebreakingPack", "DailyGift",     "Dc_HomeMultipleGift",   "EnergyGift",
    "Dc_HomePigBank",        "ButtonDailyRv", "Dc_HomeGiftBagSendOne", "Dc_HomeGiftBagLink"};

}  // namespace

// --- At the sides ---

void MainAux_SideController::Show() {
  RefreshUI();
  // Updates the entries now instead of at their next tick; each is guarded by itself, so that one
  // that fails doesn't keep the rest from their turn.
  for (auto* entry : content->AllBelow<Aux_ItemBase>()) Guarded(entry->GetNode()->Name(), [&] { entry->UpdateUI(); });
}

void MainAux_SideController::PrivateAwake() {
  Entries().SetParent(place, content);
  Every(2, &MainAux_SideController::RefreshUI);
}

void MainAux_SideController::LateUpdate() {
  const float room = GetNode()->Size().y, needed = content->Size().y;
  // Content of 800 in a room of 600 is scaled to 0.75; what fits keeps its full size.
  content->SetLocalScale(needed > room ? room / needed : 1);
}

void MainAux_SideController::RefreshUI() {
  using Order = std::span<const std::string_view>;
  const auto order = place == EntryPlace::HomeLeft ? Order(kLeftOrder) : Order(kRightOrder);
  auto entries = Entries().GetDynamicEntries(place);
  // A name's rank is its position in the list. One that isn't found gets the list's end and so
  // sorts last, and the stable sort keeps such entries in the order they came in.
  std::ranges::stable_sort(entries, {}, [&](auto& entry) { return std::ranges::find(order, entry->Name()); });
  for (int rank = 0; auto& entry : entries) {
    // An entry already in its place isn't touched.
    if (entry->SiblingIndex() != rank) entry->SetSiblingIndex(rank);
    ++rank;
  }
}

// --- At the top ---

void MainAux_TopController::Show() {
  auto& box = HomeHooks::Instance().mail;
  const bool hasNews = box.HasNoReadMails();
  // Without a function to open the mail there is nothing to unfold, so the fold is hidden.
  fold->GetNode()->SetActive(static_cast<bool>(box.Open));
  foldOpens->SetActive(!isShowMore_);
  foldCloses->SetActive(isShowMore_);
  foldPoint->SetActive(hasNews);
  // Unread mail brings the button out even while the fold is closed.
  mail->GetNode()->SetActive(isShowMore_ || hasNews);
  mailPoint->SetActive(hasNews);
}

void MainAux_TopController::PrivateAwake() {
  Bind(settings, [] { UIManager::Instance().OpenWindow(UINameConst::UIPopupSet, {false}); });
  Bind(mail, [] { HomeHooks::Instance().mail.Open(); });
  Bind(fold, &MainAux_TopController::OnButtonOpen);
  settingsPoint->Add<NewAvatarPoint>()->Init();
  EventDispatcher::Instance().AddEventListener(EventEnum::GLOBAL_MAIL_UPDATED, {this, &MainAux_TopController::Show});
  Every(1, &MainAux_TopController::Show);
}

void MainAux_TopController::OnButtonOpen() {
  isShowMore_ = !isShowMore_;
  Show();
}
