#pragma once
// The window of a tutorial's step: darkness with the target in the light, a hand that shows the deed, and a line of
// Wren's. It opens with the step and the parameter of its target, and is kept from one step to the next.

#include "app/localisation/LocalizeText.h"
#include "engine/animation/Skeleton.h"
#include "ui/UIWindow.h"
#include "ui/guide/TutorialMask.h"

class UIGuidePortraitController : public UIWindowController, public PointerListener {
 public:
  bool OnBack() override { return true; }  // the back key leads out of no step
  bool OnPointer(PointerEvent& event) override;

 protected:
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void OnCloseWindow(bool destroy) override;
  void UpdateCanvasSortOrder() override;
  void LateUpdate() override;

 private:
  // A layer that stands above the darkness, and how its canvas was before, if it had one.
  struct Lifted {
    Ref<Canvas> canvas;
    bool isAdded = false, hadOwnOrder = false, tookTouches = true;
    int order = 0;
  };

  void Lift(const std::vector<Ref<Node>>& layers);
  void PutDown();
  void ShowTip();
  void Insist();
  void PlaceTip();
  float HandAngle() const;
  void MoveHand();
  Task<> OfferSkip();
  bool IsDrag() const { return target_ && moveTo_.size() == 1; }

  Part<TutorialMask> mask{this, ""};
  Part<Node> npcTip{this, "UIGuideNPC"};
  Part<LocalizeTextMeshProUGUI> npcText{this, "UIGuideNPC/BgImage/Text"};
  Part<Node> goOn{this, "UIGuideNPC/BgImage/GoOn"};
  Part<Skeleton> portrait{this, "UIGuideNPC/BgImage/NPCAvater/PortraitSpine"};
  Part<Node> smallTip{this, "UI_Guide"};
  Part<LocalizeTextMeshProUGUI> smallText{this, "UI_Guide/Text"};
  Part<Button> skip{this, "SkipButton"};
  Part<Node> arrow{this, "Arrow"};
  Part<Node> draggingHand{this, "Arrow/hand"};
  Part<Node> tappingHand{this, "Arrow/vfx_guide"};

  const Global::Guide* step_ = nullptr;
  Ref<Node> target_;
  std::vector<Ref<Node>> moveTo_;
  std::vector<Lifted> lifted_;
  double openedAt_ = 0;
};
