/*
 * Exchanges messages with support over the network and looks up the prepared questions and
 * answers. Each request carries a callback for its reply and an error handler from LogAnd, which
 * logs before it passes the failure on. Messages are not kept here: they go straight to the
 * caller's callback. The texts come from the tables of FaqConfigManager, whose rows also decide
 * whether a further answer follows a question.
 */
#include "daily/support/ContactUsModel.h"

#include "app/localisation/LocalizationManager.h"
#include "config/tables/FaqConfigManager.h"
#include "economy/Offered.h"
#include "framework/events/EventDispatcher.h"
#include "net/APIManager.h"
#include "protocol/user_complain.pb.h"
#include "sdk/ConfigServer.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

using Protocol::UserComplainMessage;

StorageCommon& Player() { return StorageManager::Instance().GetStorage<StorageCommon>(); }
const std::string& Locale() { return LocalizationManager::Instance().GetCurrentLocale(); }

// The format is kept as a view until the request fails, so it must be a literal or live as long.
// Its {0} takes the error's name and {1} its message.
APIManager::OnError LogAnd(std::string_view format, Callback<void()> failed) {
  return [format, failed](const APIError& error) {
    Log::Error(format, error.Name(), error.message);
    failed();
  };
}

void DescribePlayer(UserComplainMessage& message) {
  message.set_player_id(Player().playerId);
  message.set_revenue_usd_cents(Player().revenueUSDCents);
  message.set_res_version(Player().resVersion());
  message.set_device_type(DeviceHelper::GetDeviceType());
  message.set_device_model(DeviceHelper::GetDeviceModel());
  message.set_device_memory(std::to_string(DeviceHelper::GetTotalMemory()));
  message.set_network_type(DeviceHelper::GetNetworkName());
  message.set_native_version(std::to_string(WrenlyNativeBridge::GetVersionCode()));
  // The cast carries the number over as it is, so both sides must number the platforms alike.
  message.set_platform(static_cast<Protocol::Platform>(DeviceHelper::GetPlatform()));
}

// The member pointer picks the column, so questions and answers share one lookup: the row yields a
// key, and the key yields the text for the current locale. An id without a row gives an empty
// text.
std::string FaqText(int faqId, std::string Faq::Faq::*key) {
  auto& tables = FaqConfigManager::Instance();
  const auto* row = tables.GetFaq(faqId);
  return row ? tables.GetI18n(row->*key, Locale()) : "";
}

}  // namespace

void ContactUsModel::GetMessageList(Callback<void(const std::vector<SupportMessage>&)> listed,
                                    Callback<void()> failed) {
  auto read = [listed](const Protocol::SListUserComplainMessage& reply) {
    std::vector<SupportMessage> messages;
    // Keeps the server's order. A message whose type this build's protocol does not know is
    // skipped, as it could be shown neither as the player's nor as a reply.
    for (auto& sent : reply.messages())
      if (UserComplainMessage::MessageType_IsValid(sent.message_type()))
        messages.push_back({.text = sent.message(),
                            .createdAt = static_cast<std::int64_t>(sent.created_at()),
                            .isReply = sent.message_type() == UserComplainMessage::REPLY});
    listed(messages);
  };
  APIManager::Instance().Send(Protocol::CListUserComplainMessage(), read,
                              LogAnd("ContactUs get messageList failed errno = {0} errmsg = {1}", failed));
}

void ContactUsModel::SenMyMessage(const std::string& email, const std::string& text,
                                  Callback<void(const SupportMessage&)> sent, Callback<void()> failed) {
  // Made once, before the request, so that the chat later gets the same text and time that the
  // server got. isReply stays false, which marks it as the player's.
  const SupportMessage mine{.text = text, .createdAt = Clock::UtcMs()};
  Protocol::CSendUserComplainMessage request;
  auto& message = *request.mutable_message();
  message.set_message(mine.text);
  message.set_message_type(UserComplainMessage::COMPLAIN);
  message.set_created_at(mine.createdAt);
  message.set_email(email);
  DescribePlayer(message);
  APIManager::Instance().Send(
      request, [sent, mine] { sent(mine); }, LogAnd("ContactUs send message failed errno = {0} errmsg = {1}", failed));
}

void ContactUsModel::TellQuestion(int faqId) {
  if (!EditionHas(Service::Server)) return;
  auto goOn = [](const Protocol::SAutoSendUserComplainMessage& reply) {
    // The row looked up is the one the reply names, not the one asked about. If the reply names
    // row 7 and its Successor is 12, the event carries 12; a Successor of 0 ends the chain and
    // sends no event.
    const auto* row = FaqConfigManager::Instance().GetFaq(static_cast<int>(reply.id()));
    if (row && row->Successor != 0)
      EventDispatcher::DispatchEvent(EventEnum::FAQ_QUESTION_SERVER_BACK, {row->Successor});
  };
  Protocol::CAutoSendUserComplainMessage request;
  request.set_id(faqId);
  request.set_locale(Locale());
  APIManager::Instance().Send(request, goOn, LogAnd("CAutoSendUserComplainMessage erro code = {0} message = {1}", {}));
}

std::string ContactUsModel::GetSubscribeEmailAddress() {
  // The account's own address goes before the one from Facebook. With neither, the result is
  // empty.
  return Player().email().empty() ? Player().facebookEmail() : Player().email();
}

std::string ContactUsConfigManager::GetQuestion(int faqId) { return FaqText(faqId, &Faq::Faq::Question); }
std::string ContactUsConfigManager::GetAnswer(int faqId) { return FaqText(faqId, &Faq::Faq::Answer); }

void ContactUsConfigManager::GetServerConfig() {
  ConfigServer::Ask("config_faq", [](const ConfigReply& answer) {
    // An error or an empty document returns before InitConfig, so the tables already loaded stay
    // in use.
    if (!answer.error.empty()) return;
    if (answer.json.empty()) return Log::Warning("config_faq 服务器配置为空！");  // "the server's document is empty"
    FaqConfigManager::Instance().InitConfig(answer.json);
  });
}
