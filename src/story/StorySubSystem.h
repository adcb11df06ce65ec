#pragma once
// StorySubSystem tells dialogues, one at a time, and records them. The end of one may start a step of the tutorial and
// a movie; its caller hears of it when those are over too. Features start them with TriggerStory.

#include <deque>

#include "ui/guide/StoryHooks.h"

class StorySubSystem : public Singleton<StorySubSystem> {
 public:
  // Whether it is finished or not. While another one shows, it waits for its turn.
  void StartStory(const Global::Story& first, StoryCallback onFinish = {}, StoryCallback onGuideTriggered = {});
  void DEBUG_StartStory(int id);
  void ExitStory();  // the player has read it, or skips it
  bool IsShowing() const { return !told_.empty(); }
  void Clear() { told_.clear(); }

 private:
  struct Told {
    const Global::Story* first;
    StoryCallback onFinish, onGuideTriggered;
  };

  void Open();
  void FollowUp();

  std::deque<Told> told_;  // the first shows
};
