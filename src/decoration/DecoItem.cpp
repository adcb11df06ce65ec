/*
 * Builds an item's graphic, enters the item in the library's lookups and keeps its ownership as a
 * status in the shared save record.
 */
#include "decoration/DecoItem.h"

#include "decoration/DecoLibrary.h"
#include "decoration/DecoNode.h"
#include "decoration/map/DecoItemGraphic.h"
#include "sdk/storage/StorageDecoration.h"

DecoItem::DecoItem(const Decoration::Item& config, std::shared_ptr<StorageItem> storage, DecoNode& node, bool isDefault)
    : config_(config), storage_(std::move(storage)), node_(node), isDefault_(isDefault) {
  graphic_ = std::make_unique<DecoItemGraphic>(*this);
  auto& library = node.Library();
  library.ItemLib[Id()] = this;
  // Several items may have the same SourceParam, so each is appended to a list, in order of
  // construction.
  if (IsActivityItem() && !config.SourceParam.empty()) library.ActivityItemLib[config.SourceParam].push_back(this);
}

DecoItem::~DecoItem() = default;

bool DecoItem::IsOwned() const { return storage_->status == Owned; }
void DecoItem::Buy() { storage_->status = Owned; }
void DecoItem::Lock() { storage_->status = Locked; }
