/*
 * Runs a dialog in which the player chooses a quantity with a slider and then confirms or cancels.
 * The slider holds the only copy of the choice: the add, remove and max buttons just move it, and
 * its change event leads to Refresh, which derives the labels from it. OnCreate connects the
 * events, InitializeFrom loads an item with its callbacks, and Confirm or Cancel hides the box and
 * runs one of them. The photo studio has to be injected before InitializeFrom, which requests the
 * icon from it.
 */
#include "ui/items/screens/information/ItemMessageBoxController.h"

#include <algorithm>
#include <utility>

#include "battle/client/localization/CurrencyTexts.h"
#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/resources/ShoppingUtils.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

void ItemMessageBoxController::Describe(engine::TypeBuilder<ItemMessageBoxController>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_itemView", &ItemMessageBoxController::_itemView);
  t.Field("_confirmButton", &ItemMessageBoxController::_confirmButton);
  t.Field("_cancelButton", &ItemMessageBoxController::_cancelButton);
  t.Field("_addButton", &ItemMessageBoxController::_addButton);
  t.Field("_maxButton", &ItemMessageBoxController::_maxButton);
  t.Field("_removeButton", &ItemMessageBoxController::_removeButton);
  t.Field("_quantityLabel", &ItemMessageBoxController::_quantityLabel);
  t.Field("_priceLabel", &ItemMessageBoxController::_priceLabel);
  t.Field("_balanceLabel", &ItemMessageBoxController::_balanceLabel);
  t.Field("_slider", &ItemMessageBoxController::_slider);
  t.Field("_buyText", &ItemMessageBoxController::_buyText);
  t.Field("_sellText", &ItemMessageBoxController::_sellText);
  t.Field("_addToCartText", &ItemMessageBoxController::_addToCartText);
}

void ItemMessageBoxController::InjectFrom(engine::Scope& scope) {
  scope.Get(_photoStudioManager);
}

void ItemMessageBoxController::OnCreate() {
  engine::Slider& slider = *_slider;
  slider.OnChanged().Add(this, [this] { Refresh(); });
  // The handlers check no bounds themselves; the range is the one that InitializeFrom gives to the
  // slider.
  _addButton->OnClick().Add(this, [&slider] { slider.SetValue(slider.Value() + 1); });
  _removeButton->OnClick().Add(this, [&slider] { slider.SetValue(slider.Value() - 1); });
  _maxButton->OnClick().Add(this, [&slider] { slider.SetValue(slider.Max()); });
  _confirmButton->OnClick().Add(this, [this] { Confirm(); });
  _cancelButton->OnClick().Add(this, [this] { Cancel(); });
}

void ItemMessageBoxController::InitializeFrom(Purpose purpose, items::Item& item, int32_t quantity, std::string balance,
                                              std::function<void(int32_t quantity)> confirmCallback,
                                              std::function<void()> cancelCallback) {
  // Shares ownership, because Refresh reads the item on later slider changes. The item must
  // already be owned by a shared pointer.
  _item = item.shared_from_this();
  _confirmCallback = std::move(confirmCallback);
  _cancelCallback = std::move(cancelCallback);
  ItemView& itemView = *_itemView;
  itemView.InitializeFrom(&item, false, false);
  // The stack's own count would compete with the quantity label, which shows the chosen number.
  if (item.HasComponent<items::StackableComponent>()) itemView.SetQuantityVisible(false);
  _photoStudioManager->SetItemIcon(&item, itemView, true);
  _balanceLabel->SetText(std::move(balance));
  _confirmButton->SetName(purpose == Purpose::Buy ? _buyText : purpose == Purpose::Sell ? _sellText : _addToCartText);

  engine::Slider& slider = *_slider;
  slider.SetMin(1);
  // At least 1, so the range is valid even without stock: 0 gives 1, 35 stays 35, 500 gives 200,
  // and -1 (unlimited) gives 200 too.
  slider.SetMax(static_cast<float>(quantity < 0 ? kMaxQuantity : std::clamp(quantity, 1, kMaxQuantity)));
  slider.SetValue(1);
  // Needed even if the slider already stood at 1, since the labels still describe the previous
  // item.
  Refresh();
}

int32_t ItemMessageBoxController::Quantity() const {
  // The cast drops the fraction: 2.9 counts as 2.
  return static_cast<int32_t>(_slider->Value());
}

void ItemMessageBoxController::Refresh() {
  // An item without this component gets an empty price, which also removes the text of the item
  // before it.
  const auto* commodity = _item->GetComponent<items::CommodityComponent>();
  std::string price;
  if (commodity)
    price = battle::CurrencyTypeUtils::GetAsString(items::ShoppingUtils::Multiply(commodity->Price, Quantity()));
  _priceLabel->SetText(std::move(price));
  _quantityLabel->SetText(std::to_string(Quantity()));
  // Hidden once there is nothing left to add, so with a maximum of 1 it's hidden from the start.
  _maxButton->SetVisible(_slider->Value() < _slider->Max());
}

void ItemMessageBoxController::Confirm() {
  SetVisible(false);
  const auto confirm = std::exchange(_confirmCallback, nullptr);  // the call may open this box again
  // The quantity is read before the callback runs, so a callback that opens the box again and
  // resets the slider to 1 still receives the player's choice.
  if (confirm) confirm(Quantity());
}

void ItemMessageBoxController::Cancel() {
  SetVisible(false);
  // Emptied before the call, so that cancelling twice runs the callback once.
  const auto cancel = std::exchange(_cancelCallback, nullptr);
  if (cancel) cancel();
}

}  // namespace ui
