#pragma once
// NativeBridge calls the phone's side of the app by name. On a desktop it keeps the calls, answers as a small phone
// would, and tests may change its answers:
//   NativeBridge::Get().answers["isAppInstalled"] = true;

#include <map>
#include <string>
#include <vector>

#include "engine/core/Args.h"

class NativeBridge {
 public:
  virtual ~NativeBridge() = default;
  static NativeBridge& Get();
  static void Set(NativeBridge* bridge);  // none for the desktop's own

  // A static method of the app's plug-in, and a method of the running activity.
  virtual engine::Value Call(std::string_view method, const engine::Args& args = {});
  virtual void CallActivity(std::string_view method, const engine::Args& args);

  std::map<std::string, engine::Value, std::less<>> answers;
  std::vector<std::pair<std::string, engine::Args>> calls;  // the last hundred

 protected:
  NativeBridge();

 private:
  void Keep(std::string_view method, const engine::Args& args);
};
