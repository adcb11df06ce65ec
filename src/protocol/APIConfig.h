#pragma once
// APIConfig is the table of Routes.inc: where and how each request travels.

#include <string_view>
#include <vector>

struct APIEntry {
  std::string_view request;  // "CLogin"
  std::string_view uri;
  std::string_view method;  // the server reads it from a header; what is sent is always a POST
  std::string_view scheme;  // "ws" and "wss" take the socket channel while it is connected
  int timeout = 9;          // seconds, at least
  bool gzip = false;        // a long body is compressed
  bool ignoreAuth = false;  // it needs no login
};

class APIConfig {
 public:
  // The core routes, and those of one group such as "LeaderboardAPIConfig", or else of all groups.
  explicit APIConfig(std::string_view group = {});

  const APIEntry* Find(std::string_view request) const;
  const APIEntry* Find(std::string_view method, std::string_view uri) const;
  const std::vector<APIEntry>& Entries() const { return entries_; }

 private:
  std::vector<APIEntry> entries_;
};
