#pragma once

#include <optional>
#include <vector>

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "items/model/IItemsFilter.h"

// Nodes for the equipment of a bot. Changing the item in the bot's hands takes some time; the nodes don't wait for it
// unless their comments say so.
namespace ai {

// All parameters are optional, and 0 by default.
struct TakePreferredWeaponNodeData {
  ENGINE_RECORD(TakePreferredWeaponNodeData)
  // The allowed distance of the nearest enemy beyond the range of the bot's weapon, in metres.
  core::BlackboardPropertyParam<core::FloatProperty> MinDistanceToleranceParam;
  core::BlackboardPropertyParam<core::FloatProperty> MaxDistanceToleranceParam;
  core::BlackboardPropertyParam<core::FloatProperty> CooldownDurationParam;  // seconds between changes
  // When an enemy is too near for the weapon, and the weapon still has ammunition: the weapon is only changed within
  // this time after its last shot (0: always), and only for one whose magazine is at least that full (0 to 1).
  core::BlackboardPropertyParam<core::FloatProperty> CanSwitchSinceShotDurationParam;
  core::BlackboardPropertyParam<core::FloatProperty> MagazineOccupancyPercentageParam;
};

// Changes to a firearm that suits the distance to the nearest enemy, or to one with ammunition, and waits until the bot
// holds it. Fails when no change is necessary.
class TakePreferredWeaponNode final : public AgentNode<TakePreferredWeaponNode, TakePreferredWeaponNodeData> {
 public:
  ENGINE_TYPE(TakePreferredWeaponNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::NodeState WaitForWeapon();
  core::NodeState SwitchToDefaultWeapon() { return SwitchTo(FindFirearm(kAnyDistance)); }
  core::NodeState SwitchAtCloseRange(float distance);
  core::NodeState SwitchAtLongRange(float distance);
  core::NodeState SwitchTo(const core::UniqueId& weaponId);
  core::UniqueId FindFirearm(float distance) const;  // empty: none

  static constexpr float kAnyDistance = -1;

  const core::FloatProperty* _minDistanceTolerance = nullptr;
  const core::FloatProperty* _maxDistanceTolerance = nullptr;
  const core::FloatProperty* _cooldownDuration = nullptr;
  const core::FloatProperty* _canSwitchSinceShotDuration = nullptr;
  const core::FloatProperty* _magazineOccupancyPercentage = nullptr;
  core::UniqueId _preferredWeaponId;  // the weapon that the bot is changing to; empty: none
  float _lastChangeWeaponTime = 0;
};

struct TakeFromSlotNodeData {
  ENGINE_RECORD(TakeFromSlotNodeData)
  items::EquipmentSlotType SlotType = items::EquipmentSlotType::None;
};

// Without a slot, puts away the current weapon, and fails until the bot's hands are empty.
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

struct HasItemInEquipmentNodeData {
  ENGINE_RECORD(HasItemInEquipmentNodeData)

  enum class EquipmentCheckType : int32_t {
    Contains = 0,  // anywhere in the slot or its content
    Equipped = 1,  // directly in the slot
    Armed = 2      // directly in the slot, and in the bot's hands
  };
  friend void Describe(engine::TypeBuilder<EquipmentCheckType>& t);

  items::ItemsFilterPtr Filter;                                                   // null: any item
  std::optional<std::vector<items::EquipmentSlotType>> SlotsType{std::in_place};  // null: all slots
  EquipmentCheckType CheckType = EquipmentCheckType::Contains;
};

// Only checks the first item that matches the filter.
class HasItemInEquipmentNode final : public AgentNode<HasItemInEquipmentNode, HasItemInEquipmentNodeData> {
 public:
  ENGINE_TYPE(HasItemInEquipmentNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  const items::Item* FindItem() const;
};

}  // namespace ai
