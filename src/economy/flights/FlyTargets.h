#pragma once
// FlyTargets are the places on the screen where rewards are kept. The screens and features that own them fill them in.
//   FlyTargets::Instance().Add(ResourceId::Hammer, ResourceId::Hammer, [] { return TreasureHuntEntry(); });

#include "framework/Hook.h"

class FlyTargets : public Singleton<FlyTargets> {
 public:
  using Place = Callback<Ref<Node>()>;

  Hook<Ref<Node>()> rewardBox;         // of the board, while the board is on the screen
  Hook<Ref<Node>()> play;              // the home screen's way to the board
  Hook<Ref<Node>()> homeFlyPoint;      // where rewards appear that come from nowhere in particular
  Hook<Vec2(int index)> liftFromCell;  // how far an item rises when it leaves a cell of the board, in the world

  // A place of their own for some ids. One that is missing or hidden is passed over.
  void Add(int firstId, int lastId, Place place);

  // The place that a feature has added for the id, else its icon on the currency bar, else none.
  Ref<Node> OwnPlaceOf(int id) const;
  // That place, else the reward box, else the Play button. None without any of them.
  Ref<Node> Of(int id) const;

 private:
  struct Added {
    int firstId, lastId;
    Place place;
  };
  std::vector<Added> added_;
};
