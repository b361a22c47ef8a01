#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Flags.h"
#include "items/components/WeaponComponents.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/weapons/WeaponSettings.h"

namespace items {

// The ways of shooting that a weapon has. Flags.
enum class WeaponFireMode : int32_t { None = 0, Single = 1, Burst = 2, Auto = 4, Max = 8 };
void Describe(engine::TypeBuilder<WeaponFireMode>& t);
ENGINE_FLAGS(WeaponFireMode);

// Whether the shooter has to cock the weapon after each shot.
enum class ChargeType : int32_t { Automatic = 0, Manual = 1 };
void Describe(engine::TypeBuilder<ChargeType>& t);

enum class ReloadType : int32_t { WithMagazine = 0, WithCartridge = 1, WithCartridgePacks = 2 };
void Describe(engine::TypeBuilder<ReloadType>& t);

// Durations are in seconds. Multipliers apply to values of the ammunition or the animations.
struct FirearmComponentData : WeaponHandlingData {
  ENGINE_RECORD(FirearmComponentData)
  int32_t Type = 0;
  items::ChargeType ChargeType = items::ChargeType::Automatic;
  float ShotDuration = 0;
  float ChargeDuration = 0;
  WeaponFireMode FireModes = WeaponFireMode::None;
  WeaponFireMode DefaultFireMode = WeaponFireMode::None;
  int32_t CartridgesInBurst = 0;
  int32_t CaliberType = 0;
  int32_t ShotSoundId = 0;
  float CartridgeGravity = 9.81f;
  float ZeroingDistance = 30;
  float ShotSoundMaxDistanceBaseMultiplier = 1;
  items::ReloadType ReloadType = items::ReloadType::WithMagazine;
  float ReloadDurationMultiplier = 1;
  bool SupportAdsMode = false;  // aiming down the sights
  float AdsAnimationMultiplier = 1;
  float ProjectilesSpreadRadius = 0;  // the spread of pellets at the distance below
  float ProjectilesSpreadDistance = 0;
  float ProjectilesTrailStartDistance = 1;  // from the muzzle
  bool ProjectilesTrailZeroingClipping = false;
  float DecreaseDamageStartDistanceMultiplier = 1;
  float DecreaseDamageEndDistanceMultiplier = 1;
  ConeOfFireSettingsData ConeOfFireSettings;
  int32_t AutoShootSettingsId = 0;
  RecoilSettingsData RecoilSettings;
  std::vector<WeaponModuleSlot> ModificationSlots;
};

// A firearm, and the container of its modules. Doesn't apply the modules' changes: the rules for shooting do.
class FirearmComponent final : public DataComponent<FirearmComponent, FirearmComponentData>,
                               public IWeaponComponent,
                               public IContainerProvider {
 public:
  ENGINE_TYPE(FirearmComponent)
  using DataComponent::DataComponent;

  static constexpr float kDefaultMagnification = 1;

  const FirearmComponentData& Firearm() const { return *_data; }
  int32_t WeaponType() const { return _data->Type; }
  int32_t CaliberType() const { return _data->CaliberType; }
  items::ReloadType ReloadType() const { return _data->ReloadType; }
  const std::vector<WeaponModuleSlot>& ModificationSlots() const { return _data->ModificationSlots; }
  // Shots per minute; 1 when the data has no fire rate.
  int32_t FireRate() const;

  // Searches the modules only when the firearm itself has no such slot. Null when the slot is empty or missing.
  Item* GetItemInSlot(WeaponSlotType slotType) const;
  // The filter of the firearm's own first slot of that type; null without such a slot.
  ItemsFilterPtr GetFilterForSlot(WeaponSlotType slotType) const;

  const WeaponHandlingData& Handling() const override { return *_data; }
  bool CanBeReloaded() const override { return true; }
  bool ShowsContent() const override { return true; }
  std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) override;
};

}  // namespace items
