#pragma once

#include <cstdint>
#include <string>

#include "battle/rules/damage/Health.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

// When a character dies, physics moves its figure. Each ragdoll is a scene template of bodies and joints. A world
// converts the template once and copies it for each death: a root, its bones and its joints. A bone is the body of the
// figure's bone with the same name. At first the figure's bone moves the body, later the body moves the figure's bone.
namespace battle {

// --- In templates, and copied to each ragdoll

struct RagdollSettings {
  ENGINE_RECORD(RagdollSettings)
  // These apply to every bone.
  float GravityFactor = 1;
  float LinearDumping = 0;
  float AngularDumping = 0;
  float LinearVelocityLimit = 0;   // after a hit; metres a second
  float AngularVelocityLimit = 0;  // radians a second
  // These apply to hits.
  float ImpactHitRadius = 0;  // metres within which bones are pushed
  float ImpactImpulseFactor = 0;
  float ImpactSummaryImpulseLimit = 0;  // limit for the sum of all bones' linear velocities
  // When the ragdoll rests and leaves the simulation; seconds since it began to move.
  float MinimumDurationBeforeDisable = 0;
  float MaximumDurationBeforeDisable = 0;
  float LinearVelocityDisableThreshold = 0;  // slower bones rest
  float AliveBonesDisableThreshold = 0;      // the ragdoll doesn't rest while more bones than this move
  bool EnableSelfCollision = false;
};

// On every bone.
struct RagdollBoneLink {
  std::string BoneName;
  bool TriggerRagdollActivation = false;  // the death animation ends when the bone touches something
  bool IsBaseBone = false;                // the bone at the body's position
};

// On a bone that hangs on another one: how the bone moves when it is cut off.
struct RagdollJointLink {
  int32_t BodyPartId = 0;  // BodyPart::Id
  BodyPartJointType JointType = BodyPartJointType::None;
  float DismemberImpactFactor = 0;  // factor for the linear velocity after a hit
  // Velocities for a bone that is cut off at death; the linear one relative to the figure.
  engine::Vec3 DismemberLinearVelocity;
  engine::Vec3 DismemberAngularVelocity;
  // Velocities for a bone that is cut off when the body is taken apart.
  engine::Vec3 DissectLinearVelocity;
  engine::Vec3 DissectAngularVelocity;
  bool JointDestroyed = false;
};

// --- Links from characters to their ragdoll templates

struct RagdollTemplateRequest {
  engine::Entity Owner;  // the character
  std::string RagdollName;
};
// On characters that wait for a ragdoll template, and on the entity that loads the template.
struct RagdollTemplateLoading {
  std::string RagdollName;
};
struct RagdollTemplateTag {};
// On every character. Null until the template is loaded, and for characters without a ragdoll.
struct RagdollTemplateLink {
  engine::Entity Template;
};
struct RagdollTemplateLoadedTag {};

// --- Components of dead characters and their ragdolls

// On the character. Stays when the character is removed, so that its ragdoll can be removed, too.
struct RagdollInstanceLink {
  static constexpr bool kIsCleanup = true;
  engine::Entity Entity;          // the ragdoll's root
  engine::Entity BaseBoneEntity;  // null when there is none
  bool Activated = false;         // physics takes over now
};
// On the ragdoll's root and bones: the dead character.
struct RagdollOwnerLink {
  engine::Entity Entity;
};
// On the ragdoll's root: its bones.
struct RagdollBoneGroup {
  engine::Entity Value;
  friend bool operator==(const RagdollBoneGroup&, const RagdollBoneGroup&) = default;
};
struct RagdollJointGroup {
  engine::Entity Value;
  friend bool operator==(const RagdollJointGroup&, const RagdollJointGroup&) = default;
};
// On the character and the ragdoll's bones.
struct RagdollState {
  engine::Entity InstanceEntity;  // the ragdoll's root
  uint32_t SpawnedTick = 0;       // when physics began to move it
  bool ImpactApplied = false;     // on the character: the ragdoll got the push of the deadly hit
};
// On bones that follow the figure: their last position, from which their speed is calculated.
struct RagdollImpulseCache {
  bool Initialized = false;
  engine::Vec3 LastPosition;
  engine::Quat LastRotation;
};
// On the character: a joint that is cut as soon as the bone was pushed.
struct RagdollJointScheduledDestroy {
  engine::Entity JointEntity;
};
// On a bone: it lies still. On the character: the whole ragdoll lies still, and has left the simulation.
struct RagdollDisabledTag {};
// On a bone: the figure has no bone of that name.
struct RagdollBoneOrphanTag {};
// On the ragdoll's root: the ragdoll has to return into the simulation.
struct RagdollWakeUpTag {};

}  // namespace battle
