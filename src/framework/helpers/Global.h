#pragma once
// Global are the helpers that every feature may need: the waiting spinner, hints, the store's page.
//   Global::ShowUIWaiting(30, {this, &Shop::OnTimeOut});

#include <string>
#include <string_view>

#include "engine/core/Args.h"
#include "engine/scene/Node.h"

namespace Global {

void ShowUIWaiting(float timeOutSeconds, Callback<void()> onTimeOut = {});
void HideUIWaiting();
bool IsUIWaiting();
void ShowHint(const std::string& text);

bool HasStorePage();  // a game that no store offers leaves "gpstore_url" empty
void OpenAppStore();

}  // namespace Global

// Keys of the global configuration.
namespace GlobalNumberConfigKey {
inline constexpr std::string_view new_user_coin = "InitCoin", new_user_key = "InitDeco",
                                  new_user_diamond = "InitDiamond", new_user_energy = "InitEnergy",
                                  deco_camera_focus_default = "deco_camera_focus_default",
                                  deco_camera_focus_default_pad = "deco_camera_focus_default_pad",
                                  deco_MinCameraSize = "deco_MinCameraSize", deco_MaxCameraSize = "deco_MaxCameraSize",
                                  deco_OriginCameraSize = "deco_OriginCameraSize";
}
namespace GlobalStringConfigKey {
inline constexpr std::string_view gpstore_url = "gpstore_url", appstore_url = "appstore_url",
                                  link_fb_reward = "link_fb_reward", bind_apple_reward = "link_apple_reward",
                                  like_us_facebook_url = "like_us_facebook_url";
}
