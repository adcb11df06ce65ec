#pragma once
// SDKEventsHandler answers what the game's services and the phone announce: another save, a login elsewhere, a full
// disk, damaged files, the back key. A notice that must be read waits for the one that is open, and comes back until it
// is answered.

#include "assets/versions/VersionManager.h"
#include "framework/Singleton.h"
#include "sdk/SDKEvents.h"

class SDKEventsHandler : public Manager<SDKEventsHandler> {
 protected:
  void Awake() override;

 private:
  void OnConflict(const ProfileConflictEvent& event);
  Task<> OfferChoice(ServerProfile profile);
  void OnReplaced(const ProfileReplacedEvent& event);
  void LeadToLogin(std::string reason);
  Task<> TellAndLeave(std::string reason);
  void OnBundleLost(const BundleLostEvent& event);
  Task<> TellOfDamage();
  void OnDiskFull();
  static void OnDownload(const DownloadFileEvent& event);
  void BackButtonQuickApp();

  TaskHandle choosing_, leaving_, diskFull_, damage_;
  std::set<std::string> lostBundles_;  // the player hears of each once
};
