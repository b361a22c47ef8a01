/*
 * Takes an item out of its place and tells listeners that it was dropped. Local and authoritative
 * runs meet in Execute, where TakeOut checks and detaches the item and Announce publishes the
 * events, unless the operation is a step. The place that TakeOut stores in _parentCache names the
 * parent in the events, shows that the operation ran, and lets RevertLocally put the item back.
 * With SkipParentChange the item isn't touched, _parentCache stays empty, and ParentId names the
 * parent instead.
 */
#include "items/operations/moving/DropItemOperation.h"

#include <utility>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("DropItemOperation");

void DropItemOperation::Describe(engine::TypeBuilder<DropItemOperation>& t) {
  t.TypeId("DropItemOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &DropItemOperation::ItemId).Key(2);
  t.Field("ParentId", &DropItemOperation::ParentId).Key(3);
  t.Field("SkipParentChange", &DropItemOperation::SkipParentChange).Key(4);
}

std::string DropItemOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString();
}

// Returns null for an unknown id and also for an item in a shop interaction, so callers need only
// one test.
Item* DropItemOperation::GetDroppingItem(const ItemsOperationContext& context) const {
  Item* item = context.FindItem(ItemId);
  if (!item) kLog.Error("Can't find item with id {ItemId}", ItemId);
  return item && !Utils::IsInteractingWithShop(*item, nullptr, &kLog) ? item : nullptr;
}

bool DropItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return GetDroppingItem(context) != nullptr;
}

// Every check comes before RemoveFromParent, so a refusal leaves the item where it was.
bool DropItemOperation::TakeOut(ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  Item* item = GetDroppingItem(context);
  if (!item) return false;
  if (Utils::IsInUse(context, *item)) {
    ErrorCode = ErrorCodes::IsInUse;
    return false;
  }
  const ErrorInfo error = Utils::AddItemInteractionCheck(item, nullptr, nullptr);
  if (error.ErrorCode != ErrorCodes::None) {
    kLog.Error("{ErrorMessage}", error.ErrorMessage);
    return false;
  }
  if (!Utils::IsPlayerInRangeOfItem(context, context.FindPlayerIdByConnectionId(player), item, 0)) {
    kLog.Error("{ItemId} is out of looting range", ItemId);
    return false;
  }
  const Equipment* equipment = context.FindOwner(ItemId);
  const int32_t slotIndex = equipment ? equipment->GetSlotIndexForItem(ItemId) : -1;
  // A slot index of -1, for example when no equipment owns the item, skips this check.
  if (slotIndex != -1 && equipment->IsSlotUndroppable(slotIndex)) {
    kLog.Error("Can't drop item from undroppable slot (itemId={ItemId};slotIndex={SlotIndex})", ItemId, slotIndex);
    return false;
  }
  const ParentCache place(*item, context, Utils::GetSlotsAccess(context, player, equipment));
  if (place.IsOrphan() && context.IsRepeating()) return true;  // the server's item has already appeared
  if (place.IsOrphan()) {
    kLog.Error("Can't remove an orphan item {Item}", *item);
    return false;
  }
  if (!place.RemoveFromParent(context, ErrorCode)) return false;
  kLog.Info("Dropped item (ItemTemplateId={ItemTemplateId};ItemId={ItemId})", item->TemplateId(), ItemId);
  item->SetRotated(false);
  // Stored only after a successful removal: a non-null cache is what CheckNotExecuted and
  // CheckExecuted go by.
  _parentCache = place;
  return true;
}

bool DropItemOperation::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) {
  if (!SkipParentChange && !TakeOut(context, player)) return false;
  // Kept in a field because a step calls Announce later, when this argument is gone.
  _isAuthority = isAuthority;
  if (!_isStep) Announce(context);
  return true;
}

void DropItemOperation::Announce(ItemsOperationContext& context) const {
  const core::UniqueId& parentId = SkipParentChange ? ParentId : _parentCache.GetParentOrEquipmentId();
  // The last argument is true only for a local run with SkipParentChange.
  Utils::PublishItemDropped(context, parentId, ItemId, _isAuthority, SkipParentChange && !_isAuthority);
  Utils::PublishItemRemoved(context, parentId, ItemId);
}

bool DropItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  CheckNotExecuted(_parentCache != ParentCache::Null);
  return Execute(context, owner, false);
}

ItemOperationPtr DropItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                         const core::ConnectionIdPtr& sender) {
  return Respond(Execute(context, sender, true));
}

bool DropItemOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  if (SkipParentChange) return true;
  CheckExecuted(_parentCache != ParentCache::Null);
  // The cache is emptied before the restore, so the operation counts as not executed afterwards,
  // even if RestoreParent fails.
  const ParentCache place = std::exchange(_parentCache, {});
  if (!place.RestoreParent(context)) return false;
  if (!place.ParentId().IsEmpty()) Utils::PublishItemAdded(context, place.ParentId(), ItemId);
  return true;
}

}  // namespace items
