/*
 * Drives the player's own offers through the whole market screen: choosing items, setting a price,
 * paying the fee, withdrawing, and being refused. Each test first puts items in the stash and
 * fills the scripted service, then opens the screen, because the screen reads both. Afterwards it
 * presses controls by name and compares the visible texts and the log of deals in the service.
 */
#include "MarketFixture.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "items/filters/AccountFilters.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/market/MarketController.h"
#include "ui/market/SellMarketController.h"

namespace ui {

class SellMarketTest : public MarketScreenTest {
 protected:
  // The text below this caption.
  static std::string TextOf(const engine::Component& where, std::string_view fact) {
    // A fact is an object with the caption's name and a child "Value" that holds the text. Hidden
    // ones are passed over, and without a match the result reads like "no Fee", which makes a
    // failed comparison readable.
    for (const auto* label : where.Object().FindAllBelow<engine::Label>()) {
      const engine::SceneObject& object = label->Object();
      if (object.Name() == "Value" && object.IsActiveInHierarchy() && object.Parent()->Name() == fact)
        return label->Text();
    }
    return "no " + std::string(fact);
  }
  // The amount of a price or a fee, without its currency.
  static std::string MoneyOf(const engine::Component& where, std::string_view fact) {
    const std::string text = TextOf(where, fact);
    // Takes what follows the last space. Without a space rfind gives npos, and npos + 1 wraps to
    // 0, so the whole text is returned.
    return text.substr(text.rfind(' ') + 1);
  }
  static int CountShown(const engine::Component& where, std::string_view name) {
    int count = 0;
    for (const auto* view : where.Object().FindAllBelow<BaseView>())
      count += view->Object().Name() == name && view->Object().IsActiveInHierarchy();
    return count;
  }
  void Tap(const items::Item& item) {
    auto* cell = screen->Object().FindBelow<PageItemsContainerController>()->FindItemView(item.Id());
    // A failed ASSERT leaves this helper but not the test that called it.
    ASSERT_TRUE(cell);
    engine::PointerEvent e;
    cell->OnPointer(engine::PointerKind::Click, e);
    Pass();
  }
  void Type(std::string price) { screen->Object().FindBelow<engine::TextField>()->SetText(std::move(price)); }
  void AnswerBox(bool confirm) {
    const auto& box = *engine::FindInScenes<MessageBox>();
    (confirm ? box.ConfirmButton() : box.CancelButton()).Click();
    Pass(0.6);
  }
  // Opens the market and switches to the player's own offers.
  void OpenOwnOffers() {
    screen = &Open<MarketController>("UI/Screens/MarketView");
    // The screen opens on the lots to buy, so a failure here means that the later checks would
    // look at the wrong list.
    EXPECT_TRUE(Press(*screen, "Switch"));
    Pass();
  }

  MarketController* screen = nullptr;
};

// Two stacks of the same item are sold as one offer, whose units are added up while the request
// still lists each stack.
TEST_F(SellMarketTest, EqualItemsBecomeOneOffer) {
  const items::Item& rations = PutInStash(meta::Ration, {0, 0}, 7);
  const items::Item& more = PutInStash(meta::Ration, {1, 0}, 3);
  const items::Item& board = PutInStash(meta::Board, {2, 0});  // has no price
  PutInStash(meta::Coins, {3, 0}, 100);
  service.Configuration->PlaceLotCommissions.push_back(
      {.Ti = 0.05f, .Tr = 0.05f, .PowerMultiplier = 1.25f, .PowerBase = 4, .LogBase = 10});
  // One of three slots is taken, so two places for new offers remain and the caption reads 1/3.
  service.OwnSlots = {.SlotsCount = 3, .Lots = {MakeLot(11, account.Account.GetId(), 4, 20)}, .Rating = 4.5f};
  OpenOwnOffers();
  EXPECT_EQ(CountShown(*screen, "AddLot"), 2);
  EXPECT_EQ(TextOf(*screen, "Offers"), "1/3");
  EXPECT_EQ(TextOf(*screen, "Rating"), "4.50");

  Press(*screen, "Add");
  Pass();
  Tap(board);
  EXPECT_EQ(ShownMessage(), "not-for-market") << "items without a price can't be chosen";
  // The message has to be closed before the test goes on with the screen.
  AnswerBox(true);
  // Nothing has been chosen yet, because the refused board doesn't count.
  EXPECT_FALSE(Press(*screen, "Confirm"));
  Tap(rations);
  Tap(more);
  EXPECT_EQ(TextOf(*screen, "Units"), "10");
  const auto& price = *screen->Object().FindBelow<engine::TextField>();
  EXPECT_EQ(price.Text(), "10") << "the usual price is proposed";
  // Ten units at 10 each are worth 100, for which these commission settings give a fee of 10.
  EXPECT_EQ(MoneyOf(*screen, "Fee"), "10");
  // Letters, a negative number, zero and a number above the int32 limit of 2147483647 all empty
  // the field, and the fee falls back to 0.
  for (const char* text : {"abc", "-5", "0", "3000000000"}) {
    Type(text);
    EXPECT_EQ(price.Text(), "") << text;
    EXPECT_EQ(MoneyOf(*screen, "Fee"), "0") << text;
  }
  Press(*screen, "Confirm");
  EXPECT_EQ(service.Told, "") << "an offer needs a price";

  Type("15");
  Press(*screen, "Confirm");
  // The second press comes before any time has passed. It must not send the offer again, or Told
  // would hold the same text twice.
  Press(*screen, "Confirm");
  Pass();
  EXPECT_EQ(service.Told, "offer 7 3 for 15; ");
  EXPECT_EQ(CountShown(*screen, "AddLot"), 2) << "the list of offers is open again";
}

TEST_F(SellMarketTest, TheFeeDecidesAnewAfterEachChange) {
  const items::Item& rations = PutInStash(meta::Ration, {0, 0}, 10);
  // The 12 coins cover the fee of 10 for ten units at 10, but not the fee at a price of 1000.
  PutInStash(meta::Coins, {1, 0}, 12);
  service.Configuration->PlaceLotCommissions.push_back(
      {.Ti = 0.05f, .Tr = 0.05f, .PowerMultiplier = 1.25f, .PowerBase = 4, .LogBase = 10});
  service.OwnSlots = {.SlotsCount = 1};
  OpenOwnOffers();
  Press(*screen, "Add");
  Pass();
  Tap(rations);
  Type("1000");
  Press(*screen, "Confirm");
  Pass();
  EXPECT_EQ(ShownMessage(), "fee-too-high");
  AnswerBox(true);
  // The refusal leaves the item chosen, so a new price is enough to try again.
  Type("10");
  Press(*screen, "Confirm");
  Pass();
  EXPECT_EQ(service.Told, "offer 10 for 10; ");
}

TEST_F(SellMarketTest, WithdrawsAnOfferOnceItIsConfirmed) {
  service.OwnSlots = {.SlotsCount = 2, .Lots = {MakeLot(11, account.Account.GetId(), 4, 20)}};
  OpenOwnOffers();
  // Opening the screen has already requested the slots, so later requests are counted from here.
  const int requests = service.SlotsRequests;
  Press(*screen, "Withdraw");
  EXPECT_EQ(ShownMessage(), "confirm-withdraw");
  AnswerBox(false);
  EXPECT_EQ(service.Told, "");
  Press(*screen, "Withdraw");
  // The scripted market doesn't change its lots on a cancellation. The new state must be set
  // before the confirmation, because the screen then requests the slots again and shows what it
  // finds.
  service.OwnSlots.Lots[0]->GetComponent<meta::market::MarketLotComponent>()->Status =
      meta::market::MarketLotState::CancelRequested;
  AnswerBox(true);
  EXPECT_EQ(service.Told, "cancel 11; ");
  EXPECT_EQ(service.SlotsRequests, requests + 1);
  EXPECT_FALSE(Press(*screen, "Withdraw")) << "a withdrawn offer can't be withdrawn again";
  EXPECT_EQ(CountShown(*screen, "Withdrawn"), 1);
  EXPECT_EQ(ShownMessage(), "");
}

TEST_F(SellMarketTest, ExplainsRefusalsAndALostMarket) {
  // An account below level 50 gets the configured message instead of the list of its offers.
  service.Configuration->PlaceLotUnlockRequirement =
      std::make_shared<items::AccountLevelFilter>(50, std::nullopt, items::FilterPolicy::WithAll);
  service.Configuration->PlaceLotUnlockRequirementMessage = {"Market", 43028};
  OpenOwnOffers();
  EXPECT_EQ(engine::FindInScenes<MessageBox>()->Object().FindBelow<engine::LocalizedText>()->GetString().Entry().id,
            43028);
  EXPECT_EQ(CountShown(*screen, "SellMarket"), 0);
  AnswerBox(true);

  service.Configuration->PlaceLotUnlockRequirement = nullptr;
  service.OwnSlots.Error = items::ErrorCodes::ServiceUnavailable;
  Press(*screen, "Switch");
  Pass();
  EXPECT_EQ(ShownMessage(), "market-unavailable");
  // The screen stays open behind the message and closes once the player has answered it.
  EXPECT_EQ(closed, 0);
  AnswerBox(true);
  EXPECT_EQ(closed, 1);
}

}  // namespace ui
