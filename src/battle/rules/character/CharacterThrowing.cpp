/*
 * Carries a throw through three timed actions, ThrowTake, ThrowAttack and ThrowEndAttack. Begin
 * sets the first one, and GoOn, which does not look at the clock itself and so must be called only
 * when the current phase is over, sets the next. The projectile is spawned on the step from
 * ThrowAttack to ThrowEndAttack; after the last phase, or when the throw fails,
 * CharacterHands::TakeBack ends the sequence. Client and server both run this code and build the
 * same projectile id from the same tick, but only the server uses up the item and reports its use.
 */
#include "battle/rules/character/CharacterThrowing.h"

#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterHands.h"
#include "battle/rules/projectiles/GhostProjectileSystems.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/statistics/StatisticsSystems.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Replicas.h"
#include "items/equipment/Equipment.h"
#include "items/operations/processing/ItemUsedOperation.h"
#include "items/weapons/WeaponAnimationSettingsData.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle::CharacterThrowing {

using engine::Entity;
using engine::Vec3;
using Action = CharacterBase::Action;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterThrowing");

// RegisterConfigVars has to run before the first throw on a server, because UseUp reads this
// pointer directly.
core::ConfigVar* _infiniteGrenades;

const items::ThrowAnimationDuration& Durations(const BattleSession& session) {
  return session.GetLoadableRepositoryManager()
      .GetRepository<items::IWeaponAnimationSettingsDataRepository>()
      ->GetData()
      .FastThrowGrenadeDuration;
}

// Returns the point above the character's right shoulder where the throw begins. Beside a wall, that point may lie
// behind it: there, the throw begins above the head.
Vec3 GetThrowingProjectileSpawnPoint(const engine::World& world, Entity character) {
  const bool isCrouching = world.Get<LocomotionState>(character)->Pose == LocomotionPose::Crouch;
  // Heights are in the character's own space. Crouching lowers the start of the throw by 0.424,
  // from 2.015 to 1.591.
  const float height = isCrouching ? 1.591f : 2.015f;
  const engine::Pose pose = engine::PoseOf(world, character);
  const Vec3 aboveHead = engine::TransformPoint(pose, {0, height, 0});
  const Vec3 aboveShoulder = engine::TransformPoint(pose, {0.417f, height, -0.163f});
  engine::CollisionHit wall;
  // The ray runs from the head to the shoulder, so a wall between the two is met from the
  // character's side. A ray begun at the shoulder could already start behind it.
  return world.Physics().Collisions().CastRay(aboveHead, aboveShoulder, kMapRay, wall) ? aboveHead : aboveShoulder;
}

// Fills the entity that the registry has just created. Its components go into the same
// EndSimulation command buffer as the creation, so they are not on the entity before that buffer
// is played back. The item must have a ProjectileComponent, which Throw has checked.
void SpawnProjectile(engine::World& world, Entity projectile, ProjectileId id, const items::Item& item, Entity owner,
                     Vec3 position) {
  const items::ProjectileComponentData& data = item.GetComponent<items::ProjectileComponent>()->GetData();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  // Aims from the spawn point and not from the character's position, so the path leads to the aim
  // point from either start. From (0, 2, 0) to an aim point at (0, 2, 10) the direction is (0, 0,
  // 1), which is multiplied by the speed below.
  const Vec3 direction = engine::Normalize(world.Get<AimingState>(owner)->AimPoint - position);
  GhostBouncingProjectile bouncing;
  bouncing.SetMaxCount(data.MaxBounceCount);
  bouncing.VelocityDecreaseFactor = data.ReflectionVelocityDecreaseFactor;

  engine::CommandBuffer& commands = world.Commands(engine::Point::EndSimulation);
  commands.Add(projectile, engine::Position{position});
  commands.Add(projectile, engine::Rotation());
  // The seed depends on the tick alone, so a client that predicts the throw and the server get the
  // same number without exchanging it.
  commands.Add(projectile, GhostProjectile{.Id = id,
                                           .SpawnerId = item.Id(),
                                           .StartPosition = position,
                                           .Owner = owner,
                                           .DataId = data.DataId,
                                           .CollidesWith = kShotsCollideWith,
                                           .SpawnTick = time.Tick,
                                           .RandomSeed = engine::Xorshift32::FromSeed(time.Tick).NextUInt()});
  commands.Add(projectile, GhostProjectileVelocity{direction * data.Speed});
  if (const auto* player = world.Get<engine::ReplicaOwner>(owner)) commands.Add(projectile, *player);
  commands.Add(projectile, GhostProjectileEffectState{.TriggerOn = data.TriggerCondition});
  commands.Add(projectile, bouncing);
  // Only timed projectiles get a timer. Seconds become whole ticks, rounded down: 1 second at a
  // tick interval of 0.03 is 33.3, so 33 ticks.
  if (data.TriggerCondition == items::ProjectileTriggerCondition::Timer)
    commands.Add(projectile,
                 ProjectileTimer{static_cast<uint32_t>(std::floor(data.TriggerTimerInSeconds / time.TickInterval))});
  commands.Add(projectile, ProjectileDamageEffect{data.DamageData, data.DamageEffectData,
                                                  static_cast<float>(data.MaterialPiercingPower)});
  commands.Add(projectile, ProjectileAreaOfEffect{data.AreaOfEffect, data.AreaOfEffectDimension});
}

// Returns whether the throw may go on. With infinite grenades the item is left alone; otherwise
// the operation runs in the name of the player's connection, and its failure stops the throw.
bool UseUp(BattleSession& session, int32_t playerId, const items::Item& item) {
  if (_infiniteGrenades->BoolValue()) return true;
  return session.ItemsOperationProcessor().Execute(std::make_shared<items::ItemUsedOperation>(item.Id()), {},
                                                   session.GetPlayerConnectionId(playerId));
}

// Returns true when the character may pass to ThrowEndAttack; false makes GoOn take back the
// hands' item. The item and the id are checked before UseUp, so a throw refused by those checks
// costs the player nothing.
bool Throw(engine::World& world, Entity character, BattleSession& session) {
  const core::UniqueId throwableId = world.Get<CharacterState>(character)->ActiveThrowableId;
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  const items::Equipment* equipment = session.GetPlayerEquipment(playerId);
  // A missing equipment, an empty id and an unknown item all end in a null component. An id whose
  // item is not in the equipment is therefore reported by the second error below.
  const items::Item* found = equipment && !throwableId.IsEmpty() ? equipment->FindItem(throwableId) : nullptr;
  const auto* component = found ? found->GetComponent<items::ProjectileComponent>() : nullptr;
  if (throwableId.IsEmpty()) {
    kLog.Error("Throwable item not found");
    return false;
  }
  if (!component) {
    kLog.Error("Throwable item {ItemId} is not projectile", throwableId);
    return false;
  }
  const items::ItemPtr item = const_cast<items::Item*>(found)->shared_from_this();  // UseUp deletes the last item
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  // Data id, player and tick tell throws apart. A client that plays tick 500 again builds the same
  // id and finds the projectile it has already spawned.
  const ProjectileId id(component->GetData().DataId, 0, playerId, tick);
  auto& registry = *world.Find<GhostProjectileRegistrySystem>();
  if (registry.IsProjectileWithIdExist(id)) {
    // Clients play the tick of the throw several times, but spawn the projectile only once.
    if (world.IsServer()) kLog.Error("Projectile with id {Id} already exist", id.AsValue());
    // On a client this counts as success, so a repeated tick still leads to ThrowEndAttack. On the
    // server a second projectile with the same id is refused.
    return world.IsClient();
  }
  // The item is used up before the spawn, so a refused operation leaves no projectile behind.
  if (world.IsServer() && !UseUp(session, playerId, *item)) return false;
  const Entity projectile = registry.SpawnProjectileWithId(id, world.Commands(engine::Point::EndSimulation));
  if (!projectile) {
    kLog.Error("Can't create projectile with id: {Id}", id.AsValue());
    return false;
  }
  SpawnProjectile(world, projectile, id, *item, character, GetThrowingProjectileSpawnPoint(world, character));
  if (world.IsServer())
    world.Create(ItemUsageEvent{.PlayerId = playerId, .ItemTemplateId = item->TemplateId(), .Count = 1});
  kLog.Info("Is client: {IsClient} Spawn projectile with id: {ProjectileId} at tick {Tick}", world.IsClient(),
            id.AsValue(), tick);
  return true;
}

}  // namespace

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_infiniteGrenades, {"character.infinite_grenades", "false",
                                             "Grenades will not be removed from inventory after use"});
}

// The action is set after LetGo, so ThrowTake is what remains, whatever LetGo does to the state.
// Switching to ThirdPerson also ends aiming down sight for the throw.
void Begin(engine::World& world, Entity character) {
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  CharacterState& state = *world.Get<CharacterState>(character);
  if (!session || state.ActiveThrowableId.IsEmpty()) return;
  CharacterHands::LetGo(world, character);
  state.ControlModeType = ControlModeType::ThirdPerson;
  state.SetAction(Action::ThrowTake, world.Single<net::GlobalGameTime>()->Time.Tick, Durations(*session).TakeDuration);
}

// Throw runs only in ThrowAttack, thanks to the order of the conditions. The last branch serves
// the regular end after ThrowEndAttack as well as a failed throw and a missing session.
void GoOn(engine::World& world, Entity character) {
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  BattleSession* session = BattleSessionAccessPoint::Find(world);
  CharacterState& state = *world.Get<CharacterState>(character);
  if (session && state.Action == Action::ThrowTake)
    state.SetAction(Action::ThrowAttack, tick, Durations(*session).AttackDuration);
  else if (session && state.Action == Action::ThrowAttack && Throw(world, character, *session))
    state.SetAction(Action::ThrowEndAttack, tick, Durations(*session).EndAttackDuration);
  else
    CharacterHands::TakeBack(world, character, tick);
}

}  // namespace battle::CharacterThrowing
