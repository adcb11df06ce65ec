/*
 * Draws the standings of whichever live event names this window as its leaderboard, again every
 * second and whenever the event reports a change. Opening finds the event, draws, and only then
 * scrolls, because the scrolling needs the number of rows that the drawing has set. Players are
 * shared out by index: the first three go to the podium and the rest to the list.
 */
#include "activity/UIActivityLeaderboardController.h"

#include "activity/ActivityManager.h"
#include "framework/helpers/CommonUtils.h"
#include "home/HeadIconNode.h"

namespace {

constexpr std::size_t kSteps = 3, kRewardsShown = 3;
constexpr float kRowHeight = 108;  // with its gap

}  // namespace

void RankNode::BindPlayer(const Standings::Player& player, std::size_t rank) {
  // The window refreshes every second, so the portrait is built anew only when it differs from the
  // last one. At first none is remembered, so the first call builds it.
  if (avatar_ != player.avatar) {
    avatar_ = player.avatar;
    HeadIconNode::BuildHeadIconNode(head, player.avatar);
  }
  name->SetPlainText(player.avatar.UserName);
  score->SetText(player.score);
  if (place) place->SetText(static_cast<int>(rank));
  if (mine) mine->SetActive(player.avatar.IsMe);
  // The smaller count is taken because asking a span for more elements than it has is undefined.
  rewards.Show(std::span(player.rewards).first(std::min(player.rewards.size(), kRewardsShown)),
               [](auto& icon, auto& reward) { icon.Init2(reward, /*isShowNum=*/false); });
}

void UIActivityLeaderboardController::PrivateAwake() {
  BindClose(close);
  BindClose(play);
  // The window closes from the callback, not from the click itself.
  Bind(collect, [this] { event_->CollectRank({this, [this] { AnimCloseWindow(); }}); });
  Every(1, &UIActivityLeaderboardController::Refresh, 1);
}

void UIActivityLeaderboardController::OnOpenWindow(const Args&) {
  // The event is looked up and subscribed to once. Later openings must not add a second listener.
  if (!event_) {
    for (auto* event : ActivityManager::Instance().Models())
      if (event->PathOf(event->Info().leaderboard) == WindowName()) event_ = event;
    event_->onChanged += {this, &UIActivityLeaderboardController::Refresh};
  }
  Refresh();
  ScrollToMe();
}

void UIActivityLeaderboardController::Refresh() {
  const auto [players, endTime, canCollect] = event_->GetStandings();
  const auto left = endTime - Clock::ServerMs();
  timeLeft->SetText(CommonUtils::FormatLongToTimeStr(left));
  timeLeft->GetNode()->Parent()->SetActive(left > 0);
  // With time up and nothing to collect, only the close button is left.
  play->GetNode()->SetActive(left > 0 && !canCollect);
  collect->GetNode()->SetActive(canCollect);
  close->GetNode()->SetActive(!canCollect);
  empty->SetActive(players.empty());

  for (std::size_t i = 0; i < kSteps; ++i) {
    // The steps are named from "1" on, while players count from 0.
    const auto step = podium->Find(std::to_string(i + 1));
    step->SetActive(i < players.size());
    if (step->Active()) step->GetOrAdd<RankNode>()->BindPlayer(players[i], i + 1);
  }
  // The sizes are unsigned: with 2 players this gives 2 - 2 = 0 rows, where 2 - 3 would wrap to a
  // huge number.
  rows.Resize(players.size() - std::min(players.size(), kSteps));
  for (std::size_t i = kSteps; i < players.size(); ++i) rows[i - kSteps].BindPlayer(players[i], i + 1);
}

void UIActivityLeaderboardController::ScrollToMe() {
  const auto players = event_->GetStandings().players;
  const auto me = std::ranges::find_if(players, [](auto& player) { return player.avatar.IsMe; });
  // A player without a rank leaves the list where it is.
  if (me == players.end()) return;
  const float view = list->Viewport()->Size().y, height = kRowHeight * static_cast<float>(rows.size());
  list->content->SetSize({list->content->Size().x, height});  // the layout comes too late
  // The middle of the player's row, from the top of the content. Index 4 is the second row: 108 *
  // (4 - 3 + 0.5) = 162. A player on the podium gets a negative value, which the next line turns
  // into 0.
  const float middle = kRowHeight * (static_cast<float>(me - players.begin()) - kSteps + 0.5f);
  // Centres the row but stays within the list. The outer max comes last, so a list shorter than
  // the view rests at 0.
  list->content->SetAnchoredPosition({0, std::max(0.0f, std::min(middle - view / 2, height - view))});
}
