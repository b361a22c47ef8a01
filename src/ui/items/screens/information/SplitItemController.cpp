/*
 * Lets the player choose how much of a stack to take, with a slider whose value is the number of
 * taken units. The slider alone holds the choice: the buttons write to it, its change event
 * redraws the labels, and the confirm button reads it. InitializeFrom opens the window and stores
 * two callbacks; an answer clears both and calls at most one of them.
 */
#include "ui/items/screens/information/SplitItemController.h"

#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/base/Error.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

void SplitItemController::Describe(engine::TypeBuilder<SplitItemController>& t) {
  using C = SplitItemController;
  t.Base<AbstractController>();
  t.Field("_view", &C::_view);
  t.Field("_itemView", &C::_itemView);
  t.Field("_leftValueLabel", &C::_leftValueLabel);
  t.Field("_rightValueLabel", &C::_rightValueLabel);
  t.Field("_slider", &C::_slider);
  t.Field("_addButton", &C::_addButton);
  t.Field("_removeButton", &C::_removeButton);
  t.Field("_maxButton", &C::_maxButton);
  t.Field("_closeButton", &C::_closeButton);
  t.Field("_confirmButton", &C::_confirmButton);
}

void SplitItemController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_photoStudioManager, _uiItemsManager);
}

void SplitItemController::OnCreate() {
  engine::Slider& slider = *_slider;  // keeps its value within its limits
  slider.OnChanged().Add(this, [this] { Refresh(); });
  // The lambdas capture the slider object itself, not the local reference, so they stay valid
  // after OnCreate returns. A step past either end is left to the slider to clamp.
  _addButton->OnClick().Add(this, [&slider, this] { slider.SetValue(static_cast<float>(TakenQuantity() + 1)); });
  _removeButton->OnClick().Add(this, [&slider, this] { slider.SetValue(static_cast<float>(TakenQuantity() - 1)); });
  _maxButton->OnClick().Add(this, [&slider] { slider.SetValue(slider.Max()); });
  _closeButton->OnClick().Add(this, [this] { Cancel(); });
  _confirmButton->OnClick().Add(this, [this] {
    SetVisible(false);
    _cancelCallback = nullptr;
    // The callback is moved out before it runs, so it may open this window again without its new
    // callbacks being lost.
    if (const auto confirm = std::exchange(_confirmCallback, nullptr)) confirm(TakenQuantity());
  });
}

void SplitItemController::InitializeFrom(const core::UniqueId& itemTemplateId, int32_t quantity,
                                         ConfirmCallback confirmCallback, std::function<void()> cancelCallback,
                                         bool canSelectWholeStack) {
  // This pointer holds the temporary item just for the call below. Without an item, the window and
  // its callbacks stay as they were.
  if (const items::ItemPtr item = _uiItemsManager->CreateWithoutRegistration(itemTemplateId))
    InitializeFrom(*item, quantity, std::move(confirmCallback), std::move(cancelCallback), canSelectWholeStack);
}

void SplitItemController::InitializeFrom(items::Item& item, int32_t quantity, ConfirmCallback confirmCallback,
                                         std::function<void()> cancelCallback, bool canSelectWholeStack) {
  // With one unit and canSelectWholeStack off, the maximum would be 0, below the minimum of 1. The
  // check comes before any state changes.
  if (quantity < 2)
    throw engine::Argument("Quantity should me greater than 1, current value " + std::to_string(quantity));
  _confirmCallback = std::move(confirmCallback);
  _cancelCallback = std::move(cancelCallback);
  _initialQuantity = quantity;

  ItemView& itemView = *_itemView;
  itemView.InitializeFrom(&item, /*setupSize=*/false, /*enableClickInteraction=*/false);
  itemView.SetIsInspected(true);
  _photoStudioManager->SetItemIcon(&item, itemView, /*recursive=*/true);

  SetVisible(true);
  engine::Slider& slider = *_slider;
  // For a stack of 10 the limit is 10, or 9 if at least one unit has to stay.
  slider.SetMax(static_cast<float>(canSelectWholeStack ? quantity : quantity - 1));
  slider.SetMin(1);
  slider.SetValue(1);
  // The left label depends on the new quantity too, so it needs a redraw even if the slider
  // already stood at 1.
  Refresh();
}

void SplitItemController::Cancel() {
  SetVisible(false);
  _confirmCallback = nullptr;
  // A second call finds the callback empty and just hides the window.
  if (const auto cancel = std::exchange(_cancelCallback, nullptr)) cancel();
}

int32_t SplitItemController::TakenQuantity() const {
  // The cast drops the fraction: 3.7 on the slider counts as 3 units.
  return static_cast<int32_t>(_slider->Value());
}

void SplitItemController::Refresh() {
  const engine::Slider& slider = *_slider;
  _leftValueLabel->SetText(std::to_string(_initialQuantity - TakenQuantity()));
  _rightValueLabel->SetText(std::to_string(TakenQuantity()));
  _maxButton->SetVisible(slider.Value() < slider.Max());
}

}  // namespace ui
