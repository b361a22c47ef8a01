/*
 * Finds out what happens when one item is dropped on another or on a loadout, and carries it out.
 * The checks build an operation of the wanted type and ask the processor whether it can run,
 * without changing anything. The executing methods build the operation in the same way and hand it
 * to Interact, which checks it once more, asks the player if there is a choice, and starts it.
 * Where the processor gives no reason for a refusal between two items, one is derived from the
 * items themselves.
 */
#include "ui/items/views/interactions/ItemsInteractionManager.h"

#include "battle/client/services/IUiManager.h"
#include "items/components/MagazineComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/filters/ItemValueFilters.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/ItemInteractions.h"
#include "items/operations/processing/AmbiguousItemOperation.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/views/interactions/AmbiguousInteractionHelper.h"

namespace ui {

using items::ErrorCodes;
using items::ErrorInfo;
using items::ItemOperationPtr;

// --- Checks

bool ItemsInteractionManager::CanInteract(const ItemOperationPtr& operation, ErrorInfo& errorInfo) const {
  errorInfo = {};
  if (!operation) return false;
  const bool canExecute = _itemsOperationProcessor.CanExecute(*operation);
  // Read after the check, and even after a success, since the operation itself carries its error.
  errorInfo = operation->GetErrorInfo();
  return canExecute;
}

bool ItemsInteractionManager::CanInteractAs(const engine::TypeInfo& type, items::Item* origin, items::Item* target,
                                            bool& hasOperation, bool& hasReverseOperation, ErrorInfo& errorInfo) const {
  return CheckOperationsList(type, origin, target, ItemsInteractions(), hasOperation, hasReverseOperation, errorInfo);
}

bool ItemsInteractionManager::CanInteractAs(const engine::TypeInfo& type, items::Equipment* equipment,
                                            items::Item* item, bool& hasOperation, bool& hasReverseOperation,
                                            ErrorInfo& errorInfo) const {
  errorInfo = {};
  hasOperation = hasReverseOperation = false;
  if (!equipment || !item) return false;
  // Tries the slots in the loadout's order of preference and stops at the first that works. With
  // the order 3, 1, a refusal by slot 3 and a yes from slot 1, the outputs are those of slot 1.
  for (const int32_t slotIndex : equipment->GetSlotsOrderForItem(*item))
    if (equipment->IsValidSlotIndex(slotIndex) &&
        CanInteractAs(type, equipment, slotIndex, item, hasOperation, hasReverseOperation, errorInfo))
      return true;
  hasReverseOperation = false;
  // Replaces the reason of the last slot, which would say little about the loadout as a whole.
  errorInfo = ErrorCodes::NotEnoughSpace;
  return false;
}

bool ItemsInteractionManager::CanInteractAs(const engine::TypeInfo& type, items::Equipment* equipment,
                                            int32_t slotIndex, items::Item* item, bool& hasOperation,
                                            bool& hasReverseOperation, ErrorInfo& errorInfo) const {
  errorInfo = {};
  hasOperation = hasReverseOperation = false;
  if (!equipment || !item) return false;
  items::Item* equipped = equipment->GetItemFromSlot(slotIndex);
  // A free slot takes the item directly, provided that the caller asked for equipping or for a
  // more general type of operation.
  if (!equipped && items::EquipItemOperation::StaticType().IsA(type) &&
      CanInteract(std::make_shared<items::EquipItemOperation>(item->Id(), equipment->Id(), slotIndex), errorInfo)) {
    hasOperation = hasReverseOperation = true;
    return true;
  }
  // Handles occupied slots, where the item interacts with the one already there. For a free slot
  // the target is null, so this fails at once and the lack of space is reported.
  if (CheckOperationsList(type, item, equipped, EquipmentInteractions(), hasOperation, hasReverseOperation, errorInfo))
    return true;
  hasReverseOperation = false;
  errorInfo = ErrorCodes::NotEnoughSpace;
  return false;
}

bool ItemsInteractionManager::CheckOperationsList(const engine::TypeInfo& type, items::Item* origin,
                                                  items::Item* target, std::span<const Interaction> interactions,
                                                  bool& hasOperation, bool& hasReverseOperation,
                                                  ErrorInfo& errorInfo) const {
  errorInfo = {};
  hasOperation = hasReverseOperation = false;
  // An item can't interact with itself; comparing ids also catches two objects that stand for the
  // same item.
  if (!origin || !target || origin->Id() == target->Id()) return false;
  const ItemOperationPtr operation = GetInteractOperation(type, *origin, *target, interactions);
  // Tells that an operation exists, even if it can't run right now. The return value is stricter.
  hasOperation = operation != nullptr;
  hasReverseOperation = items::Utils::HasReverseOperation(*origin, *target);
  const bool canInteract = CanInteract(operation, errorInfo);
  // Fills in a reason if there was no operation, or if the refused one named none.
  if (!canInteract && errorInfo.ErrorCode == ErrorCodes::None) errorInfo = GetErrorCodeForInteraction(*origin, *target);
  // The operation isn't null here, since CanInteract refuses null.
  return canInteract && operation->GetType().IsA(type);
}

// Picks the most specific reason for a refusal. The order matters: ammunition comes first, then
// the reverse direction, then targets that hold nothing, have slots or are plain containers.
ErrorInfo ItemsInteractionManager::GetErrorCodeForInteraction(const items::Item& origin, const items::Item& target) {
  bool isAmmunition = false;
  // The call has to stand on the left, as it sets the flag that the right side reads.
  if (!items::Utils::HasLoadCartridgesOperation(origin, target, &isAmmunition) && isAmmunition)
    return ErrorCodes::NotMatchCaliber;
  // Ammunition that gets here does fit, so a magazine as the target must have refused it for
  // another reason.
  if (isAmmunition && target.HasComponent<items::MagazineComponent>()) return ErrorCodes::MagazineIsFilledInWeapon;
  if (items::Utils::HasReverseOperation(origin, target)) return ErrorCodes::OnlyReverseOperation;
  if (!target.IsContainer()) return ErrorCodes::NotCombinableItems;
  if (items::GetSlots(target)) {
    // Weapon parts are installed on a screen of their own.
    static const items::ItemCategoryFilter weaponPartFilter({20});
    // A part that already sits somewhere inside the target isn't foreign, so it gets the general
    // error instead of the hint at another screen.
    const bool isForeignPart =
        weaponPartFilter.IsCompatible(origin) && !items::ItemUtils::ContainsAmongParents(origin, target.Id());
    return isForeignPart ? ErrorCodes::NotPerformOnCurrentScreen : ErrorCodes::NotCombinableItems;
  }
  if (!items::Utils::HasAddToContainerOperation(origin, target)) return ErrorCodes::NotCompatibleFilter;
  // If the container would accept the item, space isn't the problem and the general error remains.
  return target.Container()->AddItemCheck(origin) ? ErrorCodes::NotCombinableItems : ErrorCodes::NotEnoughSpace;
}

// --- Execution

bool ItemsInteractionManager::InteractAs(const engine::TypeInfo& type, items::Item* origin, items::Item* target,
                                         ErrorInfo& errorInfo, ResultCallback resultCallback,
                                         FailedInteractionCallback failedInteractionCallback) const {
  errorInfo = {};
  if (!origin || !target || origin->Id() == target->Id()) return false;
  if (const ItemOperationPtr operation = GetInteractOperation(type, *origin, *target, ItemsInteractions()))
    return Interact(operation, errorInfo, std::move(resultCallback), std::move(failedInteractionCallback));
  errorInfo = GetErrorCodeForInteraction(*origin, *target);
  if (failedInteractionCallback) failedInteractionCallback(errorInfo);
  return false;
}

bool ItemsInteractionManager::InteractAs(const engine::TypeInfo& type, items::Equipment* equipment, items::Item* item,
                                         ErrorInfo& errorInfo, ResultCallback resultCallback,
                                         FailedInteractionCallback failedInteractionCallback) const {
  errorInfo = {};
  if (!equipment || !item) return false;
  bool hasOperation = false;
  bool hasReverseOperation = false;
  // Checks each slot first and executes only for the first that passes, so at most one operation
  // starts. The callbacks are moved only on the way out, never for a slot that is skipped.
  for (const int32_t slotIndex : equipment->GetSlotsOrderForItem(*item))
    if (equipment->IsValidSlotIndex(slotIndex) &&
        CanInteractAs(type, equipment, slotIndex, item, hasOperation, hasReverseOperation, errorInfo))
      return InteractAs(type, equipment, slotIndex, item, errorInfo, std::move(resultCallback),
                        std::move(failedInteractionCallback));
  return false;
}

bool ItemsInteractionManager::InteractAs(const engine::TypeInfo& type, items::Equipment* equipment, int32_t slotIndex,
                                         items::Item* item, ErrorInfo& errorInfo, ResultCallback resultCallback,
                                         FailedInteractionCallback failedInteractionCallback) const {
  errorInfo = {};
  if (!equipment || !item) return false;
  items::Item* equipped = equipment->GetItemFromSlot(slotIndex);
  ItemOperationPtr operation;
  // An item that is dropped on its own slot gets no operation.
  if (!equipped && items::EquipItemOperation::StaticType().IsA(type))
    operation = std::make_shared<items::EquipItemOperation>(item->Id(), equipment->Id(), slotIndex);
  else if (equipped && equipped->Id() != item->Id())
    operation = GetInteractOperation(type, *item, *equipped, EquipmentInteractions());
  if (operation) return Interact(operation, errorInfo, std::move(resultCallback), std::move(failedInteractionCallback));
  if (failedInteractionCallback) failedInteractionCallback(errorInfo);
  return false;
}

// For callers that don't ask for the result: tells the player when somebody else has been faster, as the item just
// disappears again.
static IItemsInteractionManager::ResultCallback TellOfOthers(battle::IUiManager& uiManager) {
  return [&uiManager](const auto& result) {
    if (result.Response && result.Response->ErrorCode == ErrorCodes::IsInUse)
      uiManager.ShowMessageBox(result.ErrorInfo, false);
  };
}

// The common end of all executing methods. True means that the operation has started or that a
// prompt was opened; how it ends is known only through the result callback. The failure callback
// is for refusals by the check before that.
bool ItemsInteractionManager::Interact(const ItemOperationPtr& operation, ErrorInfo& errorInfo,
                                       ResultCallback resultCallback,
                                       FailedInteractionCallback failedInteractionCallback) const {
  errorInfo = {};
  // A quest guideline can forbid the operation. Then neither callback is called and the error
  // stays empty.
  if (!operation || !_questGuidelineManager.IsCorrectGuidelineItemOperation(*operation, true)) return false;
  if (!CanInteract(operation, errorInfo)) {
    if (failedInteractionCallback) failedInteractionCallback(errorInfo);
    return false;
  }
  errorInfo = {};
  if (!resultCallback) resultCallback = TellOfOthers(_uiManager);
  // Keeps its own copy of the callback, because the player may answer a prompt after this method
  // has returned. The caller's error can't be filled in by then, so a failed start is shown in a
  // message box.
  const auto execute = [this, resultCallback](const ItemOperationPtr& chosen) {
    if (!_itemsOperationProcessor.Execute(chosen, resultCallback))
      _uiManager.ShowMessageBox(chosen->GetErrorInfo(), false);
  };
  // Several operations are possible, so the player picks one, and the chosen one is executed
  // instead of the ambiguous one.
  if (const auto* ambiguous = dynamic_cast<const items::AmbiguousItemOperation*>(operation.get())) {
    const auto canExecute = [this](items::AbstractItemOperation& choice) {
      return choice.CanExecute(_itemsOperationContext, {});
    };
    AmbiguousInteractionHelper::ShowPrompt(_uiManager, *ambiguous, canExecute, execute);
    return true;
  }
  // Operations marked as use ask first as well, but there the operation itself is passed on.
  if (items::UseItemOperationAttribute::IsOn(operation->GetType())) {
    AmbiguousInteractionHelper::ShowUsePrompt(_uiManager, operation, execute);
    return true;
  }
  // Without a prompt, the caller learns of a failed start directly from the return value and the
  // error.
  const bool hasStarted = _itemsOperationProcessor.Execute(operation, std::move(resultCallback));
  errorInfo = operation->GetErrorInfo();
  return hasStarted;
}

// For use as the failure callback. It keeps a reference, so the UI manager has to outlive the
// callback.
IItemsInteractionManager::FailedInteractionCallback ShowError(battle::IUiManager& uiManager) {
  return [&uiManager](const ErrorInfo& errorInfo) { uiManager.ShowMessageBox(errorInfo, false); };
}

// For use as the result callback. Passing it replaces the default one, which speaks up only when
// an item is in use, with one that reports each failure.
IItemsInteractionManager::ResultCallback ShowFailedResult(battle::IUiManager& uiManager) {
  return [&uiManager](const items::IItemsOperationProcessor::OperationResult& result) {
    if (!result.Success) uiManager.ShowMessageBox(result.ErrorInfo, false);
  };
}

}  // namespace ui
