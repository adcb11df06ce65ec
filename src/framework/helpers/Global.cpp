/*
 * Passes the spinner and hints on to the functions held by AppServices, and opens the store page
 * named in the global configuration.
 */
#include "framework/helpers/Global.h"

#include "engine/io/Device.h"
#include "framework/AppServices.h"

namespace Global {

void ShowUIWaiting(float timeOutSeconds, Callback<void()> onTimeOut) {
  AppServices::Instance().showWaiting(timeOutSeconds, std::move(onTimeOut));
}
void HideUIWaiting() { AppServices::Instance().hideWaiting(); }
bool IsUIWaiting() { return AppServices::Instance().isWaiting(); }
void ShowHint(const std::string& text) { AppServices::Instance().showHint(text); }

// Read anew on each call, so a changed configuration takes effect at once.
static std::string StorePage() { return AppServices::Instance().getGlobalConfig(GlobalStringConfigKey::gpstore_url); }

bool HasStorePage() { return !StorePage().empty(); }

void OpenAppStore() {
  // Without a page nothing is opened.
  if (!HasStorePage()) return;
  Log::Note("store page: {0}", StorePage());
  Device::OpenUrl(StorePage());
}

}  // namespace Global
