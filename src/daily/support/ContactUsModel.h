#pragma once
// ContactUsModel carries the player's conversation with support to the server and back. ContactUsConfigManager gives
// the prepared questions and their answers, in the player's language.
//   ContactUsModel::SenMyMessage(email, text, {this, &Chat::Add}, {this, &Chat::TellOfFailure});

#include "engine/core/Callback.h"

struct SupportMessage {
  std::string text;
  std::int64_t createdAt = 0;  // Unix milliseconds
  bool isReply = false;        // from support; else from the player
};

// Of each pair of callbacks exactly one runs, in a later frame.
namespace ContactUsModel {

void GetMessageList(Callback<void(const std::vector<SupportMessage>&)> listed, Callback<void()> failed);
// The message goes with what support needs to know of the device and the account.
void SenMyMessage(const std::string& email, const std::string& text, Callback<void(const SupportMessage&)> sent,
                  Callback<void()> failed);
// Tells the server which prepared question was asked. Where a further answer follows, FAQ_QUESTION_SERVER_BACK names
// it.
void TellQuestion(int faqId);
std::string GetSubscribeEmailAddress();

}  // namespace ContactUsModel

// A text that the tables lack in the player's language is empty.
namespace ContactUsConfigManager {

std::string GetQuestion(int faqId);
std::string GetAnswer(int faqId);
void GetServerConfig();  // replaces the shipped tables with the server's, if it has some

}  // namespace ContactUsConfigManager
