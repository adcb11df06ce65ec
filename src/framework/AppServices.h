#pragma once
// AppServices are what the framework's helpers ask of the app above them. Whoever offers a service sets it at start;
// until then the helpers do nothing and answer with nothing.

#include "engine/Callback.h"

struct AppServices {
  // The text of a key in the player's language; empty when there is none.
  inline static Callback<std::string(std::string_view key)> getLocalizedString;
  inline static Callback<void(std::string_view sound, float volume)> playSound;
};
