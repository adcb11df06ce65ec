#pragma once
// DecoItemGraphic is one design of a building point in the scene.

#include "decoration/DecoGraphic.h"

class DecoItem;

class DecoItemGraphic : public DecoGraphic {
 public:
  explicit DecoItemGraphic(DecoItem& item) : item_(item) {}

  void Show(bool) { SetActive(true); }
  Task<> Hide(bool) { co_return SetActive(false); }
  Task<> PlayShowAnimation() { co_return SetActive(true); }
  void PlayAnimation(std::string_view) {}
  void ShowSelectStatus(bool) {}
  void MarkGray(bool, bool) {}
  DecoItemTouchResult TouchTest(Vec2) const { return {}; }

 protected:
  std::string TemplatePath() const override;

 private:
  DecoItem& item_;
};
