/*
 * Connects the widgets of the player's offers screen to the properties of SellMarketViewData.
 * Describe registers the bindings under string names, Initialize attaches them to one set of view
 * data, and Cleanup detaches them again. No other logic lives here: what the properties hold is
 * decided by whoever fills the view data.
 */
#include "ui/market/SellMarketView.h"

#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void SellMarketView::Describe(engine::TypeBuilder<SellMarketView>& t) {
  t.Base<BaseView>();
  t.Field("_addButtons", &SellMarketView::_addButtons);
  t.Field("_sellSlots", &SellMarketView::_sellSlots);
  t.Field("_loading", &SellMarketView::_loading);
  t.Field("_addSlotButton", &SellMarketView::_addSlotButton);
  t.Field("_hideSlots", &SellMarketView::_hideSlots);
  t.Field("_selectedItem", &SellMarketView::_selectedItem);
  t.Field("_itemSelected", &SellMarketView::_itemSelected);
  t.Field("_quantity", &SellMarketView::_quantity);
  t.Field("_priceInput", &SellMarketView::_priceInput);
  t.Field("_commission", &SellMarketView::_commission);
  t.Field("_commissionStyle", &SellMarketView::_commissionStyle);
  t.Field("_confirmButtonStyle", &SellMarketView::_confirmButtonStyle);
  t.Field("_confirmAddingButton", &SellMarketView::_confirmAddingButton);
  t.Field("_confirming", &SellMarketView::_confirming);
}

// _hideSlots and _itemSelected are vectors of bindings, so they go through BindingExtensions and
// one property can drive several widgets. The others bind directly.
void SellMarketView::Initialize(SellMarketViewData& viewData) {
  _addButtons.Bind(viewData.AddSlotsButtons);
  _sellSlots.Bind(viewData.Items.Map().AsIndexed());
  _loading.Bind(viewData.Loading);
  _addSlotButton.Bind(viewData.CreateSlotCommand);
  BindingExtensions::Bind(_hideSlots, viewData.SlotCreation);
  _selectedItem.Bind(viewData.SelectedItemData);
  BindingExtensions::Bind(_itemSelected, viewData.ShowItemInfo);
  _quantity.Bind(viewData.QuantityText);
  _priceInput.Bind(viewData.SetPriceCommand);
  _commission.Bind(viewData.MarketCommission);
  _commissionStyle.Bind(viewData.CanPayMarketCommission);
  _confirmButtonStyle.Bind(viewData.ConfirmAvailable);
  _confirmAddingButton.Bind(viewData.ConfirmAddCommand);
  _confirming.Bind(viewData.Confirming);
}

// Mirrors Initialize binding by binding. Whatever gets bound there needs a line here too, or it
// would stay attached to view data that the screen has left.
void SellMarketView::Cleanup(SellMarketViewData&) {
  _addButtons.Clear();
  _sellSlots.Clear();
  _loading.Clear();
  _addSlotButton.Clear();
  BindingExtensions::Clear(_hideSlots);
  _selectedItem.Clear();
  BindingExtensions::Clear(_itemSelected);
  _quantity.Clear();
  _priceInput.Clear();
  _commission.Clear();
  _commissionStyle.Clear();
  _confirmButtonStyle.Clear();
  _confirmAddingButton.Clear();
  _confirming.Clear();
}

}  // namespace ui
