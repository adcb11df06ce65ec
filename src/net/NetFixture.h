#pragma once
// NetTest is the save, the login and the analytics of a fresh device, without a game around them, against the real
// server.

#include <gtest/gtest.h>

#include "engine/io/Preferences.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "net/Register.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "testing/TestServer.h"

class NetTest : public testing::Test {
 protected:
  static constexpr double kFrame = 0.1;

  NetTest() {
    Preferences::Open("");
    Clock::SetUtcMs(1'700'000'000'000);
    Clock::SetServerMs(Clock::UtcMs());
    RegisterNet();
  }
  ~NetTest() override {
    End();
    Device::Get().reachability = Reachability::Local;
  }

  static void End() {
    Engine::Shutdown();
    ResetSingletons();
  }
  static void Restart(const std::function<void()>& meanwhile = [] {}) {
    End();
    meanwhile();
    RegisterNet();
  }
  static void Pass(double seconds) {
    for (; seconds > kFrame / 2; seconds -= kFrame) Engine::Step(kFrame);
  }
  static void SetNetwork(bool on) {
    Device::Get().reachability = on ? Reachability::Local : Reachability::None;
    Pass(1.1);
  }
  // How it has ended a second later, if it has.
  static std::optional<bool> Login() {
    const auto result = std::make_shared<std::optional<bool>>();
    Account().Login([result](bool success) { *result = success; });
    Pass(1);
    return *result;
  }

  static APIManager& API() { return APIManager::Instance(); }
  static AccountManager& Account() { return AccountManager::Instance(); }
  static StorageManager& Save() { return StorageManager::Instance(); }
  static StorageCommon& Common() { return Save().GetStorage<StorageCommon>(); }
  static StorageHome& Home() { return Save().GetStorage<StorageHome>(); }

  // The names of what was sent since the last call, without the analytics.
  std::string Sent() {
    std::string names;
    for (auto& request : server_.Heard())
      if (request.name != "CSendEvents") names += (names.empty() ? "" : " ") + request.name;
    server_.Forget();
    return names;
  }

  TestServer server_;
};
