#pragma once
// The three bars of small buttons around the home screen. Each hangs on its group in the window's template.

#include "engine/ui/Controls.h"
#include "ui/Entries.h"
#include "ui/View.h"

class SuperMainController : public View {
 public:
  virtual void Show() = 0;  // as things are now
};

// Keeps the entries of the left or the right side in their order, and makes them smaller when they are too many.
class MainAux_SideController : public SuperMainController {
 public:
  EntryPlace place = EntryPlace::HomeLeft;
  FIELDS(MainAux_SideController, place)

  void Show() override;

 private:
  Part<Node> content{this, "Content"};

  void PrivateAwake() override;
  void LateUpdate() override;
  void RefreshUI();
};

// The settings, and the mail behind a fold. Unread mail shows itself.
class MainAux_TopController : public SuperMainController {
 public:
  void Show() override;

 private:
  Part<Button> settings{this, "ButtonSet"};
  Part<Node> settingsPoint{this, "ButtonSet/RedPoint"};
  Part<Button> mail{this, "ButtonMail"};
  Part<Node> mailPoint{this, "ButtonMail/RedPoint"};
  Part<Button> fold{this, "ButtonOpen"};
  Part<Node> foldOpens{this, "ButtonOpen/Open"};
  Part<Node> foldCloses{this, "ButtonOpen/Close"};
  Part<Node> foldPoint{this, "ButtonOpen/RedPoint"};

  void PrivateAwake() override;
  void OnButtonOpen();

  bool isShowMore_ = false;
};
