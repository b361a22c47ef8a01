/*
 * Gives the raid's sounds their lookup helpers, and runs the system that makes figures and
 * explosions audible. Injection looks for a listener and starts loading the template; without a
 * listener each update returns at once. An update first connects new figures to the sound system,
 * which doesn't need the template, and then plays explosions once the template is there. Tags take
 * handled entities out of the queries, so a figure is set up once and an explosion is played once.
 */
#include "battle/rules/sound/BattleSounds.h"

#include "battle/rules/character/CharacterState.h"
#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/sound/FootOnGround.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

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
  t.Field("Explosion", &BattleSounds::Explosion);
}

engine::AssetHandle<engine::Template> BattleSounds::Load() {
  return engine::Load<engine::Template>("Audio/BattleSounds");
}

// A thin client gets null before the scope is asked; in other worlds null means that the scope has
// no sound system.
ISoundSystem* BattleSounds::FindListener(engine::Scope& scope, const engine::World& world) {
  return world.Kind() == engine::WorldKind::ThinClient ? nullptr : scope.TryGet<ISoundSystem>();
}

TrackableSoundEventsPlayer* BattleSounds::FindPlayer(const engine::World& world, Entity character) {
  const engine::SceneObject* figure = FindCompanion(world, character);
  return figure ? figure->Find<TrackableSoundEventsPlayer>() : nullptr;
}

void MovementSoundsSystem::Describe(engine::TypeBuilder<MovementSoundsSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void MovementSoundsSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server, engine::WorldKind::Client).NeedsServices();
}

void MovementSoundsSystem::InjectFrom(engine::Scope& scope) {
  _soundSystem = BattleSounds::FindListener(scope, GetWorld());
  // The template is loaded just where something listens, so this system requests nothing in a
  // world without a sound system.
  if (_soundSystem) _sounds = BattleSounds::Load();
}

void MovementSoundsSystem::OnCreate() {
  _newFigures = NewQuery().All<net::PlayerId, HybridCompanionLink>().None<HasSoundPlayerTag>();
  _projectiles =
      NewQuery().All<GhostProjectile, GhostProjectileEffectState, engine::Position>().None<ExplosionHeardTag>();
}

void MovementSoundsSystem::OnUpdate() {
  if (!_soundSystem) return;
  SetUpFigures();
  // Projectiles that trigger before the template has loaded stay untagged, so their explosion
  // plays in a later update if they still exist.
  if (!_sounds.IsSucceeded()) return;
  const auto* sounds = _sounds.Result()->Root().Find<BattleSounds>();
  if (!sounds) return;
  if (const SoundEvent* explosion = sounds->Explosion.Get()) PlayExplosions(*explosion);
}

// Bots make no steps that other bots would hear.
void MovementSoundsSystem::SetUpFigures() {
  engine::World& world = GetWorld();
  Each(_newFigures, [&](Entity character) {
    // Tagged before the checks, so a figure that lacks a player or feet isn't looked at again in
    // the next update.
    world.Add(character, HasSoundPlayerTag());
    const engine::SceneObject* figure = FindCompanion(world, character);
    auto* player = figure ? figure->Find<TrackableSoundEventsPlayer>() : nullptr;
    if (!player) return;
    player->SetSoundSystem(*_soundSystem);
    player->OwnerId = world.Get<net::PlayerId>(character)->Value;
    auto* feet = figure->Find<FootOnGround>();
    // Without SetWorld the feet disable themselves at their next late update, which is what keeps
    // a server's bot from making steps.
    if (!feet || (world.IsServer() && world.Has<CharacterBotOwner>(character))) return;
    if (world.IsServer()) feet->SetServerMode();
    feet->SetWorld(world);
  });
}

void MovementSoundsSystem::PlayExplosions(const SoundEvent& soundEvent) {
  engine::World& world = GetWorld();
  Each(_projectiles, [&](Entity projectile) {
    if (!world.Get<GhostProjectileEffectState>(projectile)->Triggered) return;
    // Without the tag the sound would start again in each update that still finds the projectile
    // triggered.
    world.Add(projectile, ExplosionHeardTag());
    const Entity thrower = world.Get<GhostProjectile>(projectile)->Owner;
    _soundSystem->Play(soundEvent, world.Get<engine::Position>(projectile)->value, {}, {},
                       BattleSounds::FindPlayer(world, thrower));
  });
}

}  // namespace battle
