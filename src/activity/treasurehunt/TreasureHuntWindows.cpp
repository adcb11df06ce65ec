/*
 * Shows the plot with its mounds, plays each blow and lists the packs of hammers on offer. A tap
 * goes from OnMound to the model, which pays at once and answers with an event; OnBreak then
 * starts ShowBlow, which tells the result step by step. Until that is over canBreak_ is false,
 * which keeps out other blows and stops Refresh from drawing the level the model has already moved
 * on to. Prizes of a key wait in prizes_, so that they can still be shown if the window closes
 * early.
 */
#include "activity/treasurehunt/TreasureHuntWindows.h"

#include "activity/kit/UIActivityMessageController.h"
#include "app/SceneFsm.h"
#include "app/SettingManager.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "economy/rewards/RewardWindows.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kBreakSound = 13, kEarthSound = 370, kKeySound = 371;
constexpr double kSwingSeconds = 0.5, kFinishSeconds = 2;
constexpr int kUsualColumns = 3;  // the mounds of a larger level are drawn smaller
constexpr std::array kJunk{"bone", "boot", "cup", "ball", "spoon"};

// Switching the node off first makes its animation begin anew, also when it is still active from
// the blow before.
void Restart(const Ref<Node>& animated) {
  animated->SetActive(false);
  animated->SetActive(true);
}

void OpenGift() { UIManager::Instance().OpenWindow(UINameConst::UIPopupTreasureHuntGift); }

}  // namespace

// --- A mound ---

void TreasureHuntMound::Show(bool isBroken, Callback<void()> onTap) {
  // Runs for each mound whenever a level is drawn, so it also clears the dust and junk that an
  // earlier blow has left.
  Bind(button, std::move(onTap));
  mound->SetActive(!isBroken);
  hole->SetActive(isBroken);
  dust->SetActive(false);
  junk->GetNode()->SetActive(false);
}

void TreasureHuntMound::Break() {
  mound->SetActive(false);
  hole->SetActive(true);
  dust->SetActive(true);
}

// The kind may be any number from 0 up, since the remainder picks the picture: level 1 and cell 6
// give 7, and 7 % 5 = 2 is the cup.
void TreasureHuntMound::ShowJunk(int kind) {
  junk->SetSprite(
      Format("EventTreasureHunt/treasure_hunt_{0}", {kJunk[static_cast<std::size_t>(kind) % kJunk.size()]}));
  junk->GetNode()->SetActive(true);
}

// --- The plot ---

void UITreasureHuntMainController::PrivateAwake() {
  BindClose(close);
  Bind(help, [this] { model_.Open(UINameConst::UITreasureHuntHelp); });
  Bind(chest, &UITreasureHuntMainController::OnRewardTip);
  Bind(buy, &OpenGift);
  buy->GetNode()->SetActive(StoreHooks::Instance().TakesMoney());
  RewardTipController::RegisterTips(chest->GetNode());
  WhenClosed({this, &UITreasureHuntMainController::ShowUntoldPrizes});
  EventDispatcher::Instance().AddEventListener(EventEnum::TREASURE_HUNT_ITEM_BREAK,
                                               {this, &UITreasureHuntMainController::OnBreak});
  model_.onChanged += {this, &UITreasureHuntMainController::Refresh};
  // The countdown and the end of the run come with time alone, without a change in the model, so
  // they are looked up each second.
  Every(1, &UITreasureHuntMainController::Refresh, 1);
}

void UITreasureHuntMainController::OnOpenWindow(const Args&) {
  Refresh();
  if (mounds.size() == 0) return;
  const Ref<Node> first = mounds[0].GetNode();
  Tutorial().RegisterTarget(GuideTargetType::TreasureHuntBreak, first, {.topLayers = {first}});
  Tutorial().RegisterTarget(GuideTargetType::TreasureHuntDesc, purse, {.topLayers = {purse}});
  Tutorial().Trigger(GuideTriggerPosition::TreasureHuntBreak);
}

// The guide points at nodes of this window, so a step that is still open on them must end with it.
void UITreasureHuntMainController::OnCloseWindow(bool) {
  for (auto target : {GuideTargetType::TreasureHuntBreak, GuideTargetType::TreasureHuntDesc})
    if (Tutorial().IsTargetTypeGuide(target)) Tutorial().CloseCurrent(/*isInit=*/true);
  EventDispatcher::DispatchEvent(EventEnum::UserDataUpdate);  // the bar shows what a blow had no time to tell
}

void UITreasureHuntMainController::Refresh() {
  timeLeft->SetText(model_.CountDown());
  hammers->SetText(model_.GetHammer());
  // In the middle of a blow only the time and the hammers are brought up to date. Neither the end
  // of the run nor a new level may replace what is being shown.
  if (!canBreak_) return;
  if (!model_.IsRunning()) return CloseAtEnd();
  // Without levels both pointers are null, so as long as no cell counts as broken ShowLevel, which
  // needs a level, isn't reached.
  const bool isAsShown = level_ == model_.GetTreasureHuntLevelConfig() && brokenShown_ == model_.Saved().breakCount;
  if (!isAsShown) ShowLevel();
}

void UITreasureHuntMainController::CloseAtEnd() {
  UIManager::Instance().CloseWindow(UINameConst::UIPopupMonopolyNoHammer, /*destroy=*/true);
  AnimCloseWindow();
}

void UITreasureHuntMainController::ShowLevel() {
  level_ = model_.GetTreasureHuntLevelConfig();
  brokenShown_ = model_.Saved().breakCount;
  const int cells = TreasureHuntModel::CellsOf(*level_);
  // The smallest square that holds all cells, but at least 3 wide: 9 cells give 3 columns at full
  // size, 10 to 16 give 4 at a scale of 0.75.
  grid->columns = std::max(kUsualColumns, static_cast<int>(std::ceil(std::sqrt(cells))));
  grid->GetNode()->SetLocalScale(static_cast<float>(kUsualColumns) / static_cast<float>(grid->columns));
  mounds.Resize(static_cast<std::size_t>(cells));
  for (int i = 0; i < cells; ++i)
    mounds[static_cast<std::size_t>(i)].Show(model_.IsBreak(i), {this, [this, i] { OnMound(i); }});
  rewards.Show(RewardsOf(level_->FinishReward, level_->FinishRewardCount),
               [](auto& icon, auto& reward) { icon.Init2(reward, /*isShowNum=*/false); });
  ShowKeys();
}

// A flower blooms for each key.
void UITreasureHuntMainController::ShowKeys() {
  // The saved level is also the number of keys found, as each key ends one level.
  const Progress keys{.have = model_.Saved().level, .need = model_.LevelCount()};
  bar->SetValue(keys.Part());
  barText->SetText(keys.Text());
  flowers.Resize(static_cast<std::size_t>(keys.need));
  for (int i = 0; i < keys.need; ++i) flowers[static_cast<std::size_t>(i)].Find("Bloom")->SetActive(i < keys.have);
}

void UITreasureHuntMainController::OnRewardTip() {
  // A second tap on the chest closes the tip that the first has opened.
  if (auto* tip = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UICommonNormalBox))
    return tip->AnimCloseWindow();
  const auto foot = chest->GetNode()->ToWorld({0, -chest->GetNode()->Size().y / 2});
  CommonRewardManager::Instance().ShowNormalBoxReward(foot, model_.FinalRewards(), TipDirection::Bottom);
}

void UITreasureHuntMainController::OnMound(int index) {
  Tutorial().FinishCurrent(GuideTargetType::TreasureHuntBreak);
  if (!canBreak_) return;
  if (model_.GetHammer() < 1) return OfferHammers();
  // BreakItem changes the model, which calls Refresh. If blows were still allowed then, a found
  // key would bring up the next level before the hammer has even swung.
  canBreak_ = false;  // before the model changes
  const bool hasStruck = model_.BreakItem(index);
  // Without a blow there is no event and no ShowBlow to allow the next one, so it has to happen
  // here.
  if (!hasStruck) canBreak_ = true;
}

void UITreasureHuntMainController::OfferHammers() {
  auto play = [this] {
    AnimCloseWindow();
    // On the board itself closing the window is enough.
    if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
  };
  ActivityMessage message{.value = [] { return std::to_string(TreasureHuntModel::Instance().GetHammer()); },
                          .onButton = {this, play}};
  if (StoreHooks::Instance().TakesMoney()) message.onSecond = &OpenGift;
  UIActivityMessageController::Show(UINameConst::UIPopupMonopolyNoHammer, std::move(message));
}

// --- A blow ---

void UITreasureHuntMainController::OnBreak(const BaseEvent& event) {
  auto& told = event.datas;
  // Keeps the count level with the model, so that Refresh doesn't redraw the plot after an
  // ordinary blow and wipe the dust and junk off it.
  ++brokenShown_;
  Run(ShowBlow(told.Get<int>(0), told.Get<bool>(1), {told.Get<int>(2), told.Get<int>(3)}));
}

Task<> UITreasureHuntMainController::ShowBlow(int index, bool isFindKey, ResData found) {
  // Read before the first wait, while the saved state is still that of this blow.
  const bool isLastKey = model_.Saved().isFinish;
  const auto foundHeld = CurrencyGroupManager::Instance().HoldBack({found});
  // Kept before the swing, so that a window closed during it still has the prizes to show. The
  // level's prize goes in first and is shown first; level_ is still the level of this blow.
  if (isFindKey) KeepPrize(RewardsOf(level_->FinishReward, level_->FinishRewardCount));
  if (isLastKey) KeepPrize(model_.FinalRewards());

  const Ref<TreasureHuntMound> mound = &mounds[static_cast<std::size_t>(index)];
  swing->SetPosition(mound->GetNode()->Position());
  Restart(swing);
  co_await RealSeconds(kSwingSeconds);
  AudioManager::Instance().PlaySound(kBreakSound);
  AudioManager::Instance().PlaySound(kEarthSound);
  mound->Break();
  const auto place = mound->GetNode()->Position();

  if (!isFindKey) {
    if (found.id < 1) mound->ShowJunk(model_.Saved().level + index);
    FlyGameObjectManager::Instance().FlyCurrency(found.id, found.count, place, {.seconds = 0.2, .apart = 0.1});
    // Only now, with the hole and the find in view, may the next mound be struck. After a key this
    // is left to ChangeLevel.
    canBreak_ = true;
    Tutorial().Trigger(GuideTriggerPosition::TreasureHuntDesc);
    co_return;
  }

  co_await FlyKey(place);
  co_await ShowPrizes();
  if (!isLastKey) {
    co_await ChangeLevel();
    co_return;
  }
  // After the last key canBreak_ stays false, so Refresh can't close the window before the finish
  // has had its two seconds.
  finish->SetActive(true);
  co_await RealSeconds(kFinishSeconds);
  AnimCloseWindow();
}

Task<> UITreasureHuntMainController::FlyKey(Vec3 from) {
  const InputBlock block;
  const Signal landed;
  const Callback<void()> land = [landed] { landed.Complete(); };
  const CurveFlight flight{.seconds = 1, .delay = 0.3};
  auto& flights = FlyGameObjectManager::Instance();
  AudioManager::Instance().PlaySound(kKeySound);
  flights.FlyObject(foundKey, from, key->Position(), flight, land);
  // The block on input lasts until this method returns, so nothing can be tapped while the key
  // flies: 0.3 seconds of delay and 1 of flight.
  co_await landed;
  flights.PlayHintStarsEffect(key->Position());
  ShakeManager::Instance().ShakeLight();
  // The model has counted the key since the blow, but the bar and the flower follow only when it
  // lands.
  ShowKeys();
}

void UITreasureHuntMainController::KeepPrize(const std::vector<ResData>& paid) {
  if (paid.empty()) return;
  prizes_.push_back(CurrencyGroupManager::Instance().HoldBack(UserData::Instance().AfterExchange(paid)));
}

Task<> UITreasureHuntMainController::ShowPrizes() {
  while (!prizes_.empty()) {
    const Signal closed;
    // The popup takes its own copy of the rewards, because pop_front ends the hold and lets the
    // bar count them. Removing the prize before the wait also keeps ShowUntoldPrizes from showing
    // it again if the window closes under the popup.
    RewardPopup popup{.rewards = *prizes_.front(), .closed = [closed] { closed.Complete(); }};
    prizes_.pop_front();
    CommonRewardManager::Instance().PopReward(std::move(popup));
    co_await closed;
  }
}

// The window may close in the middle of a blow.
void UITreasureHuntMainController::ShowUntoldPrizes() {
  // The exchange empties the queue at once, so no prize is handed on twice. Nothing is awaited
  // here, as the window is closing, and with no prizes left the loop does nothing.
  for (auto& prize : std::exchange(prizes_, {})) CommonRewardManager::Instance().PopReward({.rewards = *prize});
}

Task<> UITreasureHuntMainController::ChangeLevel() {
  co_await CommonUtils::PlayAnimationAsync(plot, "Disappear");
  plot->Play("Appear");
  // Must come before Refresh, which otherwise returns early and leaves the old level on the plot.
  canBreak_ = true;
  Refresh();
}

// --- The offer ---

std::vector<Pack> UIPopupTreasureHuntGiftController::Packs() const {
  std::vector<Pack> packs;
  // Packs follow the order of the table, so the second gift in the window is row 1. Take passes
  // the shop id on to the model when a pack is bought.
  for (auto& row : TreasureHuntConfigManager::Instance().TreasureHuntStoreConfigList)
    packs.push_back({.shopId = row.ShopId, .goods = RewardsOf(row.RewardId, row.RewardCount)});
  return packs;
}
