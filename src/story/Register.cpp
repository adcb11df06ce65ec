/*
 * Connects the tutorial, dialogues, movies and villagers to the rest of the game by filling in
 * hooks, so that the callers needn't know these classes. RegisterStory runs once through the five
 * parts. After that, control arrives through events: scene changes close steps and break off
 * stories, the world's events load and move the villagers, and the board asks for its guide.
 */
#include "story/Register.h"

#include "app/SceneHooks.h"
#include "config/tables/GlobalConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "engine/scene/Template.h"
#include "merge/MergeMainController.h"
#include "story/CGVideoManager.h"
#include "story/MergeGuideLogic.h"
#include "story/MissedStories.h"
#include "story/NpcManager.h"
#include "story/StoryMovieSubSystem.h"
#include "story/StorySubSystem.h"
#include "story/UIGuidePortraitController.h"
#include "story/UIStoryController.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

namespace {

void RegisterTutorial() {
  Components::Register<TutorialMask>();
  UIWindows::Register<UIGuidePortraitController>();
  Tutorial().isOn = true;

  auto& scenes = SceneHooks::Instance();
  // A step points at things of the scene that is being left, so it is closed before they go.
  scenes.onTransition += [] { Tutorial().CloseCurrent(true); };
  scenes.onBackLogin += [] {
    Tutorial().CloseCurrent(true);
    Tutorial().CleanGuide();
  };
}

void TeachOnTheBoard() {
  auto& guide = GuideHooks::Instance();
  guide.checkBoard = [] { MergeGuideLogic::Instance().CheckMergeGuide(false); };
  guide.isBoardFull = [] { return MergeManager::Instance().MergeBoardIsFull(MergeBoardEnum::Main); };
  guide.restoreInput = [] {
    // There may be no board on show, and then there is no input to restore.
    if (auto* board = MergeGuideLogic::Instance().BoardOnShow()) board->RestoreInput();
  };
  guide.pointAt = [](Node* target) {
    auto& prompts = MergePromptManager::Instance();
    // Null takes the prompt away. The cast gives both branches the type void, whatever ShowPrompt
    // returns.
    target ? (void)prompts.ShowPrompt(target->Position(), 1, target) : prompts.HidePrompt();
  };
  MergeNeighbours::Instance().onMoment += {&MergeGuideLogic::Instance(), &MergeGuideLogic::OnMoment};
}

void RegisterStories() {
  UIWindows::Register<UIStoryController>();
  auto& hooks = StoryHooks::Instance();
  hooks.isOn = true;
  hooks.startStory = {&StorySubSystem::Instance(), &StorySubSystem::StartStory};
  hooks.isStoryShowing = {&StorySubSystem::Instance(), &StorySubSystem::IsShowing};
  hooks.startMovie = {&StoryMovieSubSystem::Instance(), &StoryMovieSubSystem::StartMovie};
  hooks.isMovieShowing = {&StoryMovieSubSystem::Instance(), &StoryMovieSubSystem::IsShowing};

  auto& scenes = SceneHooks::Instance();
  scenes.story.TellMissed = &TellMissedStories;
  // Cleared without telling the callers, whose scene is gone as well.
  scenes.onBackLogin += [] {
    StorySubSystem::Instance().Clear();
    StoryMovieSubSystem::Instance().Clear();
    CGVideoManager::Instance().StopVideo();
  };
}

void RegisterVillagers() {
  auto& world = DecorationHooks::Instance();
  auto* villagers = &NpcManager::Instance();
  world.onWorldShown += {villagers, &NpcManager::OnLoad};
  // Added after OnLoad on purpose: the villagers must exist before they can be placed.
  world.onWorldShown += {villagers, &NpcManager::UpdateNpc};
  world.onCameraMoved += {villagers, &NpcManager::UpdateNpc};
  world.onWorldUnloaded += {villagers, &NpcManager::UnLoad};
  // Figures that came for a movie stay after its end, so they have to leave with the world.
  world.onWorldUnloaded += {&StoryMovieSubSystem::Instance(), &StoryMovieSubSystem::ReleaseOtherNpc};
}

void AddSamples() {
  auto& samples = WindowSamples::Instance();
  samples.Add(UINameConst::UIGuidePortrait, [] {
    // Static, because the window receives a pointer to the row and may use it after this function
    // has returned.
    static const Global::Guide step{.Skip = 1, .BlockAll = true, .TextGuide = "guide_frenzy_four"};
    UIManager::Instance().OpenWindow(UINameConst::UIGuidePortrait, {&step});
  });
  samples.Add(UINameConst::UIStory, [] {
    // The row is looked up when the sample is opened, so the tables needn't be loaded at
    // registration.
    UIManager::Instance().OpenWindow(UINameConst::UIStory, {GlobalConfigManager::Instance().GetTableStory(103002)});
  });
}

}  // namespace

void RegisterStory() {
  RegisterTutorial();
  TeachOnTheBoard();
  RegisterStories();
  RegisterVillagers();
  AddSamples();
}
