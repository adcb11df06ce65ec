#pragma once
// UserGroupConfigManager asks the server for the player's groups and their configurations, notes the groups in the save
// and reports them to analytics. A request that fails is reported, and not answered.

#include "config/hub/ConfigManagerBase.h"
#include "framework/OrderedMap.h"

struct Segment {
  MetaData metaData;
  std::string json;  // empty when the server has named the group alone
};
using Segments = OrderedMap<std::string, Segment>;  // by module

class UserGroupConfigManager {
 public:
  using OnReply = Callback<void(const Segments&)>;

  // The server chooses the groups.
  static void Request(const std::vector<std::string>& modules, OnReply onReply, bool onlyGroupConfig = false);
  // Asks for just these groups, and nothing when there are none.
  static void Request(const OrderedMap<std::string, int>& groups, OnReply onReply);
};
