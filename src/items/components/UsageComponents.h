#pragma once

#include <cstdint>

#include "items/model/AbstractItemComponent.h"

// Components for the ways in which an item can be used.
namespace items {

struct UsableItemComponentData {
  ENGINE_RECORD(UsableItemComponentData)
  bool HideWhenInactive = false;
  // Ids of names.
  int32_t ActiveAttachPoint = 0;
  int32_t InactiveAttachPoint = 0;
  int32_t HandleAnimationType = 0;
  int32_t TacticalHandleAnimationType = 0;
  int32_t TakeRightAnimationType = 0;
  int32_t TakeLeftAnimationType = 0;
  int32_t RemoveRightAnimationType = 0;
  int32_t RemoveLeftAnimationType = 0;
};

// Marks items that a character can take in the hand.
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

// The time for searching each cell of the container.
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

// Characters can reload from this container while they wear it. Its template can change the duration.
class SupportWeaponReloadComponent final
    : public DataComponent<SupportWeaponReloadComponent, SupportWeaponReloadComponentData> {
 public:
  ENGINE_TYPE(SupportWeaponReloadComponent)
  using DataComponent::DataComponent;

  float ReloadSpeedModifier() const { return _data->ReloadSpeedModifier; }
};

// --- Markers

// Marks grenades and other items that can be thrown.
class ThrowableComponent final : public MarkerComponent<ThrowableComponent> {
 public:
  ENGINE_TYPE(ThrowableComponent)
};

// Marks fuel for the power generator.
class FuelComponent final : public MarkerComponent<FuelComponent> {
 public:
  ENGINE_TYPE(FuelComponent)
};

// Marks items that the player sees but doesn't own.
class PhantomItemComponent final : public MarkerComponent<PhantomItemComponent> {
 public:
  ENGINE_TYPE(PhantomItemComponent)
};

// Marks items that stay when the account is partly wiped.
class NotWipeableComponent final : public MarkerComponent<NotWipeableComponent> {
 public:
  ENGINE_TYPE(NotWipeableComponent)
};

// Marks items that can be picked up in the world.
class IsPickableComponent final : public MarkerComponent<IsPickableComponent> {
 public:
  ENGINE_TYPE(IsPickableComponent)
};

}  // namespace items
