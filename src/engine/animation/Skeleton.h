#pragma once
// Skeleton moves a figure that is put together from nodes: its bones are nodes, its parts the graphics on them, its
// animations the clips of a library. It works with images in a window as with sprites in the world.
//   <Node name="Dog"><Skeleton clips="Pets/Dog" animation="idle"/>
//     <Image name="Body" ...>
//       <Image name="Hat" ...><SkinPart skin="winter"/></Image>
//     </Image>
//   </Node>

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Animators.h"
#include "engine/animation/ClipPose.h"

namespace engine {

class Skeleton : public Component, private Animated {
 public:
  std::shared_ptr<AnimationClips> clips;
  std::string animation;  // that it begins with, and whether that loops
  bool loop = true;
  std::string skin;
  float speed = 1;          // 0 rests
  bool autoAdvance = true;  // else only Advance moves it
  FIELDS(Skeleton, clips, animation, loop, skin, speed, autoAdvance)

  // What plays. Its time goes on past the end.
  struct Entry {
    std::string name;
    bool loop = false;
    double time = 0;
    float start = 0, end = 0, speed = 1;  // the part of the clip from start to end plays
  };

  bool Has(std::string_view animation) const { return clips && clips->Find(animation); }
  float Length(std::string_view animation) const;  // 0 when it is missing
  // The pose shows at once. A missing animation is logged and lasts no time.
  Entry& Set(std::string_view animation, bool loop);
  void SetEmpty();  // back to how the figure was made
  Entry* Current() { return entry_ ? &*entry_ : nullptr; }
  void Advance(float seconds);

  bool HasSkin(std::string_view skin) const;
  void SetSkin(std::string_view skin);
  void SetSkin(std::string name, std::vector<std::string> parts);  // a new one, of several
  void ResetSlots();                                               // colours, fading, and the parts of the skin
  void ResetPose();                                                // places too

  Rect Bounds() const;      // of all that shows, on the figure's plane
  void FitInto(Vec2 size);  // by the node's scale

  Event<const std::string&> onEvent;  // the clip's marks
  Event<Entry&> onLoopEnd;            // at every end of a loop, and once at the end of what doesn't loop

 protected:
  void Awake() override;
  void OnEnable() override;

 private:
  struct Made {  // a node as it was made
    Ref<Node> node;
    Vec3 position, scale;
    Quat rotation;
    Node::Layout layout;
    bool active;
    float alpha;  // of its CanvasGroup, which a clip may add
    std::vector<std::pair<Ref<Component>, Color>> colors;
  };

  bool Animate(double delta, double unscaledDelta) override;
  void Remember(Node* node);
  void ShowPose();

  std::vector<Made> made_;
  std::map<std::string, std::vector<std::string>, std::less<>> mixed_;
  std::optional<Entry> entry_;
  std::shared_ptr<AnimationClips> playing_;  // keeps the clip
  const AnimationClip* clip_ = nullptr;
  ClipPose pose_;
  int run_ = 0;  // counts what was set
};

// SkinPart shows its node in one skin alone.
class SkinPart : public Component {
 public:
  std::string skin;
  FIELDS(SkinPart, skin)
};

}  // namespace engine
