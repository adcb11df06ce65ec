#include "config/hub/UserGroupConfigManager.h"

// There is no server to ask.
void UserGroupConfigManager::Request(const std::vector<std::string>&, OnReply, bool) {}
void UserGroupConfigManager::Request(const OrderedMap<std::string, int>&, OnReply) {}
