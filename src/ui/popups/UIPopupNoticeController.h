#pragma once
// The notice is the game's common message and question. CommonUtils::OpenCommonConfirmWindow opens one.
//   NoticeUIData data;
//   data.DescString = text;
//   data.OKCallback = {this, &Shop::BuyAgain};

#include "ui/UIWindow.h"

struct NoticeUIData {
  std::string TitleString;  // empty: the template's own title
  std::string DescString;
  Callback<void()> OKCallback;              // after the notice has closed, like CancelCallback
  std::optional<std::string> OKButtonText;  // none: "OK" in the player's language
  bool HasCancelButton = false;
  Callback<void()> CancelCallback;  // for the close button too
  std::optional<std::string> CancelButtonText;
  bool HasCloseButton = true;
  bool NoTweenClose = false;
  bool IsLockSystemBack = false;
  bool IsHighSortingOrder = false;
  bool IsHideMainGroup = true;
  int sortingOrder = 200;  // until the window manager orders the windows again; 0 leaves it alone
  std::shared_ptr<Sprite> OkButtonSprite, CancelButtonSprite;
};

class UIPopupNoticeController : public UIWindow {
 public:
  // For a question that must not get lost: it waits for the notice that is open, and comes back until it is answered.
  // True for OK. The callbacks of the data aren't used.
  static Task<bool> Ask(NoticeUIData data);

  void SetData(NoticeUIData data);
  const NoticeUIData& Data() const { return data_; }

 private:
  Part<Button> close_{this, "Root/BgPopupBoand/ButtonClose"};
  Part<Text> title_{this, "Root/BgPopupBoand/TextTitle"};
  Part<Text> text_{this, "Root/MiddleGroup/TextHint"};
  Part<Button> cancel_{this, "Root/ButtonGroup/ButtonReturn"};
  Part<Text> cancelText_{this, "Root/ButtonGroup/ButtonReturn/Text"};
  Part<Image> cancelImage_{this, "Root/ButtonGroup/ButtonReturn/UIBg"};
  Part<Button> ok_{this, "Root/ButtonGroup/ButtonNew"};
  Part<Text> okText_{this, "Root/ButtonGroup/ButtonNew/Text"};
  Part<Image> okImage_{this, "Root/ButtonGroup/ButtonNew/UIBg"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Answer(Callback<void()> callback);

  NoticeUIData data_;
};

// The same notice with another template.
class UIPopupNotice1Controller : public UIPopupNoticeController {};
