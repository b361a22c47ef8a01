/*
 * Drives six item buttons as one group: they are initialized, shown, hidden and highlighted
 * together. Highlighting for an item that takes part in an operation is put off: the item and the
 * operation's id are stored until an event reports that this operation has finished. The
 * subscription to that event is made when the panel is shown and removed when it is hidden or shut
 * down, so a postponed highlight needs a visible panel.
 */
#include "ui/items/screens/information/ItemControlPanelController.h"

#include <utility>

#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"

namespace ui {

void ItemControlPanelController::Describe(engine::TypeBuilder<ItemControlPanelController>& t) {
  t.Base<AbstractController>().Implements<IHighlightingHandler>();
  t.Field("_view", &ItemControlPanelController::_view);
  t.Field("_swapOtherItemsController", &ItemControlPanelController::_swapOtherItemsController);
  t.Field("_removeItemController", &ItemControlPanelController::_removeItemController);
  t.Field("_sellItemController", &ItemControlPanelController::_sellItemController);
  t.Field("_takeButtonController", &ItemControlPanelController::_takeButtonController);
  t.Field("_putToEquipment", &ItemControlPanelController::_putToEquipment);
  t.Field("_putToContainer", &ItemControlPanelController::_putToContainer);
}

void ItemControlPanelController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager);
  scope.Get<IItemHighlightingManager>().RegisterHandler(*this, Object());
}

void ItemControlPanelController::InitializeFrom(items::Equipment& equipment,
                                                ItemSelectionController& itemSelectionController,
                                                ItemActionListController* actionListController,
                                                const Options& options) {
  items::Item* container = options.Container;
  // The container is optional, so its content is read only if there is one; otherwise the
  // controller gets null.
  _swapOtherItemsController->InitializeFrom(equipment, itemSelectionController, actionListController,
                                            {.OtherEquipment = options.VictimEquipment,
                                             .Container = container ? container->Container() : nullptr,
                                             .CanSwapFromEquipment = options.CanSwapFromEquipment});
  _removeItemController->InitializeFrom(itemSelectionController);
  _sellItemController->InitializeFrom(itemSelectionController);
  // Without a container or a victim's equipment there is nothing to take from, so the take button
  // gets no equipment.
  const bool hasOtherSide = container || options.VictimEquipment;
  _takeButtonController->InitializeFrom(hasOtherSide ? &equipment : nullptr, itemSelectionController);
  _putToEquipment->InitializeFrom(options.VictimEquipment, itemSelectionController);
  _putToContainer->InitializeFrom(container, itemSelectionController);
  if (IsVisible()) SetVisible(true);  // shows the buttons that can be used now
}

void ItemControlPanelController::Shutdown() {
  _sellItemController->Shutdown();
  Unsubscribe();
}

void ItemControlPanelController::Unsubscribe() {
  // The flag makes repeated calls do nothing, such as a shutdown after hiding.
  if (std::exchange(_isSubscribed, false)) _eventManager->UnsubscribeByKey(this);
}

// The one list of buttons, seen as controllers or as highlighting handlers depending on T, so each
// button must be both. A button left out here is neither shown nor highlighted with the rest, and
// the array's size must grow with the list.
template <class T>
std::array<T*, 6> ItemControlPanelController::Buttons() const {
  return {_swapOtherItemsController.Get(), _removeItemController.Get(), _takeButtonController.Get(),
          _putToEquipment.Get(),           _putToContainer.Get(),       _sellItemController.Get()};
}

void ItemControlPanelController::SetVisible(bool value) {
  for (AbstractController* button : Buttons<AbstractController>()) button->SetVisible(value);
  AbstractController::SetVisible(value);
  // Removes an earlier subscription first, because showing a visible panel again, as
  // InitializeFrom does, would otherwise subscribe twice.
  Unsubscribe();
  if (!value) return;
  _isSubscribed = true;
  _eventManager->Subscribe<items::ContinuousOperationFinishedEventArgs>(
      [this](const auto& e) {
        if (e.OperationId != _pendingItemOperationId) return;
        // The stored state is cleared before the update, not after it: if the item already takes
        // part in another operation, the update stores that one, and clearing later would lose it.
        // The local pointer keeps the item alive meanwhile.
        _pendingItemOperationId = -1;
        const items::ItemPtr item = std::move(_pendingItem);
        UpdateOutlineHighlighters(*item);
      },
      this);
}

// --- Highlighting

void ItemControlPanelController::UpdateOutlineHighlighters(items::Item& item) {
  const auto& operation = item.GetComponent<items::BaseComponent>()->ParticipateInOperation();
  if (operation) {
    // Shared ownership keeps the item alive while it waits. There is one place for a waiting item,
    // so a newer one replaces the older.
    _pendingItem = item.shared_from_this();
    _pendingItemOperationId = operation->OperationId;
  } else {
    for (IHighlightingHandler* button : Buttons<IHighlightingHandler>()) button->UpdateOutlineHighlighters(item);
  }
}

void ItemControlPanelController::DisableOutlineHighlighters() {
  // Forgets the waiting item too; otherwise the end of its operation would turn the highlighting
  // on again.
  _pendingItem = nullptr;
  _pendingItemOperationId = -1;
  for (IHighlightingHandler* button : Buttons<IHighlightingHandler>()) button->DisableOutlineHighlighters();
}

}  // namespace ui
