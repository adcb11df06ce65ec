#pragma once
// The window of a dialogue: a growing column of lines and pictures. The next one comes with a tap, or by itself. It
// opens with the first step of the story.

#include "app/localisation/LocalizeText.h"
#include "config/tables/StoryTables.h"
#include "engine/ui/Scroll.h"
#include "ui/UIWindow.h"

// One line, with the face and the name of who says it.
class UIStoryDialogItem : public View {
 public:
  void Init(const Global::Story& step, const Global::Roles& role);
  void Listen();  // somebody else speaks now

 private:
  void ShowPortrait(const Global::Roles& role);

  Part<LocalizeTextMeshProUGUI> name{this, "HeadImage/Mask/TitleText"};
  Part<LocalizeTextMeshProUGUI> line{this, "Image/decBg/DecText"};
  Part<Image> still{this, "HeadImage/Mask/PortraitSpine/NpcImage"};
  Part<Image> headBg{this, "HeadImage/Mask/headBg"};
  Part<Image> nameBg{this, "HeadImage/Mask/nameBg"};
  Part<Image> lineBg{this, "Image/decBg"};
};

class UIStoryController : public UIWindowController {
 public:
  static constexpr double AutoPlayDuration = 3;

  void ExitStory(Callback<void()> onGone);
  bool OnBack() override;  // skips

 protected:
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void LateUpdate() override;

 private:
  Task<> Tell(const Global::Story* step);
  void AddItem(const Global::Story& step, const Global::Roles& role);
  Task<> FadeInBackdrop(std::shared_ptr<Sprite> picture);
  void ScrollTo(const Node& item);
  void Next();
  void Continue();
  void Skip();
  Task<> Disappear(Callback<void()> onGone);

  Part<Button> anywhere{this, ""};
  Part<Button> skip{this, "Dialog/TopGroup/Play"};
  Part<Button> goOn{this, "Dialog/BottomGroup/ContinueButton"};
  Part<Node> tapHint{this, "Dialog/BottomGroup/TapHint"};
  Part<ScrollArea> scroll{this, "Dialog/MiddleGroup/Scroll View"};
  Part<Image> backdrop{this, "dynamicBg"};
  Part<Image> comingBackdrop{this, "dynamic"};

  const Global::Story* first_ = nullptr;
  const Global::Story* step_ = nullptr;  // none once the window is going
  Ref<UIStoryDialogItem> speaker_;
  float height_ = 100;  // of the column
  Tween scrolling_;
};
