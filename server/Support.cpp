// The player's conversation with support: a folder for each player, and in it a file for each message, named by its
// time. The staff answer by adding a file.

#include <filesystem>

#include "Service.h"
#include "engine/core/Utf8.h"
#include "engine/io/Files.h"
#include "framework/text/StringUtils.h"
#include "protocol/user_complain.pb.h"

namespace {

constexpr std::size_t kLongestMessage = 2000;      // letters
constexpr std::size_t kLargestMessage = 16 << 10;  // bytes, with all that the game tells of the device
constexpr std::size_t kMostMessages = 200;         // of a player

std::string SubfolderOf(const Visit& visit) { return "support/" + std::to_string(visit.player); }

// Two messages of one millisecond get two files.
std::string NewFile(const Visit& visit) {
  for (auto time = visit.now;; ++time) {
    auto file = Format("{0}/{1}/{2}.json", {visit.folder, SubfolderOf(visit), time});
    if (!std::filesystem::exists(file)) return file;
  }
}

void ListMessages(Visit& visit, const CListUserComplainMessage&, SListUserComplainMessage& reply) {
  std::vector<UserComplainMessage> messages;
  for (auto& [name, message] : visit.AllEntered<UserComplainMessage>(SubfolderOf(visit))) {
    if (message.created_at() == 0) message.set_created_at(StringUtils::ReadWhole<std::uint64_t>(name).value_or(0));
    messages.push_back(message);
  }
  std::ranges::stable_sort(messages, {}, &UserComplainMessage::created_at);
  reply.mutable_messages()->Add(messages.begin(), messages.end());
}

void SendMessage(Visit& visit, const CSendUserComplainMessage& request, SSendUserComplainMessage&) {
  auto message = request.message();
  if (message.message().empty() || FromUtf8(message.message()).size() > kLongestMessage)
    throw Refusal{PARAMETER_ERROR, "the message is empty or too long"};
  if (message.ByteSizeLong() > kLargestMessage || visit.NamesIn(SubfolderOf(visit)).size() >= kMostMessages)
    throw Refusal{PARAMETER_ERROR, "there is no room for the message"};
  message.set_player_id(visit.player);
  message.set_message_type(UserComplainMessage::COMPLAIN);
  message.set_created_at(visit.now);
  if (!Files::Write(NewFile(visit), ToJson(message).Write(2))) throw std::runtime_error("the message can't be kept");
}

// The game answers its prepared questions itself.
void HearQuestion(Visit&, const CAutoSendUserComplainMessage& request, SAutoSendUserComplainMessage& reply) {
  reply.set_id(request.id());
}

}  // namespace

void ServeSupport(Service& service) {
  std::error_code missing;
  for (auto& talk : std::filesystem::directory_iterator(service.folder + "/support", missing))
    PassOver(service.db, StringUtils::ReadWhole<std::uint64_t>(talk.path().filename().string()).value_or(0));
  service.On(&ListMessages);
  service.On(&SendMessage);
  service.On(&HearQuestion);
}

void ForgetSupport(const Visit& visit) { std::filesystem::remove_all(visit.folder + "/" + SubfolderOf(visit)); }
