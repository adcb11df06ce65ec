#pragma once
// AppServices are what the framework's helpers ask of the app above them. Whoever offers a service sets it at start;
// until then the helpers do nothing and answer with nothing.

#include <string>

#include "framework/Hook.h"

struct NoticeUIData;

struct AppServices : Singleton<AppServices> {
  // The text of a key in the player's language.
  Hook<std::string(std::string_view key)> getLocalizedString;
  Hook<void(std::string_view sound, float volume)> playSound;
  // A value of the global configuration, as text.
  Hook<std::string(std::string_view key)> getGlobalConfig;

  Hook<void(const NoticeUIData& data, bool oneButton)> openNotice;
  Hook<void(const std::string& text)> showHint;
  // The spinner that keeps the player from tapping, and what it does after its time.
  Hook<void(float seconds, Callback<void()> onTimeOut)> showWaiting;
  Hook<void()> hideWaiting;
  Hook<bool()> isWaiting;

  // The player is about to leave the app for a moment, to share a picture.
  Hooks<void()> onShare;
};
