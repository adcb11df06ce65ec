#pragma once
// FlyGameObjectManager makes things fly across the screen, from where they were earned to where they are kept.
//   wallet.AddRes(ResourceId::Coin, 25, reason);
//   FlyGameObjectManager::Instance().FlyCurrency(ResourceId::Coin, 25, card->Position());
// Flights only show what has happened: none changes the wallet. Places are those of the world, above all windows.
// `landed` runs exactly once, also when a picture or a target is missing.

#include "economy/flights/FlyTargets.h"
#include "engine/animation/Ease.h"
#include "framework/ResData.h"

class CommonRewardItem;

// The picture of an item or a resource, straight to its target.
struct Flight {
  double seconds = 0.8, delay = 0;  // it is seen while it waits
  float fromScale = 1, toScale = 1;
  bool trail = false, glow = false;
  Ease ease = Ease::InCubic;
};

// Several icons of an amount, one after the other.
struct CurrencyFlight {
  double seconds = 0.8, apart = 0.15;
  int icons = 10;  // at most
  bool showNum = true, trail = true;
};

// A copy of a node that grows and then swings to its target.
struct CurveFlight {
  double seconds = 0.8, delay = 0;
  float scale = 0.8f;
  bool trail = true;
  Vec2 swing{0.3f, -0.3f};           // from its start, which is scattered a little
  std::optional<Vec2> through = {};  // instead of both: a place that it passes
  double growSeconds = 0.3;
};

// A copy of a node that rises in a line, swings to its target and rests there.
struct LiftFlight {
  double seconds = 0.8, delay = 0, liftSeconds = 0.5;
  float scale = 1;
  bool trail = true;
  Vec2 lift{0, 0.5f};
};

class FlyGameObjectManager : public Manager<FlyGameObjectManager> {
 public:
  using Landed = Callback<void()>;
  static constexpr int kMostIcons = 10;  // of one amount, however large

  // --- Amounts, to where they are kept ---

  // A resource to its bar, which counts up from the first landing on, or an item to the reward box.
  void FlyCurrency(int id, int count, Vec3 from, Landed landed = {}) {
    FlyCurrency(id, count, from, CurrencyFlight(), landed);
  }
  void FlyCurrency(int id, int count, Vec3 from, const CurrencyFlight& how, Landed landed = {});
  // One picture of an item to the reward box or the Play button, which then shows it.
  void FlyToRewardBox(int id, Vec3 from, const Flight& how, Landed landed = {});

  // --- Batches: touches rest until they have landed. A return to the login ends them without a call. ---

  // Rewards that are not on the screen yet: the main resources one after the other, then the rest.
  // `beforeRest` comes a moment before the rest sets out, if there is any.
  void FlyObject(const std::vector<ResData>& rewards, Landed landed = {}, Callback<void()> beforeRest = {});
  // What the cells of a window show, all at once. The cells are hidden.
  void FlyObject(const std::vector<Ref<CommonRewardItem>>& cells, Landed landed = {});

  // --- Places ---

  Ref<Node> GetItemFlyTarget(int id) const { return FlyTargets::Instance().Of(id); }
  Vec3 GetResourcePosition(int id) const;  // of that target; the origin without one
  // The resource that an item of diamonds, energy, coins or experience is worth; anything else stays what it is.
  static ResData MergeToResource(const ResData& reward);

  // --- Single flights ---

  void FlyObject(int id, Vec3 from, Vec3 to, const Flight& how, Landed landed = {});
  void FlyObject(int id, Vec3 from, Ref<Node> to, const Flight& how, Landed landed = {});
  void FlyObject(Ref<Node> original, Vec3 from, Vec3 to, const CurveFlight& how, Landed landed = {});
  void FlyIcon(int id, Vec3 from, Vec3 to, const CurveFlight& how, Landed landed = {});  // the same without an original
  void FlyObjectUpStraight(Ref<Node> original, Vec3 from, Vec3 to, const LiftFlight& how, Landed landed = {});
  // An item rises from its cell of the board, grows on the way and shrinks into its target.
  void FlyFromCell(int index, int id, Vec3 from, Ref<Node> to, double seconds, Landed landed = {});
  // An item hops out of a button and lands in a cell, at the scale of that board.
  void DropObject(int id, Vec3 from, Vec3 to, float scale, Landed landed = {});
  // A quick burst of up to ten icons; `landed` comes with the first.
  void PerformFly(int id, int count, Vec3 from, Vec3 to, Landed landed = {});

  // --- Effects ---

  static Node* EffectRoot();
  // A shown object of a pool, at its parent's origin; none without such a pool.
  static Ref<Node> SpawnGameObject(Node* parent, std::string_view pool);
  Ref<Node> PlayEffect(std::string_view pool, Vec3 at, double seconds);
  // Stars and a tone where something lands. The tone climbs with the number of the landing.
  void PlayHintStarsEffect(Vec3 at, int landing = 0);
  Ref<Node> PlayNumEffect(Vec3 at, const ResData& amount);  // floats up and fades
};
