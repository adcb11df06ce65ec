/*
 * Plays the stories and movies whose occasion has come but which aren't marked as finished.
 * IsMissed judges a row by the present state of repairs, areas and films, and TellMissedStories
 * waits for each one before it looks at the next, stories first.
 */
#include "story/MissedStories.h"

#include "config/tables/GlobalConfigManager.h"
#include "decoration/DecoManager.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "framework/text/StringExtension.h"
#include "ui/guide/StoryHooks.h"

namespace {

bool IsBuilt(int nodeId) {
  auto* node = DecoManager::Instance().FindNode(nodeId);
  return node && node->IsFinish();
}

// Positions without a case here are never counted as missed.
bool IsMissed(const Global::Story& story) {
  if (IsStoryFinished(story.Id)) return false;
  const int id = StringExtension::ToInt(story.TriggerParam);
  switch (story.TriggerPosition) {
    // Owning the node is enough for this position; the next one needs it finished.
    case StoryTrigger::BuyNodeSuccess: return DecoManager::Instance().IsOwnedNode(id);
    case StoryTrigger::BuyNodeShowSuccess: return IsBuilt(id);
    case StoryTrigger::UnLockNewArea: {
      auto* area = DecoManager::Instance().FindArea(id);
      // Without its graphic the area isn't ready for the story, which then stays unfinished for a
      // later call.
      return area && area->IsUnlock() && area->GetGraphic().IsResReady();
    }
    case StoryTrigger::StoryMovieEnd: {
      auto* movie = GlobalConfigManager::Instance().GetTableMovie(id);
      return movie && movie->TriggerPosition != StoryMovieTrigger::FirstEnterGame && IsMovieFinished(id);
    }
    default: return false;
  }
}

// One that isn't saved at its end would count as missed for ever.
bool IsMissed(const Global::StoryMovie& movie, int param) {
  if (!movie.AutoSave || IsMovieFinished(movie.Id)) return false;
  return movie.TriggerPosition == StoryMovieTrigger::FinishNode
             ? IsBuilt(param)
             : movie.TriggerPosition == StoryMovieTrigger::StoryEnd && IsStoryFinished(param);
}

}  // namespace

Task<> TellMissedStories() {
  // The window of a level that is due opens by itself, and would lie over the story.
  if (auto& bar = CurrencyGroupManager::Instance(); bar.IsGainingLevel()) co_await bar.GainLevels();
  auto& tables = GlobalConfigManager::Instance();
  // Each row is judged only when its turn comes, so a story told here can make a movie with the
  // trigger StoryEnd due below.
  for (auto& story : tables.StoryList)
    if (IsMissed(story)) co_await PlayStory(story.TriggerPosition, story.TriggerParam);
  for (auto& movie : tables.StoryMovieList)
    for (auto& param : movie.TriggerParam)
      if (IsMissed(movie, StringExtension::ToInt(param))) co_await PlayMovie(movie.TriggerPosition, param);
}
