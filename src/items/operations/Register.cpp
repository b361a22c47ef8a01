/*
 * Adds the types of item operations, their responses and their confirmations to a type registry
 * that the caller owns. The function only lists types: it creates no operation and keeps no state.
 * An operation may need several entries, since a request, its response and a nested confirmation
 * are separate classes. A new operation therefore needs its include above and a line for each of
 * its classes.
 */
#include "items/operations/Register.h"

#include "engine/types/TypeRegistry.h"
#include "items/operations/body/AutoRepairContinuousOperation.h"
#include "items/operations/body/InstallBodyPartItemOperation.h"
#include "items/operations/body/RepairBodyContinuousOperation.h"
#include "items/operations/body/RepairBodyPartItemOperation.h"
#include "items/operations/body/RepairFullBodyOperation.h"
#include "items/operations/body/UninstallBodyPartItemOperation.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/LoadCartridgesOperation.h"
#include "items/operations/cartridges/LoadCartridgesToWeaponOperation.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesRequest.h"
#include "items/operations/dissect/DissectItemContinuousOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/DropItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/ExchangeItemOperation.h"
#include "items/operations/moving/GetEquipmentForAccountOperation.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/moving/ItemTakenOperation.h"
#include "items/operations/moving/MoveStackableItemOperation.h"
#include "items/operations/moving/PickUpItemOperation.h"
#include "items/operations/moving/PickupPredictedItemOperation.h"
#include "items/operations/moving/PlaceItemOperation.h"
#include "items/operations/moving/RemoveFromParentOperation.h"
#include "items/operations/moving/ShootOffItemOperation.h"
#include "items/operations/moving/SortItemsContainerOperation.h"
#include "items/operations/moving/SpawnItemsFromPresetOperation.h"
#include "items/operations/moving/SplitItemOperation.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "items/operations/moving/TakeItemsFromMailboxLetterOperation.h"
#include "items/operations/moving/UseLockItemOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "items/operations/processing/ItemUpdatedOperation.h"
#include "items/operations/processing/ItemUsedOperation.h"
#include "items/operations/repair/DecreaseConditionItemOperation.h"
#include "items/operations/repair/DecreaseDurabilityItemOperation.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "items/operations/repair/RestoreConditionOperation.h"

namespace items {

// One operation a line, so that changes which add operations merge easily.
void RegisterOperations(engine::TypeRegistry& r) {
  // These responses and the cancel request below aren't nested in an operation and don't carry the
  // name of one, unlike the confirmations and the paired responses further down.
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
  // A split is made of two classes, a request and a response, and both have to be listed. The same
  // pattern returns below wherever a name ends in Request and the next line has the matching
  // Response.
  r.Add<SplitItemOperationRequest>();
  r.Add<SplitItemOperationResponse>();
  r.Add<SwapItemsOperation>();
  r.Add<SortItemsContainerOperation>();
  r.Add<ItemTakenOperation>();

  // Locks, use and wear
  r.Add<UseLockItemOperation>();
  r.Add<ItemUsedOperation>();
  r.Add<ItemUpdatedOperation>();
  r.Add<SpawnItemsFromPresetOperation>();
  r.Add<DecreaseConditionItemOperation>();
  r.Add<DecreaseDurabilityItemOperation>();
  // The plain and the continuous form are unrelated entries here: adding one doesn't add the
  // other.
  r.Add<RestoreConditionOperation>();
  r.Add<RestoreConditionContinuousOperation>();
  // Each FinishConfirmation is nested in its operation, so the classes share a short name but are
  // different types. The qualified name picks the right one.
  r.Add<RestoreConditionContinuousOperation::FinishConfirmation>();
  r.Add<GetEquipmentForAccountOperationRequest>();
  r.Add<GetEquipmentForAccountOperationResponse>();
  r.Add<DissectItemContinuousOperation>();
  r.Add<DissectItemContinuousOperation::FinishConfirmation>();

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
  // This message brings the client the contents at the end of a search. Its list is absent when
  // the search was cancelled, which differs from a list that is present but empty.
  r.Add<InspectItemsContainerContinuousOperation::FinishConfirmation>();
  // The request does nothing when run locally, as its ExecuteLocally just returns true. Its work
  // is in ExecuteAuthoritative, which returns an operation as the answer.
  r.Add<InspectItemsContainerRequest>();
  // The response carries the container's contents and has its own ExecuteLocally to apply them, so
  // it needs an entry beside the request.
  r.Add<InspectItemsContainerResponse>();
  r.Add<LoadCartridgesOperation>();
  r.Add<LoadCartridgesContinuousOperation>();
  r.Add<LoadCartridgesContinuousOperation::FinishConfirmation>();
  r.Add<LoadCartridgesToWeaponOperation>();
  r.Add<UnloadCartridgesContinuousOperation>();
  r.Add<UnloadCartridgesContinuousOperation::FinishConfirmation>();
  r.Add<UnloadCartridgesRequest>();
  // The response has no include of its own above; its name comes in through the included headers.
  r.Add<UnloadCartridgesResponse>();
  r.Add<ShootOffItemOperation>();
  r.Add<TakeItemsFromMailboxLetterOperationRequest>();
  r.Add<TakeItemsFromMailboxLetterOperationResponse>();
}

}  // namespace items
