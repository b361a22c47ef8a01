/*
 * Binds a grid view to an items container, redraws it on item events and turns drops, taps,
 * sorting and inspection into operations. InitializeFrom stores the options, shows the container
 * and subscribes; Clear ends the subscriptions. SetupItemsContainerView is the one place that
 * fills the grid, and visibility changes, container events and a finished inspection all lead back
 * to it. A drop runs from OnDropItemInContainer through ContinueDropProcessing, which chooses
 * between buying, using the item on another one, uninstalling a body part and moving. Handlers
 * skip their work while the view is hidden or an inspection is pending, and rely on a later full
 * redraw.
 */
#include "ui/items/screens/containers/ItemsContainerController.h"

#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/client/services/IUiManager.h"
#include "battle/rules/world/InteractionData.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "items/operations/body/UninstallBodyPartItemOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/moving/SortItemsContainerOperation.h"
#include "meta/shops/PriceManagers.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/views/interactions/BuyCommodityController.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"

namespace ui {

void ItemsContainerController::Describe(engine::TypeBuilder<ItemsContainerController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ItemsContainerController::_view);
  t.Field("_initializePrices", &ItemsContainerController::_initializePrices);
}

void ItemsContainerController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _itemsManager, _eventManager, _photoStudioManager, _itemsOperationProcessor,
            _draggableItemController, _dropItemViewAnimation, _interactionDataRepository, _itemsInteractionManager,
            _priceManager, _questGuidelineManager);
}

void ItemsContainerController::InitializeFrom(items::IItemsContainer& itemsContainer,
                                              IItemSelectionController& itemSelectionController, Options options) {
  _itemSelectionController = &itemSelectionController;
  // The options have to be in place before SetItemsContainer, which fills the grid at once and
  // reads the handlers and the modifier from them.
  _options = std::move(options);
  SetItemsContainer(itemsContainer);
  InitializeSubscriptions();
  View().DisableHighlighting();
  // UpdateGuideline scrolls only when the marked view changes. This call also scrolls when the
  // marked view is the same as before.
  ScrollToItemView();
}

void ItemsContainerController::Clear() {
  // Resetting the flag in the same step makes repeated calls harmless, such as Clear followed by
  // OnDestroy. The flag is set only after _eventManager was found to be non-null, so the pointer
  // needs no test here.
  if (std::exchange(_isSubscribed, false)) _eventManager->UnsubscribeByKey(this);
}

void ItemsContainerController::SetItemsContainer(items::IItemsContainer& itemsContainer) {
  _itemsContainer = &itemsContainer;
  // _itemsContainer is a plain pointer, so the owning item is held to keep it valid. A container
  // without an owner gets no such protection, and the caller has to keep it alive.
  _containerOwner = itemsContainer.Owner() ? itemsContainer.Owner()->shared_from_this() : nullptr;
  if (_initializePrices) _priceManager->ConfigureSellPrices(itemsContainer);
  SetupItemsContainerView();
}

void ItemsContainerController::ForceUpdate() {
  if (_itemsContainer) SetupItemsContainerView();
}

void ItemsContainerController::SetVisible(bool value) {
  // The grid is filled before it appears, because changes that came while it was hidden were
  // skipped. UpdateGuideline does nothing on a hidden view, so it has to run again after the base
  // call.
  if (value) ForceUpdate();
  AbstractController::SetVisible(value);
  if (value) return UpdateGuideline();
  if (_questGuidelineManager) _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  // Forgetting the marked view makes the next showing count as a change, so that it scrolls to the
  // guideline again.
  _itemViewForAutoScroll = nullptr;
}

// --- The view

void ItemsContainerController::SetupItemsContainerView() {
  SplittedItemsContainerView& view = View();
  auto* highlightingDataProvider =
      _options.OverrideHighlightingDataProvider ? _options.OverrideHighlightingDataProvider : this;
  // Null handlers are what switches interaction off: the grid then has nobody to report drops and
  // taps to, and nobody to ask for highlighting.
  view.EventHandler = _options.EnableInteraction ? this : nullptr;
  view.HighlightingDataProvider = _options.EnableInteraction ? highlightingDataProvider : nullptr;
  view.Initialize(*_itemsContainer, _options.ClampContainerGridByItemHeight);
  view.SetInspectViewVisible(!_itemsContainer->IsInspected());
  // Until the container is inspected, only the inspect view is shown and no item is set up.
  if (!_itemsContainer->IsInspected()) return;
  for (items::Item& item : _itemsContainer->GetItems(false)) {
    const items::Cell position = _itemsContainer->GetItemPosition(item);
    ItemView* itemView = view.FindItemView(item.Id());
    // A view that already shows this item is reused, so a redraw adds views only for items that
    // have none.
    itemView = itemView ? view.UpdateItemView(*itemView, position) : view.AddItemView(position);
    if (!itemView) continue;
    SetupItemView(*itemView, item);
    view.SetItemViewPosition(*itemView, position);
    // The modifier runs last, so that nothing in the setup overwrites its changes.
    if (_options.ItemViewModifier) _options.ItemViewModifier(*itemView);
  }
  UpdateGuideline();  // the item views were set up without guideline marks
}

void ItemsContainerController::SetupItemView(ItemView& itemView, items::Item& item) const {
  itemView.EventsHandler = _draggableItemController;
  itemView.ClickEventsHandler = _itemSelectionController;
  itemView.InitializeFrom(&item, true, true);
  _photoStudioManager->SetItemIcon(&item, itemView, true);
  // In a slot each item takes exactly one cell whatever its real size: an item of 5 by 2 cells is
  // drawn as 1 by 1. Rotation matters only in the other containers, where items keep their shape.
  const bool isInSlot = dynamic_cast<const items::SlotItemsContainer*>(_itemsContainer) ||
                        dynamic_cast<const items::EquipmentContainerAdapter*>(_itemsContainer);
  if (isInSlot) {
    itemView.SetSize(1, 1);
  } else {
    itemView.SetRotated(item.IsRotated());
  }
  itemView.SetVisible(true);
}

void ItemsContainerController::UpdateGuideline() {
  if (!_itemsContainer || !IsVisible()) return;
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  // The former view is kept for comparison, so that a redraw that marks the same view doesn't pull
  // the player's scroll position back. If several items are marked, the last one in the
  // container's order becomes the scroll target.
  const engine::Ref<ItemView> former = std::exchange(_itemViewForAutoScroll, nullptr);
  for (const items::Item& item : _itemsContainer->GetItems(false)) {
    ItemView* itemView = View().FindItemView(item.Id());
    if (itemView && _questGuidelineManager->ShowItemGuideline(item, *itemView, *this))
      _itemViewForAutoScroll = itemView;
  }
  if (_itemViewForAutoScroll != former) ScrollToItemView();
}

void ItemsContainerController::ScrollToItemView() const {
  const ItemView* itemView = _itemViewForAutoScroll.Get();
  if (auto* autoScrollTo = itemView ? Object().FindAbove<ScrollViewAutoScrollTo>() : nullptr)
    autoScrollTo->ScrollToWithDelay(*itemView->Find<engine::RectTransform>(),
                                    {.Position = ScrollToOptions::ClampPosition::Center, .ClampToEnd = true}, 1, 0);
}

void ItemsContainerController::InitializeSubscriptions() {
  if (!_eventManager) return;
  // Drops the earlier subscriptions first; otherwise a second binding would make each event run
  // its handler twice.
  Clear();
  _isSubscribed = true;
  _eventManager->Subscribe<items::ItemChangedEventArgs>([this](const auto& e) { OnItemChanged(e.ItemId); }, this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& e) { OnContainerChanged(e.ContainerItemId); }, this);
  _eventManager->Subscribe<items::ItemAddedEventArgs>(
      [this](const auto& e) { OnItemAdded(e.ContainerItemId, e.ItemId); }, this);
}

void ItemsContainerController::OnItemChanged(const core::UniqueId& itemId) {
  // The search isn't recursive, so a change of an item deeper inside, such as one in a bag that
  // lies here, is ignored.
  items::Item* item = _itemsContainer->FindItem(itemId, false);
  if (!item) return;
  View().UpdateItemView(*item);
  // The view is looked up after the update, and the modifier is applied again because the update
  // may have overwritten its changes.
  ItemView* itemView = View().FindItemView(itemId);
  if (itemView && _options.ItemViewModifier) _options.ItemViewModifier(*itemView);
}

void ItemsContainerController::OnContainerChanged(const core::UniqueId& containerItemId) {
  // Nothing is lost by skipping: the end of the inspection and the next SetVisible(true) both
  // redraw the whole grid.
  if (_waitingForInspection || !IsVisible()) return;
  const items::Item* changed = _itemsManager->Find(containerItemId);
  // A weapon's look changes with its modules, and with the modules of those.
  const bool isInHere =
      changed && _itemsContainer->FindItem(containerItemId, /*recursively=*/items::GetSlots(*changed) != nullptr);
  // For example, a sight is put on a mount that sits on a rifle in this container. The event names
  // the mount; it has slots, so it is searched for at any depth, found inside the rifle, and the
  // grid is redrawn. A bag without slots counts only if it lies here directly or owns this
  // container.
  if (isInHere || containerItemId == _itemsContainer->OwnerId()) SetupItemsContainerView();
}

void ItemsContainerController::OnItemAdded(const core::UniqueId& containerItemId, const core::UniqueId& itemId) {
  if (!IsVisible()) return;
  // An item added straight to this container is animated at its own view. One that went into an
  // item shown here, such as cartridges into a magazine, is animated at the view of that receiving
  // item.
  const core::UniqueId& targetId = containerItemId == _itemsContainer->OwnerId() ? itemId : containerItemId;
  if (!_itemsContainer->ContainsItem(targetId)) return;
  items::Item* item = _itemsManager->Find(itemId);
  ItemView* target = View().FindItemView(targetId);
  if (item && target) _dropItemViewAnimation->Play(*item, *target);
}

// --- Drops and taps

void ItemsContainerController::OnClickInContainer(engine::PointerEvent& e) {
  items::Item* held = _itemSelectionController->InteractionItem();
  if (!held || held == _itemsContainer->Owner()) return;
  // Keeps the item alive through StopInteraction, which ends the hold, until the drop has been
  // processed.
  const items::ItemPtr item = held->shared_from_this();
  _itemSelectionController->StopInteraction();
  OnDropItemInContainer(e, *item);
}

void ItemsContainerController::OnDropItemInContainer(engine::PointerEvent& e, items::Item& item) {
  items::Item* owner = _itemsContainer->Owner();
  // Items share a root when they sit in the same outermost item, at whatever depth. With the ban
  // on, moving something between two pockets of one bag ends here without a message.
  if (_options.SelfDropBanned && owner && &items::ItemUtils::GetRoot(item) == &items::ItemUtils::GetRoot(*owner))
    return;
  // Stored before any operation starts, because Interact and ContinueDropProcessing pass it on as
  // the place for showing a refusal.
  _dropPosition = e.position;
  // An impossible drop goes on as well: the operation says what is wrong.
  const DropTarget target = FindDropTarget(e, item);
  // Captures the item and the target by reference, so an additional handler may call it only
  // before it returns and must not keep it for later.
  const auto dropByDefault = [this, &item, &target] { ContinueDropProcessing(item, target.Cell, target.Rotate); };
  bool isDone = target.CanDrop;
  if (_options.AdditionalOnDropHandler) {
    // The handler's answer replaces CanDrop, since it may have dealt with the drop in a way that
    // FindDropTarget knows nothing of.
    isDone = _options.AdditionalOnDropHandler(*_itemsContainer, item.Id(), target.Cell, target.Rotate, dropByDefault);
  } else {
    dropByDefault();
  }
  // The cell is read after the drop, so the animation ends at whatever item lies there now, for
  // instance a stack that took the dropped item in.
  const items::Item* itemAtCell = isDone ? _itemsContainer->GetItemAt(target.Cell) : nullptr;
  ItemView* itemView = itemAtCell ? View().FindItemView(itemAtCell->Id()) : nullptr;
  if (itemView) _dropItemViewAnimation->Play(item, e.position, *itemView);
}

void ItemsContainerController::ContinueDropProcessing(items::Item& item, items::Cell cell, bool rotate) {
  const items::Item& root = items::ItemUtils::GetRoot(item);
  // Goods of a shop are bought, never moved, so this test has to come before the others.
  if (root.HasComponent<items::ShopTemplateComponent>()) return BuyItem(item);

  items::ErrorInfo errorInfo;
  items::Item* itemAtCell = _itemsContainer->GetItemAt(cell);
  // If the item found at the cell is the dropped one itself, this is a move within the container
  // and goes on below.
  if (itemAtCell && itemAtCell != &item) {
    _itemsInteractionManager->Interact(&item, itemAtCell, errorInfo, ShowFailedResult(*_uiManager),
                                       _draggableItemController->ShowRefusalAt(_dropPosition));
    return;
  }
  // Installed body parts have an operation of their own for this.
  items::Item* owner = itemAtCell ? itemAtCell : _itemsContainer->Owner();
  bool hasOperation = false, hasReverseOperation = false;
  const bool canUninstall = _itemsInteractionManager->CanInteract<items::UninstallBodyPartItemOperationRequest>(
      &item, owner, hasOperation, hasReverseOperation, errorInfo);
  // hasOperation alone is enough: an uninstall that applies but isn't possible now is still
  // started, so that its refusal reaches the player instead of a plain move being tried.
  if (canUninstall || hasOperation) {
    Interact(std::make_shared<items::UninstallBodyPartItemOperationRequest>(item.Id(), owner->Id(), cell, rotate));
  } else {
    MoveItemInsideContainer(item, cell, itemAtCell, rotate);
  }
}

void ItemsContainerController::BuyItem(items::Item& item) {
  const items::ItemOperationPtr operation = MakePurchaseInSession(item, 1);
  // A failure without an error code passes silently, as there is no reason to show.
  if (!_itemsOperationProcessor->Execute(operation) && operation->ErrorCode != items::ErrorCodes::None)
    _uiManager->ShowMessageBox(operation->GetErrorInfo(), true);
}

void ItemsContainerController::MoveItemInsideContainer(const items::Item& item, items::Cell cell,
                                                       const items::Item* itemAtCell, bool rotate) {
  // itemAtCell is either null or the item itself here. Dropping an item back on its own cell
  // without turning it does nothing, while a turn in place or a shift by one cell still becomes an
  // operation.
  if (itemAtCell && !rotate && _itemsContainer->GetItemPosition(item) == cell) return;
  Interact(std::make_shared<items::AddItemOperation>(item.Id(), _itemsContainer->OwnerId(), cell, rotate));
}

void ItemsContainerController::Interact(const Operation& operation) {
  items::ErrorInfo errorInfo;
  _itemsInteractionManager->Interact(operation, errorInfo, ShowFailedResult(*_uiManager),
                                     _draggableItemController->ShowRefusalAt(_dropPosition));
}

// --- Other operations

bool ItemsContainerController::IsAllowed(const Operation& operation) const {
  return _questGuidelineManager->IsCorrectGuidelineItemOperation(*operation, true);
}

void ItemsContainerController::SortContainer(const items::SortingData& sortingData) {
  if (_itemsContainer->ItemsCount() == 0) return ShowError(*_uiManager)(items::ErrorCodes::ContainerIsEmpty);
  _itemSelectionController->ResetSelection();
  const auto operation = std::make_shared<items::SortItemsContainerOperation>(_itemsContainer->OwnerId(), sortingData);
  if (IsAllowed(operation)) _itemsOperationProcessor->Execute(operation, ShowFailedResult(*_uiManager));
}

void ItemsContainerController::OnInspect(SplittedItemsContainerView& view) {
  // A second request is refused while the first one is pending, so the progress display isn't
  // restarted.
  if (_itemsContainer->IsInspected() || _waitingForInspection) return;
  const bool isBattleSession = _itemsOperationProcessor->IsBattleSession();
  Operation operation;
  if (isBattleSession) {
    operation = std::make_shared<items::InspectItemsContainerContinuousOperation>(_itemsContainer->OwnerId());
  } else {
    operation = std::make_shared<items::InspectItemsContainerRequest>(_itemsContainer->OwnerId());
  }
  if (!IsAllowed(operation)) return;
  // Set before ExecuteAsync, so that a task that finishes at once can't have its reset
  // overwritten. It comes after IsAllowed, because a refused operation has no continuation that
  // would clear it.
  _waitingForInspection = true;
  if (InteractionProgressController* progress = view.InteractionProgressController()) {
    const float duration = isBattleSession ? 10 : 1;
    progress->InitializeFrom(_interactionDataRepository->GetDataOrDefault(items::InteractionId::InspectContainer));
    progress->StartInteraction(duration, duration);
  }
  // Also continues without an answer: the processor drops operations that wait behind a refused one.
  _itemsOperationProcessor->ExecuteAsync(operation).Then(*this, [this](const engine::Task<OperationResult>&) {
    // Has to be cleared whatever the result was. If it stayed set, OnInspect would return early
    // from then on and OnContainerChanged would ignore further changes.
    _waitingForInspection = false;
    if (IsVisible()) ForceUpdate();
  });
}

}  // namespace ui
