#pragma once
// PretendAds plays the ad networks. Its one advert is a window that says it is a test, counts down, pays and closes by
// itself; closed earlier, it gives no reward. Banners and rectangles are only noted.

#include "ads/pretend/StandIn.h"
#include "platform/MediationService.h"

class PretendAds : public MediationService, public StandIn {
 public:
  static constexpr std::string_view kWindow = "Pretend/UITestAdvert";
  static constexpr float kLoadSeconds = 0.5f, kVideoSeconds = 5, kInterstitialSeconds = 3, kLingerSeconds = 1;
  static constexpr double kRevenue = 0.004;  // US dollars

  bool fills = true;     // or each load fails
  bool displays = true;  // or each show fails

  Event<> onWatched;  // a video has run to its reward

  PretendAds() : StandIn("ads") {}
  static void RegisterWindow();

  void Start(const std::string& sdkKey, Listener listener) override;
  void SetUserId(const std::string& id) override { Note("SetUserId " + id); }
  void SetVerboseLogging(bool isOn) override { Note(isOn ? "SetVerboseLogging on" : "SetVerboseLogging off"); }
  void SetTestDevices(const std::vector<std::string>& advertisingIds) override;
  void SetMuted(bool isMuted) override { isMuted_ = isMuted; }
  bool IsMuted() const override { return isMuted_; }

  void Load(Format format, const std::string& unit) override;
  bool IsReady(const std::string& unit) const override { return ready_.contains(unit); }
  void Show(Format format, const std::string& unit, const std::string& placement, int showNumber) override;

  void CreateView(Format format, const std::string& unit) override;
  void SetViewBackground(const std::string& unit, Color) override { Note("SetViewBackground " + unit); }
  void SetViewVisible(const std::string& unit, bool isVisible) override;
  void MoveView(const std::string& unit, Vec2 position) override;
  void SetViewWidth(const std::string& unit, float width) override;
  Rect ViewLayout(const std::string& unit) const override { return views_.contains(unit) ? views_.at(unit) : Rect(); }

 private:
  Task<> Fetch(Format format, std::string unit);
  void Tell(Format format, MediationService::Report report, const AdInfo& info);

  Listener listener_;
  std::set<std::string> ready_;
  std::map<std::string, Rect> views_;
  bool isMuted_ = false;
};
