/*
 * Three independent systems: one takes back deaths that stay unconfirmed on a client, one turns
 * collisions of bones into RagdollInstanceLink::Activated, and one draws bones and joints for
 * debugging. They change the world directly instead of recording commands, so the order of the
 * steps inside each method matters.
 */
#include "battle/rules/ragdoll/RagdollSystems.h"

#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/ragdoll/CharacterRagdollController.h"
#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/render/DebugLine.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("CharacterRagdollRollbackSystem");
// Null until RegisterConfigVars has run, which has to happen before the debug system's first
// update.
static core::ConfigVar* _ragdollDebugEnable;

void CharacterRagdollRollbackSystem::Describe(engine::TypeBuilder<CharacterRagdollRollbackSystem>& t) {
  t.Base<engine::System>();
}
void CharacterRagdollRollbackSystem::Place(engine::SystemPlace& p) {
  p.In("CharacterRagdollSystemGroup").After("CharacterRagdollUpdateSystem").On(engine::WorldKind::Client);
  // OnUpdate dereferences both singletons without a check.
  p.Requires<net::GlobalGameTime>().Requires<DamageSystemSettings>();
}

void CharacterRagdollRollbackSystem::OnCreate() {
  _characters = NewQuery()
                    .All<RagdollInstanceLink, HealthState, IsDeadState, RagdollState, HybridCompanionLink>()
                    .None<IsDeadTag>();
}

// A death counts as confirmed once HealthState::DeathTick isn't 0. Until then the character is
// given time: with a death at tick 100 and a wait of 20 ticks, nothing happens up to tick 119, and
// tick 120 takes the death back.
void CharacterRagdollRollbackSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  const uint32_t tick = GetWorld().Single<net::GlobalGameTime>()->Time.InterpolationTick;
  const uint32_t wait = GetWorld().Single<DamageSystemSettings>()->PredictedDeathConfirmationTicks;
  Each(_characters, [&](Entity character) {
    // Copied, because Rollback removes IsDeadState before the log line uses the tick.
    const uint32_t deathTick = world.Get<IsDeadState>(character)->Tick;
    if (world.Get<HealthState>(character)->DeathTick != 0 || tick < deathTick + wait) return;
    Rollback(character);
    kLog.Info("Death prediction at tick {TickPredicted} roll backed at tick {TickRollbacked}", deathTick, tick);
  });
}

// The controller comes first, while the ragdoll and its link still exist. The ragdoll is destroyed
// before the link is removed, since the link supplies its entity. Without these components the
// character no longer matches the query, so one death is rolled back once.
void CharacterRagdollRollbackSystem::Rollback(Entity character) {
  engine::World& world = GetWorld();
  if (auto* controller = CharacterRagdollController::Of(world, character)) controller->RollbackRagdoll();
  world.Destroy(world.Get<RagdollInstanceLink>(character)->Entity);
  world.Remove<IsDeadState>(character);
  world.Remove<RagdollInstanceLink>(character);
  world.Remove<RagdollState>(character);
  world.Remove<RagdollDisabledTag>(character);
}

void CharacterRagdollCollisionSystem::Describe(engine::TypeBuilder<CharacterRagdollCollisionSystem>& t) {
  t.Base<engine::System>();
}
void CharacterRagdollCollisionSystem::Place(engine::SystemPlace& p) {
  p.In("FixedStepGroup").After("ExportPhysicsSystem").On(engine::WorldKind::Client, engine::WorldKind::Server);
}

void CharacterRagdollCollisionSystem::OnUpdate() {
  engine::World& world = GetWorld();
  for (const engine::CollisionEvent& event : world.Physics().CollisionEvents()) {
    const bool isBoneA = world.Has<RagdollBoneLink>(event.entityA);
    // Bones that touch each other don't count, or a ragdoll could activate itself.
    if (isBoneA && world.Has<RagdollBoneLink>(event.entityB)) continue;
    // If neither entity is a bone, this looks at entityB, and the event is dropped when that has
    // no owner link.
    const auto* owner = world.Get<RagdollOwnerLink>(isBoneA ? event.entityA : event.entityB);
    if (!owner || world.Has<AnimatorExclude>(owner->Entity)) continue;
    // Set here and not cleared, so several contacts in one step have the same effect as one.
    if (auto* instance = world.Get<RagdollInstanceLink>(owner->Entity)) instance->Activated = true;
  }
}

void CharacterRagdollDebugSystem::Describe(engine::TypeBuilder<CharacterRagdollDebugSystem>& t) {
  t.Base<engine::System>();
}
void CharacterRagdollDebugSystem::Place(engine::SystemPlace& p) {
  p.In("CharacterRagdollSystemGroup").Last().On(engine::WorldKind::Client);
}
void CharacterRagdollDebugSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_ragdollDebugEnable,
                         {"ragdoll.debug_draw_enable", "false", "Enable the debug draw on ragdoll"});
}

void CharacterRagdollDebugSystem::OnCreate() {
  // InPhysics hides ragdolls that have left the simulation. The joint query asks for no ragdoll
  // component, so it takes in every joint in physics.
  _bones = NewQuery().All<engine::Velocity, RagdollBoneLink, engine::InPhysics>();
  _joints = NewQuery().All<engine::Joint, engine::InPhysics>();
}

void CharacterRagdollDebugSystem::OnUpdate() {
  if (!_ragdollDebugEnable->BoolValue()) return;
  const engine::World& world = GetWorld();
  Each(_bones, [&](Entity bone) {
    const engine::Vec3 at = PoseOf(world, bone).position;
    engine::DrawDebugSphere(at, 0.03f, {0, 1, 0, 1});
    // The line ends where the bone would be after one second at its present velocity: at 2 metres
    // a second it is 2 metres long.
    engine::DrawDebugLine(at, at + world.Get<engine::Velocity>(bone)->linear, {1, 0.92156863f, 0.015686275f, 1});
  });
  Each(_joints, [&](Entity entity) {
    const engine::Joint& joint = *world.Get<engine::Joint>(entity);
    engine::DrawDebugLine(PoseOf(world, joint.bodyA).position, PoseOf(world, joint.bodyB).position, {1, 0, 0, 1});
  });
}

}  // namespace battle
