/*
 * Answers a request for a picture from memory, or else from the device while a download is under
 * way. A good reply is decoded, written to the device, kept in pictures_ and handed to the asker.
 * A copy read from the device does not enter pictures_, so the first request of a run still goes
 * to the network.
 */
#include "library/files/FacebookPicMgr.h"

#include "engine/core/Format.h"
#include "engine/draw/Pictures.h"
#include "engine/io/Files.h"
#include "framework/text/Sha1.h"
#include "sdk/ConfigurationController.h"

namespace {

// Ids come from outside and become part of an address.
bool IsUserId(const std::string& id) {
  const auto isAllowed = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-' || c == '.'; };
  // The search for something other than a dot refuses the empty id as well as "." and "..", which
  // would act as steps in a path.
  return id != "0" && id.find_first_not_of('.') != id.npos && std::ranges::all_of(id, isAllowed);
}

std::string FileOf(const std::string& userId) { return Files::DataFolder() + "/ImageCache/" + Sha1::HashEx(userId); }

}  // namespace

void FacebookPicMgr::GetFacebookPic(const std::string& userId, OnPicture callback) {
  if (!IsUserId(userId)) return callback(userId, nullptr);
  if (auto known = pictures_.find(userId); known != pictures_.end()) return callback(userId, known->second);
  // Sent before the device is read, because a stored copy ends the method early and the fresh
  // picture would not be asked for.
  GetPicture(userId, callback);
  const auto stored = Files::Read(FileOf(userId));
  if (const auto picture = stored ? Pictures::Decode(*stored) : nullptr) return callback(userId, picture);
  Log::Note("downloading new image:{0}", userId);
}

void FacebookPicMgr::GetPicture(const std::string& userId, OnPicture callback) {
  const auto& host = ConfigurationController::Instance().Facebook_Picture_URL;
  auto request =
      std::make_shared<HttpRequest>("GET", Format("{0}/{1}/picture?width=84&height=84&type=normal", {host, userId}));
  request->connectSeconds = 5;
  request->totalSeconds = 20;
  // userId and callback are copied into the handler, as the references end with this call.
  request->onDone += {this, [=, this](HttpRequest& done) { OnReply(done, userId, callback); }};
  Http::Send(request);
}

void FacebookPicMgr::OnReply(const HttpRequest& request, const std::string& userId, const OnPicture& callback) {
  // A failed or undecodable reply makes no call and leaves the stored file alone, so an asker
  // keeps the stored picture if it got one.
  if (request.state != HttpRequest::Finished) return Log::Error("GetPicture() Response null {0}", request.url);
  if (request.status < 200 || request.status > 299)
    return Log::Error("GetPicture() Unexpected response from server, status = {0}", request.status);
  const auto picture = Pictures::Decode(request.reply);
  if (!picture) return;
  Files::Write(FileOf(userId), Pictures::EncodePng(*picture));
  pictures_[userId] = picture;
  callback(userId, picture);
}
