#pragma once
// MediationService fetches ads from the networks and shows them. Each format has one unit, known by its id.

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Math.h"

struct AdInfo {
  std::string adUnitId, adFormat, networkName, placement;
  double revenue = 0;  // US dollars
  int showNumber = 0;  // as it was given to Show; 0 in the reports of a load
};

class MediationService {
 public:
  enum Format { Rewarded, Interstitial, Banner, Mrec };
  enum Report { Loaded, LoadFailed, DisplayFailed, Displayed, Clicked, RewardReceived, Hidden, RevenuePaid };
  struct Listener {
    std::function<void()> onStarted;
    std::function<void(Format, Report, const AdInfo&)> onReport;
  };

  virtual ~MediationService() = default;
  virtual void Start(const std::string& sdkKey, Listener listener) = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetVerboseLogging(bool isOn) = 0;
  virtual void SetTestDevices(const std::vector<std::string>& advertisingIds) = 0;
  virtual void SetMuted(bool isMuted) = 0;
  virtual bool IsMuted() const = 0;

  // Ads that fill the screen.
  virtual void Load(Format format, const std::string& unit) = 0;
  virtual bool IsReady(const std::string& unit) const = 0;
  virtual void Show(Format format, const std::string& unit, const std::string& placement, int showNumber) = 0;

  // Ads that lie over the game: a banner is made at the bottom centre, a rectangle (MREC) in the middle.
  virtual void CreateView(Format format, const std::string& unit) = 0;
  virtual void SetViewBackground(const std::string& unit, engine::Color color) = 0;
  virtual void SetViewVisible(const std::string& unit, bool isVisible) = 0;
  virtual void MoveView(const std::string& unit, engine::Vec2 position) = 0;
  virtual void SetViewWidth(const std::string& unit, float width) = 0;
  virtual engine::Rect ViewLayout(const std::string& unit) const = 0;
};
