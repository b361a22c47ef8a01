/*
 * Runs the shelter screen on which the player exchanges body parts, with the character's equipment
 * on one side and a page of the inventory on the other. InitializeFrom hands the equipment to the
 * child controllers and has to come first. OnAfterOpen then connects the inventory page, the item
 * selection, the action list and the guidelines, and OnBeforeClose takes these connections apart
 * again. The page pointer is set only between these two and tells whether the screen is connected.
 */
#include "ui/repair/CharacterBodyPartReplacementController.h"

#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsFilter.h"
#include "items/model/IItemsManager.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/framework/input/PointerHelpers.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemHeaderController.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/repair/CharacterAttributesController.h"

namespace ui {

using items::Item;

static const engine::Logger kLog = engine::Logger::Get("CharacterBodyPartReplacementController");

void CharacterBodyPartReplacementController::Describe(engine::TypeBuilder<CharacterBodyPartReplacementController>& t) {
  using C = CharacterBodyPartReplacementController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &C::_view);
  t.Field("_inventoryWidget", &C::_inventoryWidget);
  t.Field("_characterEquipmentController", &C::_characterEquipmentController);
  t.Field("_itemHeaderController", &C::_itemHeaderController);
  t.Field("_characterVisualController", &C::_characterVisualController);
  t.Field("_itemSelectionController", &C::_itemSelectionController);
  t.Field("_overrideItemInformationPosition", &C::_overrideItemInformationPosition);
  t.Field("_attributesController", &C::_attributesController);
  t.Field("_objectRotator", &C::_objectRotator);
}

void CharacterBodyPartReplacementController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _itemsManager, _itemActionListManager, _itemActionListController, _alertNotificationManager,
            _questGuidelineManager);
}

void CharacterBodyPartReplacementController::InitializeFrom(const ShelterScreenContext& context) {
  // Only addresses are kept, so the equipment and the inventory of the context have to stay valid
  // until Shutdown.
  _equipment = &context.Equipment;
  _targetItemsContainer = &context.Inventory;
  _interactableItemsInContainer = context.InteractableItemsFilter;
  const core::UniqueId& characterTemplateId = context.AccountContext.Account().GetCharacterTemplateId();
  const Item& character = _itemsManager->FindTemplate(characterTemplateId);
  ItemSelectionController& selection = *_itemSelectionController;
  // The selection knows items by id and looks them up here, so it finds those on the character as
  // well as those on the open page.
  selection.InitializeFrom([this](const core::UniqueId& itemId) { return FindItem(itemId); }, nullptr,
                           {.EnableClickInteraction = true});
  _characterEquipmentController->InitializeFrom(*_equipment, items::ItemSlotAccess::ForOwner, selection,
                                                character.GetComponent<items::EquipmentComponent>());
  // The same template serves as the source of the original attributes, against which the current
  // body parts are compared.
  _attributesController->InitializeFrom(*_equipment, character);
  _characterVisualController->InitializeFrom(_equipment, characterTemplateId, /*isDead=*/false);
}

void CharacterBodyPartReplacementController::Shutdown() {
  // Hides the screen while the equipment is still set. The pointers are cleared last, after the
  // child controllers have let go of their data.
  SetVisible(false);
  _characterEquipmentController->Clear();
  _characterVisualController->Shutdown();
  _attributesController->Shutdown();
  _itemHeaderController->Shutdown();
  _equipment = nullptr;
  _targetItemsContainer = nullptr;
}

// Searches the character first, then the container of the open page. While no page is connected,
// only equipped items can be found. Needs the equipment, so it may only be called between
// InitializeFrom and Shutdown.
Item* CharacterBodyPartReplacementController::FindItem(const core::UniqueId& itemId) const {
  if (Item* item = _equipment->FindItem(itemId)) return item;
  const PageItemsContainerController* page = _pageItemsContainerController.Get();
  const items::IItemsContainer* container = page ? page->ItemsContainer() : nullptr;
  return container ? container->FindItem(itemId, true) : nullptr;
}

// --- Opening and closing

void CharacterBodyPartReplacementController::SetVisible(bool value) {
  _characterEquipmentController->SetVisible(value);
  AbstractController::SetVisible(value);
}

// Keeps the screen open as long as a quest guideline on it has to be followed.
bool CharacterBodyPartReplacementController::CanBecomeInvisible() const {
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

void CharacterBodyPartReplacementController::OnAfterOpen() {
  auto* page = _inventoryWidget.TryGetComponent<PageItemsContainerController>();
  // Without a page in the widget, or before InitializeFrom, nothing gets connected. The page
  // pointer then stays null, and OnBeforeClose has nothing to undo.
  if (!page || !_equipment) return;
  // Has to be set before the page is initialized, because UpdateDimOverlay reads the container
  // through this pointer when item views are prepared.
  _pageItemsContainerController = page;
  ItemSelectionController& selection = *_itemSelectionController;
  _itemActionListController->InitializeFrom(selection, {});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
  // The screen can open many times after one InitializeFrom, so the equipment of the last time is
  // removed before it is added again.
  selection.ClearEquipments();
  selection.AddEquipment(_equipment, _overrideItemInformationPosition.Get(), /*isVictim=*/false);
  // Body parts can be replaced but not taken off, so they have no actions.
  _itemActionListManager->SetActionsFilter(
      [](const Item& item) { return !item.HasComponent<items::BodyPartComponent>(); });

  // The header names the owner of the container on the current page. The callback is in place
  // before the page is initialized, so a page change during that step reaches the header too.
  page->SetPageChangeCallback([this, page] { _itemHeaderController->InitializeFrom(page->ItemsContainer()->Owner()); });
  page->InitializeFrom(*_targetItemsContainer, selection,
                       {.Grid = {.ItemViewModifier = [this](ItemView& itemView) { UpdateDimOverlay(itemView); }}});
  page->SetVisible(true);
  _objectRotator->Reset();
  // Both controllers got their equipment in InitializeFrom, perhaps long before, so they are
  // brought up to date on each opening.
  _attributesController->Refresh();
  _characterEquipmentController->Refresh();
  // Both subscriptions use this object as their key, by which OnBeforeClose removes them.
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, false);
  _eventManager->Subscribe<QuestGuidelineElementsRefreshedEventArgs>([this](const auto&) { UpdateGuidelines(); }, this);
  UpdateGuidelines();
}

void CharacterBodyPartReplacementController::OnBeforeClose() {
  PageItemsContainerController* page = _pageItemsContainerController.Get();
  // A second call, or one after an opening that stopped early, ends here.
  if (!page) return;
  // The subscriptions have to go before the page pointer is cleared, because UpdateGuidelines uses
  // that pointer without a check.
  _alertNotificationManager->UnsubscribeByKey(this);
  _eventManager->UnsubscribeByKey(this);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  page->SetVisible(false);
  page->Shutdown();
  _pageItemsContainerController = nullptr;
  // The filter belongs to the manager, not to this screen, and would stay in force after closing.
  _itemActionListManager->ClearActionsFilter();
  // The selection is reset while the action list is still attached; only then is the list hidden
  // and detached.
  _itemSelectionController->ResetSelection();
  _itemActionListController->SetVisible(false);
  _itemSelectionController->SetItemActionList(nullptr);
}

// --- Dimming and guidelines

void CharacterBodyPartReplacementController::UpdateDimOverlay(ItemView& itemView) const {
  const items::IItemsContainer& container = *_pageItemsContainerController->ItemsContainer();
  const Item* item = container.GetItem(itemView.ItemId());
  // A view whose item isn't in the container is logged and keeps the overlay it had.
  if (!item)
    return kLog.Error(
        "Can't find item in items container "
        "(itemId={ItemId};itemTemplateId={ItemTemplateId};containerOwnerId={OwnerId})",
        itemView.ItemId(), itemView.ItemTemplateId(), container.OwnerId());
  // Dims the items that the filter rejects. Without a filter, no item is dimmed.
  itemView.SetDimOverlay(_interactableItemsInContainer && !_interactableItemsInContainer->IsCompatible(*item));
}

void CharacterBodyPartReplacementController::UpdateGuidelines() {
  // Starts from no active guideline, so one that no longer applies doesn't linger. The equipment
  // and the page update theirs first, and the elements of the whole screen follow.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _characterEquipmentController->UpdateGuidelines(*this);
  _pageItemsContainerController->UpdateGuideline();
  _questGuidelineManager->UpdateUiElementsGuidelines(*this, /*hasActiveGuideline=*/true);
}

}  // namespace ui
