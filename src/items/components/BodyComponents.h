#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/BodyPartState.h"
#include "items/model/EquipmentSlotType.h"

// Characters are items, too: a platform, its body parts, and their armor.
namespace items {

struct EquipmentComponentData {
  ENGINE_RECORD(EquipmentComponentData)
  core::UniqueId SettingsId;  // the id of the equipment's settings
  std::vector<core::UniqueId> DefaultBodyPartTemplateIds;
};

// The platform of a character, which wears an equipment.
class EquipmentComponent final : public DataComponent<EquipmentComponent, EquipmentComponentData> {
 public:
  ENGINE_TYPE(EquipmentComponent)
  using DataComponent::DataComponent;

  static constexpr std::string_view kOwnerId = "EquipmentComponent";
  static constexpr std::string_view kId = "Id";

  const core::UniqueId& EquipmentSettingsId() const { return _data->SettingsId; }
  const std::vector<core::UniqueId>& DefaultBodyPartTemplateIds() const { return _data->DefaultBodyPartTemplateIds; }
  // Empty while the item has no equipment.
  const core::UniqueId& EquipmentId() const { return _equipmentId; }
  void SetEquipmentId(const core::UniqueId& equipmentId) { _equipmentId = equipmentId; }

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 private:
  core::UniqueId _equipmentId;
};

enum class BodyPartType : int32_t { Undefined = 0, Torso = 1, Leg = 2, Arm = 3, Head = 4 };
void Describe(engine::TypeBuilder<BodyPartType>& t);

// The effect on the character when the body part is disabled.
enum class OnDisabledEffect : int32_t { None = 0, DamageSpread = 1, InstantDeath = 2, DamageSpreadInstant = 3 };
void Describe(engine::TypeBuilder<OnDisabledEffect>& t);

struct BodyPartComponentData {
  ENGINE_RECORD(BodyPartComponentData)
  int32_t BodyPartId = 0;
  items::BodyPartType BodyPartType = items::BodyPartType::Undefined;
  float MaxHealth = 0;
  float DissectSuccessChanceMultiplier = 0;
  float HealthForLostSignal = 0;
  float HealthMultiplierForDead = 0;
  float ApplyDamageMultiplier = 0;
  float LeakageDamageMultiplier = 0;
  bool IsSpreadDamageReceiver = false;
  bool IsImmortal = false;
  bool IgnoreCriticalHits = false;
  bool IsFramePart = false;
  items::OnDisabledEffect OnDisabledEffect = items::OnDisabledEffect::None;
  float DamageSpreadMultiplier = 0;
  engine::OrderedMap<BodyPartStatus, float> StatusChanceMultipliers{
      {BodyPartStatus::Jammed, 1.0f}, {BodyPartStatus::Leaking, 1.0f}, {BodyPartStatus::Disabled, 1.0f}};
};

// A body part, with its health.
class BodyPartComponent final : public DataComponent<BodyPartComponent, BodyPartComponentData> {
 public:
  ENGINE_TYPE(BodyPartComponent)
  using DataComponent::DataComponent;

  int32_t BodyPartId() const { return _data->BodyPartId; }
  items::BodyPartType BodyPartType() const { return _data->BodyPartType; }
  float MaxHealthDefault() const { return _data->MaxHealth; }
  float HealthForLostSignal() const { return _data->HealthForLostSignal; }
  float HealthMultiplierForDead() const { return _data->HealthMultiplierForDead; }
  bool IsFramePart() const { return _data->IsFramePart; }
  // Replaces this item's chance for a status. The template has to have a chance for that status.
  void SetStatusChanceMultiplier(BodyPartStatus status, float multiplier);

  const items::BodyPartState& BodyPartState() const { return _bodyPartState; }
  void Set(const items::BodyPartState& state) { _bodyPartState = state; }
  // Restores a body part that was cut off; its status then follows from its health.
  void RestoreStatus();

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 protected:
  void OnInitialize() override;

 private:
  items::BodyPartState _bodyPartState;
};

struct ArmorComponentData {
  ENGINE_RECORD(ArmorComponentData)
  int32_t ArmorClass = 1;
  std::optional<float> DecreaseArmorClassThreshold;  // a plain number couldn't be set to 0 by design data
  std::vector<int32_t> CoveredBodyParts;
  bool RemoveAtDurabilityEnded = false;
};

class ArmorComponent final : public DataComponent<ArmorComponent, ArmorComponentData> {
 public:
  ENGINE_TYPE(ArmorComponent)
  using DataComponent::DataComponent;

  int32_t ArmorClass() const { return _data->ArmorClass; }
  // The part of the durability below which the class falls. 0: never.
  float DecreaseArmorClassThreshold() const { return _data->DecreaseArmorClassThreshold.value_or(1); }
  const std::vector<int32_t>& CoveredBodyParts() const { return _data->CoveredBodyParts; }
  bool RemoveAtDurabilityEnded() const { return _data->RemoveAtDurabilityEnded; }
};

struct EquipmentSlotModifierComponentData {
  ENGINE_RECORD(EquipmentSlotModifierComponentData)
  engine::OrderedMap<EquipmentSlotType, EquipmentSlotLockState> SlotsLockState;
};

// Locks and unlocks slots of the equipment while the item is in it.
class EquipmentSlotModifierComponent final
    : public DataComponent<EquipmentSlotModifierComponent, EquipmentSlotModifierComponentData> {
 public:
  ENGINE_TYPE(EquipmentSlotModifierComponent)
  using DataComponent::DataComponent;

  const auto& SlotsLockState() const { return _data->SlotsLockState; }
};

// Marks items that tune body parts.
class BodyPartTunerComponent final : public MarkerComponent<BodyPartTunerComponent> {
 public:
  ENGINE_TYPE(BodyPartTunerComponent)
};

}  // namespace items
