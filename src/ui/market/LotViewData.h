#pragma once

#include <string>

#include "ui/controllers/SelectionController.h"
#include "ui/items/screens/information/ItemViewData.h"

// The data of a row of the players' market.
namespace ui {

// Who sells.
struct PlayerEntryViewData {
  Property<bool> Loading;  // until the seller is known
  Property<std::string> Name;
  Property<std::string> Rating;
};

// What one sees of one's own lots only.
struct OwnLotViewData {
  Property<bool> IsCanceled;    // on its way back
  Property<float> SecondsLeft;  // until the goods go back
  Property<Unit> CancelLotCommand;
  Property<bool> IsOwnLot;
};

struct LotViewData final : ISelectableView {
  ItemViewData Item;
  PlayerEntryViewData Seller;
  OwnLotViewData OwnLot;
  Property<std::string> Count;  // units left; empty when there are none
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
