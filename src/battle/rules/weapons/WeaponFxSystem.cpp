#include "battle/rules/weapons/WeaponFxSystem.h"

#include <utility>

#include "battle/rules/attributes/AttributesHolders.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/sound/BattleSounds.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/sound/SoundSystem.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/IItemsManager.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

const SoundEvent* SoundOf(Weapon::Action action, const BattleSounds& sounds) {
  switch (action) {
    case Weapon::Action::Charge:
      return sounds.Charge.Get();
    case Weapon::Action::ReloadStart:
    case Weapon::Action::ReloadWithAmmoChargedStart:
      return sounds.ReloadStart.Get();
    case Weapon::Action::Reload:
    case Weapon::Action::ReloadWithAmmoCharged:
      return sounds.Reload.Get();
    case Weapon::Action::ReloadEnd:
    case Weapon::Action::ReloadWithAmmoChargedEnd:
      return sounds.ReloadEnd.Get();
    default:
      return nullptr;
  }
}

}  // namespace

void WeaponFxSystem::Describe(engine::TypeBuilder<WeaponFxSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void WeaponFxSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server, engine::WorldKind::Client);
  p.Requires<net::GlobalGameTime>().NeedsServices();
}

void WeaponFxSystem::InjectFrom(engine::Scope& scope) {
  _soundSystem = BattleSounds::FindListener(scope, GetWorld());
  if (!_soundSystem) return;
  _itemsManager = &scope.Get<BattleSession>().ItemsManager();
  _calibers = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().CaliberSettings;
  _sounds = BattleSounds::Load();
  _objectsPool = scope.TryGet<ObjectsPool>();
  if (_objectsPool) _muzzleFlash = engine::Load<engine::Template>("Effects/MuzzleFlash");
}

void WeaponFxSystem::OnCreate() {
  _weapons = NewQuery().All<FirearmWeaponTag, UsableItem, WeaponInterpolatedState>();
}

void WeaponFxSystem::OnUpdate() {
  if (!_soundSystem || !_sounds.IsSucceeded() || (_muzzleFlash && !_muzzleFlash.IsDone())) return;
  const auto* sounds = _sounds.Result()->Root().Find<BattleSounds>();
  if (sounds) Each(_weapons, [&](Entity weapon) { Show(weapon, *sounds); });
}

void WeaponFxSystem::Show(Entity weapon, const BattleSounds& sounds) {
  engine::World& world = GetWorld();
  const WeaponInterpolatedState& state = *world.Get<WeaponInterpolatedState>(weapon);
  auto* shown = world.Get<WeaponFxState>(weapon);
  if (!shown) {  // what it did before isn't shown any more
    const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
    world.Add(weapon, WeaponFxState{tick, tick, tick, state.GripMode});
    if (_muzzleFlash.IsSucceeded()) _objectsPool->Prepare(_muzzleFlash.Result()->Root());
    return;
  }
  const UsableItem& usable = *world.Get<UsableItem>(weapon);
  const auto* aiming = world.Get<AimingState>(usable.Owner);
  if (!aiming) return;
  const TrackableSoundEventsPlayer* soundPlayer = BattleSounds::FindPlayer(world, usable.Owner);
  const auto play = [&](const SoundEvent* soundEvent, const SoundOverrideParameters& parameters) {
    if (soundEvent) _soundSystem->Play(*soundEvent, aiming->BarrelPoint, {}, parameters, soundPlayer);
  };

  if (state.FireTick > shown->LastFireTick) {
    shown->LastFireTick = state.FireTick;
    play(sounds.Shot.Get(), GetShotParameters(weapon));
    ShowMuzzleFlash(usable.Owner);
  }
  if (state.Action == Weapon::Action::Charge || IsReloading(state.Action)) {
    if (state.ActionStartTick > shown->LastActionTick) {
      shown->LastActionTick = state.ActionStartTick;
      play(SoundOf(state.Action, sounds), {});
    }
  }
  if (const auto last = std::exchange(shown->LastGripMode, state.GripMode); last != state.GripMode) {
    const bool goesIn = last == Weapon::GripMode::Normal && state.GripMode == Weapon::GripMode::AimDownSight;
    play(goesIn ? sounds.GoInAdsMode.Get() : sounds.GoOutAdsMode.Get(), {});
  }
  const auto* predicted = world.Get<WeaponPredictedState>(weapon);
  if (predicted && predicted->FireStartTick > shown->LastStartFireTick && predicted->AmmoInClip < 1) {
    shown->LastStartFireTick = predicted->FireStartTick;
    play(sounds.NoAmmoShot.Get(), {});
  }
}

void WeaponFxSystem::ShowMuzzleFlash(Entity shooter) {
  if (!_muzzleFlash.IsSucceeded()) return;
  const AimingState& aiming = *GetWorld().Get<AimingState>(shooter);
  _objectsPool->Spawn(_muzzleFlash.Result()->Root(), {aiming.BarrelPoint, aiming.AimRotation()});
}

SoundOverrideParameters WeaponFxSystem::GetShotParameters(Entity weapon) const {
  SoundOverrideParameters parameters;
  const items::Item* item = _itemsManager->Find(GetWorld().Get<UsableItem>(weapon)->ItemId);
  const auto* firearm = item ? item->GetComponent<items::FirearmComponent>() : nullptr;
  if (!firearm) return parameters;
  if (firearm->Firearm().ShotSoundId != 0) parameters.SoundId = firearm->Firearm().ShotSoundId;
  if (const float distance = _calibers->GetShotSoundMaxDistance(firearm->CaliberType()); distance >= 0)
    parameters.MaxDistance = parameters.MaxDistanceBase = distance;
  parameters.MaxDistanceScale = firearm->Firearm().ShotSoundMaxDistanceBaseMultiplier;
  if (const auto* attributes = GetWorld().Get<WeaponAttributesState>(weapon))
    *parameters.MaxDistanceScale *= attributes->ShotSoundMaxDistanceMultiplier;
  return parameters;
}

}  // namespace battle
