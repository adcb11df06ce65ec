#pragma once
// DecoArea is a region of the map, such as the cottage's garden. It lies under fog until the area before it is
// finished.

#include "decoration/DecoStage.h"

struct StorageArea;

class DecoAreaGraphic : public DecoGraphic {
 public:
  explicit DecoAreaGraphic(DecoArea& area) : area_(area) {}

  // "CameraIn", "CameraOut", "CameraPreview" or "LoadingTip", which also stands in for the others.
  Node* Anchor(std::string_view name) const;
  void Show(bool fromLogin);
  void RefreshMask(bool anim);  // after its state or its files have changed
  bool IsResReady() const { return resReady_; }
  bool IsGray() const;

  bool TouchTest(Vec2 screen) const;
  DecoNode* NodeTouchTest(Vec2 screen) const;  // the frontmost unlocked point there

 protected:
  std::string TemplatePath() const override;
  void OnLoad() override;
  void OnUnload() override;

 private:
  DecoArea& area_;
  bool resReady_ = false;
};

class DecoArea : public DecoGraphicHost<DecoAreaGraphic> {
 public:
  enum Status { Lock, Unlocked, MaskRemove, Complete };

  DecoArea(const Decoration::Areas& config, std::shared_ptr<StorageArea> storage, DecoWorld& world);

  int Id() const { return config_.Id; }
  const Decoration::Areas& Config() const { return config_; }
  DecoWorld& World() const { return world_; }
  const std::vector<std::unique_ptr<DecoStage>>& StageList() const { return stages_; }
  const std::vector<DecoNode*>& Points() const { return nodes_; }  // stage by stage
  DecoNode* FirstNode() const { return nodes_.empty() ? nullptr : nodes_.front(); }
  DecoArea* NextArea() const;

  Status GetStatus() const;
  bool IsUnlock() const { return GetStatus() != Lock; }
  bool IsFinish() const { return GetStatus() == Complete; }
  bool HaveOwnedNode() const;
  // Of the points that it needs to be finished.
  struct Progress {
    int owned = 0, total = 0;
    float Rate() const { return total > 0 ? static_cast<float>(owned) / static_cast<float>(total) : 0; }
  };
  Progress GetProgress() const;

  void Unlock();
  void RemoveMask();  // the player has seen it open
  bool TryFinish();

 private:
  const Decoration::Areas& config_;
  std::shared_ptr<StorageArea> storage_;
  DecoWorld& world_;
  std::vector<std::unique_ptr<DecoStage>> stages_;
  std::vector<DecoNode*> nodes_;
};
