#pragma once
// LoadingController is the loading screen and the work behind it: it makes the download folder fit the app, asks for
// newer apps and bundles, downloads them, reads the tables and loads what the first screens need. At its end it tells
// LOADING_FINISH. Features add their share to SceneHooks::loading.
//   LoadingController::ShowLoading().StartLoading();
// Without a network the steps that need one end at once.

#include "assets/download/DownloadManager.h"
#include "engine/ui/Controls.h"
#include "ui/View.h"

class LoadingController : public View {
 public:
  static LoadingController& ShowLoading();  // the screen that is there, or a new one
  static void HideLoading();
  static Ref<LoadingController> Current();

  void StartLoading();  // from the beginning, once the player has agreed to the privacy policy
  // In per cent: what the work has reached, and what the bar shows on its way there.
  float ToProgress() const { return toProgress_; }
  float DisplayProgress() const { return displayProgress_; }

 private:
  enum Step { FirstRun, AppVersion, Resources, Config, Preload, StepCount };
  static constexpr float kEnds[StepCount] = {5, 20, 80, 85, 99};

  void PrivateAwake() override;
  void Update() override;
  void ShowProgress();

  void OnPrivacyAccepted();
  Task<> MainLoading(Step first);
  Task<> FirstRunAppCheck();
  Task<> AppVersionCheck();
  Task<> CheckNextSceneResourceVersion();
  Task<> Download(FileSums files);
  void OnDownloaded(DownloadInfo& file);
  Task<> LoadConfig();
  Task<> PrepareAtlases();
  Task<> PreloadResources();

  Task<> OfferUpdate(bool isForced);
  void TipNetworkError();
  void Interrupt(std::string reason, bool mayGoOn);
  Task<> AskToRetry(std::string reason, bool mayGoOn);

  Part<Slider> slider{this, "Slider"};
  Part<Text> progressInfo{this, "Slider/progressinfo"};
  float displayProgress_ = 0, toProgress_ = 0;
  bool goOnLoading_ = true;   // no question about an update is open
  bool loadResEnd_ = false;   // nothing slow is left, so the bar hurries
  bool hasNewFiles_ = false;  // what has been loaded may be out of date
  TaskHandle steps_, question_, unpacking_;
};
