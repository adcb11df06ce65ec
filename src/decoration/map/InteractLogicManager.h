#pragma once
// Some things on the map answer a purchase elsewhere: a gate swings open, a wheel begins to turn. InteractLogicManager
// plays them, and the save keeps the state that each has come to.

#include "engine/animation/Animator.h"
#include "framework/Singleton.h"

class InteractLogicManager : public Singleton<InteractLogicManager> {
 public:
  void LoadElement(const Node& map);  // the table names them by their paths below it
  void Interact(int id);

 private:
  std::map<int, Ref<Animator>> elements_;
};
