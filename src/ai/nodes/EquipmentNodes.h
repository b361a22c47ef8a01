#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"

// Nodes that put something in a bot's hands. That takes a while, for which they don't wait.
namespace ai {

struct TakeFromSlotNodeData {
  ENGINE_RECORD(TakeFromSlotNodeData)
  items::EquipmentSlotType SlotType = items::EquipmentSlotType::None;
};

// Without a slot it puts away what it holds, and fails until its hands are empty.
class TakeWeaponFromSlotNode final : public AgentNode<TakeWeaponFromSlotNode, TakeFromSlotNodeData> {
 public:
  ENGINE_TYPE(TakeWeaponFromSlotNode)

 protected:
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  void PutAway();

  bool _isWeaponInSlot = false;
  core::UniqueId _takeItemId;  // empty: none
};

class TakeUsableItemFromSlot final : public AgentNode<TakeUsableItemFromSlot, TakeFromSlotNodeData> {
 public:
  ENGINE_TYPE(TakeUsableItemFromSlot)

 protected:
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  core::UniqueId _takeItemId;  // empty: none
};

}  // namespace ai
