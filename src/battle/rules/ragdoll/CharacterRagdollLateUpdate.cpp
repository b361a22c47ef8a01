/*
 * Carries poses between figure and ragdoll once per frame, in opposite directions for two kinds of
 * bones. Start must build the queries before the first LateTick. DisconnectBone in the spawn
 * system moves a bone from the first kind to the second when its limb is cut off.
 */
#include "battle/rules/ragdoll/CharacterRagdollLateUpdate.h"

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/physics/Bodies.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/Transform.h"

namespace battle {

using engine::Entity;
using SceneTransform = engine::Ref<engine::Transform>;

void CharacterRagdollLateUpdate::Start() {
  _animatedBones = _world.NewQuery().All<RagdollImpulseCache, engine::Velocity, engine::Mass, SceneTransform>();
  _cutOffBones = _world.NewQuery().All<RagdollBoneLink, AnimatorExclude, SceneTransform>().None<RagdollDisabledTag>();
}

void CharacterRagdollLateUpdate::LateTick() {
  const float delta = engine::FrameClock::Get().Delta();
  // A frame without time counts as rate 1, which avoids a division by zero. With a delta of 0.02
  // the rate is 50, so a move of 0.1 gives a speed of 5.
  Each(_animatedBones, [&](Entity bone) { UpdateRagdollImpulse(bone, delta > 0 ? 1 / delta : 1); });
  Each(_cutOffBones, [&](Entity bone) { UpdateRagdollDismember(bone); });
}

void CharacterRagdollLateUpdate::UpdateRagdollImpulse(Entity bone, float frameRate) {
  const engine::Transform* object = _world.Get<SceneTransform>(bone)->Get();
  if (!object) return;
  const engine::Pose pose = object->WorldPose();
  RagdollImpulseCache& last = *_world.Get<RagdollImpulseCache>(bone);
  // On the first frame the last pose equals the current one, so the bone doesn't get a false jump
  // in speed.
  if (!last.Initialized) last = {true, pose.position, pose.rotation};
  *_world.Get<engine::Velocity>(bone) = engine::VelocityToTarget(
      *_world.Get<engine::Mass>(bone), {last.LastPosition, last.LastRotation}, pose, frameRate);
  last = {true, pose.position, pose.rotation};
}

void CharacterRagdollLateUpdate::UpdateRagdollDismember(Entity bone) {
  if (engine::Transform* object = _world.Get<SceneTransform>(bone)->Get()) object->SetPose(PoseOf(_world, bone));
}

}  // namespace battle
