#pragma once
// FolderServer is a resource server for tests: it hands out the files of a folder on this machine, whole or from a byte
// on.

#include <mutex>

#include "engine/io/Files.h"
#include "engine/testing/LocalServer.h"

class FolderServer {
 public:
  explicit FolderServer(std::string folder) : folder_(std::move(folder)) {}

  // From now on it may answer a request otherwise; with none, the folder answers.
  void Meddle(std::function<std::optional<std::string>(const std::string& request)> meddle) {
    const std::lock_guard lock(mutex_);
    meddle_ = std::move(meddle);
  }
  std::vector<std::string> Heard(std::string_view beginning = {}) {  // such as "GET /android/v1_0_1/"
    const std::lock_guard lock(mutex_);
    auto requests = heard_;
    std::erase_if(requests, [&](auto& request) { return !request.starts_with(beginning); });
    return requests;
  }

 private:
  std::string Answer(const std::string& request) {
    const std::lock_guard lock(mutex_);
    heard_.push_back(request);
    if (const auto other = meddle_ ? meddle_(request) : std::nullopt) return *other;
    const auto content = Files::Read(folder_ + LocalServer::PathOf(request));
    if (!content) return LocalServer::Missing();
    const auto range = request.find("Range: bytes=");
    if (range == request.npos) return LocalServer::Found(*content);
    const auto first = std::stoul(request.substr(range + 13));
    const bool fits = first < content->size();
    return LocalServer::Found(fits ? content->substr(first) : "").replace(9, 3, fits ? "206" : "416");
  }

  const std::string folder_;
  std::mutex mutex_;
  std::vector<std::string> heard_;
  std::function<std::optional<std::string>(const std::string&)> meddle_;
  LocalServer server_{[this](const std::string& request) { return Answer(request); }};

 public:
  const std::string url = server_.url + "/";
};
