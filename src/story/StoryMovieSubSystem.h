#pragma once
// StoryMovieSubSystem plays short scenes on the map: a chain of rows whose actions run side by side on one clock.
// Touches rest meanwhile. Features start them with TriggerMovie.

#include "engine/scene/Input.h"
#include "story/MovieAction.h"
#include "ui/guide/StoryHooks.h"

class StoryMovieSubSystem : public Manager<StoryMovieSubSystem> {
 public:
  // Whether it is finished or not. False while another plays, or while the building points that it waits for aren't
  // owned.
  bool StartMovie(const Global::StoryMovie& first, StoryCallback onFinish = {}, StoryCallback onStoryEnd = {});
  void DEBUG_StartStory(int id);
  bool IsShowing() const { return first_ != nullptr; }
  void FinishedMovie(int id);
  void ReleaseOtherNpc();  // who has come for a movie stays until the next one
  void Clear();            // breaks it off; nobody hears of it

 protected:
  void Update() override;

 private:
  void LoadOtherNpc(const Global::StoryMovie& row);
  void Advance(float seconds);
  void Record(const Global::StoryMovie& first);
  void StopMovie();

  const Global::StoryMovie* first_ = nullptr;
  std::vector<MovieAction> actions_;
  StoryCallback onFinish_, onStoryEnd_;
  std::optional<InputBlock> block_;
  std::vector<Ref<Node>> otherNpcs_;
};
