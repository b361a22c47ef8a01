/*
 * Follows a purchase through its dialog: the check against the wallet, the question to the player,
 * the shop's answer and the report to the caller. A callback plays the shop: it notes the count
 * and returns a task that the test completes through purchase. The outcomes are gathered in
 * results, so a test sees both what was reported and how often.
 */
#include "ItemsUiFixture.h"
#include "engine/scene/Scenes.h"
#include "items/components/EconomicComponents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/views/interactions/BuyCommodityController.h"

namespace ui {

struct BuyCommodityTest : ItemsUiTest {
  using Result = BuyCommodityController::OperationResult;

  BuyCommodityTest() {
    // These 100 coins are the limit for the tests: a price of 60 can be paid, 101 can't.
    PutInStash(meta::Coins, {0, 0}, 100);
    engine::LocalizedString question("ItemButtons", "confirm-sale"), tooDear("ItemButtons", "not-bought");
    dialog = std::make_shared<BuyCommodityController>(
        BuyCommodityController::Messages{tooDear, {.Message = question, .ShowCancelButton = true}, {}},
        services->Get<ItemMessageBoxController>(), uiManager,
        [this](const items::ItemPtr&, int32_t count) {
          // The task stays open until the test sets purchase, so the screen can be checked while
          // the shop hasn't answered.
          bought = count;
          return purchase.GetTask();
        },
        wallet);
  }
  // The dialog may report at once, as with a refusal, or after a later Pass, so results can grow
  // after this method returns.
  void Buy(int32_t price, int32_t stock) {
    const items::ItemPtr item = account.Items.Create(meta::IdOf(meta::Ration));
    items::PriceDto one;
    one.Items = {{meta::IdOf(meta::Coins), price}};
    item->AddComponent(std::make_unique<items::CommodityComponent>(one, stock));
    dialog->InitializeFrom(item, [this](const Result& result) { results.push_back(result.ErrorInfo.ErrorCode); });
  }
  // FAIL returns from the function, which therefore has to return void. Hidden buttons are left
  // out of the search.
  static void Press(std::string_view name) {
    for (const ButtonController* button :
         engine::FindInScenes<MessageBox>()->Object().FindAllBelow<ButtonController>(engine::Search::Active))
      if (button->Object().Name() == name) return button->Click();
    FAIL() << "no button " << name;
  }

  std::shared_ptr<BuyCommodityController> dialog;
  engine::TaskSource<Result> purchase;
  int32_t bought = 0;
  std::vector<items::ErrorCodes> results;
};

TEST_F(BuyCommodityTest, AsksBeforeSpendingMoney) {
  // Nothing is spent at a price of 0, so the purchase begins without a question.
  Buy(0, 1);
  EXPECT_EQ(bought, 1);
  purchase.Set({.Success = true});
  Pass();
  ASSERT_EQ(results.size(), 1u);

  bought = 0;
  // The old source is already completed, and its task would answer the next purchase at once.
  purchase = engine::TaskSource<Result>();
  Buy(60, 1);
  EXPECT_EQ(ShownMessage(), "confirm-sale");
  Press("Cancel");
  Pass(0.6);
  EXPECT_EQ(ShownMessage(), "");
  // Cancelling is reported to the caller as well, but the shop isn't asked.
  EXPECT_EQ(results.size(), 2u);
  EXPECT_EQ(bought, 0);

  Buy(60, 1);
  Press("Confirm");
  Pass(0.6);
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(ShownMessage(), "confirm-sale") << "the question stays until the shop answers";
  purchase.Set({.Success = false, .ErrorInfo = items::ErrorInfo(items::ErrorCodes::NotEnoughSpaceInStorage)});
  Pass(0.6);
  EXPECT_EQ(ShownMessage(), "error-not-enough-space-in-storage");
  EXPECT_EQ(results.back(), items::ErrorCodes::NotEnoughSpaceInStorage);
}

TEST_F(BuyCommodityTest, RefusesTooExpensiveItems) {
  // One coin more than the wallet holds: the refusal comes at once, without a question.
  Buy(101, 1);
  EXPECT_EQ(ShownMessage(), "not-bought");
  EXPECT_EQ(results, std::vector{items::ErrorCodes::NotEnoughZazoruInPlayer});
  EXPECT_EQ(bought, 0);
}

}  // namespace ui
