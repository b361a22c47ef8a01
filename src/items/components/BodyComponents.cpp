/*
 * Saves and restores what can change on equipment and body parts, and describes the body
 * components to the type system. Saving is sparse: values equal to their default are left out, and
 * loading puts the default back, so the conditions in CreateDto and the fallbacks in ApplyDto have
 * to change together. Design data is held as shared constant data, while health and status belong
 * to the single body part.
 */
#include "items/components/BodyComponents.h"

#include <cmath>
#include <limits>

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

// --- EquipmentComponent

void EquipmentComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  // An empty id writes no entry at all.
  if (!_equipmentId.IsEmpty()) data.TryAdd(kOwnerId, kId, _equipmentId.ToString());
}

void EquipmentComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  // Assigned without a check, so an id from before does not survive loading.
  _equipmentId = data.RetrieveId(kOwnerId, kId);
}

// --- BodyPartComponent

static constexpr std::string_view kBodyPart = "BodyPartComponent";

void BodyPartComponent::OnInitialize() {
  // Uses the same MaxHealthDefault that CreateDto compares with and ApplyDto falls back to. If one
  // of them used another value, health left out of a save would come back changed.
  _bodyPartState = items::BodyPartState::CreateDefault(MaxHealthDefault());
}

// Overrides the multiplier for this component alone. CreateDto does not write the change, so it
// has to be made again after loading.
void BodyPartComponent::SetStatusChanceMultiplier(BodyPartStatus status, float multiplier) {
  // Changes existing entries and adds none: a status that the data does not list is ignored.
  if (!_data->StatusChanceMultipliers.Find(status)) return;
  // The data is constant and other holders may share it, so the change goes into a copy, which
  // then replaces the pointer. References into the previous data may dangle afterwards, if this
  // component was its last owner.
  BodyPartComponentData own = *_data;
  own.StatusChanceMultipliers.Set(status, multiplier);
  _data = std::make_shared<const BodyPartComponentData>(std::move(own));
}

void BodyPartComponent::RestoreStatus() {
  // Cleared first, so that the check below already runs on a part that is no longer dismembered.
  // Health is not assigned here.
  _bodyPartState.IsDismembered = false;
  _bodyPartState.CheckHealthStatus();
}

void BodyPartComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  auto differs = [this](float health) {
    // The tolerance is the smallest positive float, so practically every difference counts. With a
    // default of 100, a health of 99.5 is stored and 100 is not.
    return std::abs(health - MaxHealthDefault()) > std::numeric_limits<float>::denorm_min();
  };
  const items::BodyPartState& state = _bodyPartState;
  // With a default of 100, an otherwise normal part at 40 of 100 writes just BPS_H. ApplyDto then
  // reads 40 and fills in 100 as the maximum.
  if (state.IsDismembered) data.TryAdd(kBodyPart, "BPS_IsD", true);
  if (state.Status != BodyPartStatus::Normal) data.TryAdd(kBodyPart, "BPS_S", state.Status);
  // Both values are compared with the default, not with each other: a part at 80 of 80 writes
  // both, and one at 100 of 120 writes just the maximum.
  if (differs(state.MaxHealth)) data.TryAdd(kBodyPart, "BPS_MxH", state.MaxHealth);
  if (differs(state.Health)) data.TryAdd(kBodyPart, "BPS_H", state.Health);
}

void BodyPartComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  // Old saves hold the whole state as one record.
  if (const auto* state = data.TryGetRecord<items::BodyPartState>(kBodyPart, "bodyPartState")) {
    // The record replaces the complete state, so the separate entries below are not read in that
    // case.
    _bodyPartState = *state;
    return;
  }
  // The default at the time of loading counts: a part saved at 100 of 100 without entries comes
  // back as 120 of 120 if MaxHealthDefault is 120 by then.
  _bodyPartState.Health = data.RetrieveFloat(kBodyPart, "BPS_H", MaxHealthDefault());
  _bodyPartState.MaxHealth = data.RetrieveFloat(kBodyPart, "BPS_MxH", MaxHealthDefault());
  // CreateDto leaves out Normal and false, so missing entries have to read as these. The status is
  // taken as stored, without a new check against the health.
  _bodyPartState.Status = static_cast<BodyPartStatus>(data.RetrieveInt(kBodyPart, "BPS_S"));
  _bodyPartState.IsDismembered = data.RetrieveBool(kBodyPart, "BPS_IsD");
}

void Describe(engine::TypeBuilder<BodyPartType>& t) {
  using enum BodyPartType;
  t.Value("Undefined", Undefined);
  t.Value("Torso", Torso);
  t.Value("Leg", Leg);
  t.Value("Arm", Arm);
  t.Value("Head", Head);
}

void Describe(engine::TypeBuilder<OnDisabledEffect>& t) {
  using enum OnDisabledEffect;
  t.Value("None", None);
  t.Value("DamageSpread", DamageSpread);
  t.Value("InstantDeath", InstantDeath);
  t.Value("DamageSpreadInstant", DamageSpreadInstant);
}

void EquipmentComponentData::Describe(engine::TypeBuilder<EquipmentComponentData>& t) {
  t.Field("SettingsId", &EquipmentComponentData::SettingsId);
  // Part of the design data, unlike the equipment id, which is saved for each item.
  t.Field("DefaultBodyPartTemplateIds", &EquipmentComponentData::DefaultBodyPartTemplateIds);
}

void EquipmentComponent::Describe(engine::TypeBuilder<EquipmentComponent>& t) {
  t.TypeId("EquipmentComponent").Base<AbstractItemComponent>();
  t.Field("_data", &EquipmentComponent::_data);
}

void BodyPartComponentData::Describe(engine::TypeBuilder<BodyPartComponentData>& t) {
  t.Field("BodyPartId", &BodyPartComponentData::BodyPartId);
  t.Field("BodyPartType", &BodyPartComponentData::BodyPartType);
  t.Field("MaxHealth", &BodyPartComponentData::MaxHealth);
  t.Field("DissectSuccessChanceMultiplier", &BodyPartComponentData::DissectSuccessChanceMultiplier);
  t.Field("HealthForLostSignal", &BodyPartComponentData::HealthForLostSignal);
  t.Field("HealthMultiplierForDead", &BodyPartComponentData::HealthMultiplierForDead);
  t.Field("ApplyDamageMultiplier", &BodyPartComponentData::ApplyDamageMultiplier);
  t.Field("LeakageDamageMultiplier", &BodyPartComponentData::LeakageDamageMultiplier);
  t.Field("IsSpreadDamageReceiver", &BodyPartComponentData::IsSpreadDamageReceiver);
  t.Field("IsImmortal", &BodyPartComponentData::IsImmortal);
  t.Field("IgnoreCriticalHists", &BodyPartComponentData::IgnoreCriticalHits);
  t.Field("IsFramePart", &BodyPartComponentData::IsFramePart);
  t.Field("OnDisabledEffect", &BodyPartComponentData::OnDisabledEffect);
  t.Field("DamageSpreadMultiplier", &BodyPartComponentData::DamageSpreadMultiplier);
  t.Field("StatusChanceMultipliers", &BodyPartComponentData::StatusChanceMultipliers);
}

void BodyPartComponent::Describe(engine::TypeBuilder<BodyPartComponent>& t) {
  t.TypeId("BodyPartComponent").Base<AbstractItemComponent>();
  // Covers the design data alone; the part's current health and status go through CreateDto and
  // ApplyDto.
  t.Field("_data", &BodyPartComponent::_data);
}

void ArmorComponentData::Describe(engine::TypeBuilder<ArmorComponentData>& t) {
  t.Field("ArmorClass", &ArmorComponentData::ArmorClass);
  t.Field("DecreaseArmorClassThreshold", &ArmorComponentData::DecreaseArmorClassThreshold);
  t.Field("CoveredBodyParts", &ArmorComponentData::CoveredBodyParts);
  t.Field("RemoveAtDurabilityEnded", &ArmorComponentData::RemoveAtDurabilityEnded);
}

void ArmorComponent::Describe(engine::TypeBuilder<ArmorComponent>& t) {
  t.TypeId("ArmorComponent").Base<AbstractItemComponent>();
  // Armor has no CreateDto here; its description consists of the design data.
  t.Field("_data", &ArmorComponent::_data);
}

void EquipmentSlotModifierComponentData::Describe(engine::TypeBuilder<EquipmentSlotModifierComponentData>& t) {
  t.Field("SlotsLockState", &EquipmentSlotModifierComponentData::SlotsLockState);
}

void EquipmentSlotModifierComponent::Describe(engine::TypeBuilder<EquipmentSlotModifierComponent>& t) {
  t.TypeId("EquipmentSlotModifierComponent").Base<AbstractItemComponent>();
  t.Field("_data", &EquipmentSlotModifierComponent::_data);
}

void BodyPartTunerComponent::Describe(engine::TypeBuilder<BodyPartTunerComponent>& t) {
  // Described by its type id and base alone, with no data record.
  t.TypeId("BodyPartTunerComponent").Base<AbstractItemComponent>();
}

}  // namespace items
