/*
 * Lets the player put an item from the inventory page into the container of a shelter module,
 * change it there and send it back. InitializeFrom supplies the inventory and the account, and
 * OnAfterOpen then wires the page and subscribes to events. ShowWorkshop derives the state of the
 * widgets from what the container holds at that moment, so the event handlers call it instead of
 * tracking changes themselves. `_inventory` is set while the page is wired up, and OnBeforeClose
 * relies on it to know whether there is something to undo.
 */
#include "ui/repair/ItemTuningController.h"

#include <memory>

#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/components/ShelterComponents.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/processing/ErrorInfo.h"
#include "meta/account/AccountContext.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/shelter/ShelterEvents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/SlotItemsContainerInformationController.h"
#include "ui/items/screens/information/UiItemController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/screens/UiManager.h"

namespace ui {

using items::Item;

static const engine::Logger kLog = engine::Logger::Get("ItemTuningController");

void Describe(engine::TypeBuilder<ItemTuningController::Workshop>& t) {
  using Workshop = ItemTuningController::Workshop;
  t.Value("Weapons", Workshop::Weapons);
  t.Value("BodyParts", Workshop::BodyParts);
}

void Describe(engine::TypeBuilder<ItemTuningController::MoveToStorageState>& t) {
  using State = ItemTuningController::MoveToStorageState;
  t.Value("Enabled", State::Enabled);
  t.Value("Locked", State::Locked);
}

void ItemTuningController::Describe(engine::TypeBuilder<ItemTuningController>& t) {
  using C = ItemTuningController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &C::_view);
  t.Field("_workshop", &C::_workshop);
  t.Field("_noItemLabel", &C::_noItemLabel);
  t.Field("_returnButtonController", &C::_returnButtonController);
  t.Field("_inventoryWidget", &C::_inventoryWidget);
  t.Field("_workshopSpace", &C::_workshopSpace);
  t.Field("_selection", &C::_selection);
  t.Field("_itemInfo", &C::_itemInfo);
  t.Field("_itemVisual", &C::_itemVisual);
  t.Field("_leavePopupMessage", &C::_leavePopupMessage);
  t.Field("_moveToStorageButtonStyles", &C::_moveToStorageButtonStyles);
}

void ItemTuningController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _uiManager, _itemsInteractionManager, _itemActionListController, _alertNotificationManager,
            _questGuidelineManager);
}

void ItemTuningController::OnCreate() {
  _returnButtonController->OnClick().Add(this, [this] { MoveToStorage(); });
}

void ItemTuningController::InitializeFrom(const ShelterScreenContext& context) {
  _inventoryContainer = &context.Inventory;
  _accountContext = &context.AccountContext;
  // The selection works with item ids and resolves them through FindItem, so it can handle items
  // of the inventory page as well as those in the workshop.
  _selection->InitializeFrom([this](const core::UniqueId& itemId) { return FindItem(itemId); }, nullptr,
                             {.EnableClickInteraction = true});
  _itemInfo->InitializeFrom(*_selection);
}

// Once `_accountContext` is null, WorkshopContainer returns null, and ItemInWork therefore reports
// no item.
void ItemTuningController::Shutdown() {
  SetVisible(false);
  _workshopSpace->Clear();
  _inventoryContainer = nullptr;
  _accountContext = nullptr;
}

// --- The workshop

items::IItemsContainer* ItemTuningController::WorkshopContainer() const {
  // Before InitializeFrom and after Shutdown there is no account to search, and callers have to
  // cope with null.
  if (!_accountContext) return nullptr;
  const Item* module = _workshop == Workshop::Weapons
                           ? _accountContext->FindShelterModuleWithComponent<items::WeaponsWorkbenchComponent>()
                           : _accountContext->FindShelterModuleWithComponent<items::BodyPartTunerComponent>();
  // A module without a container is logged but not treated specially: the result of Container() is
  // passed on, so callers check the container and not the module.
  if (module && !module->IsContainer()) kLog.Error("Item tuner doesn't have an attached container");
  return module ? module->Container() : nullptr;
}

Item* ItemTuningController::ItemInWork() const {
  const items::IItemsContainer* container = WorkshopContainer();
  if (!container) return nullptr;
  // Returns in the first pass, so the result is the first item of the container, or null if the
  // loop has nothing to visit.
  for (Item& item : container->GetItems(false)) return &item;
  return nullptr;
}

// Looks in the container of the inventory page first and then in the workshop. Either can be null,
// for example while the screen is closed or the module isn't built, and is then skipped.
Item* ItemTuningController::FindItem(const core::UniqueId& itemId) const {
  const PageItemsContainerController* page = _inventory.Get();
  for (const items::IItemsContainer* container : {page ? page->ItemsContainer() : nullptr, WorkshopContainer()})
    if (Item* item = container ? container->FindItem(itemId, true) : nullptr) return item;
  return nullptr;
}

// Can be called repeatedly, as it sets both the shown and the hidden widgets each time. Without a
// module, both `container` and `item` are null: the label appears, but there is no space to drop
// an item on.
void ItemTuningController::ShowWorkshop() {
  items::IItemsContainer* container = WorkshopContainer();
  Item* item = ItemInWork();
  if (container) _workshopSpace->InitializeFrom(*container, *_selection, {});
  // The space is offered only while the workshop is empty. With an item in work, the item's visual
  // and information take its place.
  _workshopSpace->SetVisible(container && !item);
  _noItemLabel->SetVisible(!item);
  _returnButtonController->SetVisible(item);
  _itemVisual->SetVisible(item);
  _itemVisual->InitializeFrom(item);
  if (item) {
    _itemInfo->InitializeFrom(*item, /*enableInteraction=*/true, /*hasSlots=*/true,
                              /*hideInSlotContainer=*/false);
    UpdateReturnButton();
  } else {
    _itemInfo->SetVisible(false);
  }
}

// --- Opening and closing

void ItemTuningController::SetVisible(bool value, const std::function<void()>& successCallback) {
  // Opening, and closing with an empty workshop, go straight to the base class. Otherwise nothing
  // closes yet, and `successCallback` is left to the confirmation.
  if (value || !ItemInWork()) return AbstractController::SetVisible(value, successCallback);
  _uiManager->ShowMessageBox(
      _leavePopupMessage,
      [self = engine::Ref(this), successCallback] {
        // The message box can outlive this controller, so the lambda holds a Ref and its own copy
        // of the callback. It calls the base class directly, because the override would find the
        // item still in the workshop and ask again.
        if (self) self->AbstractController::SetVisible(false, successCallback);
      },
      true);
}

// Refuses to hide the screen while a quest guideline on it has to be followed.
bool ItemTuningController::CanBecomeInvisible() const {
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

void ItemTuningController::OnAfterOpen() {
  auto* page = _inventoryWidget.TryGetComponent<PageItemsContainerController>();
  // Leaves `_inventory` null, so OnBeforeClose returns early too and doesn't undo what was never
  // set up.
  if (!page || !_inventoryContainer) return;
  // Has to be set before the page receives its view modifier, since UpdateDimOverlay dereferences
  // `_inventory` without a check.
  _inventory = page;
  ItemSelectionController& selection = *_selection;
  _itemActionListController->InitializeFrom(selection, {});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
  page->InitializeFrom(*_inventoryContainer, selection,
                       {.Grid = {.ItemViewModifier = [this](ItemView& itemView) { UpdateDimOverlay(itemView); }}});
  // Whether the item in work can be returned depends on the container that the page shows, so
  // turning the page can lock or unlock the button.
  page->SetPageChangeCallback([this] { UpdateReturnButton(); });
  page->SetVisible(true);
  ShowWorkshop();

  // `this` is the key of the subscriptions, with which OnBeforeClose removes them together.
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { OnContainerChanged(eventArgs.ContainerItemId); }, this);
  _eventManager->Subscribe<meta::ShelterModuleChangedEventArgs>(
      [this](const auto&) {
        ShowWorkshop();
        _inventory->ForceUpdate();
      },
      this);
  _eventManager->Subscribe<QuestGuidelineElementsRefreshedEventArgs>([this](const auto&) { UpdateGuidelines(); }, this);
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, true);
}

void ItemTuningController::OnBeforeClose() {
  PageItemsContainerController* page = _inventory.Get();
  if (!page) return;
  // Comes before `_inventory` is reset, as the event handlers dereference it.
  _eventManager->UnsubscribeByKey(this);
  _alertNotificationManager->UnsubscribeByKey(this);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  page->SetVisible(false);
  page->Shutdown();
  _inventory = nullptr;
  _workshopSpace->SetVisible(false);
  _workshopSpace->Clear();
  _itemVisual->Shutdown();
  _selection->ResetSelection();
  _itemActionListController->SetVisible(false);
  _selection->SetItemActionList(nullptr);
}

// --- Changes of items

void ItemTuningController::OnContainerChanged(const core::UniqueId& containerItemId) {
  const items::IItemsContainer* workshop = WorkshopContainer();
  // Reacts to the workshop's own container and also to a container inside it, such as the item in
  // work when a part is put into it.
  if (workshop && (workshop->OwnerId() == containerItemId || workshop->FindItem(containerItemId, true))) {
    ShowWorkshop();
    _inventory->ForceUpdate();  // other items fit into the workshop now
  }
  // Runs for changes elsewhere too, since an item added to or taken from the stash changes the
  // room for the return.
  UpdateReturnButton();
}

void ItemTuningController::UpdateReturnButton() const {
  const PageItemsContainerController* page = _inventory.Get();
  const Item* item = ItemInWork();
  // Without an item the button is hidden by ShowWorkshop, so its style doesn't matter.
  if (!item) return;
  const bool hasRoom = page && page->ItemsContainer() && page->ItemsContainer()->AddItemCheck(*item);
  _moveToStorageButtonStyles.SetValue(hasRoom ? MoveToStorageState::Enabled : MoveToStorageState::Locked);
}

// An empty workshop is judged by the filter of its container. Once an item is in work, what counts
// is whether the stash item can be added to that item, so a second weapon that passes the filter
// can still be dimmed.
void ItemTuningController::UpdateDimOverlay(ItemView& itemView) const {
  Item* item = _inventory->ItemsContainer()->GetItem(itemView.ItemId());
  const items::IItemsContainer* workshop = WorkshopContainer();
  if (!item) return;
  bool isUseful = workshop && workshop->AddItemFilterCheck(*item);
  if (Item* inWork = ItemInWork()) {
    bool hasReverseOperation = false;
    items::ErrorInfo errorInfo;
    // Clears the answer of the filter before CanInteract receives the variable for its own answer.
    // `hasReverseOperation` and `errorInfo` are required by the call but not used here.
    isUseful = false;
    _itemsInteractionManager->CanInteract<items::AddItemOperation>(item, inWork, isUseful, hasReverseOperation,
                                                                   errorInfo);
  }
  itemView.SetDimOverlay(!isUseful);
}

void ItemTuningController::UpdateGuidelines() {
  // The active guideline is dropped before the page and then this screen look for their elements
  // again.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _inventory->UpdateGuideline();
  _questGuidelineManager->UpdateUiElementsGuidelines(*this, /*hasActiveGuideline=*/true);
}

void ItemTuningController::MoveToStorage() {
  const PageItemsContainerController* page = _inventory.Get();
  const Item* item = ItemInWork();
  if (!page || !item) return;
  const items::IItemsContainer& container = *page->ItemsContainer();
  // Repeats the check of UpdateReturnButton at the moment of the click, so that a full container
  // leads to a message and no operation is started.
  if (!container.AddItemCheck(*item))
    return _uiManager->ShowMessageBox(items::ErrorCodes::NotEnoughSpaceInStorage, true);
  items::ErrorInfo errorInfo;
  // The operation names the item and the target by id. The widgets aren't touched here; they
  // follow when OnContainerChanged hears of the move.
  _itemsInteractionManager->Interact(std::make_shared<items::AddItemOperation>(item->Id(), container.OwnerId()),
                                     errorInfo, ShowFailedResult(*_uiManager), ShowError(*_uiManager));
}

}  // namespace ui
