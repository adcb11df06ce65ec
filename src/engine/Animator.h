#pragma once
// Animator plays the named states of a node: clips with curves over its own and its children's placement and looks.
//   animator->Play("appear");
//   co_await Seconds(animator->Length("appear"));
// Clips are content: a template names a clip library or brings its own.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Assets.h"
#include "engine/Component.h"

namespace engine {

class Animator : public Component {
 public:
  std::shared_ptr<AnimationClips> clips;
  float speed = 1;
  bool unscaled = false;
  FIELDS(Animator, clips, speed, unscaled)

  // Plays a state from a part of its length, 0 to 1. An unknown state is logged and changes nothing.
  void Play(std::string_view state, float from = 0);
  bool Has(std::string_view state) const;
  // The clip's seconds; 1 when it is missing.
  float Length(std::string_view clip) const;
  std::string Current() const;      // the state that plays or has played last
  float Progress() const;           // of the current state: 1 when it has played once
  void Advance(float seconds);      // by hand; 0 shows the pose at once
  Event<const std::string&> onEvent;  // a clip's own marks, by name

 protected:
  void OnEnable() override;  // begins with the first clip of the library again
  void OnDisable() override;

 private:
  friend class Animators;
  struct Playing;
  std::shared_ptr<Playing> playing_;
};

}  // namespace engine
