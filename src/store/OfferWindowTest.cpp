/*
 * Plays the offer window against a global list of packs that the tests change directly, in place
 * of a model. Take writes down the shopId and marks the pack as bought, so the string shows which
 * taps got through and in what order.
 */
#include "activity/ActivityFixture.h"
#include "economy/StoreHooks.h"
#include "engine/scene/Template.h"
#include "sdk/SDKEvents.h"
#include "store/OfferWindow.h"
#include "ui/ServeWindow.h"

namespace {

struct Stall {
  std::vector<Pack> packs;
  std::string taken;
} stall;

class UIStallController : public OfferWindow {
  std::vector<Pack> Packs() const override { return stall.packs; }
  std::int64_t TimeLeft() const override { return 3'600'000; }
  void Take(std::size_t index, const Pack& pack) override {
    stall.taken += std::to_string(pack.shopId) + " ";
    stall.packs[index].state = Pack::Bought;
  }
};

class Offer : public Playing<GameTest> {
 protected:
  static constexpr auto kPath = "Stall/UIStall";

  void OpenStall(const std::string& layout, std::vector<Pack> packs) {
    // Replaces the whole stall, so that neither packs nor taken ids carry over from another test.
    stall = {.packs = std::move(packs)};
    Provide(kPath, ParseTemplate(Format(R"(<Use template="Shop/{0}" name="UIStall"/>)", {layout}), kPath));
    ServeWindow<UIStallController>(kPath);
    Open(kPath);
  }
};

TEST_F(Offer, AGiftIsLockedUntilItsParcelIsBoughtAndTheLastClosesTheWindow) {
  OpenStall("OfferOfTwo", {{.shopId = 1, .goods = {{Diamond, 160}}}, {.goods = {{Energy, 80}}, .state = Pack::Locked}});
  // No action is bound to the lock, so this tap leaves no id in taken.
  Tap("Root/Gift2/ButtonLock");
  Tap("Root/Gift1/Button");
  // The test unlocks the gift itself; the second that passes lets the window redraw it with its
  // free button.
  stall.packs[1].state = Pack::Free;
  Pass(1);
  Tap("Root/Gift2/ButtonFree");
  // The gift has no shopId, hence the 0 after the parcel's 1.
  EXPECT_EQ(stall.taken, "1 0 ");
  EXPECT_FALSE(Shows(kPath));
}

TEST_F(Offer, ItShowsWhatFitsAtTheStoresPricesAndATapBuysWhatIsShownOrNothing) {
  const std::vector<ResData> many(7, {Energy, 100});
  OpenStall("OfferOfFour",
            {{.shopId = 1, .goods = many}, {.shopId = 2}, {.shopId = 3}, {.shopId = 4, .discount = 33}, {.shopId = 5}});
  EXPECT_EQ(Find("Root/Gift1/RewardGroup")->AllBelow<Text>(false).size(), 5u);
  StoreHooks::Instance().price = [](int shopId) { return Format("{0} €", {shopId}); };
  EventBus::Send(IAPInitialized{});
  EXPECT_EQ(TextAt("Root/Gift2/Button/Text"), "2 €");

  // No time passes before the click, so the cell still holds shopId 2 while the list says 6. The
  // tap is refused, and its redraw brings the new price.
  stall.packs[1].shopId = 6;
  Find("Root/Gift2/Button")->Get<Button>()->Click();
  EXPECT_EQ(stall.taken, "");
  EXPECT_EQ(TextAt("Root/Gift2/Button/Text"), "6 €");
}

}  // namespace
