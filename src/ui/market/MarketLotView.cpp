/*
 * Connects the widgets of an offer's row to LotViewData. MarketLotView passes the item, the seller
 * and the own-offer part to nested bindings and binds the count itself. Values then arrive through
 * the bound properties, without a call from the mappers to these views. Each binding made in
 * Initialize is released in Cleanup.
 */
#include "ui/market/MarketLotView.h"

#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

// --- PlayerEntryView

void PlayerEntryView::Describe(engine::TypeBuilder<PlayerEntryView>& t) {
  t.Base<BaseView>();
  t.Field("_name", &PlayerEntryView::_name);
  t.Field("_rating", &PlayerEntryView::_rating);
}

void PlayerEntryView::Initialize(PlayerEntryViewData& viewData) {
  _name.Bind(viewData.Name);
  _rating.Bind(viewData.Rating);
}

void PlayerEntryView::Cleanup(PlayerEntryViewData&) {
  _name.Clear();
  _rating.Clear();
}

// --- OwnMarketLotView

void OwnMarketLotView::Describe(engine::TypeBuilder<OwnMarketLotView>& t) {
  t.Base<BaseView>();
  t.Field("_cancelLotButton", &OwnMarketLotView::_cancelLotButton);
  t.Field("_timeLeft", &OwnMarketLotView::_timeLeft);
  t.Field("_ownLotInfoEnabled", &OwnMarketLotView::_ownLotInfoEnabled);
  t.Field("_lotCancelView", &OwnMarketLotView::_lotCancelView);
  t.Field("_cancelStyle", &OwnMarketLotView::_cancelStyle);
}

void OwnMarketLotView::Initialize(OwnLotViewData& viewData) {
  _cancelLotButton.Bind(viewData.CancelLotCommand);
  BindingExtensions::Bind(_timeLeft, viewData.SecondsLeft);
  // One row layout serves all offers: IsOwnLot decides whether the part for the player's own offer
  // is enabled.
  BindingExtensions::Bind(_ownLotInfoEnabled, viewData.IsOwnLot);
  BindingExtensions::Bind(_lotCancelView, viewData.IsCanceled);
  // IsCanceled drives both the cancel view and this style, so one write changes them together.
  _cancelStyle.Bind(viewData.IsCanceled);
}

void OwnMarketLotView::Cleanup(OwnLotViewData&) {
  _cancelLotButton.Clear();
  BindingExtensions::Clear(_timeLeft);
  BindingExtensions::Clear(_ownLotInfoEnabled);
  BindingExtensions::Clear(_lotCancelView);
  _cancelStyle.Clear();
}

// --- MarketLotView

void MarketLotView::Describe(engine::TypeBuilder<MarketLotView>& t) {
  t.Base<BaseView>();
  t.Field("_itemBinding", &MarketLotView::_itemBinding);
  t.Field("_sellerBinding", &MarketLotView::_sellerBinding);
  t.Field("_ownLotViewData", &MarketLotView::_ownLotViewData);
  t.Field("_count", &MarketLotView::_count);
}

void MarketLotView::Initialize(LotViewData& viewData) {
  _itemBinding.Bind(viewData.Item);
  _sellerBinding.Bind(viewData.Seller);
  // Bound for every row, including offers of other players, for which IsOwnLot is false.
  _ownLotViewData.Bind(viewData.OwnLot);
  _count.Bind(viewData.Count);
}

// A binding left out here would keep the row tied to the properties of its former offer.
void MarketLotView::Cleanup(LotViewData&) {
  _itemBinding.Clear();
  _sellerBinding.Clear();
  _ownLotViewData.Clear();
  _count.Clear();
}

}  // namespace ui
