#pragma once

#include <cstdint>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/data/RepairSettingsData.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/IItemsFilter.h"

// Repair kits and tools, which are described by their templates.
namespace items {

struct ConditionRestoreKitComponentData {
  ENGINE_RECORD(ConditionRestoreKitComponentData)
  float RestorePower = 0;
  float RestoreDuration = 0;
  ItemsFilterPtr ItemsFilter;  // the items that the kit can restore
};

// Restores the condition of items.
class ConditionRestoreKitComponent final
    : public DataComponent<ConditionRestoreKitComponent, ConditionRestoreKitComponentData> {
 public:
  ENGINE_TYPE(ConditionRestoreKitComponent)
  using DataComponent::DataComponent;

  float RestorePower() const { return _data->RestorePower; }
  float RestoreDuration() const { return _data->RestoreDuration; }
  const ItemsFilterPtr& ItemsFilter() const { return _data->ItemsFilter; }
};

struct RepairKitComponentData {
  ENGINE_RECORD(RepairKitComponentData)
  std::vector<RepairKitOption> RepairOptions;
};

// Repairs body parts. Each option of the kit repairs certain statuses.
class RepairKitComponent final : public DataComponent<RepairKitComponent, RepairKitComponentData> {
 public:
  ENGINE_TYPE(RepairKitComponent)
  using DataComponent::DataComponent;

  const std::vector<RepairKitOption>& RepairOptions() const { return _data->RepairOptions; }
  // The option for exactly these statuses; null when there is none.
  const RepairKitOption* TryGetRepairOption(BodyPartStatus optionStatus) const;
  BodyPartStatus GetAllOptionsMask() const;
  // Whether any option repairs at least one of these statuses.
  bool IncludesOption(BodyPartStatus includeStatus) const;
  bool ExcludesOptions(BodyPartStatus excludeStatus) const { return !IncludesOption(excludeStatus); }
};

// The actions that a player can do with an object in the world.
enum class InteractiveActionType : int32_t {
  Undefined = 0,
  InspectContainer = 1,
  OpenContainer = 2,
  PickupItem = 3,
  PlaceItem = 4,
  LootVictim = 5,
  DissectVictim = 6,
  UseDoor = 7,
  UseLadder = 8,
  SwapFirstItem = 9,
  SwapSecondItem = 10,
  StartProcess = 11,
  DissectItem = 12
};
void Describe(engine::TypeBuilder<InteractiveActionType>& t);

struct ToolItemComponentData {
  ENGINE_RECORD(ToolItemComponentData)

  struct ActionSettingsData {
    ENGINE_RECORD(ActionSettingsData)
    ItemsFilterPtr CompatibleItemsFilter;
    std::vector<InteractiveActionType> InteractionActions;
    bool RequireDefaultActions = false;
  };

  std::vector<ActionSettingsData> ActionsByItem;
};

// Offers actions on other objects while the tool is in the character's hand.
class ToolItemComponent final : public DataComponent<ToolItemComponent, ToolItemComponentData> {
 public:
  ENGINE_TYPE(ToolItemComponent)
  using DataComponent::DataComponent;

  const std::vector<ToolItemComponentData::ActionSettingsData>& ActionsByItem() const { return _data->ActionsByItem; }
};

struct AngleGrinderDiskComponentData {
  ENGINE_RECORD(AngleGrinderDiskComponentData)
  float DissectSpeedMultiplier = 0;
};

class AngleGrinderDiskComponent final : public DataComponent<AngleGrinderDiskComponent, AngleGrinderDiskComponentData> {
 public:
  ENGINE_TYPE(AngleGrinderDiskComponent)
  using DataComponent::DataComponent;

  float DissectSpeedMultiplier() const { return _data->DissectSpeedMultiplier; }
};

// The impulse with which an item is thrown off a character.
struct ImpulseSettingsData {
  ENGINE_RECORD(ImpulseSettingsData)
  core::Vector3Data LinearVelocity;
  core::Vector3Data AngularVelocity;
  float GravityFactor = 0;
  bool IsGlobal = false;  // in the axes of the world, not of the character
};

struct ShootOffComponentData {
  ENGINE_RECORD(ShootOffComponentData)
  ImpulseSettingsData SpawnImpulse;
  float ProjectileImpulseMultiplier = 0;
};

// For armor that a hit knocks off, and weapons that dead characters drop.
class ShootOffComponent final : public DataComponent<ShootOffComponent, ShootOffComponentData> {
 public:
  ENGINE_TYPE(ShootOffComponent)
  using DataComponent::DataComponent;

  const ImpulseSettingsData& SpawnImpulse() const { return _data->SpawnImpulse; }
  float ProjectileImpulseMultiplier() const { return _data->ProjectileImpulseMultiplier; }
};

}  // namespace items
