#pragma once
// DecoItem is one look of a building point: one of its designs, or what stands there before.

#include "decoration/DecorationTables.h"
#include "decoration/world/DecoGraphic.h"

class DecoItemGraphic;
class DecoNode;
struct StorageItem;

class DecoItem : public DecoGraphicHost<DecoItemGraphic> {
 public:
  enum Status { Locked, Unlocked, Owned };

  DecoItem(const Decoration::Item& config, std::shared_ptr<StorageItem> storage, DecoNode& node, bool isDefault);
  ~DecoItem() override;

  int Id() const { return config_.Id; }
  const Decoration::Item& Config() const { return config_; }
  DecoNode& OwnerNode() const { return node_; }
  bool IsDefault() const { return isDefault_; }

  // Only what a live event gives has to be owned before it can be chosen.
  bool IsActivityItem() const { return config_.Source == 1; }
  bool CanChoose() const { return !isDefault_ && (config_.Source == 0 || IsOwned()); }
  bool IsOwned() const;
  void Buy();
  void Lock();

 private:
  const Decoration::Item& config_;
  std::shared_ptr<StorageItem> storage_;
  DecoNode& node_;
  bool isDefault_;
};
