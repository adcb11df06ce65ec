/*
 * Builds the table by including Routes.inc with two macros that append entries, then searches it
 * in order, so the first match counts.
 */
#include "protocol/APIConfig.h"

APIConfig::APIConfig(std::string_view group) {
  constexpr int kGzip = 1, kIgnoreAuth = 2;
  // Routes before the first ROUTE_GROUP are taken whatever the group is.
  bool wanted = true;
#define ROUTE_GROUP(name) wanted = group.empty() || group == name;
#define ROUTE(name, uri, method, scheme, seconds, traits) \
  if (wanted)                                             \
    entries_.push_back({"C" #name, uri, method, scheme, seconds, ((traits)&kGzip) != 0, ((traits)&kIgnoreAuth) != 0});
#include "protocol/Routes.inc"
}

// The pointer leads into entries_ and is good only while this APIConfig lives.
const APIEntry* APIConfig::Find(std::string_view request) const {
  const auto found = std::ranges::find(entries_, request, &APIEntry::request);
  return found == entries_.end() ? nullptr : &*found;
}

const APIEntry* APIConfig::Find(std::string_view method, std::string_view uri) const {
  const auto found =
      std::ranges::find_if(entries_, [&](auto& route) { return route.method == method && route.uri == uri; });
  return found == entries_.end() ? nullptr : &*found;
}
