/*
 * Describes repair kits, condition restore kits, tools, grinder disks and shoot-off settings to
 * the type builder, and answers which body part statuses a repair kit covers. Registration has two
 * levels: a data record lists its own fields, and the component gives its type id, its base and
 * its _data member, through which its accessors read. The status queries only read the kit's
 * option list and change nothing. They treat BodyPartStatus as a set of flags in which Normal
 * stands for no flag.
 */
#include "items/components/RepairComponents.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace items {

// Compares the whole value, not single flags: a kit with one option for A and another for B has no
// option for A and B together, though IncludesOption accepts that pair. With duplicate statuses
// the first option wins. The pointer leads into the kit's own list, so it must not outlive that
// list.
const RepairKitOption* RepairKitComponent::TryGetRepairOption(BodyPartStatus optionStatus) const {
  // RepairOptions() returns a reference, so this iterator and the end() below belong to the same
  // vector; returning a copy would break the comparison.
  const auto option = std::ranges::find(RepairOptions(), optionStatus, &RepairKitOption::RepairStatus);
  return option == RepairOptions().end() ? nullptr : &*option;
}

BodyPartStatus RepairKitComponent::GetAllOptionsMask() const {
  // Normal is the neutral start for the OR below, so a kit without options gives Normal.
  BodyPartStatus mask = BodyPartStatus::Normal;
  for (const RepairKitOption& option : RepairOptions()) mask = mask | option.RepairStatus;
  return mask;
}

// One shared flag is enough. If the options cover flags 1 and 4, the mask is 5: asking for 4 or
// for 6 gives true, asking for 2 gives false.
bool RepairKitComponent::IncludesOption(BodyPartStatus includeStatus) const {
  return (GetAllOptionsMask() & includeStatus) != BodyPartStatus::Normal;
}

// Binds a text name to each enumerator. A new action needs a line here as well as in the enum.
void Describe(engine::TypeBuilder<InteractiveActionType>& t) {
  using enum InteractiveActionType;
  t.Value("Undefined", Undefined);
  t.Value("InspectContainer", InspectContainer);
  t.Value("OpenContainer", OpenContainer);
  t.Value("PickupItem", PickupItem);
  t.Value("PlaceItem", PlaceItem);
  t.Value("LootVictim", LootVictim);
  t.Value("DissectVictim", DissectVictim);
  t.Value("UseDoor", UseDoor);
  t.Value("UseLadder", UseLadder);
  t.Value("SwapFirstItem", SwapFirstItem);
  t.Value("SwapSecondItem", SwapSecondItem);
  t.Value("StartProcess", StartProcess);
  t.Value("DissectItem", DissectItem);
}

void ConditionRestoreKitComponentData::Describe(engine::TypeBuilder<ConditionRestoreKitComponentData>& t) {
  t.Field("RestorePower", &ConditionRestoreKitComponentData::RestorePower);
  t.Field("RestoreDuration", &ConditionRestoreKitComponentData::RestoreDuration);
  t.Field("ItemsFilter", &ConditionRestoreKitComponentData::ItemsFilter);
}

// The type id is a literal, so renaming the class leaves the registered name as it is.
void ConditionRestoreKitComponent::Describe(engine::TypeBuilder<ConditionRestoreKitComponent>& t) {
  t.TypeId("ConditionRestoreKitComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ConditionRestoreKitComponent::_data);
}

void RepairKitComponentData::Describe(engine::TypeBuilder<RepairKitComponentData>& t) {
  t.Field("RepairOptions", &RepairKitComponentData::RepairOptions);
}

void RepairKitComponent::Describe(engine::TypeBuilder<RepairKitComponent>& t) {
  t.TypeId("RepairKitComponent").Base<AbstractItemComponent>();
  t.Field("_data", &RepairKitComponent::_data);
}

// Describes the nested record that forms the elements of ActionsByItem, so each entry has its own
// filter, action list and flag.
void ToolItemComponentData::ActionSettingsData::Describe(engine::TypeBuilder<ActionSettingsData>& t) {
  t.Field("CompatibleItemsFilter", &ActionSettingsData::CompatibleItemsFilter);
  t.Field("InteractionActions", &ActionSettingsData::InteractionActions);
  t.Field("RequireDefaultActions", &ActionSettingsData::RequireDefaultActions);
}

void ToolItemComponentData::Describe(engine::TypeBuilder<ToolItemComponentData>& t) {
  t.Field("ActionsByItem", &ToolItemComponentData::ActionsByItem);
}

void ToolItemComponent::Describe(engine::TypeBuilder<ToolItemComponent>& t) {
  t.TypeId("ToolItemComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ToolItemComponent::_data);
}

void AngleGrinderDiskComponentData::Describe(engine::TypeBuilder<AngleGrinderDiskComponentData>& t) {
  t.Field("DissectSpeedMultiplier", &AngleGrinderDiskComponentData::DissectSpeedMultiplier);
}

void AngleGrinderDiskComponent::Describe(engine::TypeBuilder<AngleGrinderDiskComponent>& t) {
  t.TypeId("AngleGrinderDiskComponent").Base<AbstractItemComponent>();
  t.Field("_data", &AngleGrinderDiskComponent::_data);
}

// A plain record without a type id or base: it is registered as a value inside
// ShootOffComponentData, not as a component.
void ImpulseSettingsData::Describe(engine::TypeBuilder<ImpulseSettingsData>& t) {
  t.Field("LinearVelocity", &ImpulseSettingsData::LinearVelocity);
  t.Field("AngularVelocity", &ImpulseSettingsData::AngularVelocity);
  t.Field("GravityFactor", &ImpulseSettingsData::GravityFactor);
  t.Field("IsGlobal", &ImpulseSettingsData::IsGlobal);
}

void ShootOffComponentData::Describe(engine::TypeBuilder<ShootOffComponentData>& t) {
  t.Field("SpawnImpulse", &ShootOffComponentData::SpawnImpulse);
  t.Field("ProjectileImpulseMultiplier", &ShootOffComponentData::ProjectileImpulseMultiplier);
}

void ShootOffComponent::Describe(engine::TypeBuilder<ShootOffComponent>& t) {
  t.TypeId("ShootOffComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ShootOffComponent::_data);
}

}  // namespace items
