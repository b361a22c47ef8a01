/*
 * Carries cartridges and their number between a magazine item and the weapon entity that uses it.
 * The first system reads the item into the weapon's CartridgesList, the second writes the weapon's
 * count back to the item, and the third, on servers, brings magazines changed in the inventory to
 * the weapon. WeaponPredictedState::MagazineId ties weapon and item together, and MagazineCache
 * remembers what was last read or counted, so that neither direction undoes the other.
 */
#include "battle/rules/weapons/Magazines.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "core/events/EventManager.h"
#include "core/values/MathUtils.h"
#include "engine/entity/World.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/operations/cartridges/MagazineUtils.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using items::MagazineComponent;

// --- WeaponMagazineUpdateSystem: cartridges from the item to the weapon

void WeaponMagazineUpdateSystem::Describe(engine::TypeBuilder<WeaponMagazineUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void WeaponMagazineUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Before("WeaponMagazineItemUpdateSystem").NeedsServices();
}

void WeaponMagazineUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _itemTemplates);
}

void WeaponMagazineUpdateSystem::OnCreate() {
  _logger = engine::Logger::Get(GetWorld().Name() + ".WeaponMagazineUpdateSystem");
  _weapons = NewQuery()
                 .All<Weapon, MagazineCache, CartridgesList, WeaponPredictedState, WeaponInterpolatedState>()
                 .All<engine::Predicted>();
}

void WeaponMagazineUpdateSystem::OnUpdate() {
  Each(_weapons, [this](Entity weapon) { Update(weapon); });
}

// Rebuilds the list only when the magazine is another one, its hash differs or it holds more than
// was cached. With 30 cached, an item with the same hash and 27 cartridges keeps the list, while
// 31 causes a new reading.
void WeaponMagazineUpdateSystem::Update(Entity weapon) {
  engine::World& world = GetWorld();
  MagazineCache& cache = *world.Get<MagazineCache>(weapon);
  auto& predicted = *world.Get<WeaponPredictedState>(weapon);
  const auto isCurrent = [&cache](const MagazineComponent& magazine) {  // shots only lower the number of cartridges
    return magazine.CartridgesHash() == cache.CartridgesHash && magazine.CartridgesLeft() <= cache.CartridgesLeft;
  };
  // A cached id without an item means that the item was found but is no magazine. It is skipped
  // here, so that error is logged once and not on each update.
  if (cache.Id == predicted.MagazineId &&
      (!cache.MagazineItem || isCurrent(*cache.MagazineItem->GetComponent<MagazineComponent>())))
    return;
  CartridgesList& cartridges = *world.Get<CartridgesList>(weapon);
  // Emptied before the lookup, so a weapon whose magazine is gone or not found keeps no cartridges
  // of the previous one.
  cartridges.Clear();
  const core::UniqueId id = predicted.MagazineId;
  items::Item* item = id.IsEmpty() ? nullptr : _battleSession->ItemsManager().Find(id);
  if (!item) {  // clients may receive the magazine's id before its item
    if (!id.IsEmpty() && cache.MissingId != id) _logger.Error("Can't find magazine with id {ItemId}", id);
    // Id stays empty, so it still differs from the wanted id and the search is repeated on the
    // next update. MissingId only keeps the error from being logged again.
    cache = {.MissingId = id};
    return;
  }
  // CountInWeapon is the memory of WeaponMagazineItemUpdateSystem. It is kept, because a new
  // reading of the cartridges must not look like a change of the count there.
  cache = {.Id = id, .CountInWeapon = cache.CountInWeapon};
  const auto* magazine = item->GetComponent<MagazineComponent>();
  if (!magazine) return _logger.Error("Item {TemplateId} is not a magazine", item->TemplateId());
  predicted.MagazineCapacity = magazine->Capacity();
  // Set only after the component was found, since the check at the top reads it without a test for
  // null. The shared pointer keeps the item alive for that check even if the inventory drops it.
  cache.MagazineItem = item->shared_from_this();
  cache.CartridgesHash = magazine->CartridgesHash();
  cache.CartridgesLeft = magazine->CartridgesLeft();

  // Stops at the first cartridge that can't be resolved, so the list may be shorter than
  // CartridgesLeft.
  for (int32_t i = 0; i < magazine->CartridgesLeft(); ++i) {
    const core::UniqueId templateId = magazine->GetCartridgeTemplateIdAt(i);
    if (templateId.IsEmpty()) break;
    const items::Item* itemTemplate = _itemTemplates->TryGetData(templateId);
    const auto* cartridge = itemTemplate ? itemTemplate->GetComponent<items::CartridgeComponent>() : nullptr;
    if (!cartridge) {
      _logger.Error("Can't find cartridge with id {TemplateId}", templateId);
      break;
    }
    cartridges.Add({.ItemTemplateId = templateId,
                    .ProjectileId = cartridge->ProjectileId(),
                    .MuzzleVelocity = cartridge->MuzzleVelocity(),
                    .MaterialPiercingPower = static_cast<float>(cartridge->MaterialPiercingPower()),
                    .ProjectilesCount = std::max(cartridge->ProjectilesCount(), 1),
                    .CartridgeType = cartridge->Type(),
                    .DamageData = cartridge->DamageData(),
                    .DamageEffectData = cartridge->DamageEffectData()});
  }
  // The last entry is the next to be fired. An empty list gives a default cartridge, which
  // replaces the values of the previous magazine.
  const LoadedCartridge next = cartridges.IsEmpty() ? LoadedCartridge() : cartridges[cartridges.Count() - 1];
  world.Get<WeaponInterpolatedState>(weapon)->FireCartridgeTemplateId = next.ItemTemplateId;
  predicted.PiercingPower = next.MaterialPiercingPower;
}

// Returns 1 while the character puts a single cartridge into the weapon: it has left its stack, but can't be fired yet.
static int32_t CountCartridgesOnTheirWay(const engine::World& world, Entity weapon) {
  using enum Weapon::Action;
  const Weapon::Action action = world.Get<WeaponInterpolatedState>(weapon)->Action;
  if (action == ReloadMagazineWithSingleCartridge) return 1;
  // With this reload type, the whole reload counts as one cartridge on its way; the result of the
  // comparison converts to 1 or 0.
  return world.Get<WeaponCharacteristics>(weapon)->ReloadType == items::ReloadType::WithCartridge &&
         (action == ReloadStart || action == Reload || action == ReloadWithAmmoChargedStart ||
          action == ReloadWithAmmoCharged);
}

// --- WeaponMagazineItemUpdateSystem: cartridge count from the weapon to the item

void WeaponMagazineItemUpdateSystem::Describe(engine::TypeBuilder<WeaponMagazineItemUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void WeaponMagazineItemUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").NeedsServices();
}
void WeaponMagazineItemUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
}
void WeaponMagazineItemUpdateSystem::OnCreate() {
  _weapons = NewQuery()
                 .All<WeaponPredictedState, WeaponInterpolatedState, WeaponCharacteristics>()
                 .All<FirearmWeaponTag, ItemLink, MagazineCache>();
}

void WeaponMagazineItemUpdateSystem::OnUpdate() {
  Each(_weapons, [this](Entity weapon) {
    const auto& predicted = *GetWorld().Get<WeaponPredictedState>(weapon);
    const items::ItemPtr& item = GetWorld().Get<ItemLink>(weapon)->Item;
    items::Item* magazineItem = item ? WeaponUtils::FindMagazine(*item) : nullptr;
    // After a swap in the inventory, the weapon still counts the old magazine. Its number must not
    // be written to the new one, so this waits until the ids agree.
    if (!magazineItem || magazineItem->Id() != predicted.MagazineId) return;
    auto* magazine = magazineItem->GetComponent<MagazineComponent>();
    int32_t count = predicted.AmmoInClip;
    // A server writes only when the weapon's own count has changed since the last update. If the
    // weapon has 10 and the item is unloaded by hand to 4, the count is still 10 and the item is
    // left alone. The event then sets the weapon to 4, which equals the item, and again nothing is
    // written.
    if (GetWorld().IsServer()) {
      // The server's item has all cartridges at any time: it may be dropped or taken home now.
      count += CountCartridgesOnTheirWay(GetWorld(), weapon);
      // The magazine was loaded or unloaded by hand: the weapon will learn it from an event.
      if (std::exchange(GetWorld().Get<MagazineCache>(weapon)->CountInWeapon, count) == count) return;
    }
    // Equal counts end here, so the event below is published only for a real change.
    if (!magazine || magazine->CartridgesLeft() == count) return;
    if (item->IsLocked()) return;  // the operation that loads or unloads the weapon sets the count
    const items::Equipment* equipment =
        _battleSession->GetPlayerEquipment(GetWorld().Get<UsableItem>(weapon)->OwnerPlayerId);
    if (!equipment || !equipment->IsEquipped(*item)) return;  // a client's copy of the weapon goes later than its item
    // The item is brought up to date before the event goes out, so that its handlers read the new
    // count.
    magazine->SetCartridgesCountLeft(count);
    items::MagazineUtils::ForgetPrices(*magazineItem);
    items::ItemChangedEventArgs eventArgs;
    eventArgs.ItemId = magazineItem->Id();
    _eventManager->Publish(eventArgs);
  });
}

// --- WeaponEquipmentUpdateSystem: magazines that were changed in the inventory

void WeaponEquipmentUpdateSystem::Describe(engine::TypeBuilder<WeaponEquipmentUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void WeaponEquipmentUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server).NeedsServices().Requires<net::GlobalGameTime>();
}

void WeaponEquipmentUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  // Keeps a repeated injection from subscribing twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::WeaponMagazineChangedEventArgs>(
      [this](const items::WeaponMagazineChangedEventArgs& eventArgs) {
        Each(_weapons, [&](Entity weapon) {
          // Reverses the addition in WeaponMagazineItemUpdateSystem: an item with 6 cartridges,
          // one of them on its way, gives the weapon 5. That system adds the one again, gets 6 and
          // finds the item already correct.
          auto& predicted = *GetWorld().Get<WeaponPredictedState>(weapon);
          if (predicted.MagazineId == eventArgs.MagazineId)
            predicted.AmmoInClip = eventArgs.CartridgesLeft - CountCartridgesOnTheirWay(GetWorld(), weapon);
        });
      },
      this);
}

void WeaponEquipmentUpdateSystem::OnCreate() {
  _weapons = NewQuery()
                 .All<WeaponCharacteristics, WeaponAnimationDurations, UsableItem, ItemLink>()
                 .All<WeaponInterpolatedState, WeaponPredictedState>();
}

void WeaponEquipmentUpdateSystem::OnDestroy() {
  // The event may not reach a destroyed system, since the handler uses its query and world.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void WeaponEquipmentUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_weapons, [&](Entity weapon) {
    // A weapon in the middle of an action keeps its magazine for now. The ids go on differing, so
    // the swap happens in the first update that finds it idle.
    if (world.Get<WeaponInterpolatedState>(weapon)->Action != Weapon::Action::Idle) return;
    const items::Item* item = _battleSession->ItemsManager().Find(world.Get<UsableItem>(weapon)->ItemId);
    if (!item || !item->IsContainer()) return;
    const items::Item* magazine = WeaponUtils::FindMagazine(*item);
    // A missing magazine counts as an empty id, so removing the magazine is a swap as well, and a
    // weapon that had none is left alone.
    if ((magazine ? magazine->Id() : core::UniqueId()) != world.Get<WeaponPredictedState>(weapon)->MagazineId)
      SwapMagazine(weapon, magazine, time);
  });
}

// Takes over the new magazine, or none if the item is null, and starts the reload action unless
// the weapon is loaded by single cartridges. Since the ids agree afterwards, OnUpdate doesn't
// repeat the swap.
void WeaponEquipmentUpdateSystem::SwapMagazine(Entity weapon, const items::Item* magazineItem,
                                               const net::GameTime& time) const {
  auto& predicted = *GetWorld().Get<WeaponPredictedState>(weapon);
  predicted.LastTickRemainder = core::Quantization::Trim(time.TickDuration, 10'000);
  if (GetWorld().Get<WeaponCharacteristics>(weapon)->ReloadType != items::ReloadType::WithCartridge) {
    // The first reload action depends on whether cartridges were left in the old magazine, so it
    // must be chosen before AmmoInClip is overwritten below.
    const auto& durations = *GetWorld().Get<WeaponAnimationDurations>(weapon);
    GetWorld().Get<WeaponInterpolatedState>(weapon)->SetAction(
        durations.GetFirstReloadAction(predicted.AmmoInClip != 0), time.Tick);
  }
  const auto* magazine = magazineItem ? magazineItem->GetComponent<MagazineComponent>() : nullptr;
  // The new id no longer matches the one in MagazineCache, which makes WeaponMagazineUpdateSystem
  // read the cartridges anew. Without a magazine, count and capacity become 0.
  predicted.MagazineId = magazineItem ? magazineItem->Id() : core::UniqueId();
  predicted.AmmoInClip = magazine ? magazine->CartridgesLeft() : 0;
  predicted.MagazineCapacity = magazine ? magazine->Capacity() : 0;
}

}  // namespace battle
