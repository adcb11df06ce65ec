/*
 * Declares two popup windows and the cell that one of them repeats. Each Part names a node by its
 * path below the owning window or cell, so the layout and these strings have to change together.
 * The settings bind their controls in three groups and save the name through one method. The
 * avatar window shows its choices in a grid of cells and learns of a click through the callback it
 * hands to each cell.
 */
#pragma once
// The settings: who the player is, the switches for music, sound and vibration, and the ways to help, language and the
// small print. From there the player chooses an avatar.

#include "app/localisation/LocalizeText.h"
#include "config/tables/NumberTables.h"
#include "engine/ui/Groups.h"
#include "ui/Cells.h"
#include "ui/UIWindow.h"

class UIPopupSetController : public UIWindowController {
 public:
  static constexpr int MaxInputLength = 20;

 private:
  Part<Button> close{this, "Root/BGGroup/BG/TitleGroup/ButtonClose"};
  // The image, the frame and the red point below lie under this node, so renaming HeadGroup breaks
  // four paths at once.
  Part<Button> head{this, "Root/BGGroup/BG/PlayerGroup/HeadGroup"};
  Part<Image> headImage{this, "Root/BGGroup/BG/PlayerGroup/HeadGroup/Head"};
  Part<Image> headFrame{this, "Root/BGGroup/BG/PlayerGroup/HeadGroup/BG"};
  Part<Node> headPoint{this, "Root/BGGroup/BG/PlayerGroup/HeadGroup/RedPoint"};
  Part<InputField> userName{this, "Root/BGGroup/BG/PlayerGroup/Name"};
  Part<Button> editName{this, "Root/BGGroup/BG/PlayerGroup/Name/Button"};
  Part<LocalizeTextMeshProUGUI> playerId{this, "Root/BGGroup/BG/PlayerGroup/ID/Text"};
  Part<Button> copyId{this, "Root/BGGroup/BG/PlayerGroup/ID/Button"};
  Part<Button> music{this, "Root/BGGroup/BG/TopButtonGroup/MusicButton"};
  Part<Button> sound{this, "Root/BGGroup/BG/TopButtonGroup/SoundButton"};
  Part<Button> shake{this, "Root/BGGroup/BG/TopButtonGroup/ShakeButton"};
  // The parent of the contact, language and delete buttons, so the three can be treated as one
  // group. Privacy and terms hang under BottomGroup and aren't reached through it.
  Part<Node> ways{this, "Root/BGGroup/BG/MiddleButtonGroup"};
  Part<Button> contact{this, "Root/BGGroup/BG/MiddleButtonGroup/ChatButton"};
  Part<Button> language{this, "Root/BGGroup/BG/MiddleButtonGroup/LanguageButton"};
  Part<Button> deleteArchive{this, "Root/BGGroup/BG/MiddleButtonGroup/DeleteArchive"};
  Part<Button> privacy{this, "Root/BGGroup/BG/BottomGroup/BtnPrivacyPolicy"};
  Part<Button> terms{this, "Root/BGGroup/BG/BottomGroup/BtnTermsOfService"};
  Part<LocalizeTextMeshProUGUI> version{this, "Root/BGGroup/BG/BottomGroup/VersionsText"};

  void PrivateAwake() override;
  void BindPlayer();
  void BindSwitches();
  void BindWays();
  void OnCloseWindow(bool destroy) override;
  void OnPause(bool paused) override;
  void OnQuit() override { SaveName(); }

  void UpdateUI();
  void UpdateHeadIcon();
  void SaveName();
  void CopyId();

  // The initialiser runs once for each window object, not at each opening.
  bool isRenamed_ = false;
};

class UIPopupSetHeadCell : public View {
 public:
  // The callback takes no argument, so the caller has to bind the avatar's id into it. The cell
  // has no field for the avatar or the choice; a change of either needs another Show.
  void Show(const Global::Avatar& avatar, bool isChosen, Callback<void()> choose);

 private:
  Part<Button> button{this, ""};
  Part<Image> head{this, "Head"};
  Part<Image> frame{this, "BG"};
  Part<Node> choice{this, "Choice"};
  Part<Node> point{this, "RedPoint"};
};

// Only OK keeps the choice. However it closes, the settings return.
class UIPopupSetHeadController : public UIWindowController {
 public:
  void ClickUIMask() override;

 private:
  static constexpr float kFrameHeight = 250, kMostRowsHeight = 540;  // more rows scroll

  Part<Node> panel{this, "Root"};
  Part<GridGroup> grid{this, "Root/ScrollView/Viewport/Content"};
  Part<Button> close{this, "Root/CloseButton"};
  Part<Button> ok{this, "Root/OKButton"};
  // The item lies inside the grid's Content. Paths in the cell start at the item, hence "Head" and
  // not "Root/...".
  Cells<UIPopupSetHeadCell> cells{this, "Root/ScrollView/Viewport/Content/Item"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Refresh();
  void Choose(int avatarId);
  void Confirm();
  void OnCloseClick();

  // Besides the parts, the only state that lasts from one call to the next.
  int headIconId_ = 0;
};
