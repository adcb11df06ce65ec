/*
 * Sums up the server's save and the device's save from their JSON and lets the player pick one in
 * two steps. The first window passes the ServerProfile and the pick to the second, which shows
 * only the picked side and hands the answer to StorageManager. Both share the base's panels and
 * profile_, and differ in what Pick does.
 */
#include "start/UIPopupChooseProgressController.h"

#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "engine/core/Json.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCurrency.h"
#include "ui/UIManager.h"

ChooseProgressData::ChooseProgressData(std::string_view json) {
  Guarded("a save to choose", [&] {
    const auto save = Json::Parse(json);
    // The upper bound keeps the year within the four digits of the date format in Fill.
    Time = std::clamp<std::int64_t>(save["StorageCommon"]["updatedAt"].Get<std::int64_t>(), 0,
                                    Clock::FromUtc({.year = 9999}));
    if (auto* level = save["StorageHome"].Find("level")) Level = std::max(level->Get<int>(), 1);  // a new save has 0
    StorageCurrency diamonds;
    ReadJson(save["StorageHome"]["currency"][UserData::GetCurrencyKey(ResourceId::Diamond)], diamonds);
    DiamondNum = diamonds.GetValue();
  });
}

namespace {

void Fill(const Node& panel, const ChooseProgressData& save, std::string_view where) {
  auto& texts = LocalizationManager::Instance();
  auto show = [&](std::string_view path, std::string text) { panel.Find(path)->Get<Text>()->SetText(std::move(text)); };
  show("Level", texts.GetLocalizedString(where));
  show("Lv/Textcontent/Text", texts.GetLocalizedStringWithFormats("UI_common_text_LevelLabel", {save.Level}));
  show("Diamonds/Textcontent/Text", std::to_string(save.DiamondNum));
  // A Time of 0 means unknown and leaves the line empty instead of showing a date in 1970.
  show("Time", save.Time > 0 ? Utils::GetTimeStampDateString(save.Time, "yyyy-MM-dd HH:mm:ss") : "");
}

}  // namespace

void ProgressWindow::PrivateAwake() {
  isPlayDefaultAudio = false;
  // Both buttons have the same name, so each is looked up under its own panel.
  Bind(GetItem<Button>("Button", server.get()), [this] { Pick(true); });
  Bind(GetItem<Button>("Button", device.get()), [this] { Pick(false); });
}

void ProgressWindow::OnOpenWindow(const Args& args) {
  profile_ = args.Get<ServerProfile>(0);
  Fill(*server, ChooseProgressData(profile_.json), "UI_choose_progress_on_server");
  Fill(*device, ChooseProgressData(StorageManager::Instance().ToJson()), "UI_choose_progress_on_device");
}

void ProgressWindow::GiveWayTo(std::string_view window, bool isServer) {
  // Closes only once the other window has opened; if that fails, the question stays on the screen.
  if (UIManager::Instance().OpenWindow(window, {profile_, isServer})) CloseWindowWithinUIMgr(true);
}

void UIPopupChooseProgressController::Pick(bool isServer) { GiveWayTo(UINameConst::UIPopupConfirmProgress, isServer); }

void UIPopupConfirmProgressController::PrivateAwake() {
  ProgressWindow::PrivateAwake();
  // The false is a mere filler: the first window reads argument 0 alone.
  Bind(close, [this] { GiveWayTo(UINameConst::UIPopupChooseProgress, false); });
}

void UIPopupConfirmProgressController::OnOpenWindow(const Args& args) {
  ProgressWindow::OnOpenWindow(args);
  server->SetActive(args.Get<bool>(1));
  device->SetActive(!args.Get<bool>(1));
}

// The window closes first: a save that can't be taken asks the question anew.
void UIPopupConfirmProgressController::Pick(bool isServer) {
  // A copy, because the window that owns profile_ is closed before the profile is used.
  const auto profile = profile_;
  CloseWindowWithinUIMgr(true);
  StorageManager::Instance().ResolveProfileConfict(profile, isServer);
}
