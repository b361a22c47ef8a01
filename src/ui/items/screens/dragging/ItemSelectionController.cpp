/*
 * Turns taps on cells into selecting, releasing or applying items. OnItemClick finds the item and
 * chooses; SelectByDefault leads to StartInteraction, which marks the cell, may hold the item and
 * shows its information, while ApplyTo uses the held item on the tapped one. The held item is only
 * a weak reference, so holding doesn't keep it alive, and code that moves it has to lock it first.
 * The action list may be absent, so it is checked before each use.
 */
#include "ui/items/screens/dragging/ItemSelectionController.h"

#include <utility>

#include "core/events/EventBus.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemInteractions.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/screens/UiEvents.h"

namespace ui {

namespace {

// Tells whether an item is a container without slots, whose content can be shown as a grid.
bool IsPlainContainer(const items::Item& item) {
  return item.IsContainer() && !items::GetSlots(item);
}

// Returns the id of the operation that works on an item or, for a weapon, on one of its modules.
std::optional<int32_t> FindContinuousOperation(const items::Item& item) {
  // An item that isn't inspected yet never reports an operation, so a tap on it goes on to the
  // normal selection.
  if (!items::ItemUtils::IsInspected(item, nullptr)) return {};
  const auto& operation = item.GetComponent<items::BaseComponent>()->ParticipateInOperation();
  // Ids below 1 count as no operation.
  if (!operation || operation->OperationId < 1) return {};
  const items::SlotItemsContainer* slots = items::GetSlots(item);
  // An item can take part in an operation without being its main item. If operation 7 has a module
  // of this weapon as its main item, the weapon yields 7; an item that is merely used in operation
  // 7 yields nothing, and a tap selects it as usual.
  const bool isMainItem = operation->MainItemId == item.Id() || (slots && slots->FindItem(operation->MainItemId, true));
  return isMainItem ? std::optional(operation->OperationId) : std::nullopt;
}

}  // namespace

void ItemSelectionController::Describe(engine::TypeBuilder<ItemSelectionController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ItemSelectionController::_view);
}

void ItemSelectionController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventPublisher, _itemHighlightingManager, _itemsOperationProcessor, _itemActionListManager,
            _itemsInteractionManager);
}

void ItemSelectionController::InitializeFrom(DataProvider dataProvider, ItemActionListController* itemActionList,
                                             Options options) {
  _dataProvider = std::move(dataProvider);
  _itemActionList = itemActionList;
  _options = std::move(options);
  // A list handed over here starts hidden; SetItemActionList leaves the visibility alone.
  if (itemActionList) itemActionList->SetVisible(false);
}

void ItemSelectionController::SetItemActionList(ItemActionListController* itemActionList) {
  _itemActionList = itemActionList;
}

// --- Equipment and containers

void ItemSelectionController::AddEquipment(items::Equipment* equipment, engine::RectTransform* itemInformationPosition,
                                           bool isVictim) {
  if (equipment) _itemActionListManager->AddEquipment(*equipment, itemInformationPosition, isVictim, false);
}

void ItemSelectionController::AddContainer(items::IItemsContainer* targetItemsContainer,
                                           engine::RectTransform* itemInformationPosition,
                                           bool overrideInfoPositionToRight) {
  if (!targetItemsContainer) return;
  _itemActionListManager->AddContainer(*targetItemsContainer, itemInformationPosition, true,
                                       overrideInfoPositionToRight);
}

void ItemSelectionController::ClearEquipments() {
  _itemActionListManager->ClearEquipments();
}

// --- Selection

void ItemSelectionController::ResetInteractionItem() {
  // Comes before MarkSelected, so no item is held any more when the cell loses its mark. The
  // information stays open; closing it is left to the callers.
  _interactionItem.reset();
  _itemHighlightingManager->DisableOutlineHighlighters();
  MarkSelected(nullptr);
  if (ItemActionListController* itemActionList = _itemActionList.Get()) itemActionList->HideExpandButton();
}

void ItemSelectionController::ResetSelection() {
  ResetInteractionItem();
  if (ItemActionListController* itemActionList = _itemActionList.Get()) itemActionList->SetVisible(false);
  _eventPublisher->Publish(ItemSelectedEventArgs(nullptr));
}

void ItemSelectionController::StopInteraction() {
  ItemActionListController* itemActionList = _itemActionList.Get();
  // Needs the id of the held item, so it has to run before ResetInteractionItem.
  if (const items::Item* item = InteractionItem(); item && itemActionList) itemActionList->StopInteraction(item->Id());
  ResetInteractionItem();
  if (itemActionList) itemActionList->StopInteractionIfNotContainer();
  _eventPublisher->Publish(ItemSelectedEventArgs(nullptr));
}

void ItemSelectionController::SetSelected(ItemView& itemView, bool enableInteraction) {
  if (items::Item* item = FindItem(itemView)) StartInteraction(*item, itemView, enableInteraction);
}

void ItemSelectionController::StartInteraction(items::Item& item, ItemView& itemView, bool enableInteraction) {
  MarkSelected(&itemView);
  // Without interaction, the item is shown but not held, and the next tap on another item selects
  // that one instead of applying this one. The assignment has to precede ShowItemInformation,
  // which reads the held item to choose the highlighting.
  _interactionItem = enableInteraction ? item.weak_from_this() : std::weak_ptr<items::Item>();
  ShowItemInformation(item, itemView);
  _eventPublisher->Publish(ItemSelectedEventArgs(item.shared_from_this()));
}

void ItemSelectionController::MarkSelected(ItemView* itemView) {
  // The former cell is cleared first. If it is the same cell, it still ends up selected. The
  // reference is empty if the cell has been destroyed.
  if (ItemView* former = _selectedItemView.Get()) former->SetSelected(false);
  _selectedItemView = itemView;
  if (itemView) itemView->SetSelected(true);
}

void ItemSelectionController::ShowItemInformation(items::Item& item, ItemView& itemView) {
  ItemActionListController* itemActionList = _itemActionList.Get();
  if (auto* rect = itemView.Object().Find<engine::RectTransform>(); itemActionList && rect) {
    const auto place = _itemActionListManager->IsEquippedItemOrInEquipment(&item);
    // The alignment has to be set before StartInteraction opens the information. An item outside
    // the registered equipment and containers has no place: it keeps the list's alignment and
    // never counts as a victim's.
    if (place) itemActionList->OverridePreferableInfoAlignmentToRight(place->OverrideInfoPositionToRight);
    const bool isVictim = place && place->IsVictim;
    // The cell's own wish wins over the option. For example, with ForLootedContainers a backpack
    // without slots expands on a victim but not on the player, unless its cell asks for it.
    const bool isExpanded = itemView.AutoExpandInfo() || ShouldAutoExpand(IsPlainContainer(item), isVictim);
    itemActionList->StartInteraction(item, isExpanded, *rect, isVictim, itemView.Statuses(),
                                     _options.DoNotUpdateItemPrice);
  }
  // Highlights targets only for a held item; merely looking at one removes the outlines of the one
  // before.
  if (items::Item* interactionItem = InteractionItem()) {
    _itemHighlightingManager->UpdateOutlineHighlighters(*interactionItem);
  } else {
    _itemHighlightingManager->DisableOutlineHighlighters();
  }
}

bool ItemSelectionController::ShouldAutoExpand(bool isContainer, bool isVictim) const {
  switch (_options.AutoExpand) {
    case AutoExpandInfo::Never:
      return false;
    case AutoExpandInfo::ForContainers:
      return isContainer;
    case AutoExpandInfo::ForLootedItems:
      return isVictim;
    case AutoExpandInfo::ForLootedContainers:
      return isContainer && isVictim;
    case AutoExpandInfo::Always:
      return true;
  }
  // Reached only for a value outside the enumeration.
  return false;
}

// --- Taps

items::Item* ItemSelectionController::FindItem(const ItemView& itemView) const {
  // Without a provider every cell counts as unknown, so a tap clears the selection.
  return _dataProvider ? _dataProvider(itemView.ItemId()) : nullptr;
}

void ItemSelectionController::OnItemClick(engine::PointerEvent&, ItemView& itemView, bool enableClickInteraction,
                                          bool& playSound) {
  playSound = true;
  items::Item* item = FindItem(itemView);
  // A cell whose item can't be found, such as an empty one, acts as a tap beside the items.
  if (!item) return ResetSelection();
  // A tap on an item that is being worked on cancels that work and leaves the selection as it is.
  if (const auto operationId = FindContinuousOperation(*item))
    return _itemsOperationProcessor->Cancel(*operationId, nullptr);

  const items::Item* held = InteractionItem();
  ItemActionListController* itemActionList = _itemActionList.Get();
  // A second tap deselects: either the item is the held one, or nothing is held and its
  // information is open. While another item is held, the open information alone doesn't count, so
  // that item can still be applied.
  if (held == item || (!held && itemActionList && itemActionList->IsShowItemInfo(item->Id()))) {
    if (itemActionList) itemActionList->StopInteraction(item->Id());
    ResetInteractionItem();
    _eventPublisher->Publish(ItemSelectedEventArgs(nullptr));
  } else if (_options.EnableClickInteraction && held) {
    ApplyTo(*item, itemView, enableClickInteraction);
  } else if (_options.AdditionalOnSelectHandler) {
    _options.AdditionalOnSelectHandler(*item, enableClickInteraction,
                                       [this, cell = engine::Ref<ItemView>(&itemView), enableClickInteraction] {
                                         if (cell) SelectByDefault(*cell, enableClickInteraction);
                                       });
  } else {
    SelectByDefault(itemView, enableClickInteraction);
  }
}

void ItemSelectionController::SelectByDefault(ItemView& itemView, bool enableInteraction) {
  if (ItemActionListController* itemActionList = _itemActionList.Get()) itemActionList->StopInteractionIfNotContainer();
  SetSelected(itemView, enableInteraction);
}

void ItemSelectionController::ApplyTo(items::Item& target, ItemView& itemView, bool enableInteraction) {
  // The caller has made sure that an item is held.
  const items::ItemPtr origin = _interactionItem.lock();  // keeps the item alive, which may be used up
  // Goods of a shop aren't applied to anything; the tap selects the other item instead.
  if (items::ItemUtils::GetRoot(*origin).HasComponent<items::ShopTemplateComponent>()) {
    StopInteraction();
    return StartInteraction(target, itemView, enableInteraction);
  }
  // Released before anything is applied, so the operations below run without a held item or its
  // outlines.
  ResetInteractionItem();
  // The tapped item lies inside the held one, which can't be put into its own content, so the tap
  // selects it.
  if (items::ItemUtils::ContainsAmongParents(target, origin->Id()))
    return StartInteraction(target, itemView, enableInteraction);
  // Comes before the check for looking around. Otherwise, tapping a part in the same equipment as
  // the held weapon would select the part instead of installing it.
  if (ApplyInReverse(*origin, target)) return StopInteraction();
  if (SelectsInsteadOfApplying(*origin, target)) {
    StopInteraction();
    return StartInteraction(target, itemView, enableInteraction);
  }

  // Keeps the tapped item alive too, because it is still needed after the operation, to be
  // selected if nothing was applied.
  const items::ItemPtr heldTarget = target.shared_from_this();
  // Captures locals by reference, so the handler may call it only before returning and must not
  // store it.
  const auto applyByDefault = [this, &origin, &target] { return ContinueDropProcessing(*origin, target); };
  const bool isApplied = _options.AdditionalOnDropHandler
                             ? _options.AdditionalOnDropHandler(*origin, target, applyByDefault)
                             : applyByDefault();
  StopInteraction();
  if (!isApplied) return StartInteraction(target, itemView, enableInteraction);
  // The held item was released further up, so StopInteraction had no id to pass to the list. This
  // closes the information of the item that was applied.
  if (ItemActionListController* itemActionList = _itemActionList.Get()) itemActionList->StopInteraction(origin->Id());
}

// Tells whether a tap on a second item selects it instead of applying the first item to it. Within one equipment or
// container, and between two containers, the player is looking around rather than moving something.
bool ItemSelectionController::SelectsInsteadOfApplying(const items::Item& origin, const items::Item& target) const {
  const auto from = _itemActionListManager->IsEquippedItemOrInEquipment(&origin);
  const auto to = _itemActionListManager->IsEquippedItemOrInEquipment(&target);
  // Items outside the registered places are always applied.
  if (!from || !to) return false;
  if (const items::Equipment* equipment = from->Equipment) {
    const int32_t slotIndex = equipment->GetSlotIndexForItem(origin.Id());
    // For a held item of an equipment, only one that sits directly in a slot can lead to
    // selecting. An item deeper inside has index -1 and is applied, and so is an authenticator
    // chip.
    if (slotIndex == -1 || equipment->GetSlotType(slotIndex) == items::EquipmentSlotType::AuthenticatorChip)
      return false;
  }
  const auto equipmentId = [](const auto& place) {
    return place->Equipment ? place->Equipment->Id() : core::UniqueId();
  };
  const auto ownerId = [](const auto& place) {
    return place->Container ? place->Container->OwnerId() : core::UniqueId();
  };
  // Both parts have to match. Two items in different containers without an equipment agree on the
  // first part, and the owner ids then tell them apart.
  const bool isSamePlace = equipmentId(from) == equipmentId(to) && ownerId(from) == ownerId(to);
  return isSamePlace || (IsPlainContainer(origin) && IsPlainContainer(target));
}

// Applies the tapped item to the held one: a held weapon takes the cartridges or the part that is tapped.
bool ItemSelectionController::ApplyInReverse(items::Item& origin, items::Item& target) const {
  // The roles are swapped in the second call: the tapped item becomes the origin and the held one
  // the target.
  return items::Utils::HasReverseOperation(origin, target) && ContinueDropProcessing(target, origin);
}

bool ItemSelectionController::ContinueDropProcessing(items::Item& origin, items::Item& target) const {
  bool hasOperation = false, hasReverseOperation = false;
  items::ErrorInfo errorInfo;
  // Interact runs only if the check passes, finds a forward operation and reports no error. An
  // operation that exists only in reverse is refused here; ApplyInReverse covers it by swapping
  // the items.
  return _itemsInteractionManager->CanInteract(&origin, &target, hasOperation, hasReverseOperation, errorInfo) &&
         hasOperation && errorInfo.ErrorCode == items::ErrorCodes::None &&
         _itemsInteractionManager->Interact(&origin, &target, errorInfo, {}, {});
}

void ItemSelectionController::ResetClick(engine::PointerEvent&, ItemView& itemView) {
  const items::Item* item = FindItem(itemView);
  ItemActionListController* itemActionList = _itemActionList.Get();
  if (!item || !itemActionList) return ResetSelection();
  // Closes as little as possible. The item's own information closes if it is open. If a container
  // is shown that has nothing to do with the item, only the held item is released and the
  // container stays open. In other cases everything is cleared.
  if (itemActionList->IsShowItemInfo(item->Id())) {
    itemActionList->StopInteraction(item->Id());
    ResetInteractionItem();
  } else if (itemActionList->IsShowContainer() && !itemActionList->IsShowParent(*item)) {
    ResetInteractionItem();
  } else {
    ResetSelection();
  }
}

}  // namespace ui
