#pragma once
// StoryBlock keeps touches off while a building goes on, but for the stories and windows in between, which the player
// taps through.
//   StoryBlock block;
//   co_await block.Tell(StoryTrigger::BuyNodeSuccess, nodeId);

#include "engine/scene/Input.h"
#include "ui/guide/StoryHooks.h"

class StoryBlock {
 public:
  Task<> LetThrough(Task<> wait) {
    block_.reset();
    co_await std::move(wait);
    block_.emplace();
  }
  Task<> Tell(StoryTrigger trigger, int id) { return LetThrough(PlayStory(trigger, std::to_string(id))); }

 private:
  std::optional<InputBlock> block_{std::in_place};
};
