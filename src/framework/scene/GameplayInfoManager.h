#pragma once
// GameplayInfoManager knows what the nodes of the scene stand for in the game.

#include <map>

#include "framework/SubSystem.h"

struct GameplayInfo {
  enum GameInfoType { Unit, MatNode };
  int id = 0;
  GameInfoType type = Unit;
};

class GameplayInfoManager : public GlobalSystem<GameplayInfoManager> {
 public:
  // By the node's id; throws std::invalid_argument when it is registered already.
  void Register(int nodeId, GameplayInfo info) {
    if (!infos_.try_emplace(nodeId, info).second) throw std::invalid_argument("the node is registered already");
  }
  void UnRegister(int nodeId) { infos_.erase(nodeId); }

  // What the node or one of its nearest parents stands for; `depth` nodes are looked at.
  const GameplayInfo* QueryByTransform(Ref<Node> node, int depth) const {
    for (; node && depth > 0; node = node->Parent(), --depth)
      if (auto found = infos_.find(node->Id()); found != infos_.end()) return &found->second;
    return nullptr;
  }

 private:
  std::map<int, GameplayInfo> infos_;
};
