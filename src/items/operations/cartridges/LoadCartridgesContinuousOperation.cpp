/*
 * Loads a magazine as a timed series of steps, each carried out by its own
 * LoadCartridgesOperation. BeforeStart checks the request, stores the resolved items and the
 * timing, and marks the items as busy; ExecuteOneTime, ReleaseItems and the confirmation methods
 * all depend on that stored state. On clients the finished steps are kept in order, so that
 * RevertLocally can undo them all and ApplyFinishConfirmation can take back the last one. The
 * server instead reports how many cartridges are left in the stack.
 */
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"

#include <algorithm>
#include <utility>

#include "core/data/LoadableRepositoryManager.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeId.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/MagazineUtils.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"
#include "items/weapons/WeaponAnimationSettingsData.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("LoadCartridgesContinuousOperation");

void LoadCartridgesContinuousOperation::Describe(engine::TypeBuilder<LoadCartridgesContinuousOperation>& t) {
  t.TypeId("LoadCartridgesContinuousOperation").Base<BaseContinuousOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &LoadCartridgesContinuousOperation::ItemId).Key(3);
  t.Field("DestinationId", &LoadCartridgesContinuousOperation::DestinationId).Key(4);
}

void LoadCartridgesContinuousOperation::FinishConfirmation::Describe(engine::TypeBuilder<FinishConfirmation>& t) {
  t.TypeId("LoadCartridgesContinuousOperation.FinishConfirmation").Base<AbstractFinishConfirmation>();
  t.Field("ItemId", &FinishConfirmation::ItemId).Key(2);
  t.Field("DestinationId", &FinishConfirmation::DestinationId).Key(3);
  t.Field("LeftInStack", &FinishConfirmation::LeftInStack).Key(4);
}

std::string LoadCartridgesContinuousOperation::ToString() const {
  return BaseContinuousOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " DestinationId: " + DestinationId.ToString();
}

std::string LoadCartridgesContinuousOperation::FinishConfirmation::ToString() const {
  return AbstractFinishConfirmation::ToString() + " ItemId: " + ItemId.ToString() + " DestinationId " +
         DestinationId.ToString() + " LeftInStack: " + std::to_string(LeftInStack);
}

// Asks a temporary single-step operation, which applies the same rules. Its error info has to be
// copied because the temporary is gone after this call.
bool LoadCartridgesContinuousOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  LoadCartridgesOperation check(ItemId, DestinationId);
  const bool canExecute = check.CanExecute(context, owner);
  SetErrorInfo(check.GetErrorInfo());
  return canExecute;
}

// --- Starting to load

std::optional<LoadCartridgesContinuousOperation::Configuration> LoadCartridgesContinuousOperation::ConfigureOperation(
    const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
    const LoadCartridgesOperation::Items& items) {
  const auto* animations =
      context.GetLoadableRepositoryManager().GetRepository<IWeaponAnimationSettingsDataRepository>();
  // The repository is required for a loose magazine too, although only firearms read durations
  // from it.
  if (!animations) return {};

  const auto& magazine = *items.Magazine->GetComponent<MagazineComponent>();
  // Limited by both the free space and the stack: with capacity 30, 10 loaded and a stack of 50
  // this gives 20; with a stack of 5 it gives 5.
  const int32_t count =
      std::min(magazine.Capacity() - magazine.CartridgesLeft(), ItemUtils::GetQuantity(*items.Cartridges));
  // Destination is already resolved here, so a request that names a magazine inside a firearm also
  // gets the firearm's timing.
  const auto* firearm = items.Destination->GetComponent<FirearmComponent>();
  const std::optional<float> attribute =
      Utils::GetAttributeValue(context, player,
                               firearm ? AttributeId::FirearmReloadDurationMultiplier
                                       : AttributeId::LoadCartridgeToMagazine_InEquipment_Duration);
  if (!attribute) return {};
  // One step per cartridge: CartridgesPerAction keeps its default of 1, and the attribute itself
  // is the duration of a step.
  if (!firearm) return Configuration{.ActionDuration = *attribute, .ActionsCount = count};

  const WeaponAnimationReloadDurations& durations =
      animations->GetData().GetReloadAnimationDurations(firearm->Handling().ReloadAnimationType);
  Configuration configuration;
  // The three factors multiply: a reload animation of 2.0, a firearm multiplier of 1.5 and a
  // player attribute of 0.8 give 2.4. This is the time per cartridge for
  // ReloadType::WithCartridge, and the time for the whole reload otherwise.
  configuration.ActionDuration =
      durations.NormalReloadDuration.Reload * (firearm->GetData().ReloadDurationMultiplier * *attribute);
  configuration.CanBeStopped = firearm->ReloadType() == ReloadType::WithCartridge;
  // Steps times cartridges per step equals count either way: for 5 cartridges, 5 steps of 1 or a
  // single step of 5.
  configuration.ActionsCount = configuration.CanBeStopped ? count : 1;
  configuration.CartridgesPerAction = configuration.CanBeStopped ? 1 : count;
  return configuration;
}

// Members and items are changed only after all checks have passed, so a refused start leaves no
// marks behind that would have to be released.
bool LoadCartridgesContinuousOperation::BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                                    bool isAuthority) {
  LoadCartridgesOperation check(ItemId, DestinationId);
  const std::optional<LoadCartridgesOperation::Items> items = check.CanExecute(context, player, isAuthority);
  if (!items) {
    SetErrorInfo(check.GetErrorInfo());
    return false;
  }
  // Only the authority refuses locked items; a client gets past this line even if one is locked.
  if (isAuthority && (items->Cartridges->IsLocked() || items->Destination->IsLocked())) return false;
  const std::optional<Configuration> configuration = ConfigureOperation(context, player, *items);
  if (!configuration) return false;
  _items = *items;
  _configuration = *configuration;
  // If the request named a magazine inside a firearm, this becomes the firearm's id. Steps, marks
  // and the confirmation use the new id; client and server must both replace it, or the comparison
  // in ApplyFinishConfirmation would fail.
  DestinationId = _items.Destination->Id();

  SetActionsToDo(_configuration.ActionsCount);
  const ContinuousOperationDto mark =
      CreateMark(_configuration.ActionDuration, _configuration.CanBeStopped, DestinationId);
  // Both items carry the same mark until ReleaseItems clears it.
  Utils::MarkItemAsParticipatingInContinuousOperation(context, _items.Cartridges.get(), mark);
  Utils::MarkItemAsParticipatingInContinuousOperation(context, _items.Destination.get(), mark);
  PublishStarted(context, player, mark, InteractionId::LoadCartridges, ItemId, DestinationId);
  return true;
}

// --- Loading

std::optional<float> LoadCartridgesContinuousOperation::GetActionDuration(ItemsOperationContext&,
                                                                          const core::ConnectionIdPtr&) {
  return _configuration.ActionDuration;
}

// Each step repeats the full check of LoadCartridgesOperation, so a step fails if, for example,
// the player has meanwhile moved out of range of an item.
bool LoadCartridgesContinuousOperation::ExecuteOneTime(ItemsOperationContext& context,
                                                       const core::ConnectionIdPtr& player, bool isAuthority) {
  LoadCartridgesOperation step(ItemId, DestinationId, _configuration.CartridgesPerAction);
  const bool isLoaded =
      isAuthority ? !IsRefusal(step.ExecuteAuthoritative(context, player).get()) : step.ExecuteLocally(context, player);
  if (!isLoaded) return false;
  // Only clients undo steps. The order of this list matters, because steps can only be taken back
  // from the last to the first.
  if (!isAuthority) _executedOperations.push_back(std::move(step));
  MagazineUtils::PublishMagazineChanged(context, *_items.Magazine);
  return true;
}

// --- Finishing

void LoadCartridgesContinuousOperation::ReleaseItems(ItemsOperationContext& context) {
  // Uses the pointers stored at the start instead of looking up ids, since the last step may
  // already have removed the emptied stack from storage.
  Utils::MarkItemAsParticipatingInContinuousOperation(context, _items.Cartridges.get(), std::nullopt);
  Utils::MarkItemAsParticipatingInContinuousOperation(context, _items.Destination.get(), std::nullopt);
}

ItemOperationPtr LoadCartridgesContinuousOperation::CreateFinishConfirmation(ItemsOperationContext&,
                                                                             const core::ConnectionIdPtr&) {
  auto confirmation = std::make_shared<FinishConfirmation>();
  confirmation->ItemId = ItemId;
  confirmation->DestinationId = DestinationId;
  // Also works for a stack that is used up and no longer in storage, because _items keeps the item
  // alive; the result is then 0.
  confirmation->LeftInStack = ItemUtils::GetQuantity(*_items.Cartridges);
  return confirmation;
}

bool LoadCartridgesContinuousOperation::ApplyFinishConfirmation(ItemsOperationContext& context,
                                                                const AbstractFinishConfirmation& confirmation,
                                                                const core::ConnectionIdPtr& owner) {
  const auto* result = engine::As<FinishConfirmation>(&confirmation);
  if (!result) return false;
  // Both destination ids are the ones resolved in BeforeStart, not necessarily those of the
  // request.
  if (ItemId != result->ItemId || DestinationId != result->DestinationId) {
    kLog.Error(
        "Local information doesn't match confirmation (cartridgeId={CartridgeId};destinationId={DestinationId};"
        "confirmationCartridgeId={ConfirmedCartridgeId};confirmationDestinationId={ConfirmedDestinationId})",
        ItemId, DestinationId, result->ItemId, result->DestinationId);
    return false;
  }
  // A negative count is treated as an empty stack.
  const int32_t leftInStack = std::max(result->LeftInStack, 0);
  if (!context.FindItem(ItemId)) {
    // This client has used up the stack. If the server hasn't, the last step is taken back.
    if (leftInStack == 0) return true;
    // Undoing the last step is enough to bring the stack back, as that step removed it;
    // SetQuantityInStack corrects the rest. Example: the client loaded 5 of 5 one by one and the
    // server reports 1 left, so the last step returns 1 cartridge to a restored stack.
    if (_executedOperations.empty() || !_executedOperations.back().RevertLocally(context, owner)) return false;
    _executedOperations.pop_back();
    if (!context.FindItem(ItemId)) {
      kLog.Error("Can't find cartridge item (itemId={Item})", ItemId);
      return false;
    }
  }

  MagazineUtils::SetQuantityInStack(*_items.Magazine->GetComponent<MagazineComponent>(), *_items.Cartridges,
                                    leftInStack);
  // When the server used up the stack but this client still has it, the emptied item must leave
  // storage here; a failed removal fails the confirmation.
  return leftInStack > 0 || Utils::RemoveItemFromStorageAndPublishEvent(*_items.Cartridges, context);
}

// Undoes the steps from last to first: each one expects its own cartridges on top of the magazine,
// and the last may have to restore the stack before earlier steps can refill it. Marks are cleared
// and the finish is published first, so both happen even if a step can't be undone. In that case
// the loop stops and the earlier steps stay loaded.
bool LoadCartridgesContinuousOperation::RevertLocally(ItemsOperationContext& context,
                                                      const core::ConnectionIdPtr& owner) {
  ReleaseItems(context);
  PublishFinished(context, owner);
  while (!_executedOperations.empty()) {
    if (!_executedOperations.back().RevertLocally(context, owner)) return false;
    _executedOperations.pop_back();
  }
  return true;
}

}  // namespace items
