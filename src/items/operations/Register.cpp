#include "items/operations/Register.h"

#include "engine/types/TypeRegistry.h"
#include "items/operations/AddItemOperation.h"
#include "items/operations/AutoRepairContinuousOperation.h"
#include "items/operations/ContinuousOperationMessages.h"
#include "items/operations/DecreaseConditionItemOperation.h"
#include "items/operations/DecreaseDurabilityItemOperation.h"
#include "items/operations/DropItemOperation.h"
#include "items/operations/EquipItemOperation.h"
#include "items/operations/ExchangeItemOperation.h"
#include "items/operations/GetEquipmentForAccountOperation.h"
#include "items/operations/InspectItemsContainerOperations.h"
#include "items/operations/InstallBodyPartItemOperation.h"
#include "items/operations/ItemOperationResponses.h"
#include "items/operations/ItemUpdatedOperation.h"
#include "items/operations/ItemUsedOperation.h"
#include "items/operations/LoadCartridgesContinuousOperation.h"
#include "items/operations/LoadCartridgesOperation.h"
#include "items/operations/LoadCartridgesToWeaponOperation.h"
#include "items/operations/MoveStackableItemOperation.h"
#include "items/operations/PickUpItemOperation.h"
#include "items/operations/PickupPredictedItemOperation.h"
#include "items/operations/PlaceItemOperation.h"
#include "items/operations/RemoveFromParentOperation.h"
#include "items/operations/RepairBodyContinuousOperation.h"
#include "items/operations/RepairBodyPartItemOperation.h"
#include "items/operations/RepairFullBodyOperation.h"
#include "items/operations/RestoreConditionContinuousOperation.h"
#include "items/operations/RestoreConditionOperation.h"
#include "items/operations/ShootOffItemOperation.h"
#include "items/operations/SortItemsContainerOperation.h"
#include "items/operations/SpawnItemsFromPresetOperation.h"
#include "items/operations/SplitItemOperation.h"
#include "items/operations/StackItemsOperation.h"
#include "items/operations/SwapItemsOperation.h"
#include "items/operations/TakeItemsFromMailboxLetterOperation.h"
#include "items/operations/UninstallBodyPartItemOperation.h"
#include "items/operations/UnloadCartridgesContinuousOperation.h"
#include "items/operations/UnloadCartridgesRequest.h"
#include "items/operations/UseLockItemOperation.h"

namespace items {

// One a line: each operation comes with a change of its own.
void RegisterOperations(engine::TypeRegistry& r) {
  r.Add<SuccessItemOperationResponse>();
  r.Add<FailedItemOperationResponse>();
  r.Add<SuccessfullyStartedContinuousItemOperationResponse>();
  r.Add<CancelContinuousItemOperationRequest>();
  r.Add<AddItemOperation>();
  r.Add<RemoveFromParentOperation>();

  // Moves
  r.Add<EquipItemOperation>();
  r.Add<ExchangeItemOperation>();
  r.Add<DropItemOperation>();
  r.Add<PlaceItemOperation>();
  r.Add<PickUpItemOperation>();
  r.Add<PickupPredictedItemOperation>();
  r.Add<StackItemsOperation>();
  r.Add<MoveStackableItemOperation>();
  r.Add<SplitItemOperationRequest>();
  r.Add<SplitItemOperationResponse>();
  r.Add<SwapItemsOperation>();
  r.Add<SortItemsContainerOperation>();

  // Locks, use and wear
  r.Add<UseLockItemOperation>();
  r.Add<ItemUsedOperation>();
  r.Add<ItemUpdatedOperation>();
  r.Add<SpawnItemsFromPresetOperation>();
  r.Add<DecreaseConditionItemOperation>();
  r.Add<DecreaseDurabilityItemOperation>();
  r.Add<RestoreConditionOperation>();
  r.Add<RestoreConditionContinuousOperation>();
  r.Add<RestoreConditionContinuousOperation::FinishConfirmation>();
  r.Add<GetEquipmentForAccountOperationRequest>();
  r.Add<GetEquipmentForAccountOperationResponse>();

  // The body
  r.Add<InstallBodyPartItemOperation>();
  r.Add<UninstallBodyPartItemOperationRequest>();
  r.Add<UninstallBodyPartItemOperationResponse>();
  r.Add<RepairBodyContinuousOperation>();
  r.Add<RepairBodyContinuousOperation::FinishConfirmation>();
  r.Add<RepairBodyPartItemOperationRequest>();
  r.Add<RepairBodyPartItemOperationResponse>();
  r.Add<RepairFullBodyOperationRequest>();
  r.Add<RepairFullBodyOperationResponse>();
  r.Add<AutoRepairContinuousOperation>();

  // Searching, ammunition and letters
  r.Add<InspectItemsContainerContinuousOperation>();
  r.Add<InspectItemsContainerContinuousOperation::FinishConfirmation>();
  r.Add<InspectItemsContainerRequest>();
  r.Add<InspectItemsContainerResponse>();
  r.Add<LoadCartridgesOperation>();
  r.Add<LoadCartridgesContinuousOperation>();
  r.Add<LoadCartridgesContinuousOperation::FinishConfirmation>();
  r.Add<LoadCartridgesToWeaponOperation>();
  r.Add<UnloadCartridgesContinuousOperation>();
  r.Add<UnloadCartridgesContinuousOperation::FinishConfirmation>();
  r.Add<UnloadCartridgesRequest>();
  r.Add<UnloadCartridgesResponse>();
  r.Add<ShootOffItemOperation>();
  r.Add<TakeItemsFromMailboxLetterOperationRequest>();
  r.Add<TakeItemsFromMailboxLetterOperationResponse>();
}

}  // namespace items
