#pragma once

#include <optional>
#include <vector>

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "items/filters/IItemsFilter.h"

// Nodes about what a bot has and holds. To put something in its hands takes a while, for which they don't wait unless
// they say so.
namespace ai {

// All may be left out, and are 0 then.
struct TakePreferredWeaponNodeData {
  ENGINE_RECORD(TakePreferredWeaponNodeData)
  // How far beyond the range of its weapon the nearest enemy may be, in metres.
  core::BlackboardPropertyParam<core::FloatProperty> MinDistanceToleranceParam;
  core::BlackboardPropertyParam<core::FloatProperty> MaxDistanceToleranceParam;
  core::BlackboardPropertyParam<core::FloatProperty> CooldownDurationParam;  // seconds between changes
  // For somebody too near a weapon with ammunition is only changed so soon after its last shot (0: at any time), and
  // only for one that is at least that full (0 to 1).
  core::BlackboardPropertyParam<core::FloatProperty> CanSwitchSinceShotDurationParam;
  core::BlackboardPropertyParam<core::FloatProperty> MagazineOccupancyPercentageParam;
};

// Changes to the firearm that suits the distance to the nearest enemy, or to one with ammunition, and waits until the
// bot holds it. Fails when there is nothing to change.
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
  core::UniqueId _preferredWeaponId;  // that is on its way to its hands; empty: none
  float _lastChangeWeaponTime = 0;
};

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

struct HasItemInEquipmentNodeData {
  ENGINE_RECORD(HasItemInEquipmentNodeData)

  enum class EquipmentCheckType : int32_t {
    Contains = 0,  // anywhere in the slot
    Equipped = 1,  // in the slot itself
    Armed = 2      // and in its hands
  };
  friend void Describe(engine::TypeBuilder<EquipmentCheckType>& t);

  items::ItemsFilterPtr Filter;                                                   // null: any item
  std::optional<std::vector<items::EquipmentSlotType>> SlotsType{std::in_place};  // null: all slots
  EquipmentCheckType CheckType = EquipmentCheckType::Contains;
};

// Only the first item that fits is looked at.
class HasItemInEquipmentNode final : public AgentNode<HasItemInEquipmentNode, HasItemInEquipmentNodeData> {
 public:
  ENGINE_TYPE(HasItemInEquipmentNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  const items::Item* FindItem() const;
};

}  // namespace ai
