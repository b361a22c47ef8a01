/*
 * Registers the set of battle sounds, helps others find what they need to play them, and runs the
 * system that turns the state of entities into footsteps and explosions. Each update first
 * connects new figures to the sound system; once the set has loaded, it adds up how far characters
 * have walked and looks for projectiles that have gone off. Tags on the entities make sure that a
 * figure is set up, and an explosion heard, only once. Without a sound system nothing happens.
 */
#include "battle/sound/BattleSounds.h"

#include <algorithm>
#include <cmath>

#include "battle/character/CharacterAttributes.h"
#include "battle/character/CharacterState.h"
#include "battle/locomotion/LocomotionState.h"
#include "battle/projectiles/GhostProjectile.h"
#include "battle/scene/HybridCompanion.h"
#include "battle/sound/TrackableSoundEventsPlayer.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

// Who is faster makes longer strides: metres, and those for each metre a second.
constexpr float kShortestStride = 0.5f;
// At 2 metres a second a stride is 0.5 + 2 * 0.25 = 1 metre, so two steps a second; at 6 it is 2
// metres, so three.
constexpr float kStridePerSpeed = 0.25f;
// Slower than this counts as standing and makes no sound.
constexpr float kMinStepSpeed = 0.3f;
constexpr float kFullVolumeSpeed = 6;

}  // namespace

void BattleSounds::Describe(engine::TypeBuilder<BattleSounds>& t) {
  t.Base<engine::Component>();
  t.Field("Shot", &BattleSounds::Shot);
  t.Field("NoAmmoShot", &BattleSounds::NoAmmoShot);
  t.Field("Charge", &BattleSounds::Charge);
  t.Field("ReloadStart", &BattleSounds::ReloadStart);
  t.Field("Reload", &BattleSounds::Reload);
  t.Field("ReloadEnd", &BattleSounds::ReloadEnd);
  t.Field("GoInAdsMode", &BattleSounds::GoInAdsMode);
  t.Field("GoOutAdsMode", &BattleSounds::GoOutAdsMode);
  t.Field("Footstep", &BattleSounds::Footstep);
  t.Field("Explosion", &BattleSounds::Explosion);
  t.Field("Voices", &BattleSounds::Voices);
}

engine::AssetHandle<engine::Template> BattleSounds::Load() {
  // The result may not be there yet, so users have to check IsSucceeded before they read it.
  return engine::Load<engine::Template>("Audio/BattleSounds");
}

ISoundSystem* BattleSounds::FindListener(engine::Scope& scope, const engine::World& world) {
  // Thin clients stay silent even if their scope has a sound system. Callers take null as a sign
  // to play nothing.
  return world.Kind() == engine::WorldKind::ThinClient ? nullptr : scope.TryGet<ISoundSystem>();
}

TrackableSoundEventsPlayer* BattleSounds::FindPlayer(const engine::World& world, Entity character) {
  const engine::SceneObject* figure = FindCompanion(world, character);
  // Null when the character has no figure or the figure has no player; the Play calls below pass
  // that on as it is.
  return figure ? figure->Find<TrackableSoundEventsPlayer>() : nullptr;
}

void MovementSoundsSystem::Describe(engine::TypeBuilder<MovementSoundsSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void MovementSoundsSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server, engine::WorldKind::Client);
  p.Requires<net::GlobalGameTime>().NeedsServices();
}

void MovementSoundsSystem::InjectFrom(engine::Scope& scope) {
  _soundSystem = BattleSounds::FindListener(scope, GetWorld());
  // Without a sound system the set isn't even loaded.
  if (_soundSystem) _sounds = BattleSounds::Load();
}

void MovementSoundsSystem::OnCreate() {
  _newFigures = NewQuery().All<net::PlayerId, HybridCompanionLink>().None<HasSoundPlayerTag>();
  // Characters with CharacterBotOwner or IsDeadState make no footsteps.
  _characters = NewQuery()
                    .All<net::PlayerId, LocomotionState, CharacterAttributesState, engine::Position>()
                    .None<CharacterBotOwner, IsDeadState>();
  _projectiles =
      NewQuery().All<GhostProjectile, GhostProjectileEffectState, engine::Position>().None<ExplosionHeardTag>();
}

void MovementSoundsSystem::OnUpdate() {
  if (!_soundSystem) return;
  // Needs nothing from the set of sounds, so figures are connected while it is still loading.
  SetUpFigures();
  if (!_sounds.IsSucceeded()) return;
  const auto* sounds = _sounds.Result()->Root().Find<BattleSounds>();
  if (!sounds) return;
  if (const SoundEvent* footstep = sounds->Footstep.Get()) PlayFootsteps(*footstep);
  if (const SoundEvent* explosion = sounds->Explosion.Get()) PlayExplosions(*explosion);
}

void MovementSoundsSystem::SetUpFigures() {
  engine::World& world = GetWorld();
  Each(_newFigures, [&](Entity character) {
    // Added before the player is looked for, so a figure without one is tried once and not at
    // every update.
    world.Add(character, HasSoundPlayerTag());
    TrackableSoundEventsPlayer* player = BattleSounds::FindPlayer(world, character);
    if (!player) return;
    player->SetSoundSystem(*_soundSystem);
    player->OwnerId = world.Get<net::PlayerId>(character)->Value;
  });
}

void MovementSoundsSystem::PlayFootsteps(const SoundEvent& soundEvent) {
  engine::World& world = GetWorld();
  // Each update counts as one whole tick, so the distances rely on this running once a tick.
  const float interval = world.Single<net::GlobalGameTime>()->Time.TickDuration;
  Each(_characters, [&](Entity character) {
    const auto& locomotion = *world.Get<LocomotionState>(character);
    // Height is left out: falling or climbing alone makes no steps.
    const float speed = std::hypot(locomotion.CurrentVelocity.x, locomotion.CurrentVelocity.z);
    // The distance so far is kept, so a short stop or jump doesn't start the stride anew.
    if (!locomotion.IsOnGround() || speed < kMinStepSpeed) return;
    auto* state = world.Get<FootstepState>(character);
    // Made with the first movement; characters that never walk don't carry it.
    if (!state) state = world.Add(character, FootstepState());
    state->Distance += speed * interval;
    // At 2 metres a second and ticks of 0.05 seconds, each update adds 0.1 metres, and the stride
    // of 1 metre is full after about ten.
    if (state->Distance < kShortestStride + speed * kStridePerSpeed) return;
    // What goes beyond the stride is dropped, not carried over into the next.
    state->Distance = 0;
    const auto& attributes = *world.Get<CharacterAttributesState>(character);
    SoundOverrideParameters parameters;
    // Louder with speed: half at 3 metres a second, full from 6 on, and then scaled by the
    // character's own multiplier.
    parameters.VolumeScale = std::min(speed / kFullVolumeSpeed, 1.0f) * attributes.MovementSoundVolumeMultiplier;
    parameters.MaxDistanceScale = attributes.MovementSoundMaxDistanceMultiplier;
    _soundSystem->Play(soundEvent, world.Get<engine::Position>(character)->value, {}, parameters,
                       BattleSounds::FindPlayer(world, character));
  });
}

void MovementSoundsSystem::PlayExplosions(const SoundEvent& soundEvent) {
  engine::World& world = GetWorld();
  Each(_projectiles, [&](Entity projectile) {
    if (!world.Get<GhostProjectileEffectState>(projectile)->Triggered) return;
    // Takes the projectile out of the query, so that its explosion is heard once although
    // Triggered may stay set.
    world.Add(projectile, ExplosionHeardTag());
    const Entity thrower = world.Get<GhostProjectile>(projectile)->Owner;
    // The sound comes from where the projectile is, but goes through the player on the thrower's
    // figure.
    _soundSystem->Play(soundEvent, world.Get<engine::Position>(projectile)->value, {}, {},
                       BattleSounds::FindPlayer(world, thrower));
  });
}

}  // namespace battle
