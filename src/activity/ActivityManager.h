#pragma once
// ActivityManager knows all live events. It asks the server which runs there are, hands each to the model of its type,
// fetches their files, and lays the wires between the models and the game.
//   ActivityManager::Instance().Register(WellModel::Instance());
// Nothing is open before the server's first answer. A run that it no longer lists ends by its own time.

#include "activity/ActivityEntityBase.h"
#include "activity/ActivityResHotUpdate.h"
#include "protocol/Protocol.h"

class ActivityManager : public Manager<ActivityManager>, public ActivityResHotUpdate {
 public:
  static constexpr int kFetchSeconds = 180;  // for which an answer holds

  // --- The events ---
  // Connects the model, and adds the entries, posters and popups of its row. The first of a type stays.
  void Register(ActivityEntityBase& model);
  void Connect(LiveFeature& feature, const Belongings& owns = {});  // enough for a feature without runs
  const std::vector<ActivityEntityBase*>& Models() const { return models_; }
  ActivityEntityBase* Find(std::string_view guid) const;

  // The event that has an entry or a poster, and that row. They throw std::out_of_range when none has.
  std::pair<ActivityEntityBase*, const ActivityInfo::Entry*> OwnerOfEntry(std::string_view key) const;
  std::pair<ActivityEntityBase*, const ActivityInfo::Poster*> OwnerOfPoster(std::string_view path) const;

  // --- The runs ---
  // Asks the server, unless its last answer still holds. It happens by itself too.
  void RequestActivityInfosFromServer();
  bool HasList() const { return hasList_; }
  void ForgetFetchTime() { fetchedAt_.reset(); }
  void AskSoon();  // a run has ended, and another may follow at once
  // Takes the runs that are new, or have other times. Of several with one type the last that is open counts, but one
  // that the player is in the middle of goes on to its end.
  void Apply(const std::vector<ActivityRun>& runs);
  void LoadFromCache();  // applies the last answer that this device has got
  // For trials and samples: without the server, and with the player lifted to the event's level.
  void StartByHand(const ActivityRun& run);

  // Conditions on the player, each with its number: 1 is a level at least, 5 at most; 3 is seconds since installing at
  // least, 4 at most. Any other holds.
  static bool CheckOpenType(const std::vector<int>& types, const std::vector<int>& values);

 protected:
  void InitImmediately() override;

 private:
  void Tick();
  void UpdateActivityState();
  bool HasFreshAnswer() const;
  void OnAnswer(const Protocol::SGetResActivities& answer);
  void Take(const ActivityRun& run, bool isCurrent);
  void AskAgain();

  std::vector<ActivityEntityBase*> models_;
  Hooks<void()> onSecond_;
  std::map<std::string, std::tuple<std::int64_t, std::int64_t, std::int64_t, bool>> takenTimes_;  // by the run's id
  std::optional<double> fetchedAt_;                                                               // Clock::RealTime
  bool hasList_ = false;
  bool hasAsked_ = false;  // the game has come far enough to want the list
  bool isAsking_ = false;
};
