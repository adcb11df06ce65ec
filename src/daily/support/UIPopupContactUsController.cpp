/*
 * Runs the chat window: it lists the stored talk, sends messages and answers prepared questions
 * from the FAQ tables. A tapped question travels as an event from its cell to the window, which
 * adds the question and its answer, while the model tells the server. New cells go through
 * AddCell, which sets a flag for LateUpdate to scroll to the end. Replies of the server can arrive
 * after the window is gone, so their callbacks hold a Ref and check it.
 */
#include "daily/support/UIPopupContactUsController.h"

#include "config/tables/FaqConfigManager.h"
#include "economy/HeadIconUtils.h"
#include "economy/Offered.h"
#include "engine/scene/Layout.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "net/APIManager.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/WaitingManager.h"

namespace {

constexpr std::string_view kMyCell = "Home/ContactUsItem2", kOtherCell = "Home/ContactUsItem";
constexpr auto kAboutPurchases = "faq_purchase";
constexpr float kListSeconds = 10, kSendSeconds = 30;
constexpr char32_t kLastPlainLetter = 0xffff;  // emoji lie beyond

std::string TimeOf(const SupportMessage& message) {
  return Utils::GetTimeStampDateString(message.createdAt, "yyyy-MM-dd HH:mm:ss");
}

// Where nothing is sold, the question about purchases gives way to those below it.
std::vector<const Faq::Faq*> QuestionsBelow(int faqId) {
  auto& tables = FaqConfigManager::Instance();
  std::vector<const Faq::Faq*> questions;
  for (auto* row : tables.GetQuestions(faqId)) {
    // The rows below the purchase question take its place in the order: A, purchases, B with X and
    // Y below purchases becomes A, X, Y, B. This goes one level deep; X and Y are not looked into.
    if (row->Question != kAboutPurchases || EditionHas(Service::Store))
      questions.push_back(row);
    else
      std::ranges::copy(tables.GetQuestions(row->Id), std::back_inserter(questions));
  }
  return questions;
}

void Tell(const std::string& text) { CommonUtils::OpenCommonConfirmWindow({.DescString = text}); }
// Has to run on success and on failure alike, or the waiting window would stay until its own time
// is up.
void StopWaiting() { WaitingManager::Instance().CloseWindow(); }

}  // namespace

// --- The cells ---

void ContactUsMyCellController::Show(const SupportMessage& message) {
  // The player's words are set as plain text, so a typed "<b>" appears as letters.
  text->SetPlainText(message.text);
  time->SetText(TimeOf(message));
  // Without a picture or a ring of the player's own, the cell keeps what its template shows.
  if (const auto face = HeadIconUtils::GetMyHead()) head->SetSprite(face);
  if (const auto ring = HeadIconUtils::GetMyHeadFrame()) frame->SetSprite(ring);
}

void ContactUsFaqCellController::Show(int faqId) {
  text->SetText(ContactUsConfigManager::GetQuestion(faqId));
  Bind(button, [faqId] {
    EventDispatcher::DispatchEvent(EventEnum::FAQ_SELECT_QUESTION, {faqId});
    ContactUsModel::TellQuestion(faqId);
  });
}

void ContactUsOtherCellController::Show(const SupportMessage& message) {
  // MarkLinks has to see the raw text: it first disarms the tags in it and adds the link tags
  // itself, which SetText then obeys.
  text->SetText(LinkImageText::MarkLinks(message.text));
  time->SetText(TimeOf(message));
}

void ContactUsOtherCellController::AddQuestions(int faqId) {
  questions.Show(QuestionsBelow(faqId),
                 [](ContactUsFaqCellController& cell, const Faq::Faq* row) { cell.Show(row->Id); });
}

// --- The window ---

template <class Cell> Cell& UIPopupContactUsController::AddCell(std::string_view path) {
  const auto pattern = LoadAsset<NodeTemplate>(path);
  // A missing template stops the work here, since callers get a reference and can't be given
  // nothing.
  if (!pattern) throw std::runtime_error("a message can't be shown without its cell");
  auto* node = pattern->Create(talk->content.get());
  // The index is read after the node has joined the list, so the first cell is Message0 and the
  // next Message1.
  node->SetName("Message" + std::to_string(node->SiblingIndex()));
  invitation->SetActive(false);
  hasNewCells_ = true;
  return *node->Add<Cell>();
}

void UIPopupContactUsController::AddMessage(const SupportMessage& message) {
  if (message.isReply) return AddCell<ContactUsOtherCellController>(kOtherCell).Show(message);
  AddCell<ContactUsMyCellController>(kMyCell).Show(message);
}

void UIPopupContactUsController::AddAnswer(int faqId) {
  auto& cell = AddCell<ContactUsOtherCellController>(kOtherCell);
  // The answer comes from the tables and not from a stored message, so it gets the present time.
  cell.Show({.text = ContactUsConfigManager::GetAnswer(faqId), .createdAt = Clock::UtcMs()});
  cell.AddQuestions(faqId);
}

void UIPopupContactUsController::ClickUIMask() {
  if (!canClickMask) return;
  // Cleared before closing, so that a second tap on the mask during the animation doesn't close
  // the window again.
  canClickMask = false;
  Close();
}

void UIPopupContactUsController::PrivateAwake() {
  Bind(close, &UIPopupContactUsController::Close);
  Bind(send, &UIPopupContactUsController::Send);
  input->accepts = [](char32_t letter) { return letter <= kLastPlainLetter; };

  auto& events = EventDispatcher::Instance();
  events.AddEventListener(EventEnum::FAQ_SELECT_QUESTION,
                          {this, [this](const BaseEvent& event) { OnQuestion(event.datas.Get<int>(0)); }});
  // Here the question already stands in the talk, so an answer alone is added.
  events.AddEventListener(EventEnum::FAQ_QUESTION_SERVER_BACK,
                          {this, [this](const BaseEvent& event) { AddAnswer(event.datas.Get<int>(0)); }});
}

void UIPopupContactUsController::OnOpenWindow(const Args& args) {
  isCloseWithOpenSet_ = args.Get<bool>(0, true);
  // Has to come before the address and the list, which both serve talking to a server.
  if (!EditionHas(Service::Server)) return OfferQuestionsAlone();
  email->SetValue(ContactUsModel::GetSubscribeEmailAddress());
  // Without network the window still opens, with the address filled in but no earlier talk.
  if (!APIManager::Instance().HasNetwork()) return;
  WaitingManager::Instance().OpenWindow(kListSeconds, 0);
  auto listed = [window = Ref<UIPopupContactUsController>(this)](const std::vector<SupportMessage>& messages) {
    // The waiting window goes first, even if the chat was closed meanwhile; after the check below
    // it could be left standing.
    StopWaiting();
    if (!window) return;
    for (auto& message : messages) window->AddMessage(message);
  };
  ContactUsModel::GetMessageList(listed, &StopWaiting);
}

// The talk takes the room of the fields.
void UIPopupContactUsController::OfferQuestionsAlone() {
  constexpr float kRoomOfFields = 188;
  talkBox->SetSize(talkBox->Size() + Vec2(0, kRoomOfFields));
  // The box grows by 188 and moves down by 94. With its pivot in the middle, the top edge stays
  // where it was and the bottom goes down by the full 188.
  talkBox->SetAnchoredPosition(talkBox->AnchoredPosition() - Vec2(0, kRoomOfFields / 2));
  AddAnswer(kGreetingAlone);
}

void UIPopupContactUsController::LateUpdate() {
  if (!hasNewCells_) return;
  hasNewCells_ = false;
  // The flag gathers all cells of a frame into one rebuild. The rebuild must precede the
  // scrolling, because the furthest position depends on the new height.
  Layout::RebuildNow(talk->content.get());
  const Lane lane(talk);
  lane.ScrollTo(lane.Most());
}

void UIPopupContactUsController::Close() {
  if (!isCloseWithOpenSet_) return AnimCloseWindow();
  AnimCloseWindow([] { UIManager::Instance().OpenWindow(UINameConst::UIPopupSet, {false}); });
}

void UIPopupContactUsController::Send() {
  const auto& address = email->Value();
  if (input->Value().empty()) {
    Log::Note("消息不能为空");  // "the message must not be empty"
    return Tell("&key.UI_contactus_panel_input_popup_text");
  }
  // An empty address is allowed; one that is given must be well formed before anything is saved or
  // sent.
  if (!address.empty() && !CommonUtils::IsEmail(address)) {
    Log::Note("错误的邮箱");  // "wrong e-mail address"
    return Tell("&key.UI_contactus_panel_email_err_text");
  }
  auto& saved = StorageManager::Instance().GetStorage<StorageCommon>().email;
  // Only the first address is kept. A later one goes out with its message but doesn't replace the
  // saved one.
  if (saved().empty()) saved = address;

  const Ref<UIPopupContactUsController> window = this;
  auto sent = [window](const SupportMessage& message) {
    StopWaiting();
    if (window) window->OnSent(message);
  };
  auto failed = [window] {
    StopWaiting();
    if (window) Tell("&key.UI_contactus_panel_send_err_text");
  };
  WaitingManager::Instance().OpenWindow(kSendSeconds, 0);
  ContactUsModel::SenMyMessage(address, input->Value(), sent, failed);
}

void UIPopupContactUsController::OnSent(const SupportMessage& message) {
  // The field is emptied here and not in Send, so a message that failed can be sent again as it
  // stands.
  input->SetValue({});
  AddMessage(message);
  // The message is added first, so that the greeting stands below it. The flag belongs to the
  // window, and later messages get no greeting.
  if (!hasSent_) AddAnswer(kGreeting);
  hasSent_ = true;
}

void UIPopupContactUsController::OnQuestion(int faqId) {
  AddMessage({.text = ContactUsConfigManager::GetQuestion(faqId), .createdAt = Clock::UtcMs()});
  AddAnswer(faqId);
}
