#pragma once
// The chat with support. After the first message of an opening it offers prepared questions, which it answers itself.
// Where there is no server to write to, it begins with them.
// Opened with false, it doesn't lead back to the settings.

#include "daily/support/ContactUsModel.h"
#include "daily/support/LinkImageText.h"
#include "engine/ui/Scroll.h"
#include "ui/Cells.h"
#include "ui/UIWindow.h"

// What the player has said.
class ContactUsMyCellController : public View {
 public:
  void Show(const SupportMessage& message);

 private:
  Part<Text> text{this, "Image/Image/Text"}, time{this, "Image/Image/Time"};
  Part<Image> head{this, "HeadImage"}, frame{this, "HeadImage/PersonImage"};
};

class ContactUsFaqCellController : public View {
 public:
  void Show(int faqId);

 private:
  Part<Button> button{this, ""};
  Part<Text> text{this, "Text"};
};

// What support has said, and the questions that follow from it.
class ContactUsOtherCellController : public View {
 public:
  void Show(const SupportMessage& message);
  void AddQuestions(int faqId);

 private:
  Part<LinkImageText> text{this, "Image/Image/Text"};
  Part<Text> time{this, "Image/Image/Time"};
  Cells<ContactUsFaqCellController> questions{this, "Image/Question"};
};

class UIPopupContactUsController : public UIWindowController {
 public:
  // Rows of the FAQ: what answers the first message, and what stands there when nobody can be written to.
  static constexpr int kGreeting = 0, kGreetingAlone = 100;

  void AddMessage(const SupportMessage& message);
  void AddAnswer(int faqId);
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/Title/ButtonClose"}, send{this, "Root/Button/UpgradeButton"};
  Part<ScrollArea> talk{this, "Root/MidImage/CoinsEnough/Scroll View"};
  Part<Node> talkBox{this, "Root/MidImage"}, invitation{this, "Root/MidImage/Invitation"};
  Part<InputField> input{this, "Root/Button/InputField"}, email{this, "InputField"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void LateUpdate() override;
  void OfferQuestionsAlone();
  void Close();
  void Send();
  void OnSent(const SupportMessage& message);
  void OnQuestion(int faqId);
  template <class Cell> Cell& AddCell(std::string_view path);

  bool isCloseWithOpenSet_ = true;
  bool hasSent_ = false;
  bool hasNewCells_ = false;
};
