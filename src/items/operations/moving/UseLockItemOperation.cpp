/*
 * Changes the state of a lock and wears off the key, in a way that can be undone. Client and
 * authority both go through Execute, which looks up the lock and then breaks it or hands over to
 * UseKey, whose last step is WearOffKey. On the way, the old lock state, the old durability and a
 * used-up key are stored in private fields. RevertLocally puts them back, so it throws unless an
 * execution has succeeded before.
 */
#include "items/operations/moving/UseLockItemOperation.h"

#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DurabilityComponent.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("UseLockItemOperation");

void UseLockItemOperation::Describe(engine::TypeBuilder<UseLockItemOperation>& t) {
  t.TypeId("UseLockItemOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  // Keys 0 and 1 belong to the base class. _canBreak isn't registered, so an operation received
  // from a client has it false.
  t.Field("LockItemId", &UseLockItemOperation::LockItemId).Key(2);
  t.Field("ApplyItemId", &UseLockItemOperation::ApplyItemId).Key(3);
  t.Field("TargetState", &UseLockItemOperation::TargetState).Key(4);
}

std::shared_ptr<UseLockItemOperation> UseLockItemOperation::CreateBreakLockOperation(const core::UniqueId& lockItemId) {
  auto operation = std::make_shared<UseLockItemOperation>(lockItemId, core::UniqueId::Empty, LockState::Break);
  operation->_canBreak = true;
  return operation;
}

std::string UseLockItemOperation::ToString() const {
  return engine::Format("{0} LockItemId: {1} ApplyItemId: {2} TargetState: {3}", AbstractItemOperation::ToString(),
                        LockItemId.ToString(), ApplyItemId.ToString(), engine::EnumText(TargetState));
}

bool UseLockItemOperation::Execute(ItemsOperationContext& context) {
  Item* lockItem = context.FindItem(LockItemId);
  if (!lockItem) {
    kLog.Error("Can't find item (ItemId={ItemId})", LockItemId);
    return false;
  }
  auto* lock = lockItem->GetComponent<LockComponent>();
  if (!lock) {
    kLog.Error("Can't find LockComponent in item (ItemId={ItemId};ItemtemplateId={ItemTemplateId})", LockItemId,
               lockItem->TemplateId());
    return false;
  }
  if (lock->IsBroken()) return false;
  // Kept before any change, since RevertLocally returns the lock to this state.
  _previousState = lock->State();
  if (TargetState != LockState::Break) return UseKey(*lock, context);
  if (_canBreak) lock->Break();
  return _canBreak;
}

// Makes all checks before the first change, so that a refusal leaves lock and key as they were.
// Each target state other than Open counts as closing.
bool UseLockItemOperation::UseKey(LockComponent& lock, ItemsOperationContext& context) {
  Item* key = context.FindItem(ApplyItemId);
  if (!key) {
    kLog.Error("Can't find item (ItemId={ItemId})", ApplyItemId);
    return false;
  }
  if (Utils::IsInteractingWithShop(*key, nullptr, &kLog)) return false;
  const bool isOpening = TargetState == LockState::Open;
  if (!(isOpening ? lock.CanBeOpen(*key) : lock.CanBeClose(*key))) return false;
  const auto* durability = key->GetComponent<DurabilityComponent>();
  // A use costs a whole point: a key with 0.5 left is refused, one with exactly 1 still works.
  if (durability && durability->Durability() < 1) {
    kLog.Error("Not enought durability to use item (ItemId={ItemId};ItemTemplateId={ItemTemplateId})", ApplyItemId,
               key->TemplateId());
    return false;
  }
  isOpening ? lock.TryOpen(*key) : lock.TryClose(*key);
  Utils::PublishItemChanged(context, LockItemId);
  WearOffKey(*key, context);
  return true;
}

void UseLockItemOperation::WearOffKey(Item& key, ItemsOperationContext& context) {
  auto* durability = key.GetComponent<DurabilityComponent>();
  if (!durability) return;
  _cachedDurability = durability->Durability();
  durability->Decrease(1);
  Utils::PublishItemChanged(context, ApplyItemId);
  // A key at 1 drops to 0 and is removed; one at 1.5 stays with 0.5, but UseKey refuses it the
  // next time.
  if (durability->Durability() <= 0) _usedUpKey = Utils::RemoveItemFromStorageAndPublishEvent(key, context);
}

bool UseLockItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckNotExecuted(_executed);
  // Stays false after a refusal, so another try needs no revert.
  _executed = Execute(context);
  return _executed;
}

bool UseLockItemOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_executed);
  // A used-up key has to be back in its place first, or FindItem below wouldn't find it.
  if (_usedUpKey && !_usedUpKey->RestoreAndPublishEvent(context)) {
    kLog.Error("Can't restore removed item {ItemId}", ApplyItemId);
    return false;
  }
  _usedUpKey.reset();
  Item* key = context.FindItem(ApplyItemId);
  Item* lockItem = context.FindItem(LockItemId);
  if (!key || !lockItem) {
    kLog.Error("Can't find item (itemId={ItemId})", key ? LockItemId : ApplyItemId);
    return false;
  }
  if (auto* durability = key->GetComponent<DurabilityComponent>()) {
    durability->SetDurability(_cachedDurability);
    Utils::PublishItemChanged(context, ApplyItemId);
  }
  lockItem->GetComponent<LockComponent>()->RevertState(_previousState);
  Utils::PublishItemChanged(context, LockItemId);
  _executed = false;
  return true;
}

ItemOperationPtr UseLockItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                            const core::ConnectionIdPtr&) {
  // Recorded here too, because CheckExecuted would otherwise throw when the authority undoes this
  // operation.
  _executed = Execute(context);
  return Respond(_executed);
}

}  // namespace items
