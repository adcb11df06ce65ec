#pragma once
// The choice between two saves, when the server holds another one than this device: the player sees both, picks one and
// confirms it. Neither window closes without an answer.
//   UIManager::Instance().OpenWindow(UINameConst::UIPopupChooseProgress, {serverProfile});

#include "sdk/save/ProfileServer.h"
#include "ui/UIWindow.h"

// What tells one save from another. What a save lacks, or what can't be read, is 0.
struct ChooseProgressData {
  explicit ChooseProgressData(std::string_view json);
  int Level = 0, DiamondNum = 0;
  std::int64_t Time = 0;  // of its last change
};

// Shows the two saves of the ServerProfile that it is opened with.
class ProgressWindow : public UIWindow {
 protected:
  Part<Node> server{this, "ChooseProgress/Progress1"};
  Part<Node> device{this, "ChooseProgress/Progress2"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  bool OnBack() override { return true; }
  virtual void Pick(bool isServer) = 0;
  void GiveWayTo(std::string_view window, bool isServer);

  ServerProfile profile_;
};

class UIPopupChooseProgressController : public ProgressWindow {
  void Pick(bool isServer) override;
};

// Its second argument: the server's save was picked.
class UIPopupConfirmProgressController : public ProgressWindow {
  Part<Button> close{this, "ChooseProgress/BgPopupBoandBig/ButtonClose"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Pick(bool isServer) override;
};
