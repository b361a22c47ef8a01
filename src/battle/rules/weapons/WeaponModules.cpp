#include "battle/rules/weapons/WeaponModules.h"

#include "battle/rules/items/ItemEntityComponents.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/weapons/WeaponState.h"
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

items::Item* WeaponUtils::FindMagazine(const items::Item& weapon) {
  return items::ItemUtils::FindItemInSlotContainerBySlotType(
      weapon, static_cast<int32_t>(items::WeaponSlotType::Magazine), true);
}

void WeaponUtils::ApplyModules(engine::World& world, Entity weapon, const items::Item& item) {
  auto& settings = *world.Get<WeaponAimingSettings>(weapon);
  auto& typeInfo = *world.Get<WeaponTypeInfo>(weapon);
  const auto* firearm = item.GetComponent<items::FirearmComponent>();
  settings = {.Magnification = items::FirearmComponent::kDefaultMagnification,
              .AdsAnimationMultiplier = firearm ? firearm->Firearm().AdsAnimationMultiplier : 1};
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
  apply(item);
  if (const items::SlotItemsContainer* slots = items::GetSlots(item))
    for (const items::Item& module : slots->GetItems(true)) apply(module);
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
  _battleSession = &scope.Get<BattleSession>();
  _eventManager = &scope.Get<core::EventManager>();
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const items::ContainerChangedEventArgs& eventArgs) { HandleContainerChanged(eventArgs.ContainerItemId); },
      this);
}

void WeaponSlotsUpdateSystem::OnCreate() {
  _weapons = NewQuery().All<UsableItem, Weapon, ItemLink>();
  _changed = NewQuery().All<WeaponItemUpdatedTag, WeaponTypeInfo, WeaponAimingSettings, ItemLink>();
}

void WeaponSlotsUpdateSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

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
  });
}

}  // namespace battle
