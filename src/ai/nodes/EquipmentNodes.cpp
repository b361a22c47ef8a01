/*
 * Changes, puts away and checks the items a bot carries. A change is requested through
 * BehaviorStateUtils::EquipWeaponSlot, and its outcome shows later, when ActiveEquipmentId names
 * the new item. TakePreferredWeaponNode keeps the id of the wanted weapon between updates: while
 * it is set, an update only waits for that weapon, and a new choice is made after it has been
 * cleared. The two slot nodes store the id of the slot's item in OnStart and rely on it in
 * OnUpdate, so OnStart has to run first. The check at the end changes nothing.
 */
#include "ai/nodes/EquipmentNodes.h"

#include <algorithm>

#include "ai/actions/BehaviorStateUtils.h"
#include "ai/nodes/AiScriptingUtils.h"
#include "ai/spawn/AIItemsUtils.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"

namespace ai {

using core::NodeState;
using core::UniqueId;
using core::BlackboardPropertyExtensions::GetFloatValueOrDefault;
using items::EquipmentSlotType;

// --- TakePreferredWeaponNode

void TakePreferredWeaponNodeData::Describe(engine::TypeBuilder<TakePreferredWeaponNodeData>& t) {
  using Data = TakePreferredWeaponNodeData;
  t.Field("MinDistanceToleranceParam", &Data::MinDistanceToleranceParam);
  t.Field("MaxDistanceToleranceParam", &Data::MaxDistanceToleranceParam);
  t.Field("CooldownDurationParam", &Data::CooldownDurationParam);
  t.Field("CanSwitchSinceShotDurationParam", &Data::CanSwitchSinceShotDurationParam);
  t.Field("MagazineOccupancyPercentageParam", &Data::MagazineOccupancyPercentageParam);
}

void TakePreferredWeaponNode::Describe(engine::TypeBuilder<TakePreferredWeaponNode>& t) {
  DescribeNode(t);
}

// The results of Resolve are ignored on purpose: a parameter that isn't set must not stop the
// node, since the readers below pass 0 as the default.
bool TakePreferredWeaponNode::OnInitialize() {
  Resolve(_minDistanceTolerance, Data().MinDistanceToleranceParam);
  Resolve(_maxDistanceTolerance, Data().MaxDistanceToleranceParam);
  Resolve(_cooldownDuration, Data().CooldownDurationParam);
  Resolve(_canSwitchSinceShotDuration, Data().CanSwitchSinceShotDurationParam);
  Resolve(_magazineOccupancyPercentage, Data().MagazineOccupancyPercentageParam);
  return AbstractNodeWithAgent::OnInitialize();
}

NodeState TakePreferredWeaponNode::OnUpdate() {
  const AIAgent& agent = Agent();
  const AICharacterInfo& self = agent.CharacterInfo;
  // This has to come first. During a change IsWeaponChanging is true, so the next check would
  // return Failure and the node would give up its own change.
  if (!_preferredWeaponId.IsEmpty()) return WaitForWeapon();
  if (self.IsWeaponChanging || self.IsWeaponReloading) return NodeState::Failure;
  // A calm or disarmed bot has no use for the distance rules, so neither the cooldown nor an enemy
  // is needed here. The result is Failure if the chosen weapon is already in hand.
  if (agent.CurrentAlertStateId == AiAlertStateId::Calm || self.IsDisarmed) return SwitchToDefaultWeapon();
  // The time counts from the last update that was still waiting for a weapon, not from the first
  // request. With a cooldown of 5, a wait last seen at 20 s blocks the rules below until 25 s.
  if (Context().GetTimeSinceStartup() - _lastChangeWeaponTime < GetFloatValueOrDefault(_cooldownDuration, 0))
    return NodeState::Failure;

  const auto* nearest = agent.EnemiesList.Find(AiScriptingUtils::GetNearestEnemyEntity(agent, false));
  if (!nearest) return NodeState::Failure;
  const float distance = (*nearest)->Distance;
  // Tolerances widen the weapon's range, and negative ones count as 0, so they can't narrow it.
  // With a range of 10 to 50 and tolerances of 3 and 5, the weapon is kept from 7 to 55.
  const float tooNear =
      agent.WeaponInfo.MinRangeAttackDistance() - std::max(0.0f, GetFloatValueOrDefault(_minDistanceTolerance, 0));
  const float tooFar =
      agent.WeaponInfo.MaxRangeAttackDistance() + std::max(0.0f, GetFloatValueOrDefault(_maxDistanceTolerance, 0));
  // Only a change that has begun ends the update here. If no weapon for close range can be taken,
  // the ammunition check at the end still gets its turn.
  if (distance < tooNear && SwitchAtCloseRange(distance) == NodeState::Running) return NodeState::Running;
  if (distance > tooFar) return SwitchAtLongRange(distance);
  return AIItemsUtils::HasAmmoForFirearm(agent, self.ActiveEquipmentId) ? NodeState::Failure : SwitchToDefaultWeapon();
}

// Runs on the updates after a successful SwitchTo, until the weapon is in hand or no longer in a
// slot. Both ends clear the id, which lets OnUpdate choose again.
NodeState TakePreferredWeaponNode::WaitForWeapon() {
  if (Agent().CharacterInfo.ActiveEquipmentId == _preferredWeaponId) {
    _preferredWeaponId = {};
    return NodeState::Success;
  }
  if (AIItemsUtils::GetWeaponSlotType(Agent(), _preferredWeaponId) == EquipmentSlotType::None) {
    _preferredWeaponId = {};  // the bot has lost this weapon
    return NodeState::Failure;
  }
  // Asks again if no change is in progress, for instance because another one came between. The
  // result isn't needed: after a failed request the id stays set, and the next update tries again.
  // The copy keeps the argument apart from the member that SwitchTo assigns.
  if (!Agent().CharacterInfo.IsWeaponChanging) SwitchTo(UniqueId(_preferredWeaponId));
  _lastChangeWeaponTime = Context().GetTimeSinceStartup();
  return NodeState::Running;
}

// Takes a weapon for the short distance. An empty current weapon is given up at once; one with
// ammunition only under the two conditions inside the block.
NodeState TakePreferredWeaponNode::SwitchAtCloseRange(float distance) {
  const AIAgent& agent = Agent();
  const UniqueId weaponId = FindFirearm(distance);
  int32_t count = 0, capacity = 0;
  if (AIItemsUtils::TryGetAmmoCountInWeapon(agent, agent.CharacterInfo.ActiveEquipmentId, count, capacity) &&
      count != 0) {
    const float maxDuration = GetFloatValueOrDefault(_canSwitchSinceShotDuration, 0);
    // A duration of 0 turns this condition off. With 2, a last shot 3 s ago means Failure, and one
    // 1 s ago goes on to the next condition.
    if (maxDuration > 0 && agent.DataSource.DurationSinceTick(agent.WeaponState.LastFireTick) > maxDuration)
      return NodeState::Failure;
    // From here on count and capacity belong to the new weapon, no longer to the one in hand. With
    // a capacity of 30 and a share of 0.5, 15 rounds are enough and 14 are not.
    if (!AIItemsUtils::TryGetAmmoCountInWeapon(agent, weaponId, count, capacity) ||
        static_cast<float>(count) <
            static_cast<float>(capacity) * GetFloatValueOrDefault(_magazineOccupancyPercentage, 0))
      return NodeState::Failure;
  }
  return SwitchTo(weaponId);
}

NodeState TakePreferredWeaponNode::SwitchAtLongRange(float distance) {
  const AIAgent& agent = Agent();
  UniqueId weaponId = FindFirearm(distance);
  // No firearm suits this distance, so the choice is repeated without regard to it.
  if (weaponId.IsEmpty()) weaponId = FindFirearm(kAnyDistance);
  int32_t count = 0, capacity = 0;
  const bool hasAmmo =
      AIItemsUtils::TryGetAmmoCountInWeapon(agent, agent.CharacterInfo.ActiveEquipmentId, count, capacity) && count > 0;
  // A weapon that can still shoot isn't exchanged for an empty one, even if the enemy is out of
  // its range. If the current weapon is empty too, the new one is taken whatever it holds.
  if (hasAmmo && (!AIItemsUtils::TryGetAmmoCountInWeapon(agent, weaponId, count, capacity) || count == 0))
    return NodeState::Failure;
  return SwitchTo(weaponId);
}

// Starts a change and remembers its target. The id is stored only after the request was accepted,
// so a refused one doesn't make the next update wait. Failure also covers the cases with nothing
// to do: no weapon was found, or it is already in hand.
NodeState TakePreferredWeaponNode::SwitchTo(const UniqueId& weaponId) {
  AIAgent& agent = Agent();
  if (weaponId.IsEmpty() || weaponId == agent.CharacterInfo.ActiveEquipmentId ||
      !BehaviorStateUtils::EquipWeaponSlot(agent, AIItemsUtils::GetWeaponSlotType(agent, weaponId)))
    return NodeState::Failure;
  _preferredWeaponId = weaponId;
  return NodeState::Running;
}

UniqueId TakePreferredWeaponNode::FindFirearm(float distance) const {
  UniqueId weaponId;
  AIItemsUtils::TryGetPreferredFirearm(Agent(), distance, weaponId);
  return weaponId;
}

// --- TakeWeaponFromSlotNode, TakeUsableItemFromSlot

void TakeFromSlotNodeData::Describe(engine::TypeBuilder<TakeFromSlotNodeData>& t) {
  t.Field("SlotType", &TakeFromSlotNodeData::SlotType);
}

void TakeWeaponFromSlotNode::Describe(engine::TypeBuilder<TakeWeaponFromSlotNode>& t) {
  DescribeNode(t);
}

// Stores what OnUpdate compares with, then requests the slot unless its item is already held. An
// empty slot leaves the id empty, which makes OnUpdate fail.
void TakeWeaponFromSlotNode::OnStart() {
  if (Data().SlotType == EquipmentSlotType::None) return PutAway();
  const items::Item* item = Agent().Equipment.GetItemFromSlot(Data().SlotType);
  _takeItemId = item ? item->Id() : core::UniqueId();
  _isWeaponInSlot = item && item->GetComponent<items::IWeaponComponent>();
  if (Agent().Controller.ActiveEquipmentId != _takeItemId)
    BehaviorStateUtils::EquipWeaponSlot(Agent(), Data().SlotType);
}

void TakeWeaponFromSlotNode::PutAway() {
  const core::UniqueId& heldId = Agent().Controller.ActiveEquipmentId;
  if (heldId.IsEmpty()) return;
  // Looks up the slot of the held item and requests that same slot again, which serves here to put
  // the item away. If the held item is in none of the slots, nothing is requested.
  for (const auto& [slotIndex, item] : Agent().Equipment.GetEquippedItems())
    if (item.Id() == heldId) BehaviorStateUtils::EquipWeaponSlot(Agent(), Agent().Equipment.GetSlotType(slotIndex));
}

NodeState TakeWeaponFromSlotNode::OnUpdate() {
  const core::UniqueId& heldId = Agent().CharacterInfo.ActiveEquipmentId;
  if (Data().SlotType == EquipmentSlotType::None) return SuccessIf(heldId.IsEmpty());
  // For a weapon it is enough that the slot contains it, so the node succeeds while the change may
  // still be going on. Other items have to be in the bot's hands first.
  return SuccessIf(!_takeItemId.IsEmpty() && (heldId == _takeItemId || _isWeaponInSlot));
}

void TakeUsableItemFromSlot::Describe(engine::TypeBuilder<TakeUsableItemFromSlot>& t) {
  DescribeNode(t);
}

void TakeUsableItemFromSlot::OnStart() {
  const items::Item* item = Agent().Equipment.GetItemFromSlot(Data().SlotType);
  _takeItemId = item ? item->Id() : core::UniqueId();
}

// Success means that the item was in the slot at the start and has been requested if necessary,
// not that the bot already holds it.
NodeState TakeUsableItemFromSlot::OnUpdate() {
  if (_takeItemId.IsEmpty()) return NodeState::Failure;
  if (Agent().CharacterInfo.ActiveEquipmentId != _takeItemId)
    BehaviorStateUtils::EquipWeaponSlot(Agent(), Data().SlotType);
  return NodeState::Success;
}

// --- HasItemInEquipmentNode

void Describe(engine::TypeBuilder<HasItemInEquipmentNodeData::EquipmentCheckType>& t) {
  using Type = HasItemInEquipmentNodeData::EquipmentCheckType;
  t.Value("Contains", Type::Contains).Value("Equipped", Type::Equipped).Value("Armed", Type::Armed);
}

void HasItemInEquipmentNodeData::Describe(engine::TypeBuilder<HasItemInEquipmentNodeData>& t) {
  t.Field("Filter", &HasItemInEquipmentNodeData::Filter);
  t.Field("SlotsType", &HasItemInEquipmentNodeData::SlotsType);
  t.Field("CheckType", &HasItemInEquipmentNodeData::CheckType);
}

void HasItemInEquipmentNode::Describe(engine::TypeBuilder<HasItemInEquipmentNode>& t) {
  DescribeNode(t);
}

NodeState HasItemInEquipmentNode::OnUpdate() {
  const items::Item* item = FindItem();
  const bool isArmed = item && item->Id() == Agent().Controller.ActiveEquipmentId;
  // If two items match and the bot holds the second, Armed still fails, because FindItem returns
  // the first.
  return SuccessIf(item && (isArmed || Data().CheckType != ReadonlyData::EquipmentCheckType::Armed));
}

const items::Item* HasItemInEquipmentNode::FindItem() const {
  const auto& slots = Data().SlotsType;
  for (const auto& [slotIndex, item] : Agent().Equipment.GetEquippedItems()) {
    // An empty list differs from an unset one: no slot is in it, so every item is skipped and the
    // search finds nothing.
    if (slots && std::ranges::find(*slots, Agent().Equipment.GetSlotType(slotIndex)) == slots->end()) continue;
    const bool isDeep = Data().CheckType == ReadonlyData::EquipmentCheckType::Contains;
    // Only Contains looks inside the item; the other two types test just the item in the slot.
    const items::Item* found = items::ItemUtils::GetCompatibleItemFromItem(&item, Data().Filter.get(), isDeep);
    if (found) return found;
  }
  return nullptr;
}

}  // namespace ai
