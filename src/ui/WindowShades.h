#pragma once
// WindowShades keeps the dark area behind windows at one depth, however many of them are open. Every window keeps its
// own shade, a child "Shade" or "UIMask", which takes the taps beside it; but each is only drawn as far as those above
// it leave light. Between two windows a spare shade holds the darkness for a moment. The reward popup brings no panel,
// so the windows below it fade out while it is seen.

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

class UIWindow;

class WindowShades : public Component {
 protected:
  void Awake() override;
  void LateUpdate() override;

 private:
  struct ShadedWindow {
    UIWindow* window;
    Image* shade;
    Ref<CanvasGroup> ownVeil;  // fades the window under the reward popup
  };

  void FindWindows();
  void FollowDepth(float shown);

  std::vector<ShadedWindow> windows_;  // as long as the tree stays as it was
  std::uint64_t version_ = 0;          // of the tree
  Ref<Canvas> canvas_;
  Ref<Image> spare_;
  float fullAlpha_ = 0;  // of the palette's shade
  float depth_ = 0;      // how dark it is behind all windows, 0 to 1
  float held_ = 0;       // seconds for which no window has asked for that depth
  float lastShown_ = 0;  // the alpha of the clearest window in the frame before
};
