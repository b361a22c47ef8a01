#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/stage/effects/PositionProviders.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/base/Flags.h"
#include "items/components/FirearmComponent.h"
#include "items/model/Item.h"
#include "items/operations/processing/ErrorCodes.h"

namespace engine {
class Transform;
}
namespace items {
class Equipment;
class IAttributesDataProvider;
class IHealthDataProvider;
}  // namespace items
namespace meta {
class CraftProcessDescription;
}

namespace battle {

enum class ReloadRefusal : uint8_t;

// The interaction, or the longer work on an item, that the player's character does now.
struct InteractionInfo {
  int32_t InteractionDataId = 1;  // the row of the interaction data
  float FullDuration = 0;         // seconds; 0 for interactions without an end
  float PassedTime = 0;           // seconds
  core::UniqueId InteractableId;  // the inspected item; empty for everything else
  uint32_t StartedTick = 0;       // of an inspection
  bool CanBeStopped = false;
};

// The reload of the weapon in hand. Durations are in seconds.
struct ReloadingInfo {
  uint32_t StartedTick = 0;
  float StartDuration = 0;
  float FinishDuration = 0;
  float ExpectedDuration = 0;
  float Duration = 0;
  items::ReloadType ReloadType = items::ReloadType::WithMagazine;
  bool IsLoadMagazineWithCartridges = false;  // cartridges are put into the magazine one by one
  bool CanBeCanceled = false;
};

struct HudRegisteredHitEvent {
  RemoteDamageEvent Event;
};

struct HudDoorInfo {
  bool IsLocked = false;
  bool CanUnlock = false;  // the door is locked and the player has the key
  core::UniqueId KeyTemplateId;
};

struct HudInteractItemInfo {
  bool IsItemRequired = false;
  const items::Item* ItemForInteract = nullptr;  // the player's item of the required template

  bool HasItem() const { return !IsItemRequired || ItemForInteract; }
};

// Items that a quest wants at the object in view.
struct HudPlaceItemsInfo {
  int32_t DestinationId = 0;  // the id of the object in the scene
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
  std::vector<items::ItemPtr> ItemsForSelector;  // the items that may be placed
  std::vector<core::UniqueId> PreselectedItems;
  int32_t RequiredItemCount = 0;  // the number of units, not of stacks

  bool HasItems() const { return !ItemsForSelector.empty(); }
};

struct HudLadderInfo {
  bool InteractionVisible = false;  // the character stands at one of the ladder's ends, and nobody is on it there
};

// The crafting that the machine in view offers.
struct ProcessInteractionInfo {
  items::ItemPtr ItemForInteract;                // the machine
  std::vector<items::ItemPtr> PreselectedItems;  // the items to choose from; all are selected at first
  std::shared_ptr<const meta::CraftProcessDescription> Recipe;
  core::LocalizedReference InteractionName;
  core::LocalizedReference CantStartMessage;
  std::optional<std::pair<std::string, std::string>> IconSettings;  // the atlas and the sprite
};

struct WeaponGlowData {
  float CurrentGlow = 0;  // 0 to 1
  bool HasTargetInSight = false;
};

// The buttons that the item in hand supports: flags.
enum class HudActionsMask : uint8_t { None = 0, FireMode = 1, AimDownSight = 2, Attack = 4, Reload = 8 };
ENGINE_FLAGS(HudActionsMask);

// All that the screen of a raid shows of the player's character and of the object in view. Every call reads the world
// anew. Without a character, and for components that it lacks, the answers are empty, 0 or false.
class IHudDataProvider {
 public:
  virtual ~IHudDataProvider() = default;

  virtual uint32_t GetPredictedTick() const = 0;
  virtual uint32_t GetInterpolationTick() const = 0;  // the tick in which other characters are shown

  // --- The character
  virtual core::UniqueId CharacterVisualTemplateId() const = 0;
  virtual engine::Vec3 GetOwnerPosition() const = 0;
  virtual const engine::Transform* GetOwnerTransform() const = 0;  // null without a figure
  virtual bool IsCrouching() const = 0;
  virtual bool IsAiming() const = 0;
  virtual bool IsSprinting() const = 0;
  virtual bool IsInAimDownSightMode() const = 0;
  virtual bool IsDead() const = 0;
  virtual bool IsEscaped() const = 0;
  virtual const ArmsStaminaState& GetArmsStaminaState() const = 0;
  virtual const LegsStaminaState& GetLegsStaminaState() const = 0;
  virtual std::optional<CharacterBase::Action> TryGetCharacterAction() const = 0;
  virtual const items::IAttributesDataProvider& GetPlayerAttributesDataProvider() const = 0;
  virtual items::IHealthDataProvider& GetPlayerHealthDataProvider() = 0;

  // --- Aim and weapon
  virtual engine::Vec3 GetAimPoint() const = 0;
  virtual bool HasObstacleWarning() const = 0;  // something stands between the weapon and the aim point
  virtual engine::Vec3 GetObstacleWarningPosition() const = 0;
  virtual bool IsAutoShootActive() const = 0;
  virtual bool IsAutoShootBlockedByHipLimitedDistance() const = 0;
  virtual bool IsAimAssistActive() const = 0;
  // An item on its way into the hands counts already.
  virtual core::UniqueId GetActiveEquipmentId() const = 0;
  virtual core::UniqueId GetActiveThrowableId() const = 0;
  virtual bool IsFirstPersonAimDownSightSupported() const = 0;
  virtual bool IsFireBlocked() const = 0;
  virtual HudActionsMask GetSupportedHudActions() const = 0;
  virtual bool IsReloading() const = 0;
  virtual ReloadingInfo GetReloadInfo() const = 0;
  virtual bool HasSpareAmmo(const items::Item& weapon, const items::Equipment& equipment) const = 0;
  // The cartridges outside of magazines with which the weapon can be reloaded.
  virtual int32_t CountLooseCartridges(const items::Item& weapon, const items::Equipment& equipment) const = 0;
  // Tells why the weapon in hand can't be reloaded. None when it can, and while it is being reloaded.
  virtual ReloadRefusal GetReloadRefusal(const items::Equipment& equipment) const = 0;
  virtual items::WeaponFireMode GetFireMode() const = 0;
  virtual float GetConeOfFire() const = 0;       // degrees
  virtual uint32_t GetLastShotTick() const = 0;  // of the weapon in hand; 0: none yet
  virtual WeaponGlowData GetWeaponGlowData() const = 0;

  // --- Damage
  virtual uint32_t GetLastDamageTick() const = 0;  // 0: none yet
  virtual engine::Vec3 GetLastDamageDirection() const = 0;
  virtual engine::Vec3 GetLastDamageSourcePosition() const = 0;  // zero without an assaulter
  // Both replace the list's content by what the character has done in this frame.
  virtual void GetRegisteredHits(std::vector<HudRegisteredHitEvent>& registeredHits) = 0;
  virtual void GetRegisteredKills(std::vector<IsDeadEvent>& registeredKills) = 0;

  // --- Interactions
  virtual bool IsInteracting() const = 0;
  // Returns each error once.
  virtual items::ErrorCodes PopLastInteractionError() = 0;
  virtual std::optional<InteractionInfo> TryGetInteractionInfo() const = 0;
  // The object that the character looks at; null without one, and for a disabled one.
  virtual engine::Entity GetInteractiveEntity() const = 0;
  virtual bool IsSupportEasyInteraction(engine::Entity object) const = 0;
  virtual PositionProviderPtr TryGetAnchorPointForInteractionMark(engine::Entity object) const = 0;
  struct Actions {
    const std::vector<int32_t>& Indexes;  // in their order; valid until the next call
    int32_t TargetPlayerId = -1;          // the player to whom the object's item belongs; see UserCommands
  };
  virtual Actions GetActionsForInteractiveObjectInView() = 0;
  virtual core::UniqueId GetInteractiveObjectItemId() const = 0;
  virtual core::UniqueId GetInteractiveObjectItemTemplateId() const = 0;
  // These tell about the object in view, and return nothing for objects of other kinds.
  virtual std::optional<core::UniqueId> TryGetCharacterInfo() const = 0;  // the item of a body
  virtual std::optional<HudDoorInfo> TryGetDoorInfo() const = 0;
  virtual std::optional<HudInteractItemInfo> TryGetInteractItemInfo() const = 0;
  virtual std::optional<HudPlaceItemsInfo> TryGetPlaceItemInfo() = 0;
  virtual std::optional<HudLadderInfo> TryGetLadderInfo() const = 0;
  virtual std::optional<ProcessInteractionInfo> TryGetStartCraftInfo() = 0;
};

// The listener's place, for the ring that shows where sounds come from.
class ISoundVisualizationDataProvider {
 public:
  virtual ~ISoundVisualizationDataProvider() = default;
  virtual int32_t GetOwnerId() const = 0;  // the player's id; -1 without a character
  virtual engine::Vec3 GetOwnerPosition() const = 0;
  virtual engine::Quat GetOwnerRotation() const = 0;  // level, as the player looks; four zeros without a character
};

// The character that compass and map show.
class INavigationDataProvider {
 public:
  virtual ~INavigationDataProvider() = default;
  virtual engine::Vec3 GetOwnerPosition() const = 0;
  virtual const engine::Transform* GetOwnerTransform() const = 0;  // null without a figure
  virtual const items::IAttributesDataProvider& GetPlayerAttributesDataProvider() const = 0;
};

// The player whose noise the screen shows.
class INoiseIndicatorDataProvider {
 public:
  virtual ~INoiseIndicatorDataProvider() = default;
  virtual int32_t GetOwnerId() const = 0;
};

// What the screen of the shelter asks about the object in view.
class IShelterHudDataProvider {
 public:
  virtual ~IShelterHudDataProvider() = default;
  virtual bool IsInteractiveObjectInView() const = 0;
  virtual core::UniqueId GetShelterModuleUniqueId() const = 0;  // empty when the object belongs to no module
};

}  // namespace battle
