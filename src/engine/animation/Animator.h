#pragma once
// Animator plays the named states of a node: clips with curves over its own and its children's placement and looks.
//   animator->Play("appear");
//   co_await Seconds(animator->Length("appear"));
// Clips are content: a template names a clip library or brings its own.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Animators.h"
#include "engine/animation/ClipPose.h"

namespace engine {

class Animator : public Component, private Animated {
 public:
  std::shared_ptr<AnimationClips> clips;
  float speed = 1;
  bool unscaled = false;
  FIELDS(Animator, clips, speed, unscaled)

  // Plays a state from a part of its length, 0 to 1, and shows its pose at once. An unknown state is logged and changes
  // nothing.
  void Play(std::string_view state, float from = 0);
  // The same from its start, blending over from the present pose during a part of its length.
  void CrossFade(std::string_view state, float part);
  bool Has(std::string_view state) const { return clips && clips->Find(state); }
  // The clip's seconds; 1 when it is missing.
  float Length(std::string_view clip) const;
  const std::string& Current() const;  // the state that plays or has played last
  float Progress() const;              // of the current state: 1 when it has played once, more when it loops
  void Advance(float seconds);         // by hand
  Event<const std::string&> onEvent;   // a clip's own marks, by name

 protected:
  void OnEnable() override;  // begins with the first clip of the library again

 private:
  bool Animate(double delta, double unscaledDelta) override;
  float ClipTime() const;
  void ShowPose() const;
  void TellMarks(double until);

  std::shared_ptr<AnimationClips> playing_;  // keeps the clip
  const AnimationClip* clip_ = nullptr;
  ClipPose pose_;
  double time_ = 0;  // since the state began, over all its loops, which may be those of days
  float fadeSeconds_ = 0;
  std::size_t nextMark_ = 0;  // counted on over all loops
};

}  // namespace engine
