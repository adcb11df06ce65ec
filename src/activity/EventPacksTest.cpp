// The packs that live events sell for money.
#include "activity/ActivityManager.h"
#include "config/tables/Table.h"
#include "engine/testing/LogRecorder.h"
#include "store/StoreFixture.h"

namespace {

// A receipt without its record tells the product alone.
TEST_F(Paying, AnEventsReceiptFindsItsPackAlsoWhenTheRunsOwnTablesLackItAndWaitsWhenNoTableHasIt) {
  const LogRecorder log;
  for (const std::string type : {"FISHPOND_CLEANUP", "TREASURE_HUNT", "BUTTERFLY_WORKSHOP", "SUMMER_WATERMELON_3",
                                 "GIFT_BAG_LINK", "GIFT_BAG_SEND_ONE", "MULTIPLE_GIFT"}) {
    SCOPED_TRACE(type);
    auto& event = *ActivityManager::Instance().Find("OPS_EVENT_TYPE_" + type);
    Json empty = Json::Object();
    // Each of the event's tables is present but empty, so the pack can't come from the run's own
    // configuration.
    for (auto* table : event.Info().tables->Tables()) empty.Set(table->key, Json::List());
    StartEvent(type, 1, 2, empty.Write());
    // Needs an event that owns at least one product type, and the next line a shop row of that
    // type.
    const auto kind = event.Info().owns.products.front();
    const auto& product = *GlobalConfigManager::Instance().GetTableShopByType(kind).back();
    EXPECT_EQ(StoreHooks::Instance().Deliver({product}), Delivery::Done);
    Global::Shop unknown = product;
    // An id meant to be in no table: the same row otherwise, so only the failed lookup can turn
    // Done into Pending.
    unknown.Id = 987'654;
    EXPECT_EQ(StoreHooks::Instance().Deliver({unknown}), Delivery::Pending);
  }
}

}  // namespace
