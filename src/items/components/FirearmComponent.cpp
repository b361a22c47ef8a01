/*
 * Gives a firearm its derived values and its module slots, and registers the firearm types with
 * the type system. The numbers come straight from the shared design data, while modules live in a
 * container that InitializeContainer builds from the ModificationSlots list. GetFilterForSlot
 * reads that same list, so the filters it returns belong to the slots the container was made from.
 * GetItemInSlot looks for the item itself, starting at the component's owner.
 */
#include "items/components/FirearmComponent.h"

#include <algorithm>

#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"

namespace items {

// One shot takes ShotDuration plus ChargeDuration seconds, so 0.25 and 1.25 give 60 / 1.5 = 40. An
// exact half goes to the even neighbour: a total of 24 seconds gives 2.5, which becomes 2. The
// early return keeps two zero durations from dividing by zero.
int32_t FirearmComponent::FireRate() const {
  if (_data->ShotDuration <= 0 && _data->ChargeDuration <= 0) return 1;
  return engine::TruncToInt32(engine::RoundHalfEven(60.0f / (_data->ShotDuration + _data->ChargeDuration)));
}

Item* FirearmComponent::GetItemInSlot(WeaponSlotType slotType) const {
  return ItemUtils::FindItemInSlotContainerBySlotType(Owner(), static_cast<int32_t>(slotType), true);
}

// Looks only at the firearm's own slots, not at those of installed modules. A slot without a
// filter also gives null, so null alone doesn't prove that the slot is missing.
ItemsFilterPtr FirearmComponent::GetFilterForSlot(WeaponSlotType slotType) const {
  const auto slot = std::ranges::find(ModificationSlots(), slotType, &WeaponModuleSlot::Type);
  return slot == ModificationSlots().end() ? nullptr : slot->ItemsFilter;
}

// The caller owns the new container.
std::unique_ptr<IItemsContainer> FirearmComponent::InitializeContainer(Item& owner) {
  return WeaponModuleSlot::CreateContainer(owner, ModificationSlots());
}

// The values are single bits, so a weapon with Single and Auto has FireModes 5. Max is the next
// free bit, 8, and not a mask of the other modes, which together make 7.
void Describe(engine::TypeBuilder<WeaponFireMode>& t) {
  using enum WeaponFireMode;
  t.Value("None", None);
  t.Value("Single", Single);
  t.Value("Burst", Burst);
  t.Value("Auto", Auto);
  t.Value("Max", Max);
}

void Describe(engine::TypeBuilder<ChargeType>& t) {
  using enum ChargeType;
  t.Value("Automatic", Automatic);
  t.Value("Manual", Manual);
}

void Describe(engine::TypeBuilder<ReloadType>& t) {
  using enum ReloadType;
  t.Value("WithMagazine", WithMagazine);
  t.Value("WithCartridge", WithCartridge);
  t.Value("WithCartridgePacks", WithCartridgePacks);
}

// The base brings in the handling fields that the struct inherits. A field added to the struct
// stays unknown to the type system until it gets a line here.
void FirearmComponentData::Describe(engine::TypeBuilder<FirearmComponentData>& t) {
  t.Base<WeaponHandlingData>();
  t.Field("Type", &FirearmComponentData::Type);
  t.Field("ChargeType", &FirearmComponentData::ChargeType);
  t.Field("ShotDuration", &FirearmComponentData::ShotDuration);
  t.Field("ChargeDuration", &FirearmComponentData::ChargeDuration);
  t.Field("FireModes", &FirearmComponentData::FireModes);
  t.Field("DefaultFireMode", &FirearmComponentData::DefaultFireMode);
  t.Field("CartridgesInBurst", &FirearmComponentData::CartridgesInBurst);
  t.Field("CaliberType", &FirearmComponentData::CaliberType);
  t.Field("ShotSoundId", &FirearmComponentData::ShotSoundId);
  t.Field("CartridgeGravity", &FirearmComponentData::CartridgeGravity);
  t.Field("ZeroingDistance", &FirearmComponentData::ZeroingDistance);
  t.Field("ShotSoundMaxDistanceBaseMultiplier", &FirearmComponentData::ShotSoundMaxDistanceBaseMultiplier);
  t.Field("ReloadType", &FirearmComponentData::ReloadType);
  t.Field("ReloadDurationMultiplier", &FirearmComponentData::ReloadDurationMultiplier);
  t.Field("SupportAdsMode", &FirearmComponentData::SupportAdsMode);
  t.Field("AdsAnimationMultiplier", &FirearmComponentData::AdsAnimationMultiplier);
  t.Field("ProjectilesSpreadRadius", &FirearmComponentData::ProjectilesSpreadRadius);
  t.Field("ProjectilesSpreadDistance", &FirearmComponentData::ProjectilesSpreadDistance);
  t.Field("ProjectilesTrailStartDistance", &FirearmComponentData::ProjectilesTrailStartDistance);
  t.Field("ProjectilesTrailZeroingClipping", &FirearmComponentData::ProjectilesTrailZeroingClipping);
  t.Field("DecreaseDamageStartDistanceMultiplier", &FirearmComponentData::DecreaseDamageStartDistanceMultiplier);
  t.Field("DecreaseDamageEndDistanceMultiplier", &FirearmComponentData::DecreaseDamageEndDistanceMultiplier);
  t.Field("ConeOfFireSettings", &FirearmComponentData::ConeOfFireSettings);
  t.Field("AutoShootSettingsId", &FirearmComponentData::AutoShootSettingsId);
  t.Field("RecoilSettings", &FirearmComponentData::RecoilSettings);
  t.Field("ModificationSlots", &FirearmComponentData::ModificationSlots);
}

// The interfaces repeat the class's own base list, so a change to one has to be made in the other.
void FirearmComponent::Describe(engine::TypeBuilder<FirearmComponent>& t) {
  t.TypeId("FirearmComponent").Base<AbstractItemComponent>().Implements<IWeaponComponent, IContainerProvider>();
  t.Field("_data", &FirearmComponent::_data);
}

}  // namespace items
