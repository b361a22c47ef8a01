/*
 * Turns changes of a weapon's modules into aiming settings, handle animations and points taken
 * from the model, in steps linked by tags. A container event only tags the weapons it concerns;
 * the next update applies the modules to the components, stamps the tick and asks the model to
 * show them. A second tag then stays on the weapon until the model's assets are loaded, when the
 * sight and muzzle points are read and WeaponModulesChangedEvent is added. Thus aiming follows a
 * new module before its model is there.
 */
#include "battle/rules/weapons/WeaponModules.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

namespace {

WeaponVisual* FindVisual(const engine::World& world, Entity weapon) {
  const engine::SceneObject* visual = FindCompanion(world, weapon);
  return visual ? visual->Find<WeaponVisual>() : nullptr;
}

// A module in the suppressor slot sets the muzzle id whatever it is, while the silencer id needs a
// SilencerComponent. A part without that component in this slot gives a muzzle id and no silencer
// id. A silencer built into the weapon counts under the weapon's own template until a module
// replaces it.
WeaponModulesChangedEvent FindMuzzleModules(const items::Item& weapon) {
  WeaponModulesChangedEvent modules;
  if (!weapon.HasComponent<items::FirearmComponent>()) return modules;
  if (weapon.HasComponent<items::SilencerComponent>()) modules.SilencerTemplateId = weapon.TemplateId();
  const items::SlotItemsContainer* slots = items::GetSlots(weapon);
  if (!slots) return modules;
  for (const items::Item& module : slots->GetItems(true)) {
    if (module.HasComponent<items::SilencerComponent>()) modules.SilencerTemplateId = module.TemplateId();
    // Asks the module's direct parent, which may be another module rather than the weapon.
    const items::SlotItemsContainer* parent = items::GetSlots(*module.Parent());
    const items::ItemSlot* slot = parent ? parent->FindSlotWithItemId(module.Id()) : nullptr;
    if (slot && slot->Type() == static_cast<int32_t>(items::WeaponSlotType::Suppressor))
      modules.MuzzlePluginTemplateId = module.TemplateId();
  }
  return modules;
}

}  // namespace

items::Item* WeaponUtils::FindMagazine(const items::Item& weapon) {
  return items::ItemUtils::FindItemInSlotContainerBySlotType(
      weapon, static_cast<int32_t>(items::WeaponSlotType::Magazine), true);
}

void WeaponUtils::ApplyModules(engine::World& world, Entity weapon, const items::Item& item) {
  auto& settings = *world.Get<WeaponAimingSettings>(weapon);
  auto& typeInfo = *world.Get<WeaponTypeInfo>(weapon);
  const auto* firearm = item.GetComponent<items::FirearmComponent>();
  // Starts from defaults so that a removed sight leaves nothing behind. SightPoint is carried over
  // because it comes from the model, in TakePointsFromVisual, and not from the items.
  settings = {.Magnification = items::FirearmComponent::kDefaultMagnification,
              .AdsAnimationMultiplier = firearm ? firearm->Firearm().AdsAnimationMultiplier : 1,
              .SightPoint = settings.SightPoint};
  if (firearm) typeInfo.TacticalHandleAnimationType = firearm->Handling().TacticalHandleAnimationType;
  bool hasSight = false;
  const auto apply = [&](const items::Item& module) {
    if (const auto* sight = module.GetComponent<items::SightComponent>()) {
      settings.AimDownSightMode = sight->AimDownSightMode();
      settings.Magnification = sight->Magnification();
      hasSight = true;
    }
    const auto* handle = module.GetComponent<items::FirearmTacticalHandleComponent>();
    if (handle && firearm) typeInfo.TacticalHandleAnimationType = handle->TacticalHandleAnimationType();
  };
  // The weapon goes first, so that a module's sight or handle replaces a built-in one.
  apply(item);
  if (const items::SlotItemsContainer* slots = items::GetSlots(item))
    for (const items::Item& module : slots->GetItems(true)) apply(module);
  // For a firearm its own setting decides, whatever sights it has; any other weapon needs a sight.
  if (firearm ? firearm->Firearm().SupportAdsMode : hasSight)
    world.Add(weapon, SupportAdsMode());
  else
    world.Remove<SupportAdsMode>(weapon);
}

void WeaponSlotsUpdateSystem::Describe(engine::TypeBuilder<WeaponSlotsUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void WeaponSlotsUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Before("AttributesUpdateSystemGroup");
  p.NeedsServices().Requires<net::GlobalGameTime>();
}

void WeaponSlotsUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  // Dropping an earlier subscription first keeps a repeated injection from handling each event
  // twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const items::ContainerChangedEventArgs& eventArgs) { HandleContainerChanged(eventArgs.ContainerItemId); },
      this);
}

void WeaponSlotsUpdateSystem::OnCreate() {
  _weapons = NewQuery().All<UsableItem, Weapon, ItemLink>();
  _changed = NewQuery().All<WeaponItemUpdatedTag, WeaponTypeInfo, WeaponAimingSettings, ItemLink>();
  _changedVisuals = NewQuery().All<WeaponVisualUpdatedTag, WeaponAimingSettings, ItemLink>();
}

void WeaponSlotsUpdateSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

// Changes in containers without slots are skipped. A weapon is tagged when the changed item is the
// weapon itself or lies inside it, such as a module with slots of its own. Several events before
// the next update lead to one pass.
void WeaponSlotsUpdateSystem::HandleContainerChanged(const core::UniqueId& containerItemId) {
  const items::Item* changed = _battleSession->ItemsManager().Find(containerItemId);
  if (!changed || !items::GetSlots(*changed)) return;
  Each(_weapons, [&](Entity weapon) {
    const items::ItemPtr& item = GetWorld().Get<ItemLink>(weapon)->Item;
    if (item && items::ItemUtils::IsSameOrInside(changed, *item)) GetWorld().Add(weapon, WeaponItemUpdatedTag());
  });
}

void WeaponSlotsUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_changed, [&](Entity weapon) {
    world.Remove<WeaponItemUpdatedTag>(weapon);
    WeaponUtils::ApplyModules(world, weapon, *world.Get<ItemLink>(weapon)->Item);
    world.Get<WeaponTypeInfo>(weapon)->ChangedTick = tick;
    ShowModules(weapon);
  });
  Each(_changedVisuals, [this](Entity weapon) { TakePointsFromVisual(weapon); });
}

void WeaponSlotsUpdateSystem::ShowModules(Entity weapon) {
  auto* visual = FindVisual(GetWorld(), weapon);
  if (!visual) return;  // the visual shows the modules once it is loaded
  if (const items::SlotItemsContainer* slots = items::GetSlots(*GetWorld().Get<ItemLink>(weapon)->Item))
    visual->UpdateFrom(*slots, false, true);
  // Weapons without slots are tagged too, since their points also have to be read.
  GetWorld().Add(weapon, WeaponVisualUpdatedTag());
}

// Tried again on each update while the assets load, as the tag stays until they are ready or the
// model is gone. A model without a bullet spawn point leaves BarrelShootPoint as it was, at first
// the estimate from GetBarrelShootPoint.
void WeaponSlotsUpdateSystem::TakePointsFromVisual(Entity weapon) {
  engine::World& world = GetWorld();
  WeaponVisual* visual = FindVisual(world, weapon);
  if (visual && !visual->CheckAssetsLoaded()) return;
  world.Remove<WeaponVisualUpdatedTag>(weapon);
  if (!visual) return;
  if (!world.HasPresentation()) visual->DisableRenderers();
  world.Get<WeaponAimingSettings>(weapon)->SightPoint = visual->GetSightAttachLocalPoint();
  auto* characteristics = world.Get<WeaponCharacteristics>(weapon);
  if (characteristics && visual->BulletSpawnPoint())
    characteristics->BarrelShootPoint = visual->GetBulletSpawnLocalPoint();
  world.Add(weapon, FindMuzzleModules(*world.Get<ItemLink>(weapon)->Item));
}

}  // namespace battle
