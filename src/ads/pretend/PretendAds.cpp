/*
 * Plays adverts without a network: a load waits, marks its unit ready and reports, and a show
 * spends that readiness and opens a window that counts down. The window hands two moments back to
 * Show, the countdown's end and the closing, and these become the reports for reward, revenue and
 * hiding. Each report passes through Tell to the listener given in Start, so Start has to come
 * first.
 */
#include "ads/pretend/PretendAds.h"

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

// The advert needs no touch to end, since the game may hold them all while it shows.
class UITestAdvertController : public UIWindowController {
 public:
  // The closing has its own callback, so onGone follows an early close as well as a full
  // countdown, while onWatched depends on the countdown reaching zero.
  void Play(float seconds, Callback<void()> onWatched, Callback<void()> onGone) {
    WhenClosed(std::move(onGone));
    Run(CountDown(seconds, std::move(onWatched)));
  }

 private:
  Part<Node> top{this, "Root"};
  Part<Image> ring{this, "Root/Timer/Ring"};
  Part<Text> secondsLeft{this, "Root/Timer/Text"};
  Part<Button> close{this, "Root/ButtonClose"};

  void PrivateAwake() override {
    isPlayDefaultAudio = false;
    CommonUtils::NotchAdapte(top);
    Bind(close, &UITestAdvertController::Close);
  }

  Task<> CountDown(float seconds, Callback<void()> onWatched) {
    // Unscaled time keeps the advert running even if the game has slowed or stopped its own clock.
    for (float left = seconds; left > 0; left -= Clock::UnscaledDelta()) {
      ShowTime(left, seconds);
      co_await NextFrame();
    }
    ShowTime(0, seconds);
    onWatched();
    co_await RealSeconds(PretendAds::kLingerSeconds);
    AnimCloseWindow();
  }

  void ShowTime(float left, float seconds) {
    // Rounding up keeps 0 for the very end: with 4.2 of 5 seconds left the text is 5 and the ring
    // is filled to 0.84.
    secondsLeft->SetText(static_cast<int>(std::ceil(left)));
    ring->amount = left / seconds;
  }

  void Close() {
    // The countdown must stop before the closing animation, or it could still reach zero during it
    // and pay for an advert that was closed early.
    StopTasks();
    AnimCloseWindow();
  }
};

void PretendAds::RegisterWindow() {
  UIWindows::Register<UITestAdvertController>();
  UIManager::Instance().AddWindowMeta(kWindow,
                                      {.windowType = UIWindowType::PopupTip, .windowLayer = UIWindowLayer::Max});
}

void PretendAds::Start(const std::string&, Listener listener) {
  Note("Start");
  listener_ = std::move(listener);
  StandIn::Report(listener_.onStarted);
}

void PretendAds::SetTestDevices(const std::vector<std::string>& advertisingIds) {
  for (auto& id : advertisingIds) Note("SetTestDevice " + id);
}

void PretendAds::Load(Format format, const std::string& unit) {
  Note("Load " + unit);
  Tasks::Start(this, Fetch(format, unit));
}

void PretendAds::Show(Format format, const std::string& unit, const std::string& placement, int showNumber) {
  Note("Show " + unit + " " + placement);
  // One load serves one show. The unit stops being ready even if the display fails below, and
  // needs another Load.
  ready_.erase(unit);
  const AdInfo info{.adUnitId = unit,
                    .adFormat = format == Rewarded ? "REWARDED" : "INTER",
                    .networkName = "Test",
                    .placement = placement,
                    .revenue = kRevenue,
                    .showNumber = showNumber};
  auto* window = displays ? UIManager::Instance().OpenWindow<UITestAdvertController>(kWindow) : nullptr;
  if (!window) return Tell(format, DisplayFailed, info);
  Tell(format, Displayed, info);
  // A video watched to its end reports Displayed, RewardReceived, RevenuePaid and Hidden; an
  // interstitial skips the reward. Closed early, either reports just Displayed and Hidden.
  auto atZero = [=, this] {
    if (format == Rewarded) {
      onWatched();
      Tell(format, RewardReceived, info);
    }
    Tell(format, RevenuePaid, info);
  };
  auto onGone = [=, this] { Tell(format, Hidden, info); };
  window->Play(format == Rewarded ? kVideoSeconds : kInterstitialSeconds, {this, atZero}, {this, onGone});
}

void PretendAds::CreateView(Format format, const std::string& unit) {
  Note("CreateView " + unit);
  // No view is drawn; this rectangle is what MoveView and SetViewWidth change and ViewLayout
  // returns.
  views_[unit] = format == Banner ? Rect{0, 0, 320, 50} : Rect{0, 0, 300, 250};
  Tell(format, fills ? Loaded : LoadFailed, {.adUnitId = unit});
}

void PretendAds::SetViewVisible(const std::string& unit, bool isVisible) {
  Note((isVisible ? "ShowView " : "HideView ") + unit);
}

void PretendAds::MoveView(const std::string& unit, Vec2 position) {
  Note("MoveView " + unit);
  views_[unit].x = position.x;
  views_[unit].y = position.y;
}

void PretendAds::SetViewWidth(const std::string& unit, float width) {
  Note("SetViewWidth " + unit);
  views_[unit].width = width;
}

Task<> PretendAds::Fetch(Format format, std::string unit) {
  co_await RealSeconds(kLoadSeconds);
  // The switch is read after the wait, so a change made during that half second still decides this
  // load.
  if (fills) ready_.insert(unit);
  Tell(format, fills ? Loaded : LoadFailed, {.adUnitId = unit});
}

void PretendAds::Tell(Format format, MediationService::Report report, const AdInfo& info) {
  // Handler and info are captured by value, because a delayed report runs after the caller's
  // arguments have gone.
  StandIn::Report([onReport = listener_.onReport, format, report, info] { onReport(format, report, info); });
}
