/*
 * Shows the mails that MailDataModel holds, and lets the player read and claim them. A cell of the
 * list opens its letter, and both buttons of the letter go through Claim to the model. When the
 * model reports a change, the list is filled again, or closes if nothing unread is left. The
 * letter closes itself once the model has answered.
 */
#include "daily/mail/MailWindows.h"

#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/FitToList.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/WaitingManager.h"

namespace {
constexpr float kCardsInARow = 4;  // more are made smaller
constexpr float kClaimSeconds = 20, kSpinnerDelay = 0.5f;
}  // namespace

// --- The list ---

void UIPopupMailListCell::Show(const SystemMail& mail) {
  gift->SetActive(!mail.rewards.empty());
  title->SetPlainText(mail.InPlayersLanguage().title);
  // The button keeps a copy of the mail, because the model empties its list with each new reply.
  Bind(read, [mail] { UIPopupMailController::Open(mail); });
}

void UIPopupMailListController::Open() { UIManager::Instance().OpenWindow(UINameConst::UIPopupMailList); }

void UIPopupMailListController::Show(const std::vector<SystemMail>& mails) {
  nothing->SetActive(mails.empty());
  cells.Show(mails);

  constexpr float kMostHeight = 454;  // the pigeon that has brought nothing needs it too
  FitToList(*list, kMostHeight);
}

void UIPopupMailListController::PrivateAwake() {
  BindClose(close);
  EventDispatcher::Instance().AddEventListener(EventEnum::GLOBAL_MAIL_UPDATED,
                                               {this, &UIPopupMailListController::OnMailUpdate});
}

void UIPopupMailListController::OnMailUpdate() {
  auto& model = MailDataModel::Instance();
  // Despite its name, HasNoReadMails is true when there is an unread mail.
  if (model.HasNoReadMails()) return Show(model.Mails());
  CloseWindowWithinUIMgr(true);
}

// --- A letter ---

void UIPopupMailController::Open(const SystemMail& mail) {
  UIManager::Instance().OpenWindow(UINameConst::UIPopupMail, {mail});
}

bool UIPopupMailController::CanShowUI() {
  const auto* unread = MailDataModel::Instance().GetAnyNoReadMail();
  if (unread) Open(*unread);
  return unread != nullptr;
}

void UIPopupMailController::PrivateAwake() {
  // Both buttons claim, so neither closes the letter without an attempt.
  Bind(claim, &UIPopupMailController::Claim);
  Bind(close, &UIPopupMailController::Claim);
}

void UIPopupMailController::OnOpenWindow(const Args& args) {
  const auto mail = args.Get<SystemMail>(0);
  mailId_ = mail.id;
  title->SetPlainText(mail.InPlayersLanguage().title);
  body->SetPlainText(mail.InPlayersLanguage().message);
  claimLabel->SetText(mail.rewards.empty() ? "&key.UI_button_read" : "&key.UI_button_claim");
  hasGift_ = !mail.rewards.empty();
  rewards.Show(mail.rewards);
  // Up to four cards keep their size, and six are scaled to 4 / 6, about 0.67. The maximum also
  // prevents a division by zero for a letter without rewards.
  rewardRow->SetLocalScale(kCardsInARow / std::max(kCardsInARow, static_cast<float>(rewards.size())));
}

void UIPopupMailController::Claim() {
  if (isClaiming_) return;
  // This is never reset, for OnEnd closes the window whatever the answer.
  isClaiming_ = true;
  // ClaimMail may answer before it returns, so the waiting window has to be open by then.
  WaitingManager::Instance().OpenWindow(kClaimSeconds, kSpinnerDelay);
  MailDataModel::Instance().ClaimMail(mailId_, [window = Ref<UIPopupMailController>(this)](bool wasReached) {
    WaitingManager::Instance().CloseWindow();
    // The letter may be gone when the answer comes, but the waiting window must be closed even
    // then.
    if (window) window->OnEnd(wasReached);
  });
}

void UIPopupMailController::OnEnd(bool wasReached) {
  // Without a gift the player has lost nothing, so a failed claim closes the letter without a
  // word.
  if (wasReached || !hasGift_) return AnimCloseWindow();
  AnimCloseWindow([] { CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_no_internet_tips"}); });
}
