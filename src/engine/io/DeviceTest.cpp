/*
 * Checks that Device::IdOf repeats itself for the same input and differs otherwise.
 */
#include <gtest/gtest.h>

#include "engine/io/Device.h"

namespace engine {
namespace {

TEST(DeviceTest, EachUserOfEachMachineHasAnIdOfHisOwn) {
  const std::string machine = "0f9d3c5b7a1e4826b0c4d8e2f6a19375";
  const auto id = Device::IdOf(machine, 1000);
  EXPECT_EQ(Device::IdOf(machine, 1000), id);
  EXPECT_NE(Device::IdOf(machine, 1001), id);
  // Still 32 hex digits, so the difference comes from the digest and not from chance.
  EXPECT_NE(Device::IdOf("1" + machine.substr(1), 1000), id);
  for (auto* none : {"", "uninitialized"}) EXPECT_NE(Device::IdOf(none, 1000), Device::IdOf(none, 1000)) << none;
}

}  // namespace
}  // namespace engine
