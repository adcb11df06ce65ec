/*
 * Answers from the pictures decoded earlier where it can, and otherwise has NetworkFileIOManager
 * fetch the bytes. A known picture reaches the callback before GetFacebookPic returns, a new one
 * only once its bytes have come and been decoded.
 */
#include "sdk/files/FacebookPicMgr.h"

#include "engine/core/Format.h"
#include "engine/draw/Pictures.h"
#include "sdk/files/NetworkFileIOManager.h"

namespace {
// Ids come from outside and become part of an address.
bool IsUserId(const std::string& id) {
  return !id.empty() && id != "0" && std::ranges::all_of(id, [](char c) {
    // The cast matters: isalnum is undefined for a negative char, such as a byte of a UTF-8
    // letter.
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-' || c == '.';
  });
}
}  // namespace

void FacebookPicMgr::GetFacebookPic(const std::string& userId, OnPicture callback) {
  if (!IsUserId(userId)) return callback(userId, nullptr);
  if (auto known = pictures_.find(userId); known != pictures_.end()) return callback(userId, known->second);
  NetworkFileIOManager::Response keep{this,
                                      [=, this](bool success, const NetworkFileIOManager::Data& content, int status) {
                                        auto picture = success && content ? Pictures::Decode(*content) : nullptr;
                                        // A failure leaves pictures_ as it was, so the next call
                                        // for this id asks again.
                                        if (!picture)
                                          return Log::Warning("no picture of a player, status = {0}", status);
                                        pictures_[userId] = picture;
                                        callback(userId, picture);
                                      }};
  NetworkFileIOManager::Instance().GetFileBytesWithUrl(
      Format("{0}/{1}/picture?width=84&height=84&type=normal", {host, userId}), keep);
}
