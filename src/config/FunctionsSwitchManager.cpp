/*
 * Splits players by a mark in the home save: FunctionOn looks up the server's table for the marked
 * ones, while the others find everything on. Init has to run first, since it sets the mark,
 * empties the table and asks for a new one. The answer comes later through TakeSwitches; on a
 * first run, a marked player finds each function off until then.
 */
#include "config/FunctionsSwitchManager.h"

#include "config/ad/AdConfigHandle.h"
#include "framework/text/StringExtension.h"
#include "sdk/ConfigServer.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"

namespace {
constexpr auto* kMark = "functionKey";
auto& Marks() { return StorageManager::Instance().GetStorage<StorageHome>().abTestConfig; }
}  // namespace

void FunctionsSwitchManager::Init() {
  switches_.clear();
  if (!StorageManager::Instance().GetStorage<StorageGlobal>().isFirstLogin && !IsFunctionVersion())
    Marks().Set(kMark, kMark);
  if (!IsFunctionVersion()) return;
  auto take = [this](const ConfigReply& reply) {
    // A failed request leaves the table as Init emptied it.
    if (reply.error.empty()) TakeSwitches(reply.json);
  };
  ConfigServer::Ask("function_v1_0_17", Callback<void(const ConfigReply&)>(this, take));
}

bool FunctionsSwitchManager::IsFunctionVersion() const { return Marks().Contains(kMark); }

bool FunctionsSwitchManager::FunctionOn(FuncType type) const {
  if (AdConfigHandle::Instance().CanCloseFunction(EnumName(type))) return false;
  // With an installTime of 1700000000000, a save installed at 1690000000000 gets true here; one
  // installed at exactly 1700000000000 goes on to the table.
  if (installTime_ > StorageManager::Instance().GetStorage<StorageCommon>().installedAt || !IsFunctionVersion())
    return true;
  // A function that the server didn't name counts as off.
  return switches_.contains(type) && switches_.at(type);
}

// {"installTime": "1700000000000", "android": {"SignIn": 1}}, where the switches may stand in a text of their own.
void FunctionsSwitchManager::TakeSwitches(const std::string& json) {
  if (json.empty()) return Log::Warning("功能开关 服务器配置为空！");  // "The server's feature switches are empty"
  try {
    const auto reply = Json::Parse(json);
    installTime_ = reply["installTime"].Get(installTime_);
    auto table = reply["android"];
    if (const auto text = table.Get<std::string>(); table.IsText() && !StringExtension::IsEmptyString(text))
      table = Json::Parse(text);
    // Names that match no FuncType are skipped, and only 1 switches on: a 2 is stored as off.
    for (auto& [name, value] : table.Members())
      if (const auto type = EnumValue<FuncType>(name)) switches_[*type] = value.Get<int>() == 1;
  } catch (const JsonError& error) {
    Log::Error("The server's switches can't be read: {0}", error.what());
  }
}
