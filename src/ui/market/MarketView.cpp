/*
 * Connects the frame of the market screens to MarketViewData: Describe gives the engine the names
 * of the widget fields, Initialize binds each of them to a property of the view data, and Cleanup
 * clears the same bindings. A new widget needs a line in all three.
 */
#include "ui/market/MarketView.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void Describe(engine::TypeBuilder<MarketViewData::MarketMode>& t) {
  t.Value("Buy", MarketViewData::MarketMode::Buy);
  t.Value("Sell", MarketViewData::MarketMode::Sell);
}

void MarketView::Describe(engine::TypeBuilder<MarketView>& t) {
  t.Base<BaseView>();
  t.Field("_backButton", &MarketView::_backButton);
  t.Field("_marketModeSwitcher", &MarketView::_marketModeSwitcher);
  t.Field("_marketModeToggleText", &MarketView::_marketModeToggleText);
  t.Field("_balanceLabel", &MarketView::_balanceLabel);
  t.Field("_slotsLabel", &MarketView::_slotsLabel);
  t.Field("_ratingLabel", &MarketView::_ratingLabel);
  t.Field("_marketStateToggles", &MarketView::_marketStateToggles);
}

void MarketView::Initialize(MarketViewData& viewData) {
  _backButton.Bind(viewData.Back);
  _marketModeSwitcher.Bind(viewData.SelectedMarketMode);
  _marketModeToggleText.Bind(viewData.MarketModeToggleText);
  _balanceLabel.Bind(viewData.Balance);
  _slotsLabel.Bind(viewData.Slots);
  _ratingLabel.Bind(viewData.Rating);
  // The toggles are a list, so they are bound through the extension functions; all of them send
  // the same command.
  BindingExtensions::Bind(_marketStateToggles, viewData.ToggleMarketModeCommand);
}

void MarketView::Cleanup(MarketViewData&) {
  _backButton.Clear();
  _marketModeSwitcher.Clear();
  _marketModeToggleText.Clear();
  _balanceLabel.Clear();
  _slotsLabel.Clear();
  _ratingLabel.Clear();
  BindingExtensions::Clear(_marketStateToggles);
}

}  // namespace ui
