/*
 * Binds an equipment to a view, with one slot view for each slot that may be seen, and redraws the
 * slots as items change. InitializeFrom ends the old binding, adds the slot views, fills them and
 * only then subscribes to changes. A change of the equipment redraws all slots through Refresh,
 * while the item events look up the one slot concerned; both end in UpdateSlotView. Events that
 * arrive while the controller is hidden are dropped, and Refresh brings all slots up to date.
 */
#include "ui/items/screens/character/EquipmentController.h"

#include <algorithm>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/client/services/IUiManager.h"
#include "battle/stage/sound/PlaySoundEvent.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "meta/shops/PriceManagers.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/items/views/item/ItemViewVisualExtensions.h"

namespace ui {

using items::EquipmentSlotType;

static const engine::Logger kLog = engine::Logger::Get("EquipmentController");

void EquipmentController::Describe(engine::TypeBuilder<EquipmentController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &EquipmentController::_view);
  t.Field("_equipSlotsOrder", &EquipmentController::_equipSlotsOrder);
  t.Field("_overrideVisibleSlots", &EquipmentController::_overrideVisibleSlots);
  t.Field("_overrideVisibleSlotList", &EquipmentController::_overrideVisibleSlotList);
  t.Field("_overridePickableSlots", &EquipmentController::_overridePickableSlots);
  t.Field("_overridePickableSlotList", &EquipmentController::_overridePickableSlotList);
  t.Field("_disableDragAndDropInteraction", &EquipmentController::_disableDragAndDropInteraction);
  t.Field("_dropSoundEvent", &EquipmentController::_dropSoundEvent);
  t.Field("_placeTakenMessage", &EquipmentController::_placeTakenMessage);
  t.Method("PlayDropSound", &EquipmentController::PlayDropSound);
}

void EquipmentController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _eventManager, _photoStudioManager, _draggableItemController, _itemsOperationProcessor,
            _itemsInteractionManager, _dropItemViewAnimation, _priceManager, _questGuidelineManager);
}

void EquipmentController::InitializeFrom(items::Equipment& equipment, items::ItemSlotAccess equipmentSlotsAccess,
                                         ItemSelectionController& itemSelectionController,
                                         const items::EquipmentComponent* equipmentComponent) {
  // Ends the previous binding first; otherwise its slot views and subscriptions would stay beside
  // the new ones.
  Clear();
  _equipment = &equipment;
  _equipmentSlotAccess = equipmentSlotsAccess;
  _itemSelectionController = &itemSelectionController;
  _equipmentComponent = equipmentComponent;

  // Adds the listed types first, in their own order, then the remaining slots by index. If only
  // Armor is listed, and slot 0 is for vests and slot 1 for armor, the views are added as 1, 0.
  // The second loop skips listed types, so that they don't get a second view.
  for (const EquipmentSlotType slotType : _equipSlotsOrder)
    if (IsVisibleType(slotType)) AddSlotView(_equipment->GetSlotTypeIndex(slotType));
  for (int32_t slotIndex = 0; slotIndex < _equipment->SlotsCount(); ++slotIndex) {
    const EquipmentSlotType slotType = _equipment->GetSlotType(slotIndex);
    if (std::ranges::find(_equipSlotsOrder, slotType) == _equipSlotsOrder.end() && IsVisibleType(slotType))
      AddSlotView(slotIndex);
  }
  Refresh();

  _equipmentChanges = _equipment->EquipmentChanged().Subscribe([this](const items::Equipment&) {
    if (IsVisible()) Refresh();
  });
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& e) { OnContainerChanged(e.ContainerItemId); }, this);
  _eventManager->Subscribe<items::ItemAddedEventArgs>(
      [this](const auto& e) { OnItemAdded(e.ContainerItemId, e.ItemId); }, this);
  _eventManager->Subscribe<items::ItemChangedEventArgs>([this](const auto& e) { OnItemChanged(e.ItemId); }, this);
}

void EquipmentController::Clear() {
  // Without a binding there is nothing to undo, so repeated calls do no harm.
  if (!_equipment) return;
  // The subscriptions end before _equipment becomes null, because their callbacks use it without a
  // check.
  _equipmentChanges.End();
  _eventManager->UnsubscribeByKey(this);
  _equipment = nullptr;
  _itemSelectionController = nullptr;
  // OnDestroy also comes here, when the view may already be gone.
  if (_view) View().Clear();
}

void EquipmentController::PlayDropSound() {
  if (battle::PlaySoundEvent* sound = _dropSoundEvent.Get()) sound->Play();
}

void EquipmentController::SetVisible(bool value) {
  // Prices are set before the slots appear, and the selection is dropped before they disappear.
  // Both checks let the controller be shown or hidden without a binding.
  if (value && _equipment) _priceManager->ConfigurePrices(*_equipment);
  if (!value && _itemSelectionController) _itemSelectionController->ResetSelection();
  AbstractController::SetVisible(value);
}

// --- Slots

bool EquipmentController::IsVisibleType(EquipmentSlotType slotType) const {
  const int32_t slotIndex = _equipment->GetSlotTypeIndex(slotType);
  // _equipSlotsOrder may name types that this equipment doesn't have; they get no view.
  if (slotIndex == -1) return false;
  // The override list replaces the access rule rather than narrowing it: a listed type is visible
  // even if the access would hide it, and an unlisted one is hidden.
  if (_overrideVisibleSlots)
    return std::ranges::find(_overrideVisibleSlotList, slotType) != _overrideVisibleSlotList.end();
  return _equipment->IsSlotVisible(slotIndex, _equipmentSlotAccess);
}

// Expects a type that the equipment has: unlike IsVisibleType, it doesn't test the index for -1.
// As there, an override list replaces the access rule.
bool EquipmentController::IsPickableType(EquipmentSlotType slotType) const {
  if (_overridePickableSlots)
    return std::ranges::find(_overridePickableSlotList, slotType) != _overridePickableSlotList.end();
  return _equipment->IsSlotPickable(_equipment->GetSlotTypeIndex(slotType), _equipmentSlotAccess);
}

void EquipmentController::AddSlotView(int32_t slotIndex) {
  const EquipmentSlotType slotType = _equipment->GetSlotType(slotIndex);
  EquipSlotView* slot = View().AddEquipSlotView(slotType);
  // A view without a place for this type costs only this slot; the others are still added.
  if (!slot) return kLog.Error("Can't add equip slot view (SlotType={SlotType})", static_cast<int32_t>(slotType));
  // UpdateSlotView finds the item by this index, so it has to be set before the first Refresh.
  slot->SlotIndex = slotIndex;
  slot->EventHandler = this;
}

// --- Showing items

void EquipmentController::Refresh() {
  for (EquipSlotView* slot : View().Slots()) UpdateSlotView(*slot);
  View().RefreshSlotsView();
}

void EquipmentController::UpdateGuidelines(const engine::RefTarget& owner) const {
  for (EquipSlotView* slot : View().Slots())
    _questGuidelineManager->ShowEquipSlotGuideline(*slot, slot->SlotType(), owner);
}

static bool IsArmored(const items::Item* item) {
  return item && item->HasComponent<items::ArmorComponent>();
}

// Tells whether a slot hides its item: a dismembered body part, or one that the character has by default.
static bool IsHiddenBodyPart(const items::Item& item, const items::EquipmentComponent* character) {
  const auto* bodyPart = item.GetComponent<items::BodyPartComponent>();
  if (bodyPart && bodyPart->BodyPartState().IsDismembered) return true;
  // Compares templates, not single items: a part of the default kind is hidden, while a different
  // one in the same slot is shown. Without a character component only dismembered parts are
  // hidden.
  return character && std::ranges::count(character->DefaultBodyPartTemplateIds(), item.TemplateId()) > 0;
}

void EquipmentController::UpdateSlotView(EquipSlotView& slot) const {
  items::Item* item = _equipment->GetItemFromSlot(slot.SlotIndex);
  const EquipmentSlotType slotType = slot.SlotType();
  // The armor slot is left untouched here, or it would wipe out the picture of the vest. That
  // makes the order of updates irrelevant: whether the armor slot or the vest slot comes first in
  // Refresh, the vest ends up in both.
  const bool isShadowOfVest = slotType == EquipmentSlotType::Armor && !item &&
                              IsArmored(_equipment->GetItemFromSlot(EquipmentSlotType::AssaultVest));
  if (isShadowOfVest) return;  // ShowShadowOf shows the vest here

  const bool isPickable = IsPickableType(slotType);
  const bool isAvailable = _equipment->IsSlotAvailable(slot.SlotIndex);
  // Read before the setters below and restored after SetExpandable, so that a container the player
  // has opened stays open across an update. If the slot is empty now or its item isn't a
  // container, it isn't opened again.
  const bool isExpanded = slot.Expanded() && item && item->IsContainer();
  slot.SetPickable(isPickable);
  slot.SetHasItem(item != nullptr);
  slot.SetContinuousOperation(item ? item->GetComponent<items::BaseComponent>()->ParticipateInOperation()
                                   : std::nullopt);
  slot.SetExpandable(item && item->IsContainer());
  if (isExpanded) slot.SetExpanded(true);
  // The safe stash is never drawn as a shadow, even if its item can't be picked up.
  slot.SetShadowSlotVisible(!isPickable && slotType != EquipmentSlotType::SafeStash);
  // A locked slot disappears unless the equipment wants its type shown while locked; then it stays
  // visible with its lock.
  slot.SetVisible(isAvailable || _equipment->IsSlotVisibleInEquipmentWhenLocked(slotType));
  slot.SetLocked(!isAvailable);

  // Has to come after the setters above, because it takes back SetHasItem: the slot looks empty
  // although the equipment holds an item there.
  if (item && IsHiddenBodyPart(*item, _equipmentComponent)) {
    slot.SetHasItem(false);
    slot.ItemView().SetVisible(false);
    return;
  }
  ShowItem(slot, item, isPickable);
  // Has to follow ShowItem, which removes the drag handler.
  if (isPickable && !_disableDragAndDropInteraction) slot.ItemView().EventsHandler = _draggableItemController;
  if (slotType == EquipmentSlotType::AssaultVest && IsArmored(item)) ShowShadowOf(*item);
}

void EquipmentController::ShowItem(const EquipSlotView& slot, items::Item* item, bool isInteractive) const {
  ItemView& itemView = slot.ItemView();
  // Slot views are reused, so the old drag handler is removed first; an item that can't be picked
  // up, or the shadow of a vest, must not keep it. Clicks still reach the selection controller, so
  // such an item can be selected.
  itemView.EventsHandler = nullptr;
  itemView.ClickEventsHandler = _itemSelectionController;
  itemView.InitializeFrom(item, false, isInteractive);
  _photoStudioManager->SetItemIcon(item, itemView, true);
  // An empty slot takes the same path with a null item and ends with a hidden item view.
  itemView.SetVisible(item != nullptr);
  itemView.SetRotated(slot.ShowItemAsRotated() || (item && ItemViewVisualExtensions::LiesAcross(*item)));
}

void EquipmentController::ShowShadowOf(items::Item& vest) const {
  EquipSlotView* slot = GetSlotView(_equipment->GetSlotTypeIndex(EquipmentSlotType::Armor));
  if (!slot) return kLog.Error("Initialization issue. Can't find armor slot");
  // The armor slot only mirrors the vest: it can't be expanded or dragged from, and the vest's
  // content opens in the vest's own slot.
  slot->SetExpandable(false);
  slot->SetHasItem(true);
  slot->SetShadowSlotVisible(true);
  slot->SetVisible(true);
  ShowItem(*slot, &vest, false);
}

// --- Item events

void EquipmentController::OnItemAdded(const core::UniqueId& containerItemId, const core::UniqueId& itemId) const {
  if (!IsVisible()) return;
  items::Item* item = _equipment->FindItem(itemId);
  // The event comes for other containers too; an item that isn't in this equipment is ignored.
  if (!item) return;
  // Finds the id to look up among the slots. A vest that is put on is looked up by its own id,
  // while a magazine put into that vest is looked up by the vest's id, so the animation plays on
  // the vest's slot.
  const core::UniqueId& equippedId = containerItemId == _equipment->Id() ? itemId : containerItemId;
  const EquipSlotView* slot = GetSlotView(_equipment->GetSlotIndexForItem(equippedId));
  if (slot) _dropItemViewAnimation->Play(*item, slot->ItemView());
}

void EquipmentController::OnContainerChanged(const core::UniqueId& containerItemId) const {
  if (!IsVisible()) return;
  for (EquipSlotView* slot : View().Slots()) {
    const items::Item* item = _equipment->GetItemFromSlot(slot->SlotIndex);
    if (!item) continue;
    // Also looks for the container inside the worn item. When a pouch within a backpack changes,
    // the backpack's slot is redrawn. An item is in one slot only, so the search ends with the
    // first match.
    const bool isInside = item->IsContainer() && item->Container()->FindItem(containerItemId, true);
    if (item->Id() == containerItemId || isInside) return UpdateSlotView(*slot);
  }
}

void EquipmentController::OnItemChanged(const core::UniqueId& itemId) const {
  if (!IsVisible()) return;
  // Items that aren't found in a slot with a view need no redraw here.
  if (EquipSlotView* slot = GetSlotView(_equipment->GetSlotIndexForItem(itemId))) UpdateSlotView(*slot);
}

}  // namespace ui
