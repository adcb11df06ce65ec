/*
 * Runs the pay level through short histories of visits and checks the level, the count of unpaid
 * days and the recorded day after each. The server clock is moved by hand, and the level is asked
 * for only at the end, which also closes the last visit's day.
 */
#include "config/tables/GlobalConfigManager.h"
#include "sdk/SDKEvents.h"
#include "sdk/storage/StoragePayLevel.h"
#include "store/PayLevelModel.h"
#include "testing/GameTest.h"

namespace {

using PayLevel = GameTest;

TEST_F(PayLevel, FollowsWhatWasPaidOnTheDaysBefore) {
  // By default a visit pays nothing and the next one is a day later; 0 stays on the same day, and
  // -1 turns the clock back.
  struct Visit {
    float pays = 0;
    int daysToNext = 1;
  };
  const struct {
    const char* what;
    int level;
    bool hasPaid;
    std::vector<Visit> visits;
    int then, unpaidDays;
  } kCases[] = {
      {"a large day", 0, false, {{4.99, 0}, {4.99}}, 1, 0},
      {"two small days", 0, false, {{0.99}, {0.99}}, 0, 0},
      {"three small days", 0, false, {{0.99}, {0.99}, {0.99}}, 1, 0},
      {"a broken run", 0, false, {{0.99}, {0.99}, {}, {0.99}}, 0, 0},
      {"three days without", 3, true, {{}, {}, {}}, 2, 0},
      {"an absence is one day", 3, false, {{0, 5}}, 3, 1},
      {"an absence on the floor", 1, true, {{0, 5}}, 1, 5},
      {"no floor before the first payment", 1, false, {{}, {}, {}, {}, {}}, 0, 0},
      {"the table's last level", 3, true, {{0.99}, {0.99}, {0.99}}, 3, 0},
      {"a clock that goes back", 0, false, {{9.99, -1}}, 0, 0},
  };
  auto& model = PayLevelModel::Instance();
  auto& record = PayLevelModel::Storage();
  for (auto& one : kCases) {
    ClearStorage(record);
    // Begins the cleared record today. The case's level is set afterwards, because beginning
    // writes the start level.
    model.UpdateState();
    record.payLevel = one.level;
    record.hasPay = one.hasPaid;
    // In "a broken run" the paying days count 1, 2, 0, 1, so the limit of three isn't reached.
    for (auto& visit : one.visits) {
      Global::Shop product;
      product.Price = visit.pays;
      // A price of 0 adds nothing, but still closes the day before, as any visit does.
      model.OnPaySuccess(product);
      Clock::SetServerMs(Clock::ServerMs() + visit.daysToNext * 86'400'000LL);
    }
    EXPECT_EQ(model.GetCurPayLevelConfig()->Id, one.then) << one.what;
    EXPECT_EQ(record.continueUnPayDays, one.unpaidDays) << one.what;
    EXPECT_EQ(record.dayId, PayLevelModel::CurDayId()) << one.what;
  }
}

TEST_F(PayLevel, OfASaveFromTheServerOutlastsTheArrivalOfTheGroups) {
  PayLevelModel::Instance().UpdateState();
  // The replaced save ends the wait for the group, so the configuration that comes next must not
  // write a start level over the 2.
  EventBus::Send(ProfileReplacedEvent{});
  PayLevelModel::Storage().payLevel = 2;
  EventBus::Send(ConfigHubUpdatedEvent{});
  EXPECT_EQ(PayLevelModel::Storage().payLevel, 2);
}

}  // namespace
