/*
 * Carries a question from the caller to the box in one PopupInfo, which the box keeps until a
 * button is pressed. The text keys that callers can share stand beside it, and UIInterface is the
 * way in that defers the opening.
 */
#pragma once
// The message box is the simplest question: a text and up to three buttons.
//   UIInterface::Instance().ShowMsgBox({.content = text, .txtOk = ok, .onButtonOk = {this, &Account::SignOut}});

#include "framework/Singleton.h"
#include "ui/UIWindow.h"

class UIPopupMsgBoxController : public UIWindowController {
 public:
  // Texts come localised. `title` and the pictures are not shown.
  struct PopupInfo {
    // Callers name these members in designated initialisers, which must follow the order of
    // declaration, so moving a member breaks calls that name it together with others.
    std::string title, content, txtOk, txtCancel;
    bool showCancel = false;
    // By default the box has OK and the close button. With showClose and showCancel both false, OK
    // is the only button left.
    bool showClose = true;
    // When false, OnBack reports the key as handled without passing it to UIWindow, so the box
    // stays.
    bool canBackClose = true;
    // The close button runs onButtonCancel too, even when the cancel button is hidden. The back
    // key doesn't go through Answer.
    Callback<void()> onButtonOk, onButtonCancel;
    std::string atlasName, imgName, imgPath, txtCount;
  };

  // Opens the box at once and copies the info, so the caller's object may go afterwards.
  static void Popup(const PopupInfo& info);

  // Keys, not texts. Their spelling doesn't always follow the constant's name:
  // COMMON_BUTTON_CONTINUE is "UI_button_continue", but COMMON_BUTTON_RETRY is "UI_BUTTON_Retry".
  // Use the constant instead of building a key from its name.
  static constexpr std::string_view COMMON_TITLE_MSG = "&key.UI_POPUP_MESSAGE_Title";
  static constexpr std::string_view COMMON_TITLE_FAILED = "&key.UI_POPUP_FAILED_Title";
  static constexpr std::string_view COMMON_BUTTON_CONTINUE = "&key.UI_button_continue";
  static constexpr std::string_view COMMON_BUTTON_RETRY = "&key.UI_BUTTON_Retry";
  static constexpr std::string_view COMMON_BUTTON_CANCEL = "&key.UI_button_cancel";
  static constexpr std::string_view COMMON_BUTTON_OK = "&key.UI_button_ok";
  static constexpr std::string_view Game_Name = "&key.Game_Name";
  static constexpr std::string_view UI_NTWORKXNET_Title = "&key.UI_NTWORKXNET_Title";
  static constexpr std::string_view UI_NTWORKXNET_Content = "&key.UI_NTWORKXNET_Content";
  static constexpr std::string_view UI_NTWORKOVERTIME_Content = "&key.UI_NTWORKOVERTIME_Content";
  static constexpr std::string_view UI_POPUP_RATEUS_Title = "&key.UI_POPUP_RATEUS_Title";
  static constexpr std::string_view UI_POPUP_RATEUS_Content = "&key.UI_POPUP_RATEUS_Content";
  static constexpr std::string_view UI_POPUP_RATEUS_BUTTON_Rating = "&key.UI_POPUP_RATEUS_BUTTON_Rating";
  static constexpr std::string_view UI_POPUP_RATEUS_BUTTON_Later = "&key.UI_POPUP_RATEUS_BUTTON_Later";
  static constexpr std::string_view UI_POPUP_RATEUS_BUTTON_NoRating = "&key.UI_POPUP_RATEUS_BUTTON_NoRating";
  static constexpr std::string_view UI_POPUP_EXIT_Title = "&key.UI_POPUP_EXIT_Title";
  static constexpr std::string_view UI_POPUP_EXIT_Content = "&key.UI_POPUP_EXIT_Content";
  static constexpr std::string_view UI_POPUP_EXIT_BUTTON_Exit = "&key.UI_POPUP_EXIT_BUTTON_Exit";
  static constexpr std::string_view UI_POPUP_SAVE_Content = "&key.UI_POPUP_SAVE_Content";
  static constexpr std::string_view UI_HOME_LACKCOINS_Title = "&key.UI_HOME_LACKCOINS_Title";
  static constexpr std::string_view UI_HOME_LACKCOINS_Content = "&key.UI_HOME_LACKCOINS_Content";
  static constexpr std::string_view UI_HOME_LACKCOINS_BUTTON_StartColoring =
      "&key.UI_HOME_LACKCOINS_BUTTON_StartColoring";
  static constexpr std::string_view UI_POPUP_FB_FAILED_Content = "&key.UI_POPUP_FB_FAILED_Content";
  static constexpr std::string_view UI_POPUP_RESERROR_Content = "&key.UI_POPUP_RESERROR_Content";
  static constexpr std::string_view UI_NEEDUPDATE_Msg = "&key.UI_NEEDUPDATE_Msg";
  static constexpr std::string_view UI_MULTIDEVICE_LOGIN_Msg = "&key.UI_MULTIDEVICE_LOGIN_Msg";
  // A prefix, not a whole key: with 3 appended it becomes "&key.Noti_Text_3". Make a std::string
  // of the view before appending.
  static constexpr std::string_view Noti_Text_ = "&key.Noti_Text_";                        // a number follows
  static constexpr std::string_view UI_POPUP_SERVERERROR_ = "&key.UI_POPUP_SERVERERROR_";  // here too
  static constexpr std::string_view UI_POPUP_BUY_Fail_Content = "&key.UI_POPUP_BUY_Fail_Content";
  static constexpr std::string_view UI_NODE_LOCKED_TITLE = "&key.UI_NODE_LOCKED_TITLE";
  static constexpr std::string_view UI_NODE_LOCKED_CONTENT = "&key.UI_node_locked_content";
  // From here on some names differ from their keys in more than case: this one stands for
  // "UI_home_pending_tips", and UI_SETTING_USER_ID for "UI_SETTING_LABEL_Pid".
  static constexpr std::string_view UI_ITEM_PENDING_TIP = "&key.UI_home_pending_tips";
  static constexpr std::string_view UI_LOGOUT_POPUP_FAILED_Content = "&key.UI_LOGOUT_POPUP_FAILED_Content";
  static constexpr std::string_view UI_SETTING_USER_ID = "&key.UI_SETTING_LABEL_Pid";
  static constexpr std::string_view UI_POPUP_NOADS_Title = "&key.UI_POPUP_NOADS_Title";
  static constexpr std::string_view UI_POPUP_NOADS_Content = "&key.UI_POPUP_NOADS_Content";
  static constexpr std::string_view UI_POPUP_ALL_LEVELS_COMPLETED_Title = "&key.UI_POPUP_ALLLEVELSCOMPLETED_Title";
  static constexpr std::string_view UI_POPUP_ALLLEVELSCOMPLETED_Content = "&key.UI_POPUP_ALLLEVELSCOMPLETED_Content";

 private:
  // The paths must match the window's node tree letter by letter, "BgPopupBoand" included.
  // PrivateAwake repeats those of the buttons, so change both together.
  Part<Text> content_{this, "GeneralPopupContent/Text"};
  Part<Text> okText_{this, "GeneralPopupContent/ButtonGroup/ButtonOK/Text"};
  Part<Text> cancelText_{this, "GeneralPopupContent/ButtonGroup/ButtonCancel/Text"};
  // The whole button node, so that hiding it hides its label as well.
  Part<Node> cancel_{this, "GeneralPopupContent/ButtonGroup/ButtonCancel"};
  Part<Node> close_{this, "GeneralPopupContent/BgPopupBoand/ButtonClose"};

  void PrivateAwake() override;
  bool OnBack() override;
  // Takes a pointer to the member, not the callback itself: the buttons are bound once, and the
  // press reads whatever info_ holds by then.
  void Answer(Callback<void()> PopupInfo::*callback);

  // The box's own copy. It is empty until Popup has filled it.
  PopupInfo info_;
};

class UIInterface : public Singleton<UIInterface> {
 public:
  // The box comes one frame later, after whatever the caller does now.
  void ShowMsgBox(UIPopupMsgBoxController::PopupInfo info);
};
