#pragma once
// WindowSamples show windows with something in them, for the test that opens every window in every language and on
// every screen. A feature adds its own when it is registered, with the longest texts and numbers that can come:
//   WindowSamples::Instance().Add(UINameConst::UIWell, [] { UIWellController::Show(kDeepestWell); });
// A window may have several. One that has none is opened without arguments.

#include "framework/Singleton.h"

class WindowSamples : public Singleton<WindowSamples> {
 public:
  // `open` opens the window, and may prepare the save for it.
  void Add(std::string_view path, Callback<void()> open) { samples_[std::string(path)].push_back(std::move(open)); }
  std::vector<Callback<void()>> Of(std::string_view path) const {
    const auto found = samples_.find(path);
    return found != samples_.end() ? found->second : std::vector<Callback<void()>>();
  }

 private:
  std::map<std::string, std::vector<Callback<void()>>, std::less<>> samples_;
};
