#pragma once
// Flyer is what flies: a pooled picture or a copy of a node, above all windows. It goes back, with its trail and glow,
// when the Flyer ends. For the flights' own use.
//   Flyer coin(ObjectPoolName::ResourceItem, id, from);
//   const auto motion = MoveToWorld(coin.Get(), to, 1);
//   std::move(coin).Launch(motion, landed);

#include "engine/animation/Tween.h"

class Flyer {
 public:
  Flyer(std::string_view pool, int id, Vec3 at);  // with the picture of a resource or an item
  Flyer(const Ref<Node>& original, Vec3 at);
  Flyer(Flyer&& other) noexcept;
  ~Flyer();

  explicit operator bool() const { return static_cast<bool>(node_); }  // false without pool or original
  Node* Get() const { return &*node_; }
  Node* operator->() const { return Get(); }

  void AddTrail();
  void AddGlow();

  // Lets it go when the motion has ended, however that ends, and then calls.
  void Launch(Tween motion, Callback<void()> landed) &&;

 private:
  Ref<Node> node_, trail_, glow_;
  std::string_view pool_;  // empty for a copy
};

// A curve from a place through another one, which it leaves in the direction of the target.
std::vector<Vec3> CurveThrough(Vec3 from, Vec3 control, Vec3 to);
