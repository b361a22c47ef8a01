/*
 * Plays the sounds, animations and visual effects of weapons by comparing their state with what
 * was last shown. WeaponFxInitSystem waits for a weapon's scene model, sets up its sounds and
 * effects and adds WeaponFxState. From then on WeaponFxSystem handles the weapon: it compares
 * ticks, ids and modes with those in WeaponFxState and stores the new ones, so that each change is
 * shown once. Both systems share the WeaponFxResources singleton, which holds the object pool, the
 * cache of ammo shells and the mode.
 */
#include "battle/rules/weapons/WeaponFxSystem.h"

#include <utility>

#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/visuals/WeaponAnimator.h"
#include "battle/stage/visuals/WeaponSfx.h"
#include "battle/stage/visuals/WeaponVfx.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/Item.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using Action = Weapon::Action;

static const engine::Logger kLog = engine::Logger::Get("WeaponFxInitSystem");

// --- WeaponFxInitSystem

void WeaponFxInitSystem::Describe(engine::TypeBuilder<WeaponFxInitSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void WeaponFxInitSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").After("WeaponSpawnHandlerSystem");
  p.Requires<net::GlobalGameTime>().Requires<WeaponFxResources>().NeedsServices();
}

void WeaponFxInitSystem::InjectFrom(engine::Scope& scope) {
  _calibers = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().CaliberSettings;
  auto* objectsPool = GetWorld().HasPresentation() ? scope.TryGet<ObjectsPool>() : nullptr;
  // The mode is Normal only if there is a pool. The code that spawns or prepares effects relies on
  // this and uses ObjectsPool without a null check.
  GetWorld().SetSingle(
      WeaponFxResources{objectsPool, {}, objectsPool ? FxSystemMode::Normal : FxSystemMode::OnlySounds});
}

void WeaponFxInitSystem::OnCreate() {
  // A weapon stays in this query until it has WeaponFxState, which is what makes the setup happen
  // once.
  _weapons = NewQuery()
                 .All<WeaponInterpolatedState, UsableItem, Weapon, HybridCompanionLink, ItemLink>()
                 .None<WeaponFxState>();
}

void WeaponFxInitSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_weapons, [&](Entity weapon) {
    const engine::SceneObject* model = FindCompanion(world, weapon);
    // The model may not be there yet. Without WeaponFxState the weapon is found again by the next
    // update.
    if (!model) return;
    auto* effects = model->Find<WeaponVfx>();
    // Starts from the current tick: effects of earlier actions aren't shown.
    Commands().Add(weapon, WeaponFxState{.LastFireTick = tick,
                                         .LastActionTick = tick,
                                         .LastStartFireTick = tick,
                                         .LastEndFireTick = tick,
                                         .EndFireTickDelay = effects ? effects->SmokeEffect.SmokeDelayInTick : 0,
                                         .LastGripMode = world.Get<WeaponInterpolatedState>(weapon)->GripMode});
    const items::ItemPtr& item = world.Get<ItemLink>(weapon)->Item;
    auto* sounds = model->Find<WeaponSfx>();
    // Sounds are set up before the check for WeaponVfx, so a weapon without visual effects can
    // still be heard.
    if (item && sounds) SetUpShotSound(*item, *sounds);
    // Logged once per weapon, since WeaponFxState has already been queued and takes the weapon out
    // of the query.
    if (!effects)
      return kLog.Error("Component {Component} is missing for weapon {ItemId}", "WeaponVfx",
                        world.Get<UsableItem>(weapon)->ItemId);
    if (item && world.Single<WeaponFxResources>()->FxSystemMode == FxSystemMode::Normal)
      PrepareEffects(*item, *effects);
  });
}

void WeaponFxInitSystem::SetUpShotSound(const items::Item& item, WeaponSfx& sounds) const {
  const auto* component = item.GetComponent<items::FirearmComponent>();
  if (!component) return;
  const auto& firearm = component->Firearm();
  // Values that the item doesn't set leave those of the model in place. For the id that means 0,
  // for the two distances below a negative number, so a distance of 0 is applied.
  if (firearm.ShotSoundId != 0) sounds.SetShotSoundId(firearm.ShotSoundId);
  if (const float distance = _calibers->GetShotSoundMaxDistance(component->CaliberType()); distance >= 0)
    sounds.SetShotSoundMaxDistance(distance);
  if (firearm.ShotSoundMaxDistanceBaseMultiplier >= 0)
    sounds.SetShotSoundMaxDistanceMultiplier(firearm.ShotSoundMaxDistanceBaseMultiplier);
}

void WeaponFxInitSystem::PrepareEffects(const items::Item& item, WeaponVfx& effects) {
  engine::World& world = GetWorld();
  WeaponFxResources& resources = *world.Single<WeaponFxResources>();
  const auto prepare = [&](const engine::AssetRef<engine::Template>& effect) {
    // Prepares the pool ahead of the first shot. Unset references are skipped, as a weapon needn't
    // have every effect.
    if (effect) resources.ObjectsPool->Prepare(effect->Root());
  };
  prepare(effects.SmokeEffect.VfxTemplate);
  for (const auto& smoke : effects.SmokeEffect.VfxTemplateFromItem) prepare(smoke.VfxTemplate);
  prepare(effects.MuzzleFlash.VfxTemplate);

  AmmoShellEntitiesCache& shells = resources.AmmoShellEntitiesCache;
  const auto add = [&](const core::UniqueId& cartridgeTemplateId, const engine::AssetRef<engine::Template>& shell) {
    if (shell) shells.RegisterEntityTemplateFor(item.TemplateId(), cartridgeTemplateId, *shell, world);
  };
  // Shells are registered by weapon template and cartridge template. The Empty id stands for the
  // default shell, which is chosen at the end of this method and stays until UpdateCartridge finds
  // one for the fired cartridge.
  add(core::UniqueId::Empty, effects.AmmoShell.ShellTemplate);
  for (const auto& shell : effects.AmmoShell.ShellTemplateFromItem) add(shell.ItemTemplateId, shell.VfxTemplate);
  effects.SetAmmoShellEntityTemplate(shells.GetEntityTemplateFor(item.TemplateId(), core::UniqueId::Empty), world);
}

// --- WeaponFxSystem

struct WeaponFxSystem::Shown {
  // Gathers what the update of one weapon needs. The state, WeaponFxState and resources are
  // references into the world, so writing to `last` through a const Shown changes the component.
  // An instance is meant to live no longer than one pass over its weapon.
  Shown(engine::World& world, Entity weapon, const engine::SceneObject& model)
      : weapon(weapon),
        state(*world.Get<WeaponInterpolatedState>(weapon)),
        last(*world.Get<WeaponFxState>(weapon)),
        resources(*world.Single<WeaponFxResources>()),
        visual(model.Find<WeaponVisual>()),
        effects(resources.FxSystemMode == FxSystemMode::Normal ? model.Find<WeaponVfx>() : nullptr),
        sounds(model.Find<WeaponSfx>()),
        animator(model.Find<WeaponAnimator>()) {}

  void Spawn(const engine::SceneObject& effect, engine::Transform& point,
             std::vector<engine::Ref<engine::SceneObject>>* instances = nullptr) const {
    // The instance is attached to the object of the point. It is recorded only if the caller
    // passes a list, as UpdateSmoke does in order to have the smoke removed later.
    engine::SceneObject* instance = resources.ObjectsPool->Spawn(effect, point.Object());
    if (instance && instances) instances->emplace_back(instance);
  }

  Entity weapon;
  const WeaponInterpolatedState& state;
  WeaponFxState& last;
  // Must be declared before `effects`, whose initializer reads the mode from it: members are
  // initialized in the order of declaration.
  WeaponFxResources& resources;
  WeaponVisual* visual;
  WeaponVfx* effects;  // null where only sounds are played
  WeaponSfx* sounds;
  WeaponAnimator* animator;
};

void WeaponFxSystem::Describe(engine::TypeBuilder<WeaponFxSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void WeaponFxSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Requires<net::GlobalGameTime>().Requires<WeaponFxResources>();
}

void WeaponFxSystem::OnCreate() {
  _weapons = NewQuery().All<WeaponInterpolatedState, Weapon, HybridCompanionLink, WeaponFxState>();
}

void WeaponFxSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.PredictedTick;
  Each(_weapons, [&](Entity entity) {
    const engine::SceneObject* model = FindCompanion(world, entity);
    if (!model) return;
    const Shown weapon(world, entity, *model);
    // The order matters: the cartridge and the modules come before the shot, so that it ejects the
    // right shell and uses the current silencer and muzzle flash. The smoke comes last, since a
    // new shot restarts its delay.
    UpdateCartridge(weapon);
    UpdateModules(weapon);
    UpdateShot(weapon);
    UpdateActions(weapon);
    UpdateGripMode(weapon);
    // Other players' weapons have no WeaponPredictedState.
    const auto* predicted = world.Get<WeaponPredictedState>(entity);
    if (!predicted) return;
    // Plays the dry click at most once for each FireStartTick, because the tick is stored along
    // with it. The tick is stored even if the weapon has no sounds.
    if (predicted->FireStartTick > weapon.last.LastStartFireTick && predicted->AmmoInClip < 1) {
      weapon.last.LastStartFireTick = predicted->FireStartTick;
      if (weapon.sounds) weapon.sounds->NoAmmoShot();
    }
    UpdateSmoke(weapon, tick);
  });
}

void WeaponFxSystem::UpdateCartridge(const Shown& weapon) const {
  const core::UniqueId& cartridge = weapon.state.FireCartridgeTemplateId;
  if (cartridge.IsEmpty() || cartridge == weapon.last.LastCartridgeTemplateId) return;
  // Stored before the lookups, so a cartridge without a shell of its own is looked up once and not
  // in every update. The weapon then goes on ejecting its current shell.
  weapon.last.LastCartridgeTemplateId = cartridge;
  const auto* link = GetWorld().Get<ItemLink>(weapon.weapon);
  if (!weapon.effects || !link || !link->Item) return;
  const Entity shell =
      weapon.resources.AmmoShellEntitiesCache.GetEntityTemplateFor(link->Item->TemplateId(), cartridge);
  if (shell) weapon.effects->SetAmmoShellEntityTemplate(shell, GetWorld());
}

void WeaponFxSystem::UpdateModules(const Shown& weapon) const {
  const auto* modules = GetWorld().Get<WeaponModulesChangedEvent>(weapon.weapon);
  if (!modules) return;
  // The ids are copied because the event is removed below. UpdateShot needs the silencer to choose
  // the sound, UpdateSmoke the muzzle plugin to choose the smoke.
  weapon.last.LastMuzzlePluginTemplateId = modules->MuzzlePluginTemplateId;
  weapon.last.LastSilencerTemplateId = modules->SilencerTemplateId;
  Commands().Remove<WeaponModulesChangedEvent>(weapon.weapon);
  // The new module may have a muzzle flash of its own.
  const auto* flash = weapon.effects ? weapon.effects->GetMuzzleFlashVfxTemplate() : nullptr;
  if (flash) weapon.resources.ObjectsPool->Prepare(*flash);
}

void WeaponFxSystem::UpdateShot(const Shown& weapon) const {
  // Only the latest shot is known here. If several were fired since the last update, they are
  // shown as one.
  if (weapon.state.FireTick <= weapon.last.LastFireTick) return;
  // Setting LastEndFireTick back to the tick of the shot arms the smoke again, see UpdateSmoke.
  weapon.last.LastFireTick = weapon.last.LastEndFireTick = weapon.state.FireTick;
  if (WeaponVfx* effects = weapon.effects) {
    if (effects->CanSpawnShell()) effects->SpawnAmmoShell(Commands());
    // The flash needs a template and a spawn point on the model; without either the shot goes on
    // with sound and animation.
    const auto* flash = effects->CanSpawnMuzzleFlash() ? effects->GetMuzzleFlashVfxTemplate() : nullptr;
    engine::Transform* muzzle = weapon.visual ? weapon.visual->MuzzleFlashSpawnPoint() : nullptr;
    if (flash && muzzle) weapon.Spawn(*flash, *muzzle);
  }
  if (weapon.sounds) {
    // The distance modifier has to be set before Shot() is called, so that it applies to this
    // shot.
    if (const auto* attributes = GetWorld().Get<WeaponAttributesState>(weapon.weapon))
      weapon.sounds->SetShotSoundMaxDistanceModifier(attributes->ShotSoundMaxDistanceMultiplier);
    weapon.sounds->Shot(!weapon.last.LastSilencerTemplateId.IsEmpty());
  }
  if (weapon.animator) weapon.animator->Shot();
  // A new shot clears the smoke left by the previous ones. The exchange empties the list in
  // WeaponFxState first, and the returned list lives until the end of the loop.
  for (const auto& smoke : std::exchange(weapon.last.Smoke, {}))
    if (smoke) ObjectsPool::DestroyObject(*smoke);
}

void WeaponFxSystem::UpdateActions(const Shown& weapon) const {
  const Action action = weapon.state.Action;
  // Other actions return without storing their tick, so LastActionTick holds the start of the last
  // charge or reload shown.
  if ((action != Action::Charge && !IsReloading(action)) || weapon.state.ActionStartTick <= weapon.last.LastActionTick)
    return;
  weapon.last.LastActionTick = weapon.state.ActionStartTick;
  const bool ammoCharged = IsAmmoChargedDuringReload(action);
  // WeaponSfx and WeaponAnimator are told the same things through methods of the same names, so
  // one generic lambda serves both. Either may be missing from the model. The variants with and
  // without a charged round lead to the same call and differ in the argument.
  const auto tell = [&](auto* receiver) {
    if (!receiver) return;
    if (action == Action::Charge) receiver->Charge();
    if (action == Action::ReloadStart || action == Action::ReloadWithAmmoChargedStart)
      receiver->ReloadStart(ammoCharged);
    if (action == Action::Reload || action == Action::ReloadWithAmmoCharged) receiver->Reload(ammoCharged);
    if (action == Action::ReloadEnd || action == Action::ReloadWithAmmoChargedEnd) receiver->ReloadEnd(ammoCharged);
  };
  tell(weapon.sounds);
  tell(weapon.animator);
}

void WeaponFxSystem::UpdateGripMode(const Shown& weapon) const {
  const Weapon::GripMode mode = weapon.state.GripMode;
  // The mode is stored even if the weapon has no sounds, and the old value decides below which
  // sound is played.
  const Weapon::GripMode last = std::exchange(weapon.last.LastGripMode, mode);
  if (last == mode || !weapon.sounds) return;
  // Only the step from Normal to AimDownSight counts as raising the sights. Any other change of
  // mode plays the sound for leaving them.
  if (last == Weapon::GripMode::Normal && mode == Weapon::GripMode::AimDownSight)
    weapon.sounds->GoInAdsMode();
  else
    weapon.sounds->GoOutAdsMode();
}

void WeaponFxSystem::UpdateSmoke(const Shown& weapon, uint32_t tick) const {
  const uint32_t delay = weapon.last.EndFireTickDelay, fireTick = weapon.state.FireTick;
  // With a delay of 20 and a shot at tick 100, LastEndFireTick is 100 and nothing happens up to
  // tick 119. At 120 it becomes 120 and the smoke appears; after that the second test stops it.
  // Another shot at 110 moves the smoke to 130, so it shows only after a pause in firing. With a
  // delay of 0 the second test holds at once, and there is no smoke.
  if (tick - fireTick < delay || weapon.last.LastEndFireTick >= fireTick + delay) return;
  // Marked as done before the checks below, so there is one attempt for each pause even if the
  // weapon can't smoke.
  weapon.last.LastEndFireTick = fireTick + delay;
  if (!weapon.effects || !weapon.effects->CanSpawnSmoke()) return;
  const auto* smoke = weapon.effects->GetSmokeVfxTemplate(weapon.last.LastMuzzlePluginTemplateId);
  engine::Transform* point = weapon.visual ? weapon.visual->SmokeSpawnPoint() : nullptr;
  if (!smoke || !point) return;
  // The number is read once, before the first spawn. The instances go into WeaponFxState, where
  // the next shot finds and destroys them.
  for (int32_t left = weapon.effects->SmokeToSpawn(); left > 0; --left)
    weapon.Spawn(*smoke, *point, &weapon.last.Smoke);
}

}  // namespace battle
