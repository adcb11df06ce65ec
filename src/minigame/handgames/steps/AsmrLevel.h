#pragma once
// AsmrLevel is a level of steps in groups. Each step is a state that waits for the player's hand; the level chooses the
// next one, and keeps what the states share: the scene with its camera, tools and hints.

#include "engine/draw/Camera.h"
#include "minigame/handgames/Fingers.h"
#include "minigame/handgames/HandLevel.h"
#include "minigame/handgames/steps/Fsm.h"
#include "minigame/handgames/steps/Hints.h"
#include "minigame/handgames/steps/SpinePlayer.h"
#include "minigame/handgames/steps/Tool.h"

namespace engine {
class VideoPlayer;
}

enum class AsmrActionType { Click = 1, Drag, Swipe_Single, Swipe_Double, LongPress_Double };

struct AsmrStep {
  const MiniGame::AsmrStepNewCfg& Config;
  bool Finish = false;
  AsmrActionType Action() const { return static_cast<AsmrActionType>(Config.ActionType); }
};

struct AsmrGroup {
  const MiniGame::AsmrGroupCfg& Config;
  std::vector<AsmrStep> Steps;  // one at least
};

// Where the camera looks, and half the height that it shows.
struct Framing {
  Vec2 place;
  float size = 0;
  Framing Towards(const Framing& goal, float part) const;  // the part is held between 0 and 1
};

class AsmrLevel : public HandLevel {
 public:
  void Init(const MiniGame::AsmrLevelCfg& row) override;
  void SetFinish() override;

  // --- The way through the level ---
  const MiniGame::AsmrLevelCfg& Config() const { return *config_; }
  bool HasVideo() const { return !config_->VideoName.empty(); }
  AsmrGroup& CurrentGroup() { return groups_.at(groupIndex_); }
  const AsmrStep* RunningStep() const { return runningStep_; }  // none in the intro and at the finish
  template <class State, class... A> void ChangeState(A&&... arguments) {
    fsm_.ChangeState<State>(*this, std::forward<A>(arguments)...);
  }
  void Begin();  // after the intro
  void FinishStep(AsmrStep& step);

  // --- The scene ---
  Node& Scene() const { return *scene_; }
  Ref<Node> Thing(std::string_view path) const;  // none for an empty path too
  void Show(std::span<const std::string> paths, bool show) const;
  Tool* ToolOf(const AsmrStep& step);  // or none
  std::vector<SpinePlayer> PlayersOf(const AsmrStep& step) const;
  Ref<VideoPlayer> Video() const;
  Node& ShowUntouchedCopy();  // in front of the scene
  Framing GetFraming() const { return {camera_->GetNode()->LocalPosition(), camera_->halfHeight}; }
  void SetFraming(const Framing& framing);
  Vec2 WorldPlaceOf(const Touch& touch) const { return camera_->ToWorld(touch.position); }

  Fingers fingers;
  Hints hints;

 private:
  void Update() override;
  void OnDisable() override { fsm_.Leave(); }
  void InitGroups();
  Node* CreateScene();
  void HideToolsAndTargets(const Node& scene) const;
  void ToNextStep();
  void CleanUpAfter(const AsmrStep& step);
  void ShowAsDone(const AsmrStep& step);
  void Finish();

  const MiniGame::AsmrLevelCfg* config_ = nullptr;
  std::vector<AsmrGroup> groups_;
  std::size_t groupIndex_ = 0;
  const AsmrStep* runningStep_ = nullptr;
  Fsm fsm_;
  Ref<Node> scene_;
  Ref<Camera> camera_;
  std::map<std::string, Tool, std::less<>> tools_;  // by path
};
