#pragma once
// Particles throws a burst or a stream of sprites, each with a life of its own. It begins whenever it is shown.
// Lengths are units of the node's plane; pairs are the least and the most, between which chance decides.
//   <Particles sprite="Effects/Star" burst="20" life="0.5 1" speed="200 400" gravity="0 -600" grain="40 60"
//   shrink="0"/>

#include <vector>

#include "engine/animation/Animators.h"
#include "engine/ui/Graphic.h"

namespace engine {

class Particles : public Graphic, private Animated {
 public:
  std::shared_ptr<Sprite> sprite;
  int burst = 0;       // at the start
  float rate = 0;      // a second, for as long as it lasts
  float lasts = 0;     // seconds; 0 has no end
  Vec2 life{0.5f, 1};  // seconds
  Vec2 speed{100, 200};
  Vec2 direction{0, 360};  // degrees; 0 points right, 90 up
  Vec2 gravity;
  Vec2 area;                         // around the node's origin, in which they begin
  Vec2 grain{30, 30};                // their height
  float shrink = 1;                  // the part of it that is left at the end
  Vec2 turn;                         // degrees at the start
  Vec2 spin;                         // degrees a second
  float fadeIn = 0, fadeOut = 0.5f;  // parts of the life
  bool glow = false;                 // adds its light to what lies behind
  bool trails = false;               // what it has thrown stays behind when the node moves
  FIELDS_MORE(Particles, Graphic, sprite, burst, rate, lasts, life, speed, direction, gravity, area, grain, shrink,
              turn, spin, fadeIn, fadeOut, glow, trails)

  void Play();  // from the start, together with those on the nodes below
  void Stop();  // what flies comes to its end
  bool Playing() const { return playing_ || !grains_.empty(); }
  void Draw(Painter& painter) override;

 protected:
  void Awake() override { touchable = false; }
  void OnEnable() override { Begin(); }
  void OnDisable() override { grains_.clear(); }

 private:
  struct Grain {
    Vec2 place, way;
    float age, life, height, turn, spin;
  };
  bool Animate(double delta, double unscaledDelta) override;
  void Begin();
  void Throw(float age, Vec2 from = {});
  float Between(Vec2 range);

  std::vector<Grain> grains_;
  std::uint32_t chance_ = 0;  // of its own, so that looks never change what the game draws by lot
  Vec3 origin_;               // in the world, a frame ago
  bool playing_ = false;
  double time_ = 0, due_ = 0;
};

}  // namespace engine
