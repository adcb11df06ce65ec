#pragma once
// HandLevel runs one level, of either kind. It hangs on a node of its own, below which the level's template stands.

#include "config/tables/MiniGameTables.h"
#include "engine/io/Assets.h"

class HandLevel : public Component {
 public:
  virtual void Init(const MiniGame::AsmrLevelCfg& row) = 0;  // throws when the level can't be shown
  virtual void SetFinish() = 0;                              // the player skips it

 protected:
  // Throws when there is no such template.
  static Node* Create(std::string_view path, Node* parent) {
    const auto made = LoadAsset<NodeTemplate>(path);
    if (!made) throw std::runtime_error("there is no template " + std::string(path));
    return made->Create(parent);
  }
};
