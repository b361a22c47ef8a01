#pragma once

#include <string>

#include "ui/framework/data/SelectionController.h"
#include "ui/items/screens/information/ItemViewData.h"
#include "ui/items/views/interactions/OwnLotViewData.h"

// The data of a row of the players' market.
namespace ui {

// The seller of an offer.
struct PlayerEntryViewData {
  Property<bool> Loading;  // until the seller is known
  Property<std::string> Name;
  Property<std::string> Rating;
};

struct LotViewData final : ISelectableView {
  ItemViewData Item;
  PlayerEntryViewData Seller;
  OwnLotViewData OwnLot;
  Property<std::string> Count;  // units left; empty when there are none, ∞ when there is no end
  Property<bool> Selected;

  void SetSelected(bool value) override {
    Selected.OnNext(value);
    Item.SetSelected(value);
  }

 private:
  // A tap on the tile selects the row.
  engine::Subscription _itemSelected =
      Item.SelectCommand.Subscribe([this](const Unit&) { SelectCommand.OnNext(Unit()); });
};

}  // namespace ui
