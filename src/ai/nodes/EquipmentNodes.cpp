#include "ai/nodes/EquipmentNodes.h"

#include "ai/actions/BehaviorStateUtils.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"

namespace ai {

using core::NodeState;
using items::EquipmentSlotType;

void TakeFromSlotNodeData::Describe(engine::TypeBuilder<TakeFromSlotNodeData>& t) {
  t.Field("SlotType", &TakeFromSlotNodeData::SlotType);
}

// --- TakeWeaponFromSlotNode

void TakeWeaponFromSlotNode::Describe(engine::TypeBuilder<TakeWeaponFromSlotNode>& t) {
  DescribeNode(t);
}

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
  for (const auto& [slotIndex, item] : Agent().Equipment.GetEquippedItems())
    if (item.Id() == heldId) BehaviorStateUtils::EquipWeaponSlot(Agent(), Agent().Equipment.GetSlotType(slotIndex));
}

NodeState TakeWeaponFromSlotNode::OnUpdate() {
  const core::UniqueId& heldId = Agent().CharacterInfo.ActiveEquipmentId;
  if (Data().SlotType == EquipmentSlotType::None) return heldId.IsEmpty() ? NodeState::Success : NodeState::Failure;
  return !_takeItemId.IsEmpty() && (heldId == _takeItemId || _isWeaponInSlot) ? NodeState::Success : NodeState::Failure;
}

// --- TakeUsableItemFromSlot

void TakeUsableItemFromSlot::Describe(engine::TypeBuilder<TakeUsableItemFromSlot>& t) {
  DescribeNode(t);
}

void TakeUsableItemFromSlot::OnStart() {
  const items::Item* item = Agent().Equipment.GetItemFromSlot(Data().SlotType);
  _takeItemId = item ? item->Id() : core::UniqueId();
}

NodeState TakeUsableItemFromSlot::OnUpdate() {
  if (_takeItemId.IsEmpty()) return NodeState::Failure;
  if (Agent().CharacterInfo.ActiveEquipmentId != _takeItemId)
    BehaviorStateUtils::EquipWeaponSlot(Agent(), Data().SlotType);
  return NodeState::Success;
}

}  // namespace ai
