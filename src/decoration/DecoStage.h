#pragma once
// DecoStage is a group of an area's building points that opens together. When they are built, the next stage opens. It
// has nothing to show: its points stand in the area's template.

#include "decoration/DecoNode.h"

struct StorageStage;

class DecoStage {
 public:
  enum Status { Lock, Unlocked, Finished };

  DecoStage(const Decoration::Stages& config, std::shared_ptr<StorageStage> storage, DecoArea& area);

  int Id() const { return config_.Id; }
  DecoArea& Area() const { return area_; }
  const std::vector<std::unique_ptr<DecoNode>>& Points() const { return nodes_; }
  DecoNode* FindNode(int nodeId) const;

  bool Locked() const;
  bool IsFinish() const;
  void Unlock();
  bool TryFinish();
  void NodeDependenceTest();

 private:
  const Decoration::Stages& config_;
  std::shared_ptr<StorageStage> storage_;
  DecoArea& area_;
  std::vector<std::unique_ptr<DecoNode>> nodes_;
};
