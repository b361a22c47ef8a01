/*
 * Merges one stack into another as far as the destination has room, either locally with a way back
 * or with authority. Both paths run through Execute, which records the old state in _before, moves
 * units, trims the destination's statuses and removes a source left without units. RevertLocally
 * works from _before and _removedSource, so it needs an execution that got far enough to fill
 * _before. The authoritative path also announces the stacking, and a pickup when the units reach a
 * player's equipment from elsewhere.
 */
#include "items/operations/moving/StackItemsOperation.h"

#include <algorithm>
#include <utility>

#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/ItemInteractions.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("StackItemsOperation");

void StackItemsOperation::Describe(engine::TypeBuilder<StackItemsOperation>& t) {
  t.TypeId("StackItemsOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("SourceItemId", &StackItemsOperation::SourceItemId).Key(2);
  t.Field("DestinationItemId", &StackItemsOperation::DestinationItemId).Key(3);
  t.Field("SkipCanExecute", &StackItemsOperation::SkipCanExecute).Key(4);
}

std::string StackItemsOperation::ToString() const {
  return AbstractItemOperation::ToString() + " SourceItemId: " + SourceItemId.ToString() +
         " DestinationItemId: " + DestinationItemId.ToString();
}

// Needs two different, unlocked items that HasStackItemsOperation accepts; only after that test is
// the destination's StackableComponent read without a null check. A full destination is refused:
// with a capacity of 60, a quantity of 59 passes and 60 doesn't. The source may hold more than
// fits.
bool StackItemsOperation::CanBeStacked(const Item& source, const Item& destination) {
  if (&source == &destination || source.IsLocked() || destination.IsLocked()) return false;
  if (!Utils::HasStackItemsOperation(source, destination)) return false;
  const auto* stack = destination.GetComponent<StackableComponent>();
  return stack->Quantity < stack->StackCapacity();
}

// Takes the first stack that passes CanBeStacked, in the order of GetItems, even if it has room
// for only a part of the money.
std::shared_ptr<StackItemsOperation> StackItemsOperation::JoinMoney(const Item& item, const IItemsContainer& stash) {
  if (!item.HasComponent<CurrencyComponent>()) return nullptr;
  for (const Item& other : stash.GetItems(true))
    if (CanBeStacked(item, other)) return std::make_shared<StackItemsOperation>(item.Id(), other.Id());
  return nullptr;
}

bool StackItemsOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return CanExecute(context, owner, false);
}

// Logs only when logError is set: the public overload passes false, so that mere questions stay
// silent, while Execute passes true.
bool StackItemsOperation::CanExecute(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                     bool logError) const {
  Item* source = context.FindItem(SourceItemId);
  Item* destination = context.FindItem(DestinationItemId);
  if (!source || !destination) {
    if (logError) {
      kLog.Error("Invalid arguments: SourceItemId {ItemId} Item {Item} Destination {Destination}", SourceItemId, source,
                 destination);
    }
    return false;
  }
  if (Utils::IsInteractingWithShop(*source, destination, logError ? &kLog : nullptr)) return false;
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(player);
  // Both ends must be within reach, as units leave one place and arrive in the other.
  if (!Utils::IsPlayerInRangeOfItem(context, playerId, source, 0) ||
      !Utils::IsPlayerInRangeOfItem(context, playerId, destination, 0)) {
    if (logError) kLog.Error("Item is out of looting range");
    return false;
  }
  return CanBeStacked(*source, *destination);
}

bool StackItemsOperation::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                  bool isAuthority) {
  if (!SkipCanExecute && !context.IsRepeating() && !CanExecute(context, player, true)) return false;
  Item* source = context.FindItem(SourceItemId);
  Item* destination = context.FindItem(DestinationItemId);
  // Needed even after CanExecute, which doesn't run for a repeated operation. The unchecked
  // component accesses below depend on it.
  if (!source || !destination || source == destination || !Utils::HasStackItemsOperation(*source, *destination))
    return false;
  auto& from = *source->GetComponent<StackableComponent>();
  auto& to = *destination->GetComponent<StackableComponent>();
  // Looked up now, since a source that runs out of units is removed below. PublishTaken only
  // compares this pointer.
  const Equipment* prevOwner = context.FindOwner(SourceItemId);

  // Must be filled before the first change, as RevertLocally restores from it, also when the
  // removal below fails.
  _before = {from.Quantity, to.Quantity, ItemUtils::GetSelfStatuses(*destination)};
  // Limited by the free room and by what the source has. With 50 of 60 units in the destination
  // and 30 in the source, 10 move and 20 stay; with 5 in the source, all 5 move and the source is
  // removed. The lower limit keeps a destination above its capacity from giving units back.
  const int32_t moved = std::clamp(to.StackCapacity() - to.Quantity, 0, from.Quantity);
  to.SetQuantity(to.Quantity + moved);
  from.SetQuantity(from.Quantity - moved);
  // The stack keeps only statuses that both stacks have: one used unit makes all units used.
  ItemUtils::SetStatusRecursively(*destination, ~ItemUtils::GetSelfStatuses(*source), StatusMode::Remove);
  ItemUtils::UpdateCompositeStatuses(destination->Parent());
  Utils::PublishItemChanged(context, SourceItemId);
  Utils::PublishItemChanged(context, DestinationItemId);

  if (from.Quantity == 0) {
    _removedSource = Utils::RemoveItemFromStorageAndPublishEvent(*source, context);
    if (!_removedSource) {
      // _removedSource is empty here, so the revert skips the restoring step and puts back only
      // quantities and statuses.
      RevertLocally(context, player);
      return false;
    }
  }
  // A local execution ends here, so the stacked and taken events are published by the
  // authoritative one alone.
  if (!isAuthority) return true;
  ItemStackedEventArgs stacked;
  stacked.SourceItemId = SourceItemId;
  stacked.DestinationItemId = DestinationItemId;
  context.EventPublisher().Publish(std::move(stacked));
  PublishTaken(context, prevOwner, moved);
  return true;
}

// Reports a pickup only when the destination belongs to a player's equipment and the source had
// another owner or none; shifting units within one equipment doesn't count. The quantity is the
// number of moved units, not the size of the resulting stack.
void StackItemsOperation::PublishTaken(ItemsOperationContext& context, const Equipment* prevOwner,
                                       int32_t quantity) const {
  const Equipment* owner = context.FindOwner(DestinationItemId);
  const std::optional<int32_t> playerId = context.FindPlayerIdByEquipment(owner);
  if (!playerId || owner == prevOwner) return;
  ItemTakenServerOnlyEventArgs taken;
  taken.PlayerId = *playerId;
  taken.ItemId = SourceItemId;
  taken.Quantity = quantity;
  context.EventPublisher().Publish(std::move(taken));
}

bool StackItemsOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  CheckNotExecuted(_before.has_value());
  return Execute(context, owner, false);
}

ItemOperationPtr StackItemsOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                           const core::ConnectionIdPtr& sender) {
  return Respond(Execute(context, sender, true));
}

bool StackItemsOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_before.has_value());
  // Both records are emptied at once, so the operation counts as not executed from here on, even
  // if a step below fails.
  const Before before = *std::exchange(_before, {});
  const std::optional<Utils::RemovedItem> removed = std::exchange(_removedSource, {});
  // A removed source has to return first, or the lookup by its id below would fail.
  if (removed && !removed->Restore(context)) {
    kLog.Error("Can't restore source item");
    return false;
  }
  Item* source = context.FindItem(SourceItemId);
  if (!source) {
    kLog.Error("Can't find source item with id {ItemId}", SourceItemId);
    return false;
  }
  Item* destination = context.FindItem(DestinationItemId);
  if (!destination) {
    kLog.Error("Can't find destination item with id {DestinationItemId}", DestinationItemId);
    return false;
  }
  source->GetComponent<StackableComponent>()->SetQuantity(before.sourceQuantity);
  destination->GetComponent<StackableComponent>()->SetQuantity(before.destinationQuantity);
  // Execute changes no statuses of the source, so only the destination's are put back.
  ItemUtils::SetStatusRecursively(*destination, before.destinationStatuses, StatusMode::Replace);
  ItemUtils::UpdateCompositeStatuses(destination->Parent());
  Utils::PublishItemChanged(context, SourceItemId);
  Utils::PublishItemChanged(context, DestinationItemId);
  return true;
}

}  // namespace items
