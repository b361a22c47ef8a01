// Drops and taps on equipment slots, and the highlighting that shows beforehand where an item fits.
#include "battle/client/services/IUiManager.h"
#include "core/locale/LocalizationUtils.h"
#include "items/components/BodyComponents.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/body/InstallBodyPartItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/ItemInteractions.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

using Highlighting = HighlightingView::Highlighting;
using items::EquipmentSlotType;
using items::ErrorCodes;

// The position is kept before the drop is handled, because refusals and hints are shown there
// later by methods that get no event.
void EquipmentController::OnDropItemInSlot(engine::PointerEvent& e, EquipSlotView& slot, items::Item& item) {
  _dropPosition = e.position;
  DropItemInSlot(slot.SlotIndex, item);
}

// Three cases, in this order: a tap on an equipped item goes on to its view, a tap with an item in
// hand counts as a drop, and a tap on a locked slot shows why it is locked. A locked slot without
// lock info stays silent.
void EquipmentController::OnClickItemInSlot(engine::PointerEvent& e, EquipSlotView& slot) {
  _dropPosition = e.position;
  // The slot's rim is a part of the item's cell.
  if (slot.ItemView().IsVisible() && _equipment->FindItem(slot.ItemView().ItemId()))
    return slot.ItemView().OnPointer(engine::PointerKind::Click, e);
  if (items::Item* held = _itemSelectionController->InteractionItem()) {
    // This strong reference keeps the item alive until the drop is done, whatever StopInteraction
    // lets go of.
    const items::ItemPtr item = held->shared_from_this();
    _itemSelectionController->StopInteraction();
    return DropItemInSlot(slot.SlotIndex, *item);
  }
  const core::LocalizedReference* message = slot.Locked() ? _equipment->TryGetLockedInfo(slot.SlotType()) : nullptr;
  if (message) _uiManager->ShowMessageBox(items::ErrorInfo::Create(ErrorCodes::EquipmentSlotIsLocked, *message), true);
}

// True for both slots that an armored vest takes up, provided that the item has armor and the
// AssaultVest slot accepts it. Plain armor that this slot doesn't accept gives false.
bool EquipmentController::IsPlaceOfArmoredVest(int32_t slotIndex, const items::Item& item) const {
  const EquipmentSlotType type = _equipment->GetSlotType(slotIndex);
  return (type == EquipmentSlotType::AssaultVest || type == EquipmentSlotType::Armor) &&
         item.HasComponent<items::ArmorComponent>() &&
         _equipment->IsAcceptItemInSlot(item, _equipment->GetSlotTypeIndex(EquipmentSlotType::AssaultVest));
}

// Leads both places of an armored vest to one slot: dropped on the Armor slot, the vest gets the
// index of the AssaultVest slot. Other items keep the slot they were dropped on.
int32_t EquipmentController::GetSlotFor(const items::Item& item, int32_t slotIndex) const {
  return IsPlaceOfArmoredVest(slotIndex, item) ? _equipment->GetSlotTypeIndex(EquipmentSlotType::AssaultVest)
                                               : slotIndex;
}

// Looks up the worn item only after GetSlotFor, so that an armored vest is compared with what lies
// in the slot it will really use. A worn container is offered the item before equipping is
// considered; what can't be equipped goes to InteractInstead with the error code.
void EquipmentController::DropItemInSlot(int32_t slotIndex, items::Item& item) {
  slotIndex = GetSlotFor(item, slotIndex);
  items::Item* target = _equipment->GetItemFromSlot(slotIndex);
  // A trader's goods have to be bought first.
  if (target == &item || items::ItemUtils::GetRoot(item).HasComponent<items::ShopTemplateComponent>()) return;
  if (target && target->IsContainer()) return Interact(item, *target);

  ErrorCodes errorCode = ErrorCodes::None;
  // With false, the check for a second armor is left out; it matters only for highlighting.
  if (!CanEquipToSlot(item, slotIndex, false, errorCode)) return InteractInstead(slotIndex, item, errorCode);
  items::ErrorInfo errorInfo;
  // CanEquipToSlot made its own operation just for the check, so a new one is made for the real
  // move.
  _itemsInteractionManager->Interact(MakeEquipOperation(slotIndex, item), errorInfo, ShowFailedResult(*_uiManager),
                                     _draggableItemController->ShowRefusalAt(_dropPosition));
}

// Finds another use for an item that can't be equipped, or the most fitting refusal. The branch
// for body parts returns in every case, so the steps after it deal with other items only.
void EquipmentController::InteractInstead(int32_t slotIndex, items::Item& item, ErrorCodes errorCode) {
  const auto showError = _draggableItemController->ShowRefusalAt(_dropPosition);
  if (const auto* bodyPart = item.GetComponent<items::BodyPartComponent>()) {
    items::Item* worn = _equipment->GetItemFromSlot(slotIndex);
    bool hasOperation = false, hasReverseOperation = false;
    items::ErrorInfo errorInfo;
    if (_itemsInteractionManager->CanInteract<items::SwapItemsOperation>(&item, worn, hasOperation, hasReverseOperation,
                                                                         errorInfo))
      return Interact(item, *worn);  // in raids, parts can't be installed, but swapped with those of a body
    if (errorCode == ErrorCodes::BodyPartIsBroken) return showError(errorCode);
    // Without an error code, the installation was refused for no stated reason, though the slot
    // accepts the part. A worn-out part is then reported as broken, any other as not usable on
    // this screen.
    if (errorCode == ErrorCodes::None && _equipment->IsBodyPartSlot(slotIndex) &&
        _equipment->IsAcceptItemInSlot(item, slotIndex))
      return showError(items::ItemUtils::IsWornOut(item) ? ErrorCodes::BodyPartIsBroken
                                                         : ErrorCodes::NotPerformOnCurrentScreen);
    return showError(bodyPart->IsFramePart() ? ErrorCodes::NotCompatibleEquipmentSlot
                                             : ErrorCodes::NotCompatibleBodyPartSlot);
  }
  // The lock is named only to an item that would otherwise fit; one of the wrong kind gets a
  // different refusal below. If there is no lock message, an empty reference takes its place and
  // the error still appears.
  if (!_equipment->IsSlotAvailable(slotIndex) && _equipment->IsAcceptItemInSlot(item, slotIndex)) {
    const auto* message = _equipment->TryGetInteractionLockMessage(_equipment->GetSlotType(slotIndex));
    return showError(
        items::ErrorInfo::Create(ErrorCodes::EquipmentSlotIsLocked, message ? *message : core::LocalizedReference()));
  }
  // An occupied slot comes before the error code: the worn item may accept this one, for example
  // as a part, and if not, Interact reports its own refusal.
  if (items::Item* target = _equipment->GetItemFromSlot(slotIndex)) return Interact(item, *target);
  if (errorCode != ErrorCodes::None) return showError(errorCode);
  // Nobody dresses the dead, whatever fits them.
  showError(_equipment->IsAcceptItemInSlot(item, slotIndex) ? ErrorCodes::NotPerformOnCurrentScreen
                                                            : ErrorCodes::NotCompatibleEquipmentSlot);
}

void EquipmentController::Interact(items::Item& item, items::Item& target) {
  const auto refuse = [&](const items::ErrorInfo& refusal) {
    // An item that fits the slot was meant to replace the worn one, not to go into it.
    const bool isForSlot = _equipment->IsAcceptItemInSlot(item, _equipment->GetSlotIndexForItem(target.Id()));
    // Only a lack of space for an item that fits the slot gets the special hint. For instance, a
    // backpack dropped on a full worn backpack is answered with the name of the worn one, not with
    // the plain space error.
    if (!isForSlot || refusal.ErrorCode != ErrorCodes::NotEnoughSpace)
      return _draggableItemController->ShowRefusalAt(_dropPosition)(refusal);
    engine::LocalizedString message = _placeTakenMessage;
    const core::LocalizedReference& name = target.GetComponent<items::BaseComponent>()->LocalizedName();
    message.Variables().Set(
        "item-name", std::make_shared<engine::LocalizedString>(core::LocalizationUtils::CreateLocalizedString(name)));
    _draggableItemController->ShowHint(message, _dropPosition);
  };
  items::ErrorInfo errorInfo;
  _itemsInteractionManager->Interact(&item, &target, errorInfo, ShowFailedResult(*_uiManager), refuse);
}

// --- Checks and highlighting

items::ItemOperationPtr EquipmentController::MakeEquipOperation(int32_t slotIndex, const items::Item& item) const {
  // Both conditions are needed: a body part over an ordinary slot gets the equip operation, which
  // then judges it like any other item. CanEquipToSlot relies on the type chosen here.
  if (_equipment->IsBodyPartSlot(slotIndex) && item.HasComponent<items::BodyPartComponent>())
    return std::make_shared<items::InstallBodyPartItemOperation>(item.Id(), _equipment->Id(), slotIndex);
  return std::make_shared<items::EquipItemOperation>(item.Id(), _equipment->Id(), slotIndex);
}

// The error code comes from the operation alone. An item that is not inspected, or a second armor
// during highlighting, therefore gives false with the code that the successful check left.
bool EquipmentController::CanEquipToSlot(const items::Item& item, int32_t slotIndex, bool highlightCheck,
                                         ErrorCodes& errorCode) const {
  const items::ItemOperationPtr operation = MakeEquipOperation(slotIndex, item);
  const bool canExecute = _itemsOperationProcessor->CanExecute(*operation);
  errorCode = operation->ErrorCode;
  // Body parts to be installed skip the inspection and second armor checks below.
  if (!canExecute || dynamic_cast<const items::InstallBodyPartItemOperation*>(operation.get())) return canExecute;
  return items::ItemUtils::IsInspected(item, nullptr) &&
         !(highlightCheck && items::EquipmentUtils::IsTryingEquipSecondArmor(*_equipment, item, slotIndex));
}

// An empty slot, or one that holds the item itself, is judged by equipping; a slot with another
// item by what the two can do together. In the first case showLinkMark keeps the value that the
// caller gave it.
Highlighting EquipmentController::GetHighlighting(const EquipSlotView& slot, items::Item& item, bool& showLinkMark,
                                                  bool& showLockedView) {
  const int32_t slotIndex = GetSlotFor(item, slot.SlotIndex);
  // An armored vest needs two slots: both are marked, also if one of them is taken.
  const bool isOneOfTwo = IsPlaceOfArmoredVest(slotIndex, item);
  items::Item* target = _equipment->GetItemFromSlot(slotIndex);
  if (!target || target == &item) {
    ErrorCodes errorCode = ErrorCodes::None;
    const bool canEquip = CanEquipToSlot(item, slotIndex, true, errorCode);
    // A lock is shown only if the item belongs in the slot. For an armored vest that can't be
    // equipped, it appears on both of its places.
    showLockedView = (slot.Locked() && _equipment->IsAcceptItemInSlot(item, slotIndex)) || (isOneOfTwo && !canEquip);
    return canEquip ? Highlighting::Available : Highlighting::NotAvailable;
  }

  bool hasOperation = false, hasReverseOperation = false;
  items::ErrorInfo errorInfo;
  const bool canInteract =
      _itemsInteractionManager->CanInteract(&item, target, hasOperation, hasReverseOperation, errorInfo);
  // Unmet conditions for adding count as a lock too, unless the item is already somewhere inside
  // the target.
  showLockedView = (isOneOfTwo && !canInteract) || (errorInfo.ErrorCode == ErrorCodes::NotMetConditionsForAdd &&
                                                    !items::ItemUtils::ContainsAmongParents(item, target->Id()));
  const items::SlotItemsContainer* modules = items::GetSlots(*target);
  // The link mark can appear along with NotAvailable: it is enough that the filter of the target's
  // slots accepts the item, even if it can't be added right now.
  showLinkMark = modules && (canInteract || hasOperation || hasReverseOperation || modules->AddItemFilterCheck(item) ||
                             items::Utils::HasUninstallBodyPartItemOperation(item, *target));
  if (!canInteract) return Highlighting::NotAvailable;
  return modules ? Highlighting::Action : Highlighting::Available;
}

}  // namespace ui
