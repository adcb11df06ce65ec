/*
 * Answers on a desktop for the phone's side: Get gives the bridge that Set chose, or else one
 * built at its first use, and a call is kept first and then answered from a table.
 */
#include "platform/NativeBridge.h"

#include "engine/core/Log.h"

namespace {
NativeBridge* chosen = nullptr;
}

NativeBridge& NativeBridge::Get() {
  struct Desktop : NativeBridge {};
  static Desktop desktop;
  return chosen ? *chosen : desktop;
}
// The pointer isn't owned here, so the bridge must live until another is set.
void NativeBridge::Set(NativeBridge* bridge) { chosen = bridge; }

NativeBridge::NativeBridge()
    : answers{{"getVersionName", "1.0.0"},
              {"getVersionCode", 1},
              {"getDeviceType", "Desktop"},
              {"paste", ""},
              {"isUserNotificationEnabled", true}} {}

engine::Value NativeBridge::Call(std::string_view method, const engine::Args& args) {
  Keep(method, args);
  // What was copied is what paste gives from then on.
  if (method == "copy") answers["paste"] = args.Get<std::string>(0);
  auto answer = answers.find(method);
  return answer == answers.end() ? engine::Value() : answer->second;
}

void NativeBridge::CallActivity(std::string_view method, const engine::Args& args) { Keep(method, args); }

void NativeBridge::Keep(std::string_view method, const engine::Args& args) {
  Log::Note("phone: {0}", method);
  if (calls.size() >= 100) calls.erase(calls.begin());
  calls.emplace_back(method, args);
}
