/*
 * Lets the player mark a language and confirm it. Choose redraws the whole list around the marked
 * locale, and the tap on an item leads back into Choose. The game's locale stays untouched until
 * Confirm, which saves it and returns to the login.
 */
#include "daily/support/UIPopupLanguageController.h"

#include "app/SceneFsm.h"
#include "app/localisation/LanguageModel.h"
#include "app/localisation/LocalizationManager.h"
#include "sdk/save/StorageManager.h"
#include "ui/UIManager.h"

namespace {
const Color kNormalOutline{0.004f, 0.388f, 0.012f, 1}, kChosenOutline{0.486f, 0.122f, 0.039f, 1};
}

void UIPopupLanguageItem::Show(std::string_view locale, bool isChosen, Callback<void()> choose) {
  // A locale that the table doesn't list leaves the name as it was.
  for (auto& language : LanguageModel::GetCfg())
    if (language.LKey == locale) name->SetText(language.DisStr);
  name->outline = isChosen ? kChosenOutline : kNormalOutline;
  tick->SetActive(isChosen);
  Bind(button, std::move(choose));
}

void UIPopupLanguageController::ClickUIMask() {
  if (!canClickMask) return;
  canClickMask = false;
  Close();
}

void UIPopupLanguageController::PrivateAwake() {
  Bind(close, &UIPopupLanguageController::Close);
  Bind(ok, &UIPopupLanguageController::Confirm);
  // The list first appears with the language in use ticked.
  Choose(LocalizationManager::Instance().GetCurrentLocale());
}

void UIPopupLanguageController::Choose(std::string_view locale) {
  chosen_ = locale;
  items.Show(LocalizationManager::supportedLocale, [this](UIPopupLanguageItem& item, std::string_view offered) {
    item.Show(offered, offered == chosen_, {this, [this, offered] { Choose(offered); }});
  });
}

void UIPopupLanguageController::Close() {
  AnimCloseWindow([] { UIManager::Instance().OpenWindow(UINameConst::UIPopupSet, {false}); });
}

void UIPopupLanguageController::Confirm() {
  if (chosen_ == LocalizationManager::Instance().GetCurrentLocale()) return Close();
  // The locale is copied into the callback, which runs once the window has closed. Saving comes
  // before the login, so the choice is on the device by then.
  AnimCloseWindow([locale = chosen_] {
    LocalizationManager::Instance().SetCurrentLocale(locale);
    StorageManager::Instance().SaveToLocal();
    SceneFsm::Instance().BackToLogin();
  });
}
