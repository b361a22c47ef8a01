/*
 * Checks the mappers that fill the data of an item tile. One writes the price, the other passes on
 * the current click handler of the list. Price changes are picked up by mapping again, while a new
 * handler reaches the tile by itself until the mapper is cleared for that tile.
 */
#include "ItemsUiFixture.h"
#include "items/components/EconomicComponents.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"

namespace ui {

TEST_F(ItemsUiTest, TilesHideThePriceOfFreeItems) {
  const items::ItemPtr board = PutInStash(meta::Board, {0, 0}).shared_from_this();
  ItemPriceController mapper;
  ItemViewData tile;
  const auto expectPrice = [&](bool hasPrice, const char* context) {
    mapper.InitializeFrom(board, tile);
    EXPECT_EQ(tile.HasPrice.Value(), hasPrice) << context;
    // Flag and text have to agree, since the same tile is filled again and again.
    EXPECT_EQ(tile.Price.Value().empty(), !hasPrice) << context;
  };
  expectPrice(false, "not on offer");
  board->AddComponent(std::make_unique<items::CommodityComponent>());
  auto& offer = *board->GetComponent<items::CommodityComponent>();
  // A price of 0 coins is treated like no offer at all.
  offer.Price.Items = {{IdOf(meta::Coins), 0}};
  expectPrice(false, "for free");
  offer.Price.Items[0].Count = 20;
  expectPrice(true, "on offer");
}

TEST_F(ItemsUiTest, TilesFollowTheHandlersOfTheirList) {
  const items::ItemPtr board = PutInStash(meta::Board, {0, 0}).shared_from_this();
  // Only the addresses of the two instances matter, so the methods do nothing.
  struct Selection final : IItemSelectionController {
    void OnItemClick(engine::PointerEvent&, ItemView&, bool, bool&) override {}
    void ResetClick(engine::PointerEvent&, ItemView&) override {}
    items::Item* InteractionItem() const override { return nullptr; }
    void ResetSelection() override {}
    void ResetInteractionItem() override {}
    void StopInteraction() override {}
  } first, second;
  Property<IItemSelectionController*> selection;
  Property<DraggableItemController*> drags;
  selection.OnNext(&first);
  ItemEventsHandlerMapper::HighlightingProvider highlighting;
  ItemEventsHandlerMapper mapper(selection, drags, highlighting);
  ItemViewData tile;
  mapper.InitializeFrom(board, tile);
  EXPECT_EQ(tile.ClickEventsHandler.Value(), &first);
  selection.OnNext(&second);
  EXPECT_EQ(tile.ClickEventsHandler.Value(), &second);
  mapper.Clear(tile);
  // Sent after Clear, so a subscription left behind would put the first handler back into the
  // tile.
  selection.OnNext(&first);
  EXPECT_EQ(tile.ClickEventsHandler.Value(), nullptr);
}

}  // namespace ui
