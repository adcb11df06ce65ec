#pragma once
// The ways into the album that the game has in store for a second theme: the list of all themes that the player has
// met, and a button for the home screen. Nothing leads to either yet.

#include "activity/cards/windows/CardViews.h"
#include "home/Aux_ItemBase.h"
#include "ui/UIWindow.h"

// A theme in the list. It fetches the theme's files if they are missing; a tap tries again, or opens the theme.
class UICardItemMono : public View {
 public:
  void Show(CardBookThemeState theme);

 private:
  Part<Button> button{this, ""}, downloadButton{this, "DownLoad/DownloadButton"};
  Part<Image> icon{this, "Icon"};
  Part<Node> newFlag{this, "New"}, download{this, "DownLoad"};
  Part<Slider> progress{this, "DownLoad/ProgressSlider"};
  Part<Text> progressText{this, "DownLoad/ProgressSlider/Text"};

  void PrivateAwake() override;
  bool IsReady() const;
  void OnTap();
  void Download();
  void ShowProgress(float part);
  void OnDownloadEnded();

  CardBookThemeState theme_;
  bool inDownload_ = false;
};

class UICardController : public UIWindowController {
  Part<Button> close{this, "Root/ButtonClose"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Cells<UICardItemMono> themes{this, "Root/Scroll View/Viewport/Content/Card"};
  Part<Node> exchange{this, "Root/ExchangeButton"};
  Part<Node> wildCards{this, "Root/UniversalCardGroup"}, wildCardView{this, "UIWildCardView"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
};

// For the template "DynamicHome_CardCollection" of a theme.
class Home_CardBook : public Aux_ItemBase {
  Part<Text> timeLeft{this, "FreeTag/Text"};
  Part<Node> redPoint{this, "RedPoint"};

  void UpdateUI() override;
  void OnButtonClick() override;
};
