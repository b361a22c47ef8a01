#pragma once

#include <cstdint>
#include <string>

#include "battle/rules/damage/Health.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

// When a character dies, physics takes its figure over. Every ragdoll is a scene template of bodies and joints. A world
// converts it once and makes a copy for each death: a root, its bones and its joints. A bone is the body of the
// figure's bone with the same name. At first it follows that, later it leads it.
namespace battle {

constexpr uint32_t kRagdollCategory = 1 << 10;

// --- In templates, and copied with them

struct RagdollSettings {
  ENGINE_RECORD(RagdollSettings)
  // Of every bone.
  float GravityFactor = 1;
  float LinearDumping = 0;
  float AngularDumping = 0;
  float LinearVelocityLimit = 0;   // after a hit; metres a second
  float AngularVelocityLimit = 0;  // radians a second
  // Of hits.
  float ImpactHitRadius = 0;  // metres within which bones are pushed
  float ImpactImpulseFactor = 0;
  float ImpactSummaryImpulseLimit = 0;  // of the sum of all bones' linear velocities
  // When it comes to rest and leaves the simulation; seconds since it began to move.
  float MinimumDurationBeforeDisable = 0;
  float MaximumDurationBeforeDisable = 0;
  float LinearVelocityDisableThreshold = 0;  // slower bones rest
  float AliveBonesDisableThreshold = 0;      // with more than so many that move it isn't at rest
  bool EnableSelfCollision = false;
};

// On every bone.
struct RagdollBoneLink {
  std::string BoneName;
  bool TriggerRagdollActivation = false;  // touching anything, it ends the death animation
  bool IsBaseBone = false;                // where the body is
};

// On a bone that hangs on another one: how it behaves when it is cut off.
struct RagdollJointLink {
  int32_t BodyPartId = 0;  // BodyPart::Id
  BodyPartJointType JointType = BodyPartJointType::None;
  float DismemberImpactFactor = 0;  // times the linear velocity after a hit
  // When it was cut off at death; the linear one in the frame of the figure.
  engine::Vec3 DismemberLinearVelocity;
  engine::Vec3 DismemberAngularVelocity;
  // When the body is taken apart.
  engine::Vec3 DissectLinearVelocity;
  engine::Vec3 DissectAngularVelocity;
  bool JointDestroyed = false;
};

// --- From the character to its template

struct RagdollTemplateRequest {
  engine::Entity Owner;  // the character
  std::string RagdollName;
};
// On characters that wait for it, and on the entity by which it is loaded.
struct RagdollTemplateLoading {
  std::string RagdollName;
};
struct RagdollTemplateTag {};
// On every character. Null until it is loaded, and for those that have no ragdoll.
struct RagdollTemplateLink {
  engine::Entity Template;
};
struct RagdollTemplateLoadedTag {};

// --- Of the dead

// On the character. Outlives it, so that its ragdoll can be removed.
struct RagdollInstanceLink {
  static constexpr bool kIsCleanup = true;
  engine::Entity Entity;          // the root
  engine::Entity BaseBoneEntity;  // null when there is none
  bool Activated = false;         // physics shall take over now
};
// On the root and the bones: the character.
struct RagdollOwnerLink {
  engine::Entity Entity;
};
// On the root.
struct RagdollBoneGroup {
  engine::Entity Value;
  friend bool operator==(const RagdollBoneGroup&, const RagdollBoneGroup&) = default;
};
struct RagdollJointGroup {
  engine::Entity Value;
  friend bool operator==(const RagdollJointGroup&, const RagdollJointGroup&) = default;
};
// On the character and the bones.
struct RagdollState {
  engine::Entity InstanceEntity;  // the root
  uint32_t SpawnedTick = 0;       // since when it moves
  bool ImpactApplied = false;     // of the character: it was pushed by what killed it
};
// On bones that follow the figure: where they were last, which tells how fast they are.
struct RagdollImpulseCache {
  bool Initialized = false;
  engine::Vec3 LastPosition;
  engine::Quat LastRotation;
};
// On the character: a joint that is cut as soon as it has got its push.
struct RagdollJointScheduledDestroy {
  engine::Entity JointEntity;
};
// On bones: at rest. On the character: the whole ragdoll is, and has left the simulation.
struct RagdollDisabledTag {};
// On bones: the figure has none of that name.
struct RagdollBoneOrphanTag {};
// On the root: back into the simulation.
struct RagdollWakeUpTag {};

}  // namespace battle
