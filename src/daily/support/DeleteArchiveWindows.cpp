/*
 * Runs the two windows that stand before a deletion. Both use the base's AllowConfirming to switch
 * the confirm button between a red look that can be pressed and a gray one that cannot. The first
 * unlocks by a countdown and leads to the second, which unlocks while the typed text equals a
 * random number. The second then hands over to AccountDeletion, through the server or for this
 * device alone.
 */
#include "daily/support/DeleteArchiveWindows.h"

#include "app/localisation/LocalizationManager.h"
#include "daily/support/AccountDeletion.h"
#include "economy/Offered.h"
#include "engine/core/Random.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/WaitingManager.h"

namespace {
constexpr float kRequestSeconds = 20, kSpinnerDelay = 0.5f;
}

void DeleteArchiveWindow::PrivateAwake() {
  BindClose(close);
  BindClose(cancel);
  Bind(confirm, &DeleteArchiveWindow::Confirm);
}

void DeleteArchiveWindow::AllowConfirming(bool isAllowed) {
  confirm->interactable = isAllowed;
  red->SetActive(isAllowed);
  redText->SetActive(isAllowed);
  gray->SetActive(!isAllowed);
  grayText->GetNode()->SetActive(!isAllowed);
}

// --- The first question ---

void UIPopupDeleteArchive1Controller::OnOpenWindow(const Args&) {
  CountDown();
  // A repeat left from an earlier opening would count alongside the new one and shorten the wait.
  CancelRepeats();
  Every(1, &UIPopupDeleteArchive1Controller::CountDown, 1);
}

void UIPopupDeleteArchive1Controller::Confirm() {
  AnimCloseWindow([] { UIManager::Instance().OpenWindow(UINameConst::UIPopupDeleteArchive2); });
}

void UIPopupDeleteArchive1Controller::CountDown() {
  // Counts before it shows: from 10 the first call displays 9, and the tenth reaches 0, which is
  // below 1 and unlocks the button.
  --secondsLeft_;
  AllowConfirming(secondsLeft_ < 1);
  const auto yes = LocalizationManager::Instance().GetLocalizedString("UI_button_yes");
  grayText->SetText(Format("{0}({1}s)", {yes, secondsLeft_}));
}

// --- The second ---

void UIPopupDeleteArchive2Controller::OnOpenWindow(const Args&) {
  // Kept as text, since it is compared with what was typed. It has four digits throughout the
  // range.
  number_ = std::to_string(Random::Range(1000, 9999));
  const auto* text = EditionHas(Service::Server) ? "ui_delete_account_desc2" : "ui_delete_village_desc2";
  question->SetText(LocalizationManager::Instance().GetLocalizedStringWithFormats(text, {number_}));
  input->onChanged += {this, [this](const std::string& typed) { AllowConfirming(typed == number_); }};
  AllowConfirming(false);
}

void UIPopupDeleteArchive2Controller::Confirm() {
  if (!EditionHas(Service::Server)) return AccountDeletion::Instance().DeleteHere();
  if (!AccountDeletion::CanAsk())
    return CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_no_internet_tips"});
  WaitingManager::Instance().OpenWindow(kRequestSeconds, kSpinnerDelay);
  // Runs on failure only, for a successful deletion wipes the save and quits the game. The notice
  // appears where the wish is kept and will be pursued.
  AccountDeletion::Instance().Delete([](bool wishStands) {
    WaitingManager::Instance().CloseWindow();
    if (wishStands) CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.ui_delete_account_pending"});
  });
}
