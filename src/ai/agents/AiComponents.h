#pragma once

#include <cstdint>
#include <limits>

#include "battle/rules/bots/AIControllerSettings.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/state/WeaponState.h"
#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/data/AiGlobalSettings.h"
#include "items/model/BodyPartState.h"

// A bot has two entities: its character, and a controller in place of a player. Unless a comment says otherwise, the
// components in this file are on the controller, whose engine::CommandTarget has the character.
namespace ai {

using battle::AIControllerSettings;
using items::AiIdleState;

// The current activity of a bot.
enum class AIState : int32_t {
  None = 0,
  Idle = 1,
  Fight = 2,
  Melee = 3,
  Reload = 4,
  Pursuit = 5,
  Reposition = 6,
  Ambush = 7,
  Cover = 8,
  HideoutsCheck = 9,
  AreaDefense = 10
};
void Describe(engine::TypeBuilder<AIState>& t);

// The state of a bot and its character. The character's data is updated in every tick.
struct AIControllerComponent {
  int32_t PlayerId = 0;
  engine::Entity SpawnPointEntity;
  engine::Entity CharacterEntity;
  core::UniqueId ActiveEquipmentId;
  engine::Vec3 SpawnPosition;
  engine::Vec3 SpawnLookDirection;
  engine::Quat SpawnRotation;
  AIState State = AIState::None;
  AIState RequiredState = AIState::None;
  core::UniqueId IdleItemTemplateId;
  AiIdleState DefaultIdleState = AiIdleState::Default;
  AiIdleState CurrentIdleState = AiIdleState::Default;
  bool CanLookAtEnemyInIdle = false;
  engine::Entity LookingAtInteractiveObject;
  float PreferredShootingDistance = 0;  // metres
  battle::LocomotionPose Pose = battle::LocomotionPose::Stand;
  battle::ControlModeType ControlModeType = battle::ControlModeType::None;
  items::CharacterSettingsData::PoseSettings PoseSettings;  // of the character's current pose
  int32_t HitsRequested = 0;                                // the number of aimed shots
  int32_t HitsDetected = 0;                                 // the number of aimed shots that have hit
  bool IsDead = false;
  bool IsGroundSupport = false;
  bool IsInteracting = false;
  bool IsDisarmed = false;
  bool IsWeaponChanging = false;
  bool IsInitialized = false;
  engine::Quat Rotation;
  engine::Vec3 Position;
  engine::Vec3 EyePosition;
  engine::Vec3 BarrelPoint;
  engine::Vec2 InputVelocity;
  uint32_t LastMovingTick = 0;
  float LastMovingSpeedModifier = 0;
  uint32_t LastInfluenceMapTick = 0;
  uint32_t LastFireBlockedTick = 0;
  bool IsFireBlocked = false;  // an obstacle blocks the bot's fire, or did so within the last second

  bool IsAimDownSight() const { return battle::ControlModes::IsAiming(ControlModeType); }
  bool IsSprinting() const { return ControlModeType == battle::ControlModeType::Sprint; }
  bool IsCrouching() const { return Pose == battle::LocomotionPose::Crouch; }
  float GetSpeedModifierFromControlMode() const {
    return battle::ControlModes::GetSpeedModifier(PoseSettings.SpeedModifier, ControlModeType);
  }
  // Whether any coordinate is NaN.
  bool IsPositionInvalid() const {
    return Position.x != Position.x || Position.y != Position.y || Position.z != Position.z;
  }
};

// The actions that a bot wants its character to do. Directions and points are in world space.
struct AIControllerInputs {
  engine::Vec3 MoveDirection;
  engine::Vec3 LookDirection;
  engine::Vec3 ProjectileTargetPoint;
  float MoveSpeedModifier = 0;
  // In half turns per second.
  float TurnAroundSpeedMultiplier = 0;
  float ChangeDirectionSpeedMultiplier = 0;
  // Angles in degrees from the character's direction, and the maximum speeds beyond these angles.
  float SideWalkAngleThreshold = 0;
  float SideWalkMaxInputSpeed = 0;
  float BackWalkAngleThreshold = 0;
  float BackWalkMaxInputSpeed = 0;
  // Only for the current turn:
  bool DoAttack = false;
  bool DoMove = false;
  bool DoJump = false;
  bool DoSprint = false;
  bool DoReload = false;
  // Until the bot changes them:
  bool DoCrouch = false;
  bool DoStrafe = false;
  bool DoAimDownSight = false;
  bool DoCrouchFromProperty = false;

  // Call it before each turn.
  void Reset() {
    DoAttack = DoMove = DoJump = DoSprint = DoReload = false;
    MoveSpeedModifier = 1;
  }
};

// A button that the bot has pressed in its last turn.
struct AIControllerButton {
  battle::Buttons::Keys Key{};
  int32_t ActionIndex = 0;
};
using AIControllerButtonsList = engine::DynamicList<AIControllerButton>;

struct AIWeaponState {
  engine::Entity WeaponEntity;  // the weapon in the bot's hands
  core::UniqueId ItemId;
  uint32_t LastFireTick = 0;
  core::UniqueId LastFireCartridgeTemplateId;  // empty for melee weapons
  int32_t MagazineCapacity = 0;
  int32_t AmmoInClip = 0;
  bool IsReloading = false;
  bool IsMeleeWeaponActive = false;

  bool IsOutOfAmmo() const { return AmmoInClip == 0; }
};

// Asks for an agent for a new bot, whose character will be there soon.
struct AIAgentSpawnRequest {
  core::UniqueId AiSettingsId;
  core::UniqueId OverrideIntroBehaviorId;  // empty: the behaviour of the settings
  int32_t PlayerId = 0;
  engine::Entity GuardAreaEntity;
  engine::Entity PatrolWaypointsEntity;
  bool AllowPatrolWayPointsRandomly = false;
};

// --- Events around a bot

// A projectile that flies near the bot.
struct AIKnownObject {
  engine::Entity Entity;
  engine::Vec3 Position;
  float ThreatLevel = std::numeric_limits<float>::max();
  float ReactionDelayInTicks = 0;
  uint32_t TickCreated = 0;
  uint32_t TickUpdated = 0;

  // Bots only react to the object after a delay.
  bool IsNoticed() const { return ReactionDelayInTicks <= static_cast<float>(TickUpdated - TickCreated); }
};
using AIKnownObjectsList = engine::DynamicList<AIKnownObject>;

// A hit that the bot has taken since its last turn.
struct AIDamageHit {
  engine::Entity Assaulter;
  float HitDamageApplied = 0;
  float ArmorDamageApplied = 0;
  items::BodyPartStatus StatusApplied = items::BodyPartStatus::Normal;
};
using AIDamageHitList = engine::DynamicList<AIDamageHit>;

// --- On every character of a raid

// What all bots know of a character, updated in every tick. Stays on destroyed characters, so that bots notice that.
struct AICharacterInfo {
  static constexpr bool kIsCleanup = true;

  engine::Quat Rotation;
  engine::Vec3 Position;   // the character's feet
  engine::Vec3 Direction;  // the character's horizontal direction
  engine::Vec2 InputVelocity;
  engine::Quat LookRotation;
  engine::Vec3 EyePosition;
  engine::Vec3 BarrelPoint;
  engine::Vec3 ProjectileSpawnPoint;
  battle::LocomotionPose Pose = battle::LocomotionPose::Stand;
  battle::LocomotionMode LocomotionMode = battle::LocomotionMode::None;
  battle::ControlModeType ControlModeType = battle::ControlModeType::None;
  int32_t PlayerId = 0;
  bool IsHuman = false;
  bool IsDead = false;
  bool IsMoving = false;
  bool IsDisarmed = false;
  bool IsStunned = false;
  bool IsThrowingGrenade = false;
  bool IsGroundSupport = false;
  bool IsKnockingBack = false;
  bool IsInteracting = false;
  bool IsFireBlocked = false;
  engine::Entity WeaponEntityCached;
  core::UniqueId ActiveEquipmentId;
  items::WeaponFireMode WeaponFireMode = items::WeaponFireMode::None;
  float WeaponPiercingPower = 0;
  int32_t WeaponMagazineCapacity = 0;
  int32_t WeaponAmmoInClip = 0;
  bool IsWeaponChanging = false;
  bool IsMeleeWeaponActive = false;
  bool IsWeaponReloading = false;

  bool IsCrouching() const { return Pose == battle::LocomotionPose::Crouch; }
  bool IsAimDownSight() const { return battle::ControlModes::IsAiming(ControlModeType); }
};

// A body part of a character that bots can aim at.
struct AIBodyPartTarget {
  engine::Entity Entity;  // the body part's hit collider
  engine::Vec3 Position;
  int32_t BodyPartId = 0;
  bool HasObstacleOnTheWay = false;
};
using AIBodyPartsTargetInfo = engine::DynamicList<AIBodyPartTarget>;

}  // namespace ai
