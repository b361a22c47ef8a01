/*
 * Keeps a running count of the unused part of each item's current segment and touches the item's
 * real condition only when that count crosses a segment's border. Wear and repair both start in
 * FindWearing, which picks out the items that can change and creates their entry in _segmentsLeft.
 * Wear that uses up a segment goes through an item operation, whereas repair sets the component
 * directly and publishes events. What is still uncounted is written to the worn equipment by
 * ApplyFinalConditionForEquipment.
 */
#include "battle/rules/items/SessionItemsConditionManager.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/operations/repair/DecreaseConditionItemOperation.h"

namespace battle {

using core::UniqueId;
using items::ConditionComponent;

namespace {

const engine::Logger kLog = engine::Logger::Get("SessionItemsConditionManager");

// Set by RegisterConfigVars, which must run before wear is given by type, as that dereferences it.
core::ConfigVar* _conditionDecreaseMultiplier;

// Returns how much of the last segment is left. Each whole number of the condition is a segment.
float LastSegment(float condition) {
  if (condition <= 0) return 0;
  // 4.3 has 0.3 left. 4.0 has 1, not 0, because its fourth segment is still whole; only a
  // condition of 0 or less has nothing left.
  const float part = condition - std::floor(condition);
  return part == 0 ? 1 : part;
}

}  // namespace

void SessionItemsConditionManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_conditionDecreaseMultiplier, {"game.condition_decrease_multiplier", "1.0",
                                                        "Allows to increase or decrease condition change speed",
                                                        core::ConfigVar::Flag::SendToServer});
}

ConditionComponent* SessionItemsConditionManager::FindWearing(const UniqueId& itemId) {
  if (!_configuration.IsItemsConditionChangeEnabled || _destroyedItems.contains(itemId)) return nullptr;
  items::Item* item = _battleSession.ItemsManager().Find(itemId);
  // An item that isn't found isn't remembered, so each further call looks for it and logs again.
  if (!item) {
    kLog.Error("Can't find item (ItemId={ItemId})", itemId);
    return nullptr;
  }
  auto* condition = item->GetComponent<ConditionComponent>();
  if (!condition) {
    // An item without a condition shares the set with broken ones, which spares later calls the
    // search.
    _destroyedItems.insert(itemId);
    return nullptr;
  }
  // Only the first call starts from the item's condition. Later ones must keep the entry, since it
  // holds wear that the condition doesn't show yet.
  _segmentsLeft.try_emplace(itemId, LastSegment(condition->Value()));
  return condition;
}

void SessionItemsConditionManager::DecreaseCondition(const UniqueId& itemId, items::ConditionDecreaseType decreaseType,
                                                     float quantity) {
  const ConditionComponent* condition = FindWearing(itemId);
  if (!condition) return;
  using Decrease = items::ConditionComponentData::ConditionDecrease;
  const auto& decreases = condition->GetData().DecreaseByType;
  const auto found = std::ranges::find(decreases, decreaseType, &Decrease::DecreaseType);
  // A type that the item doesn't list causes no wear. The check of QuantityPerSegment also guards
  // the division below.
  if (found == decreases.end() || found->QuantityPerSegment <= 0 || quantity <= 0) return;
  // Turns the quantity into segments: with 20 per segment, a multiplier of 1 and a quantity of 5,
  // a quarter of a segment is worn.
  DecreaseCondition(itemId, _conditionDecreaseMultiplier->FloatValue() * (quantity / found->QuantityPerSegment));
}

void SessionItemsConditionManager::DecreaseCondition(const UniqueId& itemId, float quantity) {
  ConditionComponent* condition = FindWearing(itemId);
  if (!condition) return;
  // FindWearing has made the entry, so this doesn't create one that starts at 0.
  float& segmentLeft = _segmentsLeft[itemId];
  segmentLeft -= quantity;
  if (segmentLeft > 0) return;
  if (condition->IsBroken())
    _destroyedItems.insert(itemId);
  else
    TakeOffUsedSegment(itemId, *condition, segmentLeft);
}

void SessionItemsConditionManager::TakeOffUsedSegment(const UniqueId& itemId, ConditionComponent& condition,
                                                      float& segmentLeft) {
  // segmentLeft is 0 or negative here, so the amount covers all wear since the last change,
  // including what went past the border. With a condition of 4.3 and a wear of 0.5, segmentLeft is
  // -0.2 and the amount 0.3 + 0.2 = 0.5, which leaves 3.8.
  const float amount = LastSegment(condition.Value()) - segmentLeft;
  if (amount <= 0) return;
  // Items without an owner are worn too; -1 then stands for the player.
  const std::optional<int32_t> owner = _battleSession.FindOwnerPlayerId(itemId);
  _battleSession.ItemsOperationProcessor().Execute(
      std::make_shared<items::DecreaseConditionItemOperation>(itemId, amount), {},
      _battleSession.GetPlayerConnectionId(owner.value_or(-1)));
  // Must come after the operation, as the count goes on from the new condition: 0.8 in the example
  // of 3.8.
  segmentLeft = LastSegment(condition.Value());
}

void SessionItemsConditionManager::IncreaseCondition(const UniqueId& itemId, float quantity) {
  ConditionComponent* condition = FindWearing(itemId);
  if (!condition) return;
  float& segmentLeft = _segmentsLeft[itemId];
  segmentLeft += quantity;
  // Smaller gains stay in the count until the segment is full.
  if (segmentLeft < 1) return;
  // A broken item isn't mended here; from now on FindWearing skips it.
  if (condition->IsBroken()) {
    _destroyedItems.insert(itemId);
    return;
  }
  // Adds what the count is ahead of the condition. At 3.4, a gain of 0.5 brings the count from 0.4
  // to 0.9 and changes nothing yet; another 0.3 makes it 1.2, and the condition becomes 3.4 + 0.8
  // = 4.2.
  condition->SetValue(condition->Value() + std::max(segmentLeft - LastSegment(condition->Value()), 0.0f));
  segmentLeft = LastSegment(condition->Value());
  items::ItemChangedEventArgs changed;
  changed.ItemId = itemId;
  _eventPublisher.Publish(changed);
  const std::optional<int32_t> owner = _battleSession.FindOwnerPlayerId(itemId);
  // Bots and items without an owner get no message, only the event above.
  if (owner && !_battleSession.IsBotPlayer(*owner))
    _eventPublisher.Publish(items::SendItemUpdateMessageEventArgs(itemId, owner, true));
}

void SessionItemsConditionManager::ApplyFinalConditionForEquipment(items::Equipment& equipment) {
  if (!_configuration.IsItemsConditionChangeEnabled) return;
  std::vector<items::Item*> worn;
  equipment.GatherItems(worn, true);
  // The difference is negative after wear and positive after repair: a condition of 4.3 with 0.1
  // left becomes 4.1, and 3.4 with 0.7 becomes 3.7. Items without an entry were never worn or
  // repaired and keep their condition.
  for (items::Item* item : worn) {
    const auto left = _segmentsLeft.find(item->Id());
    auto* condition = item->GetComponent<ConditionComponent>();
    if (condition && left != _segmentsLeft.end())
      condition->SetValue(condition->Value() + (left->second - LastSegment(condition->Value())));
  }
}

}  // namespace battle
