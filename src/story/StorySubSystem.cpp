/*
 * Keeps dialogues in a queue whose front is the one on show. StartStory opens a dialogue if it is
 * alone, ExitStory records it and closes its window, and FollowUp removes it, opens the next and
 * then tells the callers. The entry stays in the queue while its window closes, so IsShowing
 * remains true until then.
 */
#include "story/StorySubSystem.h"

#include "config/tables/GlobalConfigManager.h"
#include "net/GameBIManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "story/UIStoryController.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

void Record(const Global::Story& first) {
  if (!IsStoryFinished(first.Id))
    StorageManager::Instance().GetStorage<StorageHome>().dialogData.finishedId.Add(first.Id);
}

}  // namespace

void StorySubSystem::StartStory(const Global::Story& first, StoryCallback onFinish, StoryCallback onGuideTriggered) {
  if (first.ImmediatelySave) Record(first);
  told_.push_back({&first, std::move(onFinish), std::move(onGuideTriggered)});
  if (told_.size() == 1) Open();
}

void StorySubSystem::DEBUG_StartStory(int id) {
  if (auto* first = GlobalConfigManager::Instance().GetTableStory(id)) StartStory(*first);
}

void StorySubSystem::Open() {
  auto* first = told_.front().first;
  auto& windows = UIManager::Instance();
  windows.SetCanvasGroupAlpha(/*isShow=*/false, /*anim=*/true);
  const auto event = first->Bi.empty() ? std::nullopt : GameBIManager::TryParseGameEventType(first->Bi);
  if (event) GameBIManager::Instance().SendGameEvent(*event);
  // A window that can't open would block the queue for good, so the dialogue is treated as read
  // and the next one follows.
  if (!windows.OpenWindow(UINameConst::UIStory, {first})) ExitStory();
}

void StorySubSystem::ExitStory() {
  if (told_.empty()) return;
  Record(*told_.front().first);
  auto* window = UIManager::Instance().GetOpenedWindowByPath<UIStoryController>(UINameConst::UIStory);
  if (window)
    window->ExitStory({this, &StorySubSystem::FollowUp});
  else
    FollowUp();
}

void StorySubSystem::FollowUp() {
  if (told_.empty()) return;
  // Copies, because pop_front destroys the entry while its callbacks are still needed.
  const auto [first, onFinish, onGuideTriggered] = told_.front();
  told_.pop_front();
  UIManager::Instance().SetCanvasGroupAlpha(!first->HideUI, !first->HideUI);
  if (!told_.empty()) Open();

  const auto id = std::to_string(first->Id);
  onGuideTriggered(Tutorial().Trigger(GuideTriggerPosition::StoryEnd, id));
  // A false is swallowed: when no movie starts, the line below reports the end, and the caller
  // would otherwise hear two answers.
  const StoryCallback afterMovie = [finish = onFinish](bool isOver) {
    if (isOver) finish(true);
  };
  if (!TriggerMovie(StoryMovieTrigger::StoryEnd, id, {}, afterMovie)) onFinish(true);
}
