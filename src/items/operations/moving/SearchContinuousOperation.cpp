/*
 * Locks a container for the time a player needs to search it, and frees it again. BeforeStart
 * resolves ItemId to one container, checks attributes and range, stores that container in
 * _itemToInspect, and only then computes the duration and marks the item, so a refused start
 * leaves no mark. ReleaseItems removes the mark through the stored pointer, and RevertLocally does
 * this before it publishes the finish.
 */
#include "items/operations/moving/SearchContinuousOperation.h"

#include "engine/log/Log.h"
#include "items/attributes/AttributeId.h"
#include "items/components/LockComponent.h"
#include "items/components/UsageComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"

namespace items {

std::string SearchContinuousOperation::ToString() const {
  return BaseContinuousOperation::ToString() + " ItemId: " + ItemId.ToString();
}

// Tries ItemId as an item first and as an equipment second. CanExecute passes false for logError,
// so asking whether a search is possible stays silent here, but ErrorCode is still set for a
// locked container.
Item* SearchContinuousOperation::FindItemToInspect(const ItemsOperationContext& context, bool logError) {
  Item* item = context.FindItem(ItemId);
  if (!item) {
    const Equipment* equipment = context.FindEquipment(ItemId);
    if (!equipment) {
      if (logError) _logger.Error("Invalid arguments: ItemId {ItemId}", ItemId);
      return nullptr;
    }
    // The first slot item that can be inspected and isn't locked stands for the whole equipment;
    // locked ones are passed over, so one busy container doesn't block the rest.
    for (const auto& [slotIndex, slotItem] : equipment->GetEquippedItems())
      if (slotItem.IsInspectable() && !slotItem.IsLocked()) return &slotItem;
    return nullptr;
  }
  if (!item->IsContainer()) {
    if (logError) _logger.Error("Item is not a container {ItemId} {TemplateId}", ItemId, item->TemplateId());
    return nullptr;
  }
  if (item->IsLocked()) {
    ErrorCode = ErrorCodes::IsInUse;
    return nullptr;
  }
  if (LockComponent::IsClosedOn(*item)) {
    if (logError) _logger.Error("Item is locked {ItemId} {TemplateId}", ItemId, item->TemplateId());
    return nullptr;
  }
  return item;
}

bool SearchContinuousOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return FindItemToInspect(context, false) != nullptr;
}

std::optional<float> SearchContinuousOperation::GetActionDuration(ItemsOperationContext& context,
                                                                  const core::ConnectionIdPtr& sender) {
  const GameplayConstantsData* constants = Utils::GetGameplayConstants(context);
  const Item* item = context.FindItem(ItemId);
  // An equipment's id finds no item, so the container chosen by BeforeStart is used. Before that,
  // the duration of an equipment search is unknown and the result is empty.
  if (!item) item = _itemToInspect.get();
  if (!constants || !item || !item->IsContainer()) return {};
  const float multiplier =
      Utils::GetAttributeValue(context, sender, AttributeId::ContainerInspectTimeMultiplier).value_or(1);
  const auto* timeOverride = item->GetComponent<InspectTimeOverride>();
  const float cellTime =
      timeOverride ? timeOverride->CellInspectTime() : constants->ItemSettings.ContainerCellInspectTime;
  // With a multiplier of 0.5, a cell time of 0.2 and 30 cells this gives 0.5 * (0.2 * 30) = 3.
  return multiplier * (cellTime * static_cast<float>(item->Container()->CellsCount()));
}

bool SearchContinuousOperation::BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                            bool isAuthority) {
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(player);
  if (!context.GetAttributesDataProvider(player)) {
    _logger.Error("Can't find attributes for sender {Sender}", playerId);
    return false;
  }
  Item* item = FindItemToInspect(context, isAuthority);
  if (!item) return false;
  // Measured to ItemId, so for an equipment not to the container picked from it.
  if (!Utils::IsPlayerInRangeOfItem(context, playerId, ItemId, 0)) {
    _logger.Error(_outOfRangeMessage, ItemId, playerId);
    return false;
  }
  // Has to come before GetActionDuration, which falls back on it, and is what ReleaseItems unmarks
  // later.
  _itemToInspect = item->shared_from_this();
  const std::optional<float> duration = GetActionDuration(context, player);
  if (!duration) return false;
  SetActionsToDo(1);
  const ContinuousOperationDto mark = CreateMark(*duration, true, ItemId);
  Utils::MarkItemAsParticipatingInContinuousOperation(context, item, mark);
  PublishStarted(context, player, mark, InteractionId::InspectContainer, ItemId);
  return true;
}

void SearchContinuousOperation::ReleaseItems(ItemsOperationContext& context) {
  Utils::MarkItemAsParticipatingInContinuousOperation(context, _itemToInspect.get(), std::nullopt);
}

bool SearchContinuousOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  ReleaseItems(context);
  PublishFinished(context, owner);
  return true;
}

}  // namespace items
