#include "battle/sound/BattleSounds.h"

#include <algorithm>
#include <cmath>

#include "battle/attributes/AttributesHolders.h"
#include "battle/character/AimingState.h"
#include "battle/character/CharacterAttributes.h"
#include "battle/character/CharacterState.h"
#include "battle/locomotion/LocomotionState.h"
#include "battle/projectiles/GhostProjectile.h"
#include "battle/session/BattleSession.h"
#include "battle/sound/SoundSystem.h"
#include "battle/weapons/WeaponState.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/IItemsManager.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

// Who is faster makes longer strides: metres, and those for each metre a second.
constexpr float kShortestStride = 0.5f;
constexpr float kStridePerSpeed = 0.25f;
constexpr float kMinStepSpeed = 0.3f;
constexpr float kFullVolumeSpeed = 6;

}  // namespace

void BattleSounds::Describe(engine::TypeBuilder<BattleSounds>& t) {
  t.Base<engine::Component>();
  t.Field("Shot", &BattleSounds::Shot);
  t.Field("Footstep", &BattleSounds::Footstep);
  t.Field("Explosion", &BattleSounds::Explosion);
}

void ServerSoundsSystem::Describe(engine::TypeBuilder<ServerSoundsSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ServerSoundsSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>().NeedsServices();
}

void ServerSoundsSystem::InjectFrom(engine::Scope& scope) {
  _soundSystem = scope.TryGet<ISoundSystem>();
  if (!_soundSystem) return;
  _itemsManager = &scope.Get<BattleSession>().ItemsManager();
  _calibers = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().CaliberSettings;
  _sounds = engine::Load<engine::Template>("Audio/BattleSounds");
}

void ServerSoundsSystem::OnCreate() {
  _weapons = NewQuery().All<FirearmWeaponTag, UsableItem, WeaponInterpolatedState, WeaponAttributesState>();
  _characters = NewQuery()
                    .All<net::PlayerId, LocomotionState, CharacterAttributesState, engine::Position>()
                    .None<CharacterBotOwner, IsDeadState>();
  _projectiles =
      NewQuery().All<GhostProjectile, GhostProjectileEffectState, engine::Position>().None<ExplosionHeardTag>();
}

void ServerSoundsSystem::OnUpdate() {
  if (!_soundSystem || !_sounds.IsSucceeded()) return;
  const auto* sounds = _sounds.Result()->Root().Find<BattleSounds>();
  if (!sounds) return;
  if (const SoundEvent* shot = sounds->Shot.Get()) PlayShots(*shot);
  if (const SoundEvent* footstep = sounds->Footstep.Get()) PlayFootsteps(*footstep);
  if (const SoundEvent* explosion = sounds->Explosion.Get()) PlayExplosions(*explosion);
}

void ServerSoundsSystem::PlayShots(const SoundEvent& soundEvent) {
  const engine::World& world = GetWorld();
  const uint32_t tick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick;
  Each(_weapons, [&](Entity weapon) {
    if (world.Get<WeaponInterpolatedState>(weapon)->FireTick != tick) return;
    const auto& usable = *world.Get<UsableItem>(weapon);
    const auto* aiming = world.Get<AimingState>(usable.Owner);
    const items::Item* item = _itemsManager->Find(usable.ItemId);
    const auto* firearm = item ? item->GetComponent<items::FirearmComponent>() : nullptr;
    if (!aiming || !firearm) return;
    SoundOverrideParameters parameters;
    if (firearm->Firearm().ShotSoundId != 0) parameters.SoundId = firearm->Firearm().ShotSoundId;
    if (const float distance = _calibers->GetShotSoundMaxDistance(firearm->CaliberType()); distance >= 0)
      parameters.MaxDistance = parameters.MaxDistanceBase = distance;
    parameters.MaxDistanceScale = firearm->Firearm().ShotSoundMaxDistanceBaseMultiplier *
                                  world.Get<WeaponAttributesState>(weapon)->ShotSoundMaxDistanceMultiplier;
    _soundSystem->Play(soundEvent, aiming->BarrelPoint, parameters, usable.OwnerPlayerId);
  });
}

void ServerSoundsSystem::PlayFootsteps(const SoundEvent& soundEvent) {
  engine::World& world = GetWorld();
  const float interval = world.Single<net::GlobalGameTime>()->Time.TickInterval;
  Each(_characters, [&](Entity character) {
    const auto& locomotion = *world.Get<LocomotionState>(character);
    const float speed = std::hypot(locomotion.CurrentVelocity.x, locomotion.CurrentVelocity.z);
    if (!locomotion.IsOnGround() || speed < kMinStepSpeed) return;
    auto* state = world.Get<FootstepState>(character);
    if (!state) state = world.Add(character, FootstepState());
    state->Distance += speed * interval;
    if (state->Distance < kShortestStride + speed * kStridePerSpeed) return;
    state->Distance = 0;
    const auto& attributes = *world.Get<CharacterAttributesState>(character);
    SoundOverrideParameters parameters;
    parameters.VolumeScale = std::min(speed / kFullVolumeSpeed, 1.0f) * attributes.MovementSoundVolumeMultiplier;
    parameters.MaxDistanceScale = attributes.MovementSoundMaxDistanceMultiplier;
    _soundSystem->Play(soundEvent, world.Get<engine::Position>(character)->value, parameters,
                       world.Get<net::PlayerId>(character)->Value);
  });
}

void ServerSoundsSystem::PlayExplosions(const SoundEvent& soundEvent) {
  engine::World& world = GetWorld();
  Each(_projectiles, [&](Entity projectile) {
    if (!world.Get<GhostProjectileEffectState>(projectile)->Triggered) return;
    world.Add(projectile, ExplosionHeardTag());
    const auto* owner = world.Get<net::PlayerId>(world.Get<GhostProjectile>(projectile)->Owner);
    _soundSystem->Play(soundEvent, world.Get<engine::Position>(projectile)->value, {}, owner ? owner->Value : 0);
  });
}

}  // namespace battle
