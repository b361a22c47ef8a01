#pragma once

#include <cstdint>

#include "items/model/AbstractItemComponent.h"

// What can be done with an item.
namespace items {

struct UsableItemComponentData {
  ENGINE_RECORD(UsableItemComponentData)
  bool HideWhenInactive = false;
  // Named ids.
  int32_t ActiveAttachPoint = 0;
  int32_t InactiveAttachPoint = 0;
  int32_t HandleAnimationType = 0;
  int32_t TacticalHandleAnimationType = 0;
  int32_t TakeRightAnimationType = 0;
  int32_t TakeLeftAnimationType = 0;
  int32_t RemoveRightAnimationType = 0;
  int32_t RemoveLeftAnimationType = 0;
};

// Can be taken in the hand.
class UsableItemComponent final : public DataComponent<UsableItemComponent, UsableItemComponentData> {
 public:
  ENGINE_TYPE(UsableItemComponent)
  using DataComponent::DataComponent;

  const UsableItemComponentData& Handling() const { return *_data; }
  bool ShowWhenInactive() const { return !_data->HideWhenInactive; }
};

struct InspectTimeOverrideData {
  ENGINE_RECORD(InspectTimeOverrideData)
  float CellInspectTime = 1;  // seconds
};

// How long searching the container takes, for each cell.
class InspectTimeOverride final : public DataComponent<InspectTimeOverride, InspectTimeOverrideData> {
 public:
  ENGINE_TYPE(InspectTimeOverride)
  using DataComponent::DataComponent;

  float CellInspectTime() const { return _data->CellInspectTime; }
};

struct SupportWeaponReloadComponentData {
  ENGINE_RECORD(SupportWeaponReloadComponentData)
  float ReloadSpeedModifier = 1;
};

// A container that characters reload from while they wear it, which may take them longer.
class SupportWeaponReloadComponent final
    : public DataComponent<SupportWeaponReloadComponent, SupportWeaponReloadComponentData> {
 public:
  ENGINE_TYPE(SupportWeaponReloadComponent)
  using DataComponent::DataComponent;

  float ReloadSpeedModifier() const { return _data->ReloadSpeedModifier; }
};

// --- Marks

// A grenade and the like.
class ThrowableComponent final : public MarkerComponent<ThrowableComponent> {
 public:
  ENGINE_TYPE(ThrowableComponent)
};

// The power generator burns it.
class FuelComponent final : public MarkerComponent<FuelComponent> {
 public:
  ENGINE_TYPE(FuelComponent)
};

// Shown to the player, but not really owned.
class PhantomItemComponent final : public MarkerComponent<PhantomItemComponent> {
 public:
  ENGINE_TYPE(PhantomItemComponent)
};

// Stays when the account is partly wiped.
class NotWipeableComponent final : public MarkerComponent<NotWipeableComponent> {
 public:
  ENGINE_TYPE(NotWipeableComponent)
};

// Can be picked up where it lies.
class IsPickableComponent final : public MarkerComponent<IsPickableComponent> {
 public:
  ENGINE_TYPE(IsPickableComponent)
};

}  // namespace items
