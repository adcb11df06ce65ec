/*
 * Decides whether a trigger may start a dialogue or a movie, and hands what may start to the
 * handlers in StoryHooks. The table gives the first row for a trigger, and the home storage tells
 * whether its id is finished. The Play functions wrap the same triggers for coroutines, waiting on
 * a Signal that a callback completes.
 */
#include "ui/guide/StoryHooks.h"

#include "config/tables/GlobalConfigManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {
StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
}  // namespace

bool TriggerStory(StoryTrigger trigger, const std::string& param, StoryCallback onFinish,
                  StoryCallback onGuideTriggered) {
  auto& hooks = StoryHooks::Instance();
  auto* first = hooks.isOn ? GlobalConfigManager::Instance().GetTableStory(trigger, param) : nullptr;
  // On refusal both callbacks run before the function returns, so the caller must be ready for
  // them by then.
  if (!first || (!first->RepeatTrigger && IsStoryFinished(first->Id))) {
    onFinish(false);
    onGuideTriggered(false);
    return false;
  }
  hooks.startStory(*first, onFinish, onGuideTriggered);
  return true;
}

bool TriggerMovie(StoryMovieTrigger trigger, const std::string& param, StoryCallback onFinish,
                  StoryCallback onStoryEnd) {
  auto& hooks = StoryHooks::Instance();
  auto* first = hooks.isOn ? GlobalConfigManager::Instance().GetTableStoryMovie(trigger, param) : nullptr;
  // Unlike a dialogue, a movie is refused while another one shows, and no column lets it repeat.
  if (first && !IsMovieShowing() && !IsMovieFinished(first->Id)) return hooks.startMovie(*first, onFinish, onStoryEnd);
  onFinish(false);
  return false;
}

Task<bool> PlayStory(StoryTrigger trigger, std::string param) {
  const Signal over;
  if (!TriggerStory(trigger, param, [over] { over.Complete(); })) co_return false;
  co_await over;
  co_return true;
}

Task<bool> PlayMovie(StoryMovieTrigger trigger, std::string param) {
  const Signal over;
  const StoryCallback onStoryEnd = [over](bool isOver) {
    // A false leaves the task waiting.
    if (isOver) over.Complete();
  };
  if (!TriggerMovie(trigger, param, {}, onStoryEnd)) co_return false;
  co_await over;
  co_return true;
}

bool IsStoryShowing() { return StoryHooks::Instance().isStoryShowing(); }
bool IsMovieShowing() { return StoryHooks::Instance().isMovieShowing(); }

// Checks only the first row, even while isOn is false.
bool IsStoryFinished(StoryTrigger trigger, const std::string& param) {
  auto* first = GlobalConfigManager::Instance().GetTableStory(trigger, param);
  return first && IsStoryFinished(first->Id);
}

bool IsStoryFinished(int id) { return Home().dialogData.finishedId.Contains(id); }
bool IsMovieFinished(int id) { return Home().storyMovieData.finishedId.Contains(id); }
