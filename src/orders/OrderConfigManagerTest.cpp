/*
 * Checks that RandomHeadId avoids the customers already shown and stays within the type asked for.
 */
#include <gtest/gtest.h>

#include "orders/OrderConfigManager.h"

namespace {

TEST(OrderConfigManagerTest, ANewOrderShowsACustomerWhoIsNotThereYet) {
  OrderConfigManager tables;
  tables.InitConfig(R"({"orderfix": [], "orderrandom": [], "orderfilter": [], "orderitem": [], "orderextend": [],
      "orderweight": [], "orderhead": [{"Id": 1}, {"Id": 2}, {"Id": 3}, {"Id": 4, "Type": 1}]})");
  // The pick is random, so one round could pass by luck; twenty hardly can.
  for (int i = 0; i < 20; ++i) {
    EXPECT_EQ(tables.RandomHeadId(0, {1, 3, 3}), 2);
    EXPECT_NE(tables.RandomHeadId(0, {1, 2, 3}), 4) << "all are shown";
  }
  EXPECT_EQ(tables.RandomHeadId(7, {}), 0);
}

}  // namespace
