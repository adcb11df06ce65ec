#pragma once
// AppServices are what the framework's helpers ask of the app above them. Whoever offers a service sets it at start;
// until then the helpers do nothing and answer with nothing.

#include <string>

#include "engine/Callback.h"

struct NoticeUIData;

struct AppServices {
  // The text of a key in the player's language.
  inline static engine::Callback<std::string(std::string_view key)> getLocalizedString;
  inline static engine::Callback<void(std::string_view sound, float volume)> playSound;
  // A value of the global configuration, as text.
  inline static engine::Callback<std::string(std::string_view key)> getGlobalConfig;

  inline static engine::Callback<void(const NoticeUIData& data, bool oneButton)> openNotice;
  inline static engine::Callback<void(const std::string& text)> showHint;
  // The spinner that keeps the player from tapping, and what it does after its time.
  inline static engine::Callback<void(float seconds, engine::Callback<void()> onTimeOut)> showWaiting;
  inline static engine::Callback<void()> hideWaiting;
  inline static engine::Callback<bool()> isWaiting;

  // The player is about to leave the app for a moment, to share a picture.
  inline static engine::Callback<void()> onShare;
};
