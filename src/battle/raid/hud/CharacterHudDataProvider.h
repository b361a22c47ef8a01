/*
 * Serves four read interfaces from one object, so the raid screen, the navigation, the sound ring
 * and the noise display all ask about the same character. The private lookups read components from
 * three places: the character itself, its weapon and the object in view. The player's id and the
 * entity are fixed at construction, so another character needs another provider. Most answers are
 * values, but some are references or pointers whose lifetime the caller has to respect.
 */
#pragma once

#include "battle/raid/hud/PlaceItemsHudManager.h"
#include "battle/rules/damage/Repairs.h"
#include "engine/entity/Query.h"

namespace battle {

class SampleUserInputSystem;

// Answers the questions of the screens from the entities of a client's world, for the player's own character.
class CharacterHudDataProvider final : public IHudDataProvider,
                                       public INavigationDataProvider,
                                       public ISoundVisualizationDataProvider,
                                       public INoiseIndicatorDataProvider {
 public:
  // All arguments have to outlive the provider.
  CharacterHudDataProvider(engine::World& world, int32_t playerId, engine::Entity character,
                           const BattleSession& battleSession, const ClientSessionQuestManager& questManager);

  uint32_t GetPredictedTick() const override;
  uint32_t GetInterpolationTick() const override;

  core::UniqueId CharacterVisualTemplateId() const override;
  // This one body overrides the method of both the sound and the noise interface, so a change here
  // reaches both.
  int32_t GetOwnerId() const override;
  engine::Vec3 GetOwnerPosition() const override;
  // The four zeros returned without a character are not a unit quaternion, so check for them
  // before rotating or normalising with the result.
  engine::Quat GetOwnerRotation() const override;
  const engine::Transform* GetOwnerTransform() const override;
  bool IsCrouching() const override;
  bool IsAiming() const override;
  bool IsSprinting() const override;
  bool IsInAimDownSightMode() const override;
  bool IsDead() const override;
  bool IsEscaped() const override;
  // Returns a reference, so even the answer for a missing component needs an object that outlives
  // the call.
  const ArmsStaminaState& GetArmsStaminaState() const override;
  const LegsStaminaState& GetLegsStaminaState() const override;
  std::optional<CharacterBase::Action> TryGetCharacterAction() const override;
  const items::IAttributesDataProvider& GetPlayerAttributesDataProvider() const override;
  items::IHealthDataProvider& GetPlayerHealthDataProvider() override { return _characterHealthDataProvider; }

  engine::Vec3 GetAimPoint() const override;
  bool HasObstacleWarning() const override;
  engine::Vec3 GetObstacleWarningPosition() const override;
  bool IsAutoShootActive() const override;
  bool IsAutoShootBlockedByHipLimitedDistance() const override;
  bool IsAimAssistActive() const override;
  core::UniqueId GetActiveEquipmentId() const override;
  core::UniqueId GetActiveThrowableId() const override;
  bool IsFirstPersonAimDownSightSupported() const override;
  bool IsFireBlocked() const override;
  // Test single bits, not the whole value: Attack with Reload gives 4 | 8 = 12.
  HudActionsMask GetSupportedHudActions() const override;
  bool IsReloading() const override;
  ReloadingInfo GetReloadInfo() const override;
  // The caller chooses the weapon here, and it needn't be the one in hand, whereas
  // GetReloadRefusal takes only the equipment.
  bool HasSpareAmmo(const items::Item& weapon, const items::Equipment& equipment) const override;
  int32_t CountLooseCartridges(const items::Item& weapon, const items::Equipment& equipment) const override;
  ReloadRefusal GetReloadRefusal(const items::Equipment& equipment) const override;
  items::WeaponFireMode GetFireMode() const override;
  float GetConeOfFire() const override;
  // Rule out 0 before computing an age: at tick 500 it would look like a shot 500 ticks ago. The
  // value can also drop when the weapon in hand changes.
  uint32_t GetLastShotTick() const override;
  WeaponGlowData GetWeaponGlowData() const override;

  uint32_t GetLastDamageTick() const override;
  engine::Vec3 GetLastDamageDirection() const override;
  engine::Vec3 GetLastDamageSourcePosition() const override;
  void GetRegisteredHits(std::vector<HudRegisteredHitEvent>& registeredHits) override;
  void GetRegisteredKills(std::vector<IsDeadEvent>& registeredKills) override;

  bool IsInteracting() const override;
  // Reading consumes the error, so a second reader would miss it.
  items::ErrorCodes PopLastInteractionError() override;
  std::optional<InteractionInfo> TryGetInteractionInfo() const override;
  engine::Entity GetInteractiveEntity() const override;
  bool IsSupportEasyInteraction(engine::Entity object) const override;
  PositionProviderPtr TryGetAnchorPointForInteractionMark(engine::Entity object) const override;
  // Copying the returned Actions doesn't copy the indexes, because it holds a reference to the
  // list. Copy the vector itself to keep them past the next call.
  Actions GetActionsForInteractiveObjectInView() override;
  core::UniqueId GetInteractiveObjectItemId() const override;
  core::UniqueId GetInteractiveObjectItemTemplateId() const override;
  std::optional<core::UniqueId> TryGetCharacterInfo() const override;
  std::optional<HudDoorInfo> TryGetDoorInfo() const override;
  // An empty result means an object of another kind; a filled one whose HasItem() is false means
  // that the required item is missing.
  std::optional<HudInteractItemInfo> TryGetInteractItemInfo() const override;
  // Compare RequiredItemCount with the summed stack sizes: stacks of 3 and 2 meet a requirement of
  // 5, though the list holds two entries.
  std::optional<HudPlaceItemsInfo> TryGetPlaceItemInfo() override;
  std::optional<HudLadderInfo> TryGetLadderInfo() const override;
  std::optional<ProcessInteractionInfo> TryGetStartCraftInfo() override;

 private:
  // Null when the character lacks the component.
  template <class T>
  const T* Get() const;
  // A component of the weapon in hand, or of the one on its way there.
  template <class T>
  const T* GetOfWeapon() const;
  // A component of the object in view.
  template <class T>
  const T* GetOfTarget() const;

  // Members are initialised in the order of declaration, so an initialiser may use only those
  // above it; keep this in mind when reordering.
  engine::World& _world;
  const int32_t _playerId;
  const engine::Entity _character;
  const BattleSession& _battleSession;
  CharacterHealthDataProvider _characterHealthDataProvider;
  const PlaceItemsHudManager _placeItemsHudManager;
  const SampleUserInputSystem* const _sampleUserInputSystem;  // null in worlds without input
  // Actions::Indexes is a reference, so the list behind it must outlive the call; a local vector
  // would leave it dangling.
  std::vector<int32_t> _possibleInteractions;
  engine::EntityQuery _remoteDamageEvents;
  engine::EntityQuery _isDeadEvents;
};

}  // namespace battle
