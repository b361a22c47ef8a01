/*
 * Drives the quantity dialog the way a player does: buttons are found by object name and clicked,
 * and labels are read back by name. Ask opens the box and hands it a callback that keeps the
 * confirmed count, so a test can compare the number on screen with the number reported. Some tests
 * fill the same box several times, which shows whether anything of an earlier item lingers.
 */
#include "ItemsUiFixture.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "items/components/EconomicComponents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"

namespace ui {

struct ItemMessageBoxTest : ItemsUiTest {
  void Press(std::string_view name) const {
    // Hidden buttons are skipped and an unknown name clicks nothing, so an absent button is
    // noticed only by the checks that follow.
    for (ButtonController* button : box.Object().FindAllBelow<ButtonController>())
      if (button->Object().Name() == name && button->IsVisible()) button->Click();
  }
  std::string Text(std::string_view name) const {
    for (const engine::Label* label : box.Object().FindAllBelow<engine::Label>())
      if (label->Object().Name() == name) return label->Text();
    // An absent label must not pass for an empty one, because empty text is an expected value for
    // the price.
    throw engine::Argument("name");
  }
  void Ask(items::Item& item, int32_t quantity) {
    box.InitializeFrom(ItemMessageBoxController::Purpose::Buy, item, quantity, "",
                       [this](int32_t count) { chosen = count; });
    box.SetVisible(true);
  }

  ItemMessageBoxController& box = ShowOnScreen<ItemMessageBoxController>("UI/Items/ItemMessageBox");
  int32_t chosen = 0;
};

TEST_F(ItemMessageBoxTest, OffersTheAvailableQuantityUpToALimit) {
  items::Item& ration = PutInStash(meta::Ration, {0, 0});
  // Pairs of the offered quantity and the highest number to choose: 350 is cut to 200, and -1 also
  // leads to 200.
  const std::pair<int32_t, int32_t> cases[] = {{1, 1}, {7, 7}, {350, 200}, {-1, 200}};
  for (const auto& [quantity, most] : cases) {
    Ask(ration, quantity);
    EXPECT_EQ(Text("Chosen"), "1");
    Press("All");
    // The number already stands at its maximum, so this must not step from 7 to 8.
    Press("More");
    EXPECT_EQ(Text("Chosen"), std::to_string(most)) << quantity;
    Press("Confirm");
    EXPECT_EQ(chosen, most) << quantity;
  }
}

TEST_F(ItemMessageBoxTest, SliderStandsWhereTheNumberIs) {
  Ask(PutInStash(meta::Ration, {0, 0}), 2);
  auto& slider = *box.Object().FindBelow<engine::Slider>();
  slider.SetValue(1.6f);
  EXPECT_EQ(slider.Value(), 2);
  EXPECT_EQ(Text("Chosen"), "2");
}

TEST_F(ItemMessageBoxTest, ConfirmButtonSaysWhatItDoes) {
  using enum ItemMessageBoxController::Purpose;
  items::Item& ration = PutInStash(meta::Ration, {0, 0});
  const std::pair<ItemMessageBoxController::Purpose, std::string_view> cases[] = {
      {Buy, "buy"}, {Sell, "sell"}, {AddToCart, "add-to-cart"}};
  for (const auto& [purpose, text] : cases) {
    box.InitializeFrom(purpose, ration, 7, "", {});
    for (const ButtonController* button : box.Object().FindAllBelow<ButtonController>())
      if (button->Object().Name() == "Confirm")
        EXPECT_EQ(button->Object().FindBelow<engine::LocalizedText>()->GetString().Entry().key, text);
  }
}

TEST_F(ItemMessageBoxTest, ForgetsThePriceOfTheFormerItem) {
  items::Item& goods = PutInStash(meta::Ration, {0, 0});
  goods.AddComponent(std::make_unique<items::CommodityComponent>());
  goods.GetComponent<items::CommodityComponent>()->Price.Items = {{meta::IdOf(meta::Coins), 20}};
  Ask(goods, 7);
  EXPECT_NE(Text("Price"), "");
  // The board carries no commodity component, so the price of the goods has to go.
  Ask(PutInStash(meta::Board, {1, 0}), 7);
  EXPECT_EQ(Text("Price"), "");
}

}  // namespace ui
