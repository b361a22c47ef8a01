/*
 * Binds a tile of a list to the offer in its item: the tile shows the count and either a button to
 * buy, a button to withdraw or a countdown. Two subscriptions are kept for each tile, both keyed
 * by its address: one for clicks, one for changes of the balance. Clear ends both, so it has to
 * run before the tile goes away.
 */
#include "ui/items/views/interactions/ItemBuyButtonController.h"

#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "items/components/EconomicComponents.h"
#include "meta/payments/IWallet.h"
#include "ui/items/views/interactions/BuyCommodityController.h"
#include "ui/items/views/interactions/OwnLotViewData.h"

namespace ui {

void ItemBuyButtonController::InitializeFrom(const items::ItemPtr& item, ItemViewData& view, OwnLotViewData* lot) {
  const auto* commodity = item->GetComponent<items::CommodityComponent>();
  const bool canBuy = _canBuyItems.Value() && commodity;
  view.CanBuy.OnNext(canBuy);
  if (!canBuy) return;
  // A count of 1 needs no number on the tile, so it clears the override; a count of 30 shows 30.
  view.QuantityOverride.OnNext(commodity->Count == 1 ? std::nullopt : std::optional(commodity->Count));
  const bool isOwn = lot && lot->IsOwnLot.Value();
  const bool isCanceled = isOwn && lot->IsCanceled.Value();
  view.BuyButtonVisible.OnNext(!isOwn);
  view.CancelButtonVisible.OnNext(isOwn && !isCanceled);
  if (isCanceled) view.CancelTimerTimeLeft.OnNext(lot->SecondsLeft.Value());
  view.CancelTimerVisible.OnNext(isCanceled);
  _clicks[&view] = isOwn ? view.Cancel.Subscribe([lot](const Unit&) { lot->CancelLotCommand.OnNext(); })
                         : view.Buy.Subscribe([this, item, &view](const Unit&) { Buy(item, view); });

  const auto updateFunds = [this, item, &view] {
    // Looks the offer up anew on each change of the balance, so a missing one reads as not
    // affordable.
    const auto* offer = item->GetComponent<items::CommodityComponent>();
    view.HasEnoughFunds.OnNext(offer && _wallet.CanDecreaseCurrencies(offer->Price));
  };
  updateFunds();
  _eventManager.Subscribe<core::AccountBalanceChangedEventArgs>([updateFunds](const auto&) { updateFunds(); }, &view);
}

void ItemBuyButtonController::Clear(ItemViewData& view) {
  _eventManager.UnsubscribeByKey(&view);
  _clicks.erase(&view);
  view.CanBuy.OnNext(false);
  view.QuantityOverride.OnNext(std::nullopt);
  view.BuyButtonVisible.OnNext(true);
  view.CancelButtonVisible.OnNext(false);
  view.CancelTimerVisible.OnNext(false);
}

void ItemBuyButtonController::Buy(const items::ItemPtr& item, ItemViewData& view) {
  // Ignores further taps until the dialog's callback lowers the flag again.
  if (view.ProcessingBuy.Value()) return;
  view.ProcessingBuy.OnNext(true);
  // The reference to the tile stays valid: tiles live as long as their list, which owns the dialog.
  _buyCommodityController->InitializeFrom(item, [&view](const auto&) { view.ProcessingBuy.OnNext(false); });
}

}  // namespace ui
