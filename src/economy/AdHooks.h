#pragma once
// AdHooks are what the game asks about rewarded videos. Without ads none can play.
// RewardedButton makes a button play one, and hides it while it can't.
//   RewardedButton::Create(watch, {.placement = kBalloon, .onResult = {this, &UIBalloon::OnWatched}});

#include "engine/core/Json.h"
#include "engine/ui/Controls.h"
#include "framework/Hook.h"

struct AdHooks : Singleton<AdHooks> {
  Hook<bool(std::string_view placement)> canPlay;
  Hook<bool(std::string_view placement)> isLoading;          // one would be allowed now, but none has arrived
  Hook<bool(std::string_view placement)> canPlayFilterFill;  // one is allowed now, whether it has arrived or not

  struct Video {
    std::string_view placement;
    bool outer_reward = false;  // the caller pays a reward of its own, and the placement's bonus isn't paid
    Json subject = {};          // what that reward is, for `latePayers`
  };
  // Tells exactly once whether the video was watched to its end. A placement's bonus is in the wallet by then.
  Hook<void(Video video, Callback<void(bool watched)> done)> play;
  // By placement: pays the outer reward of a watched video whose caller can't be told, because the game was ended
  // before the video closed, or because the video came after it had been given up.
  std::map<std::string_view, Hook<void(const Json& subject)>> latePayers;
  Hook<void(std::string_view placement)> recordPlay;  // counts a claim without a video against the placement's limits
  // Reports to the analytics each time that the button can be seen and used. A RewardedButton does so by itself.
  Hook<void(Node& button, std::string_view placement, Callback<bool()> check)> monitor;
  Hook<void(std::string_view placement)> playInterstitial;  // if one is due there

  struct Views {
    int watched = 0, needed = 1;  // for one reward
    bool IsNextTheLast() const { return needed - watched <= 1; }
  };
  Hook<Views(std::string_view placement)> views;
};

class RewardedButton : public Component {
 public:
  enum Style { Hide, Disable, DisableAndGray };  // while no video can play
  struct Offer {
    std::string placement;
    Style style = Hide;
    Callback<void(bool watched)> onResult = {};
    Callback<bool()> check = {};    // a further condition
    Callback<void()> onClick = {};  // before the video
    bool outer_reward = false;      // onResult pays, instead of the placement's bonus
    Callback<Json()> subject = {};  // of the video, asked after onClick
  };

  // The video becomes the button's only action.
  static RewardedButton& Create(Ref<Button> button, Offer offer);
  bool CanPlay() const;
  void Refresh();  // happens each second by itself

 protected:
  void Awake() override { Every(1, &RewardedButton::Refresh); }

 private:
  void Play();
  Offer offer_;
};
