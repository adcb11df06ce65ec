#pragma once
// How features start dialogues and movies. The tables "story" and "storymovie" say what belongs to a trigger; most
// triggers have nothing, and the caller hears so at once.
//   TriggerStory(StoryTrigger::BuyNodeSuccess, std::to_string(nodeId), {this, &BuyView::AfterStory});
//   co_await PlayStory(StoryTrigger::GetDecoItem, std::to_string(itemId));
// The player taps through a dialogue, so whoever waits for one holds no InputBlock meanwhile.

#include "config/tables/StoryTables.h"
#include "framework/Hook.h"

using StoryCallback = Callback<void(bool)>;

// True when it starts, or will after the one that shows. `onFinish` hears true when the dialogue and all that its end
// starts are over, `onGuideTriggered` whether its end started a step of the tutorial. Otherwise both hear false at
// once.
bool TriggerStory(StoryTrigger trigger, const std::string& param = {}, StoryCallback onFinish = {},
                  StoryCallback onGuideTriggered = {});
// True when it starts. `onFinish` hears true at its end, or false at once; `onStoryEnd` hears true after the dialogue
// that follows it, if any.
bool TriggerMovie(StoryMovieTrigger trigger, const std::string& param = {}, StoryCallback onFinish = {},
                  StoryCallback onStoryEnd = {});
// The same for a task, which goes on when all is over. False, at once, when nothing has started.
Task<bool> PlayStory(StoryTrigger trigger, std::string param = {});
Task<bool> PlayMovie(StoryMovieTrigger trigger, std::string param = {});

bool IsStoryShowing();  // until its window has gone
bool IsMovieShowing();
bool IsStoryFinished(StoryTrigger trigger, const std::string& param = {});  // false when the trigger has none
bool IsStoryFinished(int id);
bool IsMovieFinished(int id);

struct StoryHooks : Singleton<StoryHooks> {
  bool isOn = false;  // off, no dialogue and no movie starts
  Hook<void(const Global::Story& first, StoryCallback onFinish, StoryCallback onGuideTriggered)> startStory;
  Hook<bool(const Global::StoryMovie& first, StoryCallback onFinish, StoryCallback onStoryEnd)> startMovie;
  Hook<bool()> isStoryShowing, isMovieShowing;
};
