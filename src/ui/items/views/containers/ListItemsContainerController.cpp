/*
 * Fills the data of an items list from an open container and keeps it up to date while the game
 * changes the items. InjectFrom builds the mappers and binds the view, so it has to run before
 * either InitializeFrom. Opening a container fills the lists and subscribes to events; each event
 * then refreshes one tile, the flags or all of the content. Drops, purchases and phantom items
 * start operations on the items and leave the lists to the event handlers. Clear ends the work
 * with a container, and opening another one calls it first.
 */
#include "ui/items/views/containers/ListItemsContainerController.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/components/EconomicComponents.h"
#include "items/components/LockComponent.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/components/UsageComponents.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/dissect/AngleGrinderState.h"
#include "items/operations/moving/AddItemOperation.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/payments/IWallet.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/PriceManagers.h"
#include "ui/controllers/ControllerBuildingExtensions.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"
#include "ui/items/views/interactions/BuyCommodityController.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemBuyButtonController.h"
#include "ui/items/views/interactions/ItemTakeButtonController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"

namespace ui {

// An item without a commodity component is no offer and so is never sold out.
static bool IsSoldOut(const items::Item& item) {
  const auto* commodity = item.GetComponent<items::CommodityComponent>();
  return commodity && !commodity->IsAvailable();
}

void ListItemsContainerController::Describe(engine::TypeBuilder<ListItemsContainerController>& t) {
  t.Base<AbstractController>().Implements<IDropItemHandler, IHighlightingHandler>();
  t.Field("_view", &ListItemsContainerController::_view);
  t.Field("_dropHighlighting", &ListItemsContainerController::_dropHighlighting);
  t.Field("_confirmBuyMessage", &ListItemsContainerController::_confirmBuyMessage);
  t.Field("_itemsDroppedMessage", &ListItemsContainerController::_itemsDroppedMessage);
  t.Field("_purchaseSuccessfulMessage", &ListItemsContainerController::_purchaseSuccessfulMessage);
  t.Field("_cantDecreaseBalanceMessage", &ListItemsContainerController::_cantDecreaseBalanceMessage);
}

void ListItemsContainerController::InjectFrom(engine::Scope& scope) {
  // The button controller doubles as the sign that injection has happened. A second pass would add
  // the mappers to both lists again.
  if (_itemTakeButtonController) return;
  AbstractController::InjectFrom(scope);
  // Fills the members that the rest of this method dereferences, so it has to come before them.
  scope.Get(_alertNotificationManager, _questGuidelineManager, _eventManager, _priceManager, _itemsInteractionManager,
            _dropItemViewAnimation, _uiManager, _itemsOperationProcessor);
  AddGuidelineMappers();
  scope.Get<IItemHighlightingManager>().RegisterHandler(*this, Object());
  // Kept as a member, unlike the other mappers, because it later needs the equipment and has to
  // hear of changes outside the container.
  _itemTakeButtonController = std::make_shared<ItemTakeButtonController>(
      *_itemsInteractionManager, *_uiManager, _viewData.SelectionController, _viewData.CanBuyItems);
  _viewData.DragItemController.OnNext(&scope.Get<DraggableItemController>());

  // One composite serves the two lists and also the tile of the container itself, so these tiles
  // are all filled by the same controllers.
  _itemsMapper = std::make_shared<CompositeController<items::ItemPtr, ItemViewData>>();
  _itemsMapper
      ->AddController(std::make_shared<ItemInfoController>(
          scope.Get<battle::IPhotoStudio>(),
          ItemInfoController::Options{.SetupSize = true, .InteractionEnabled = true}))
      .AddController(std::make_shared<ItemPriceController>(/*saysEach=*/true))
      .AddController(_itemTakeButtonController)
      .AddController(std::make_shared<ItemBuyButtonController>(*_eventManager, MakePurchaseDialog(scope),
                                                               scope.Get<meta::IWallet>(), _viewData.CanBuyItems))
      .AddController(std::make_shared<ItemEventsHandlerMapper>(
          _viewData.SelectionController, _viewData.DragItemController, _viewData.HighlightingDataProvider));
  _viewData.Items.AddController(_itemsMapper);
  _viewData.Intestines.AddController(_itemsMapper);
  View().Bind(_viewData);
}

// The dialog gets lambdas that capture `this`, so it must not be used once the controller is gone.
std::shared_ptr<BuyCommodityController> ListItemsContainerController::MakePurchaseDialog(engine::Scope& scope) {
  const auto whatToSay = [this](const items::IItemsOperationProcessor::OperationResult& result) {
    const auto* response = engine::As<meta::BuyItemInSessionOperationResponse>(result.Response.get());
    // A result with no response, or with one of another type, counts as a purchase without dropped
    // items.
    return response && response->HasDroppedItems ? _itemsDroppedMessage : _purchaseSuccessfulMessage;
  };
  return std::make_shared<BuyCommodityController>(
      BuyCommodityController::Messages{_cantDecreaseBalanceMessage, _confirmBuyMessage, whatToSay},
      scope.Get<ItemMessageBoxController>(), *_uiManager,
      [this](items::ItemPtr item, int32_t count) { return Buy(std::move(item), count); }, scope.Get<meta::IWallet>());
}

// Takes the item by value: the coroutine's frame then owns it while it waits, even if the caller
// lets go of it. Messages are left to the purchase dialog, which judges the returned result.
engine::Task<items::IItemsOperationProcessor::OperationResult> ListItemsContainerController::Buy(items::ItemPtr item,
                                                                                                 int32_t count) {
  const items::ItemOperationPtr operation = MakePurchaseInSession(*item, count);
  const auto result = co_await ExecuteWithoutMessage(*_uiManager, *_itemsOperationProcessor, operation);
  co_return result;
}

// Without equipment, the list still works, but no disk is reported and phantom items are not
// taken.
void ListItemsContainerController::InitializeFrom(items::Equipment& equipment) {
  _equipment = &equipment;
  _itemTakeButtonController->SetEquipment(&equipment);
}

void ListItemsContainerController::InitializeFrom(
    items::IItemsContainer& container, IItemSelectionController& selection,
    ItemsContainerView::IHighlightingDataProvider* highlightingDataProvider, std::function<void()> dissect) {
  // Ends the subscriptions to events of the previous container. Without this, each event would be
  // handled once for every container opened so far.
  Clear();
  _itemsContainer = &container;
  items::Item* owner = container.Owner();
  // A container may have no owner. It is then neither a shop nor something that can be taken.
  const bool isShop = owner && owner->HasComponent<items::ShopTemplateComponent>();
  // These values have to be in place before UpdateItemsInContainer, which reads CanBuyItems to
  // decide about prices.
  _viewData.CanBuyItems.OnNext(isShop);
  _viewData.ShopPricesProvider.OnNext(isShop ? owner->Id() : core::UniqueId());
  _viewData.SelectionController.OnNext(&selection);
  _viewData.HighlightingDataProvider.OnNext(highlightingDataProvider);
  _viewData.CanTakeContainer.OnNext(owner && owner->HasComponent<items::IsPickableComponent>());
  if (dissect) _dissect = _viewData.DissectContainer.Subscribe([dissect](const Unit&) { dissect(); });
  UpdateItemsInContainer();

  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, false);
  // Selecting a phantom item and starting to drag it lead to the same attempt to take it. `this`
  // is the key under which Clear unsubscribes.
  _eventManager->Subscribe<ItemSelectedEventArgs>([this](const auto& e) { TryTakePhantomItem(e.SelectedItem); }, this);
  _eventManager->Subscribe<ItemDragStartedEventArgs>([this](const auto& e) { TryTakePhantomItem(e.DraggableItem); },
                                                     this);
  _eventManager->Subscribe<items::ItemChangedEventArgs>([this](const auto& e) { OnItemChanged(e.ItemId); }, this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& e) { OnContainerChanged(e.ContainerItemId); }, this);
  _eventManager->Subscribe<items::ItemAddedEventArgs>(
      [this](const auto& e) { OnItemAdded(e.ContainerItemId, e.ItemId); }, this);
}

void ListItemsContainerController::Clear() {
  // A null container means that nothing is open, so calling this twice, or before the first
  // container, does nothing.
  if (!_itemsContainer) return;
  // Unsubscribing comes before the container is reset, because the handlers for changed items and
  // containers use _itemsContainer without checking it.
  _eventManager->UnsubscribeByKey(this);
  _dissect.End();
  _viewData.Items.Clear();
  _viewData.Intestines.Clear();
  _itemsMapper->Clear(_viewData.ContainerItem);
  _itemsContainer = nullptr;
}

// --- The lists

void ListItemsContainerController::UpdateItemsInContainer() {
  // Again after each change: the container may just have been searched.
  if (items::Item* owner = _itemsContainer->Owner())
    _itemsMapper->InitializeFrom(owner->shared_from_this(), _viewData.ContainerItem);
  // Sell prices are prepared before tiles are added or refreshed below. In a shop the items are
  // offers, so they get none.
  if (!_viewData.CanBuyItems.Value()) _priceManager->ConfigureSellPrices(*_itemsContainer);
  // AddItemsFromContainer only ever turns this on, so it has to start from false. UpdateFlags
  // reads the outcome and therefore comes last.
  _viewData.CanDissectContainer.OnNext(false);
  RemoveMissing(_viewData.Items);
  RemoveMissing(_viewData.Intestines);
  AddItemsFromContainer(*_itemsContainer, _viewData.Items);
  UpdateFlags();
}

void ListItemsContainerController::RemoveMissing(ItemsListViewData::List& list) const {
  // Works on a copy of the ids, since the list changes during the loop. Going from the back means
  // that a removal does not move the entries still to be checked.
  const std::vector<core::UniqueId> ids = list.Map().GetAllIds();
  for (auto id = ids.rbegin(); id != ids.rend(); ++id) {
    // The search has to reach nested containers, because the lists also show items from inside
    // them.
    const items::Item* item = _itemsContainer->FindItem(*id, true);
    if (!item || IsSoldOut(*item)) list.RemoveById(*id);
  }
}

void ListItemsContainerController::AddItemsFromContainer(const items::IItemsContainer& container,
                                                         ItemsListViewData::List& list) {
  // Takes the top layer only; the recursion below decides which nested containers are opened up.
  for (items::Item& item : container.GetItems(false)) {
    if (IsSoldOut(item)) continue;
    // What can be taken out gets a tile, and its own content is not listed. What is fixed gets
    // none, but may be replaced by its content: a fixed pouch without a lock that holds three
    // magazines gives three tiles.
    if (container.CanRemoveItem(item)) {
      list.AddOrRefresh(item.shared_from_this());
      continue;
    }
    // Fixed items that hold nothing are left out, and so are fixed weapons, whose parts are not
    // listed separately.
    if (!item.IsContainer() || item.HasComponent<items::IWeaponComponent>()) continue;
    // The lock decides about the content: no lock puts it into the main list, a closed lock hides
    // it and offers dissection instead, and an open lock puts it into the second list.
    const auto* lock = item.GetComponent<items::LockComponent>();
    if (!lock)
      AddItemsFromContainer(*item.Container(), _viewData.Items);
    else if (lock->IsClose())
      _viewData.CanDissectContainer.OnNext(true);
    else  // the lock was opened or cut open
      AddItemsFromContainer(*item.Container(), _viewData.Intestines);
  }
}

void ListItemsContainerController::UpdateFlags() {
  const bool hasItems = _viewData.Items.Count() > 0;
  const bool hasIntestines = _viewData.Intestines.Count() > 0;
  _viewData.ListIsEmpty.OnNext(!hasItems);
  _viewData.IntestinesListIsEmpty.OnNext(!hasIntestines);
  // The divider needs something on both sides: items above, and below either opened parts or a
  // part that can still be opened. Three items and one closed part show it; a closed part alone
  // does not.
  _viewData.ShowEquipmentDivider.OnNext(hasItems && (hasIntestines || _viewData.CanDissectContainer.Value()));
  _viewData.HasDiskToDissect.OnNext(_equipment && !items::AngleGrinderState::GetDisks(*_equipment).empty());
}

// --- Drops

bool ListItemsContainerController::IsForDropping(const items::Item& item) const {
  // An owner is required because the operation names its target by the owner's id. An item that is
  // already inside is not a drop, so letting go of it over its own list does nothing.
  return _itemsContainer && _itemsContainer->Owner() && !_itemsContainer->FindItem(item.Id(), true);
}

void ListItemsContainerController::OnDropItem(engine::PointerEvent&, items::Item& item) {
  if (!IsForDropping(item)) return;
  // Comes after the check above, so putting one of the shop's own offers back brings no message.
  if (_viewData.CanBuyItems.Value())
    return _uiManager->ShowMessageBox(engine::LocalizedString("Hud", "trader-only-sells"));
  items::ErrorInfo errorInfo;
  // The list is not touched here. If the operation changes the container, the event handlers
  // update the tiles.
  _itemsInteractionManager->Interact(std::make_shared<items::AddItemOperation>(item.Id(), _itemsContainer->OwnerId()),
                                     errorInfo, ShowFailedResult(*_uiManager), ShowError(*_uiManager));
}

void ListItemsContainerController::UpdateOutlineHighlighters(items::Item& item) {
  HighlightingView* highlighting = _dropHighlighting.Get();
  if (!highlighting || _viewData.CanBuyItems.Value() || !IsForDropping(item)) return;
  items::ErrorInfo errorInfo;
  // Asks about the same operation that OnDropItem would run, so the highlighting agrees with the
  // outcome of a drop.
  const bool canBeAdded = _itemsInteractionManager->CanInteract(
      std::make_shared<items::AddItemOperation>(item.Id(), _itemsContainer->OwnerId()), errorInfo);
  highlighting->SetHighlighting(canBeAdded ? HighlightingView::Highlighting::Available
                                           : HighlightingView::Highlighting::NotAvailable);
}

// Resets without the conditions of UpdateOutlineHighlighters, because the container or the place
// of the item may have changed during the drag.
void ListItemsContainerController::DisableOutlineHighlighters() {
  if (HighlightingView* highlighting = _dropHighlighting.Get())
    highlighting->SetHighlighting(HighlightingView::Highlighting::Normal);
}

// --- Changes

void ListItemsContainerController::OnItemChanged(const core::UniqueId& itemId) {
  const items::Item* item = _itemsContainer->FindItem(itemId, true);
  // Events arrive for items anywhere; those outside this container are ignored.
  if (!item) return;
  // The item may be in either list, so both get the call, and one of them usually does not know
  // the id.
  for (ItemsListViewData::List* list : {&_viewData.Items, &_viewData.Intestines}) {
    if (IsSoldOut(*item))
      list->RemoveById(itemId);
    else
      list->Refresh(itemId);
  }
  // A sold out item may have been the last in its list, which changes the flags for empty lists
  // and the divider.
  UpdateFlags();
}

// A change in this container or in one nested inside it can add, remove or unlock items, so the
// content is gone through again. A change elsewhere, for example in the equipment, can still
// affect the take buttons and whether there is a disk for dissecting.
void ListItemsContainerController::OnContainerChanged(const core::UniqueId& containerItemId) {
  if (containerItemId == _itemsContainer->OwnerId() || _itemsContainer->FindItem(containerItemId, true))
    return UpdateItemsInContainer();
  _itemTakeButtonController->HandleItemChangedEvent();
  UpdateFlags();
}

void ListItemsContainerController::OnItemAdded(const core::UniqueId& containerItemId, const core::UniqueId& itemId) {
  // Only items put directly into this container are animated, and only while the list is visible.
  // Additions to nested containers have another container id and stop here.
  if (!IsVisible() || containerItemId != _itemsContainer->OwnerId()) return;
  const ItemViewData* tile = _viewData.FindById(itemId);
  // The tile can be missing, and so can its rectangle; then there is no place to animate to and
  // nothing is played.
  const engine::RectTransform* rect = tile ? tile->ItemRect.Value().Get() : nullptr;
  if (rect) _dropItemViewAnimation->Play(*tile->Item.Value(), *rect);
}

// --- Guidelines

void ListItemsContainerController::AddGuidelineMappers() {
  for (ItemsListViewData::List* list : {&_viewData.Items, &_viewData.Intestines}) {
    // Finds the first item in this list that matches the filter of a quest guideline.
    // Notifications of other types give no id. The lambda copies the pointer to the list, which
    // stays valid as long as the controller, since the list is a member of its data.
    const auto findItem = [list](const auto& notification) -> std::optional<core::UniqueId> {
      const auto* guideline = engine::As<meta::QuestItemsGuidelineNotificationData>(&notification);
      if (!guideline) return {};
      for (const auto& entry : list->Map().GetAll())
        if (IsNullOrCompatible(guideline->ItemsFilter, *entry.Data)) return entry.Data->Id();
      return {};
    };
    AddGuidelines(*list, Object(), list->Map(),
                  {findItem, [this](const core::UniqueId& itemId) { return HasGuideline(itemId); }});
  }
}

// Not a mere question: if the guideline must be followed, this also makes the tile its active
// target.
bool ListItemsContainerController::HasGuideline(const core::UniqueId& itemId) {
  const ItemViewData* tile = _viewData.FindById(itemId);
  const items::Item* item = tile && _itemsContainer ? _itemsContainer->FindItem(itemId, true) : nullptr;
  const auto guideline = item ? _questGuidelineManager->GetItemGuidelineNotification(item) : nullptr;
  // The tile is not null here, because without a tile there is no item, and without an item no
  // guideline was requested.
  if (guideline && guideline->QuestGuidelineInfo.IsFollowGuidelineRequired)
    _questGuidelineManager->SetActiveFollowingGuideline(guideline, tile->ElementObject.Get(), *this);
  return guideline != nullptr;
}

void ListItemsContainerController::UpdateGuidelines() {
  // Has to come before the loop, in which HasGuideline may set the active guideline anew. Clearing
  // afterwards would remove it again.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  for (const ItemsListViewData::List* list : {&_viewData.Items, &_viewData.Intestines})
    for (const auto& entry : list->Map().GetAll()) entry.View->GuidelineVisible.OnNext(HasGuideline(entry.Data->Id()));
}

void ListItemsContainerController::TryTakePhantomItem(const items::ItemPtr& item) {
  // Ordinary items pass through here on each selection and drag, and are left alone.
  if (!_equipment || !item || !item->HasComponent<items::PhantomItemComponent>()) return;
  items::ErrorInfo errorInfo;
  // If the item cannot be taken, drag and selection go on as before. The two empty callbacks mean
  // that no message is passed along from here.
  if (!_itemsInteractionManager->Interact<items::AddItemOperation>(_equipment, item.get(), errorInfo, {}, {})) return;
  // Once the item is taken, the gesture that triggered this is finished, so the drag and the
  // selection are both ended. Both controllers were set before the events were subscribed.
  _viewData.DragItemController.Value()->HandleEndDrag();
  _viewData.SelectionController.Value()->ResetSelection();
}

}  // namespace ui
