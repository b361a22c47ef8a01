/*
 * Runs six passes over ragdolls and dead characters in each update. Only the speed limit writes to
 * the world at once; the other passes record commands, so a later pass still sees the tags as they
 * were before the update. Bones are judged one by one, and their RagdollDisabledTag then decides
 * when the whole ragdoll leaves the simulation. Wake-ups come after both, so that their commands
 * are recorded later and undo a rest decided in the same update.
 */
#include "battle/rules/ragdoll/CharacterRagdollUpdateSystem.h"

#include <algorithm>

#include "battle/rules/character/DeadBodies.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/InteractiveObject.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"

namespace battle {

using engine::Entity;

void CharacterRagdollUpdateSystem::Describe(engine::TypeBuilder<CharacterRagdollUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterRagdollUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("CharacterRagdollSystemGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
  // OnUpdate reads the time without a null check, so the system must not run before that singleton
  // exists.
  p.NeedsServices().Requires<net::GlobalGameTime>();
}

void CharacterRagdollUpdateSystem::InjectFrom(engine::Scope& scope) {
  // A pointer into the repository's data, not a copy: the data has to stay in place while the
  // system runs.
  _interactionSettingsData = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().InteractionSettings;
}

void CharacterRagdollUpdateSystem::OnCreate() {
  _moving = NewQuery().All<RagdollInstanceLink>().None<RagdollDisabledTag>();
  // InPhysics leaves out the bones of ragdolls that have left the simulation, so these aren't
  // judged until UpdateWakeUp puts them back.
  _bones = NewQuery().All<engine::Velocity, RagdollState, engine::Collider, RagdollBoneLink, engine::InPhysics>();
  _awake = NewQuery().All<RagdollState, RagdollInstanceLink>().None<RagdollDisabledTag>();
  _unsearchable = NewQuery().All<IsDeadState, RagdollInstanceLink, ItemLink, BodyPartsList>().None<InteractiveObject>();
  _woken = NewQuery().All<RagdollOwnerLink, RagdollWakeUpTag>();
  // The instance link is a cleanup component and outlives its character, while the template link
  // goes with it. The first without the second marks a removed character.
  _gone = NewQuery().All<RagdollInstanceLink>().None<RagdollTemplateLink>();
}

void CharacterRagdollUpdateSystem::OnUpdate() {
  const net::GameTime time = GetWorld().Single<net::GlobalGameTime>()->Time;
  Each(_moving, [this](Entity character) { LimitSummaryImpactForce(character); });
  Each(_bones, [&](Entity bone) { UpdatePhysicsDisable(bone, time); });
  Each(_awake, [&](Entity character) { UpdateFullRagdollDisable(character, time); });
  Each(_unsearchable, [&](Entity character) { UpdateBodyLootingEnable(character, time); });
  Each(_woken, [&](Entity ragdoll) { UpdateWakeUp(ragdoll, time); });
  Each(_gone, [this](Entity character) { DespawnRagdoll(character); });
}

const engine::DynamicList<RagdollBoneGroup>& CharacterRagdollUpdateSystem::BonesOf(Entity ragdoll) const {
  return *GetWorld().Get<engine::DynamicList<RagdollBoneGroup>>(ragdoll);
}

// Adds the velocities as vectors, so opposite movements cancel out: 5 and -5 along one axis sum to
// 0. Above the limit every bone is scaled by the same factor, which keeps directions and
// proportions. With a limit of 10 and a sum of length 20, each velocity is halved.
void CharacterRagdollUpdateSystem::LimitSummaryImpactForce(Entity character) {
  engine::World& world = GetWorld();
  const Entity ragdoll = world.Get<RagdollInstanceLink>(character)->Entity;
  if (!world.Exists(ragdoll)) return;
  engine::Vec3 sum;
  for (const RagdollBoneGroup& bone : BonesOf(ragdoll)) sum += world.Get<engine::Velocity>(bone.Value)->linear;
  const float limit = world.Get<RagdollSettings>(ragdoll)->ImpactSummaryImpulseLimit;
  const float length = Length(sum);
  if (length <= limit) return;
  for (const RagdollBoneGroup& bone : BonesOf(ragdoll))
    world.Get<engine::Velocity>(bone.Value)->linear *= limit / length;
}

// The tag alone doesn't stop a bone: it stays in physics and loses the tag when it gets faster
// again. Before the minimum duration has passed nothing is judged, because a bone may still be
// slow just after the start.
void CharacterRagdollUpdateSystem::UpdatePhysicsDisable(Entity bone, const net::GameTime& time) {
  const engine::World& world = GetWorld();
  const RagdollState& state = *world.Get<RagdollState>(bone);
  const RagdollSettings& settings = *world.Get<RagdollSettings>(state.InstanceEntity);
  if (time.DurationSinceTick(state.SpawnedTick) < settings.MinimumDurationBeforeDisable) return;
  const bool rests = Length(world.Get<engine::Velocity>(bone)->linear) < settings.LinearVelocityDisableThreshold;
  if (rests == world.Has<RagdollDisabledTag>(bone)) return;
  if (rests) {
    Commands().Add(bone, RagdollDisabledTag());
  } else {
    Commands().Remove<RagdollDisabledTag>(bone);
  }
}

// Counts the bones that have no RagdollDisabledTag yet. With AliveBonesDisableThreshold at 2,
// three moving bones keep the ragdoll going and two let it rest. Once the maximum duration is
// reached, it rests however many still move.
void CharacterRagdollUpdateSystem::UpdateFullRagdollDisable(Entity character, const net::GameTime& time) {
  const engine::World& world = GetWorld();
  const RagdollState& state = *world.Get<RagdollState>(character);
  const RagdollSettings& settings = *world.Get<RagdollSettings>(state.InstanceEntity);
  const float seconds = time.DurationSinceTick(state.SpawnedTick);
  if (seconds < settings.MinimumDurationBeforeDisable) return;
  const auto& bones = BonesOf(state.InstanceEntity);
  const auto moving = std::ranges::count_if(
      bones, [&](const RagdollBoneGroup& bone) { return !world.Has<RagdollDisabledTag>(bone.Value); });
  const bool isTimeUp = seconds >= settings.MaximumDurationBeforeDisable;
  if (!isTimeUp && static_cast<float>(moving) > settings.AliveBonesDisableThreshold) return;
  for (const RagdollBoneGroup& bone : bones) {
    Commands().Add(bone.Value, RagdollDisabledTag());
    // Without InPhysics, UpdatePhysicsDisable no longer visits the bone, so its tag stays until a
    // wake-up.
    Commands().Remove<engine::InPhysics>(bone.Value);
  }
  for (const RagdollJointGroup& joint : *world.Get<engine::DynamicList<RagdollJointGroup>>(state.InstanceEntity))
    Commands().Remove<engine::InPhysics>(joint.Value);
  Commands().Add(character, RagdollDisabledTag());
}

// A character whose ItemLink holds no item is passed over. Without a velocity on the base bone,
// only the delay after death counts.
void CharacterRagdollUpdateSystem::UpdateBodyLootingEnable(Entity character, const net::GameTime& time) {
  const engine::World& world = GetWorld();
  const float seconds = time.DurationSinceTick(world.Get<IsDeadState>(character)->Tick);
  if (!world.Get<ItemLink>(character)->Item || seconds < _interactionSettingsData->CharacterLootingAfterDeathDelay)
    return;
  const auto* base = world.Get<engine::Velocity>(world.Get<RagdollInstanceLink>(character)->BaseBoneEntity);
  const bool isMoving = !world.Has<RagdollDisabledTag>(character);  // else its bones only keep their last velocity
  if (isMoving && base && Length(base->linear) > _interactionSettingsData->CharacterLootingBodySpeedThreshold) return;
  CharacterUtils::MakeDeadBodyInteractable(Commands(), world, character);
}

void CharacterRagdollUpdateSystem::UpdateWakeUp(Entity ragdoll, const net::GameTime& time) {
  const engine::World& world = GetWorld();
  // Removed before the check of the owner, so a request whose owner has no RagdollState is dropped
  // and not repeated.
  Commands().Remove<RagdollWakeUpTag>(ragdoll);
  const Entity owner = world.Get<RagdollOwnerLink>(ragdoll)->Entity;
  const auto* known = world.Get<RagdollState>(owner);
  if (!known) return;
  RagdollState state = *known;
  // Restarts the minimum and the maximum duration. The bones get the same state below, since
  // UpdatePhysicsDisable reads the tick from them.
  state.SpawnedTick = time.Tick;
  Commands().Set(owner, state);
  Commands().Remove<RagdollDisabledTag>(owner);  // this update may have added the tag, judging by the old SpawnedTick
  for (const RagdollJointGroup& joint : *world.Get<engine::DynamicList<RagdollJointGroup>>(ragdoll))
    Commands().Add(joint.Value, engine::InPhysics());
  for (const RagdollBoneGroup& bone : BonesOf(ragdoll)) {
    if (world.Has<RagdollBoneOrphanTag>(bone.Value)) continue;
    Commands().Set(bone.Value, state);
    Commands().Add(bone.Value, engine::InPhysics());
    Commands().Remove<RagdollDisabledTag>(bone.Value);
  }
}

// The link has to go, too, or the query would match the character again in the next update.
void CharacterRagdollUpdateSystem::DespawnRagdoll(Entity character) {
  Commands().Destroy(GetWorld().Get<RagdollInstanceLink>(character)->Entity);
  Commands().Remove<RagdollInstanceLink>(character);
}

}  // namespace battle
