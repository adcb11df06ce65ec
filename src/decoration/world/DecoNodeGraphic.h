#pragma once
// DecoNodeGraphic is a building point's place on the map. It shows one item at a time, the installed one or one that
// the player tries, and lets go of all others: a design is in memory only while it is seen.

#include "decoration/world/DecoGraphic.h"

class DecoItem;
class DecoNode;

enum class DecoNodeAction { OpenDoor = 1 };

class DecoNodeGraphic : public DecoGraphic {
 public:
  explicit DecoNodeGraphic(DecoNode& host) : host_(host) {}

  // Each is the item's, else the point's, else the next best place; none while the point isn't loaded.
  Node* IconTipTransform() const;    // where its bubble stands
  Node* CameraTipTransform() const;  // what the camera looks at

  void Show(bool playNormalAnim);
  void ShowCurrentItem();  // at once, after the model has changed it

  // The model has changed the item already: the old one is cleared away and the new one grows.
  Task<> BuildFirstItem(DecoItem* before);
  Task<> ReplaceItem(bool playShowAnim);

  // --- Trying a design ---
  bool IsPreview() const { return preview_ != nullptr; }
  void PreviewItem(int itemId, bool showSelectEffect);
  Task<> PreviewItem(int itemId, bool playShowAnim, bool playHideAnim);
  void EndPreview(bool playAnim);

  // --- Points that hide or wait for others ---
  void SetNodeDependsActive(bool active);
  void ViewDependenceTest();
  void HideNodeNeeded(bool isPreview);

  // --- Touch ---
  DecoItemTouchResult TouchTest(Vec2 screen) const;
  void OnTap();
  void PlayAction(DecoNodeAction action);

 protected:
  void OnLoad() override { node_ = parent_; }
  void OnUnload() override;

 private:
  Node* Anchor(std::string_view name) const;
  void ShowOnly(DecoItem* item, bool playNormalAnim);
  // `leaving` may be none: then whatever stands there is gone at once.
  Task<> Change(DecoItem* leaving, DecoItem* coming, bool playShowAnim, bool isFirst = false);

  DecoNode& host_;
  DecoItem* preview_ = nullptr;
};
