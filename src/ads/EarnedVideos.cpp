#include "ads/EarnedVideos.h"

#include "ads/AdLogicManager.h"
#include "ads/AdSubSystem.h"
#include "ads/hub/SDK.h"
#include "app/SceneFsm.h"
#include "economy/AdHooks.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/core/Json.h"
#include "engine/io/Preferences.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {
constexpr std::string_view kNotes = "EarnedVideos";
}

void EarnedVideos::Open() {
  Guarded("earned videos", [this] { ReadJson(Preferences::GetText(kNotes, "[]"), earned_); });
  auto& reports = SDK::Instance().m_AdsDispather;
  reports.onRewardEarned += {this, [this] { Note(playing_); }};
  reports.onRewardLate += {this, [this] {
                             Note(unrewarded_);
                             unrewarded_.reset();
                           }};
}

void EarnedVideos::End(bool wasWatched, const Answer& answer) {
  const auto video = *playing_;
  playing_.reset();
  // While the player chooses between two saves, the reward would go into one that may be replaced. It is paid later.
  const bool canPay = wasWatched && !StorageManager::Instance().InConflict();
  if (canPay) return Pay(video, answer);
  if (!wasWatched) unrewarded_ = video;
  answer(false);
}

void EarnedVideos::PayLate() {
  const auto video = earned_.front();
  auto payOuterReward = [video] { AdHooks::Instance().latePayers.at(video.placement)(Json::Parse(video.subject)); };
  Pay(video, video.outer_reward ? Answer(payOuterReward) : Answer());
}

void EarnedVideos::AnswerAll() {
  for (auto& waiting : std::exchange(unanswered_, {}))
    Guarded("a video's answer", [&] { std::exchange(*waiting, {})(true); });
}

// The game may be ended before the ad's last picture is closed. The save is written along, since it holds the subject.
void EarnedVideos::Note(const std::optional<RewardedVideo>& video) {
  if (!video) return;
  earned_.push_back(*video);
  KeepNotes();
  StorageManager::Instance().SaveToLocal();
}

void EarnedVideos::KeepNotes() const { Preferences::SetText(kNotes, WriteJson(earned_)); }

// The count, the reward and the end of the note reach the disk in one step.
void EarnedVideos::Pay(const RewardedVideo& video, Answer answer) {
  if (const auto noted = std::ranges::find(earned_, video); noted != earned_.end()) earned_.erase(noted);
  KeepNotes();
  AdLogicManager::Instance().AddRewardWatchCount();
  auto bonus = AdSubSystem::Instance().CountWatched(video);
  GameBIManager::Instance().SendRvThirdBI(StorageManager::Instance().GetStorage<StorageCommon>().adRewardWatchedCount);
  if (bonus.empty()) {
    Guarded("a video's reward", [&] { answer(true); });
  } else {
    ItemChangeReasonArgs reason = ItemChangeReason::Adv;
    reason.data1 = video.placement;
    CommonRewardManager::Instance().PopCommonReward(std::move(bonus), reason, AnswerAfterPopup(std::move(answer)));
    if (!SceneFsm::Instance().ClientLogin) AnswerAll();  // at the login no popup shows
  }
  StorageManager::Instance().SaveToLocal(true);
}

Callback<void()> EarnedVideos::AnswerAfterPopup(Answer answer) {
  std::erase_if(unanswered_, [](auto& waiting) { return !*waiting; });
  const auto waiting = unanswered_.emplace_back(std::make_shared<Answer>(std::move(answer)));
  return [waiting] { std::exchange(*waiting, {})(true); };
}
