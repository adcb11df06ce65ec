#pragma once
// Two signs over the map: the one that fetches an area's files, and the arrow of a long press.

#include "decoration/world/NodeBubbles.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

class DecoArea;

class UIAreaLoadingComponent : public FollowTargetBase {
 public:
  static void Refresh(DecoArea& area);  // the area has one for as long as it lacks files
  static void Remove(int areaId);

 private:
  Part<Button> download_{this, "DownloadButton"};
  Part<Slider> slider_{this, "ProgressSlider"};
  Part<Text> percent_{this, "ProgressSlider/ProgressText"};

  void PrivateAwake() override;
  void OnDownloadClicked();
  Task<> DownloadAreaRes();
  void ShowDownloadButton(bool show);
  void ShowProgress(float part);

  int areaId_ = 0;
};

// Fills up at the finger, and goes when it is full.
class LongPressArrowComponent : public View {
 public:
  static void Show(Vec2 screen);
  static void Hide();

 private:
  Part<Image> arrow_{this, "Arrow"};
};
