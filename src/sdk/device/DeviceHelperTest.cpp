/*
 * Checks what DeviceHelper and the native bridge make of the device's data and which calls reach
 * the phone. The bridge here records its calls and gives prepared answers, so a test sets an
 * answer, calls a function and looks at the last call.
 */
#include <gtest/gtest.h>

#include "engine/io/Device.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "testing/GameTest.h"

namespace {

TEST(DeviceHelper, ReadsTheVersionFromTheSystemsName) {
  // A reference into the shared device, so the loop changes what DeviceHelper reads; the copy puts
  // it back at the end.
  auto& system = Device::Get().operatingSystem;
  auto own = system;
  struct {
    const char* name;
    int main, secondary;
  } cases[] = {
      {"Android OS 13 / API-33", 33, 0}, {"Android OS 13", 0, 0}, {"Linux 6.1.0-13", 6, 1}, {"BeOS", 0, 0}, {"", 0, 0}};
  for (auto& [name, main, secondary] : cases) {
    system = name;
    EXPECT_EQ(DeviceHelper::GetMainOSVersion(), main) << name;
    EXPECT_EQ(DeviceHelper::GetSecondaryOSVersion(), secondary) << name;
  }
  system = own;
}

TEST(DeviceHelper, ThePhoneStartsWithTheAdUnitsOfThisApp) {
  const auto own =
      Format(R"({{"package": "{0}", "inter-a": "A", "rv-a": "B", "rv-i": "x"}})", {WrenlyNativeBridge::kPackage});
  const std::string other = R"({"package": "other", "inter-a": "x", "rv-a": "x"})";
  const std::pair<std::string, std::string> cases[] = {
      {"[" + other + "," + own + "]", "AB"}, {"[" + other + "]", ""}, {"damaged", ""}, {"", ""}};
  for (auto& [adUnits, ids] : cases) {
    WrenlyNativeBridge::Initialize(adUnits);
    // Damaged or foreign ad units must still lead to the call, with two empty ids.
    auto& [method, args] = NativeBridge::Get().calls.back();
    EXPECT_EQ(method, "initialize");
    EXPECT_EQ(args.Get<std::string>(0) + args.Get<std::string>(1), ids) << adUnits;
  }
}

TEST(DeviceHelper, ThePhoneIsCalledByName) {
  WrenlyNativeBridge::Copy("a coupon");
  EXPECT_EQ(WrenlyNativeBridge::Paste(), "a coupon");
  DeviceHelper::ScheduleLocalNotification(7, "Energy", "It is full", 60);
  auto& [method, args] = NativeBridge::Get().calls.back();
  EXPECT_EQ(method, "ScheduleLocalNotification");
  // The id 7 followed by the 60 seconds, both passed as texts.
  EXPECT_EQ(args.Get<std::string>(0) + args.Get<std::string>(3), "760");

  // Starts at -1, so that a 0 can come only from the callback.
  int told = -1;
  NativeBridge::Get().answers["isFacebookDataAccessExpired"] = true;
  WrenlyNativeBridge::ReauthorizeFacebookDataAccess([&told](int renewed) { told = renewed; });
  EXPECT_EQ(told, 0);
}

// A machine without an id tells another one at each start.
TEST_F(GameTest, TheSaveKeepsTheIdOfItsDevice) {
  // The first call writes the id to the save. Had it not been kept, "another" would come back
  // after Kill.
  const auto id = DeviceHelper::GetDeviceId();
  Device::Get().uniqueId = "another";
  Kill();
  EXPECT_EQ(DeviceHelper::GetDeviceId(), id);
}

}  // namespace
