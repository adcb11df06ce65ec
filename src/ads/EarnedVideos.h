#pragma once
// EarnedVideos is the book of the rewarded videos: which one plays, which were watched and not paid yet, and whose
// caller still waits for an answer. What was earned is noted on the device, so that it is paid once, whenever the game
// may end.

#include "engine/core/Schema.h"
#include "engine/core/Task.h"

struct RewardedVideo {
  std::string placement;
  bool outer_reward = false;  // its caller pays
  std::string subject;        // as JSON
  bool operator==(const RewardedVideo&) const = default;
  FIELDS(RewardedVideo, placement, outer_reward, subject)
};

class EarnedVideos : public Object {
 public:
  using Answer = Callback<void(bool wasWatched)>;

  void Open();  // once in a run
  void Begin(RewardedVideo video) { playing_ = std::move(video); }
  void End(bool wasWatched, const Answer& answer);  // of the one that plays. Pays it if it was watched
  void PayLate();                                   // one whose caller has gone, or was told that it brings nothing
  bool HasLate() const { return !earned_.empty(); }
  void AnswerAll();  // a return to the login drops the popups that they wait for

 private:
  void Note(const std::optional<RewardedVideo>& video);
  void KeepNotes() const;
  void Pay(const RewardedVideo& video, Answer answer);
  Callback<void()> AnswerAfterPopup(Answer answer);

  std::optional<RewardedVideo> playing_;
  std::optional<RewardedVideo> unrewarded_;  // the last that has ended without a reward, which may yet come
  std::vector<RewardedVideo> earned_;
  std::vector<std::shared_ptr<Answer>> unanswered_;  // they wait for the popup of their bonus
};
