/*
 * Answers the HUD's questions about a character from plain public fields, so that a test can set
 * up a situation without a battle. A getter returns either such a field or a fixed neutral value
 * such as false, zero or an empty optional. Nothing is cached, so a changed field shows in the
 * next call. The fields aren't kept consistent with one another; a test has to set those that
 * belong together. The providers for attributes and health have no neutral value and throw
 * instead.
 */
#pragma once

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/base/Error.h"

namespace ui {

// A character that only does as the test says.
struct TestHudData final : battle::IHudDataProvider {
  core::UniqueId activeEquipmentId;
  core::UniqueId activeThrowableId;
  // True by default, so a test of missing ammunition has to clear it. The item and the equipment
  // given to HasSpareAmmo make no difference.
  bool hasSpareAmmo = true;
  // Not tied to hasSpareAmmo: by default there is spare ammunition but no loose cartridge.
  int32_t looseCartridges = 0;
  bool isReloading = false;
  // Feeds two getters: when set, TryGetInteractionInfo returns it and IsInteracting is true.
  std::optional<battle::InteractionInfo> work;
  std::optional<battle::CharacterBase::Action> action;
  // With this set and work empty, IsInteracting is true while TryGetInteractionInfo returns
  // nothing. Code under test has to cope with that pair.
  bool isGettingReady = false;  // for work
  // The current ticks below stay at 0, so any other value here is later than "now". Subtracting it
  // from the current tick wraps around, as both are unsigned.
  uint32_t lastDamageTick = 0;
  uint32_t lastShotTick = 0;
  engine::Vec3 lastDamageDirection;

  core::UniqueId GetActiveEquipmentId() const override { return activeEquipmentId; }
  core::UniqueId GetActiveThrowableId() const override { return activeThrowableId; }
  bool HasSpareAmmo(const items::Item&, const items::Equipment&) const override { return hasSpareAmmo; }
  int32_t CountLooseCartridges(const items::Item&, const items::Equipment&) const override { return looseCartridges; }
  battle::ReloadRefusal GetReloadRefusal(const items::Equipment&) const override { return {}; }

  uint32_t GetPredictedTick() const override { return 0; }
  uint32_t GetInterpolationTick() const override { return 0; }
  core::UniqueId CharacterVisualTemplateId() const override { return {}; }
  engine::Vec3 GetOwnerPosition() const override { return {}; }
  // Null, as no scene object stands behind this character; the code under test has to cope with
  // that.
  const engine::Transform* GetOwnerTransform() const override { return nullptr; }
  bool IsCrouching() const override { return false; }
  bool IsAiming() const override { return false; }
  bool IsSprinting() const override { return false; }
  bool IsInAimDownSightMode() const override { return false; }
  bool IsDead() const override { return false; }
  bool IsEscaped() const override { return false; }
  // Returns a reference, so the state has to be a member: a temporary would be gone when the
  // caller reads it. A test can change arms and legs in place.
  const battle::ArmsStaminaState& GetArmsStaminaState() const override { return arms; }
  const battle::LegsStaminaState& GetLegsStaminaState() const override { return legs; }
  std::optional<battle::CharacterBase::Action> TryGetCharacterAction() const override { return action; }
  // A reference can't be empty, so there is no neutral answer. The exception shows at once that
  // the code under test has begun to need attributes.
  const items::IAttributesDataProvider& GetPlayerAttributesDataProvider() const override {
    throw engine::Error("none");
  }
  items::IHealthDataProvider& GetPlayerHealthDataProvider() override { throw engine::Error("none"); }
  engine::Vec3 GetAimPoint() const override { return {}; }
  bool HasObstacleWarning() const override { return false; }
  engine::Vec3 GetObstacleWarningPosition() const override { return {}; }
  bool IsAutoShootActive() const override { return false; }
  bool IsAutoShootBlockedByHipLimitedDistance() const override { return false; }
  bool IsAimAssistActive() const override { return false; }
  bool IsFirstPersonAimDownSightSupported() const override { return false; }
  bool IsFireBlocked() const override { return false; }
  battle::HudActionsMask GetSupportedHudActions() const override { return {}; }
  bool IsReloading() const override { return isReloading; }
  battle::ReloadingInfo GetReloadInfo() const override { return {}; }
  items::WeaponFireMode GetFireMode() const override { return {}; }
  float GetConeOfFire() const override { return 0; }
  battle::WeaponGlowData GetWeaponGlowData() const override { return {}; }
  uint32_t GetLastShotTick() const override { return lastShotTick; }
  uint32_t GetLastDamageTick() const override { return lastDamageTick; }
  engine::Vec3 GetLastDamageDirection() const override { return lastDamageDirection; }
  engine::Vec3 GetLastDamageSourcePosition() const override { return {}; }
  // Leaves the caller's vector as it is: entries from before the call stay in it.
  void GetRegisteredHits(std::vector<battle::HudRegisteredHitEvent>&) override {}
  void GetRegisteredKills(std::vector<battle::IsDeadEvent>&) override {}
  bool IsInteracting() const override { return work || isGettingReady; }
  items::ErrorCodes PopLastInteractionError() override { return {}; }
  std::optional<battle::InteractionInfo> TryGetInteractionInfo() const override { return work; }
  engine::Entity GetInteractiveEntity() const override { return {}; }
  bool IsSupportEasyInteraction(engine::Entity) const override { return false; }
  battle::PositionProviderPtr TryGetAnchorPointForInteractionMark(engine::Entity) const override { return {}; }
  // Empty unless a test fills noActions, so by default the object in view offers nothing to do.
  Actions GetActionsForInteractiveObjectInView() override { return {noActions}; }
  core::UniqueId GetInteractiveObjectItemId() const override { return {}; }
  core::UniqueId GetInteractiveObjectItemTemplateId() const override { return {}; }
  std::optional<core::UniqueId> TryGetCharacterInfo() const override { return {}; }
  std::optional<battle::HudDoorInfo> TryGetDoorInfo() const override { return {}; }
  std::optional<battle::HudInteractItemInfo> TryGetInteractItemInfo() const override { return {}; }
  std::optional<battle::HudPlaceItemsInfo> TryGetPlaceItemInfo() override { return {}; }
  std::optional<battle::HudLadderInfo> TryGetLadderInfo() const override { return {}; }
  std::optional<battle::ProcessInteractionInfo> TryGetStartCraftInfo() override { return {}; }

  battle::ArmsStaminaState arms;
  battle::LegsStaminaState legs;
  std::vector<int32_t> noActions;
};

}  // namespace ui
