#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/data/ViewDataList.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/market/LotViewData.h"

namespace ui {

struct SellMarketViewData {
  ViewDataList<Property<Unit>> AddSlotsButtons;  // CreateSlotCommand for each free slot
  ListViewData<int32_t, items::ItemPtr, LotViewData> Items;
  Property<std::optional<int32_t>> SelectedLotIndex;
  Property<bool> Loading;  // the player's offers
  Property<Unit> CreateSlotCommand;

  // --- The new offer

  Property<bool> SlotCreation;    // the player is making one
  ItemViewData SelectedItemData;  // the first chosen item
  Property<bool> ShowItemInfo;    // whether there is one
  Property<int32_t> Quantity;     // units of all chosen items
  Property<std::string> QuantityText{Quantity, [](int32_t quantity) { return std::to_string(quantity); }};
  Property<std::string> SetPriceCommand;  // as the player types it
  Property<int32_t> PricePerItem;         // 0 without a price
  Property<std::string> MarketCommission;
  Property<bool> CanPayMarketCommission;
  Property<bool> ConfirmAvailable;
  Property<Unit> ConfirmAddCommand;
  Property<bool> Confirming;  // the market hasn't answered yet
};

class SellMarketView final : public BoundView<SellMarketViewData> {
 public:
  ENGINE_TYPE(SellMarketView)

 private:
  void Initialize(SellMarketViewData& viewData) override;
  void Cleanup(SellMarketViewData& viewData) override;

  GenericListView _addButtons;
  GenericListView _sellSlots;
  BaseViewBinding _loading;
  ButtonBinding _addSlotButton;
  std::vector<BaseViewBinding> _hideSlots;
  NestedViewBinding<ItemViewData> _selectedItem;
  std::vector<BaseViewBinding> _itemSelected;
  TextBinding _quantity;
  TextInputBinding _priceInput;
  TextBinding _commission;
  UiStyleBinding<bool> _commissionStyle;
  UiStyleBinding<bool> _confirmButtonStyle;
  ButtonBinding _confirmAddingButton;
  BaseViewBinding _confirming;
};

}  // namespace ui
