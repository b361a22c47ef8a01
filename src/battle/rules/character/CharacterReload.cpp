/*
 * Chooses the ammunition for a reload and, on a server, moves it into the weapon. ProcessReload
 * picks the way by the firearm's reload type and lets a short-lived Reload object try it: a fuller
 * magazine, one loose cartridge, or as many loose cartridges as fit. The searches go through
 * VisitAmmunition, so they agree on which containers count and in which order. Clients run the
 * same choice but stop before items move, and use the ReloadResult as a prediction. The
 * CharacterUtils functions answer questions about spare ammunition with the same searches.
 */
#include "battle/rules/character/CharacterReload.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "engine/base/Error.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/UsageComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/LoadCartridgesToWeaponOperation.h"
#include "items/operations/moving/ExchangeItemOperation.h"
#include "items/operations/processing/ItemUpdatedOperation.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using items::FirearmComponent;
using items::Item;
using items::MagazineComponent;
using items::ReloadType;
using items::StackableComponent;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterUpdateSystem");

// Visits the items directly inside those containers that weapons can be reloaded from, until `isEnough` returns true.
void VisitAmmunition(const items::Equipment& equipment, const items::IItemStatusProvider* itemStatusProvider,
                     engine::FunctionRef<bool(Item&)> isEnough) {
  // The order of the slots decides between equal finds, since the searches keep the first one.
  // Slots with an invalid index, without an item, or with a container that the player hasn't
  // inspected are passed over.
  for (const int32_t slotIndex : equipment.GetSlotsOrderForWeaponReload()) {
    const Item* source = equipment.IsValidSlotIndex(slotIndex) ? equipment.GetItemFromSlot(slotIndex) : nullptr;
    if (!source || !source->IsContainer() || !source->HasComponent<items::SupportWeaponReloadComponent>() ||
        !items::ItemUtils::IsInspected(*source, itemStatusProvider))
      continue;
    // Leaves the whole method, not just this container, as soon as the visitor has enough.
    for (Item& item : source->Container()->GetItems(false))
      if (isEnough(item)) return;
  }
}

const items::SupportWeaponReloadComponent* FindSource(const Item& ammunition) {
  return ammunition.HasParent() ? ammunition.Parent()->GetComponent<items::SupportWeaponReloadComponent>() : nullptr;
}
// Without a source container the speed stays unchanged, hence the factor 1.
float GetSpeedModifier(const Item& ammunition) {
  const auto* source = FindSource(ammunition);
  return source ? source->ReloadSpeedModifier() : 1;
}

// Gives 0 for anything that isn't a stack of cartridges of the firearm's caliber, so callers can
// add up or compare the result without checking the item first.
int32_t GetLooseCartridges(const Item& item, const FirearmComponent& firearm) {
  const auto* cartridge = item.GetComponent<items::CartridgeComponent>();
  const auto* stack = item.GetComponent<StackableComponent>();
  return cartridge && stack && cartridge->CaliberType() == firearm.CaliberType() ? stack->Quantity : 0;
}

// Null both when the weapon has no magazine and when the item found there has no
// MagazineComponent.
const MagazineComponent* FindLoadedMagazine(const Item& weapon) {
  const Item* item = WeaponUtils::FindMagazine(weapon);
  return item ? item->GetComponent<MagazineComponent>() : nullptr;
}

// Finds the fullest spare magazine. Null when it holds no more cartridges than the loaded one.
const Item* FindFullerMagazineFor(const Item& weapon, int32_t ammoInClip, const items::Equipment& equipment,
                                  const items::IItemStatusProvider* itemStatusProvider) {
  const Item* item = CharacterUtils::FindFullestNonEmptyMagazineFor(equipment, &weapon, itemStatusProvider, true);
  // The comparison is strict: with 12 cartridges in the weapon, a spare magazine with 12 is
  // refused and one with 13 is taken. Otherwise a player could swap equal magazines back and forth
  // for nothing.
  return item && item->GetComponent<MagazineComponent>()->CartridgesLeft() > ammoInClip ? item : nullptr;
}

// Finds a loose cartridge that fits into the loaded magazine.
const Item* FindLoadableCartridgeFor(const Item& weapon, const items::Equipment& equipment,
                                     const items::IItemStatusProvider* itemStatusProvider) {
  const MagazineComponent* magazine = FindLoadedMagazine(weapon);
  const Item* cartridge = CharacterUtils::FindCompatibleCartridgeFor(
      equipment, *weapon.GetComponent<FirearmComponent>(), itemStatusProvider);
  // A matching caliber isn't enough here: a magazine has to be in the weapon, and it has to accept
  // this cartridge.
  return magazine && cartridge && magazine->CanLoad(cartridge) ? cartridge : nullptr;
}

// One attempt of a player to reload a weapon.
class Reload {
 public:
  // Keeps references to its arguments, so it must not outlive the call that made it. The weapon
  // must have a FirearmComponent, which is dereferenced here.
  Reload(BattleSession& session, int32_t playerId, const items::Equipment& equipment, Item& weapon,
         ReloadResult& result)
      : _session(session),
        _playerId(playerId),
        _equipment(equipment),
        _weapon(weapon),
        _firearm(*weapon.GetComponent<FirearmComponent>()),
        _itemStatusProvider(session.GetItemStatusProvider(playerId)),
        _result(result) {}

  bool WithMagazine(const WeaponPredictedState& state) const {
    const Item* item = FindFullerMagazineFor(_weapon, state.AmmoInClip, _equipment, _itemStatusProvider);
    if (!item) return false;
    const auto& magazine = *item->GetComponent<MagazineComponent>();
    // Filled in before anything moves, because the exchange below puts the chosen magazine into
    // the weapon and the speed modifier depends on the container it comes from.
    _result = {.MagazineId = item->Id(),
               .AmmoInMagazine = magazine.CartridgesLeft(),
               .MagazineCapacity = magazine.Capacity(),
               .SourceReloadDurationMultiplier = GetSpeedModifier(*item)};
    // A client ends here with its prediction; the exchange itself is left to the server.
    if (IsClient()) return true;
    const items::SlotItemsContainer* slots = items::GetSlots(_weapon);
    const items::Cell cell = slots
                                 ? slots->GetPositionForSlotType(static_cast<int32_t>(items::WeaponSlotType::Magazine))
                                 : items::Cell::None;
    if (cell == items::Cell::None) {
      kLog.Error("Can't find magazine slot in the weapon {ItemId} data {TemplateId}", _weapon.Id(),
                 _weapon.TemplateId());
      return false;
    }
    // Has to be looked up before the exchange, since afterwards the same call finds the new
    // magazine. It is null when the weapon had none.
    Item* unloaded = WeaponUtils::FindMagazine(_weapon);
    if (!Execute(std::make_shared<items::ExchangeItemOperation>(*item, *slots, cell))) return false;
    // The client may be some shots ahead, or behind when it has just loaded the weapon by hand.
    for (const Item* magazine : {unloaded, WeaponUtils::FindMagazine(_weapon)})
      if (magazine && Connection()) Execute(std::make_shared<items::ItemUpdatedOperation>(magazine->Id()));
    return true;
  }

  bool WithCartridge() const {
    const Item* cartridge = FindLoadableCartridgeFor(_weapon, _equipment, _itemStatusProvider);
    if (!cartridge) return false;
    // Replaces the whole result, so nothing remains of a magazine that WithMagazine chose but
    // couldn't put in.
    _result = {.CartridgeToLoadId = cartridge->Id(), .SourceReloadDurationMultiplier = GetSpeedModifier(*cartridge)};
    // One cartridge for each call. A weapon is filled this way by calling ProcessReload again for
    // each further step.
    return IsClient() || Load({{cartridge->Id(), 1}});
  }

  // Fills the loaded magazine with loose cartridges, all at once.
  bool WithCartridgePacks(const WeaponPredictedState& state) const {
    const MagazineComponent* magazine = FindLoadedMagazine(_weapon);
    if (!magazine) return false;
    // AmmoInMagazine starts at the present count and grows with each pack below, so that it ends
    // as the count after the reload.
    _result = {.MagazineId = magazine->Owner().Id(),
               .AmmoInMagazine = state.AmmoInClip,
               .MagazineCapacity = state.MagazineCapacity};
    if (state.AmmoInClip == state.MagazineCapacity) return false;
    std::vector<items::LoadCartridgesToWeaponOperation::CartridgeInfo> cartridges;
    // Takes from pack after pack until the magazine is full. With 18 of 30 cartridges loaded and
    // packs of 8 and 10, it takes 8, which makes 26, then min(4, 10) = 4, which makes 30. At the
    // next item there is no room left, and the visit ends.
    VisitAmmunition(_equipment, _itemStatusProvider, [&](Item& item) {
      const int32_t quantity = GetLooseCartridges(item, _firearm);
      const int32_t room = _result.MagazineCapacity - _result.AmmoInMagazine;
      // Unsuitable items are skipped, but the visit stops only when the room is used up. Whether
      // the magazine accepts the cartridge is asked on the server alone; a client predicts by
      // caliber.
      if (quantity <= 0 || room <= 0 || (!IsClient() && !magazine->CanLoad(&item))) return room <= 0;
      // Each pack that is used overwrites the multiplier, so the last one taken decides it.
      if (const auto* source = FindSource(item)) _result.SourceReloadDurationMultiplier = source->ReloadSpeedModifier();
      cartridges.push_back({item.Id(), std::min(room, quantity)});
      _result.AmmoInMagazine += cartridges.back().CartridgesToLoadCount;
      return false;
    });
    // The list may be moved because the result already holds the total. An empty list means that
    // nothing fitted, which counts as no reload.
    return !cartridges.empty() && (IsClient() || Load(std::move(cartridges)));
  }

 private:
  bool IsClient() const { return _session.EntityManager().IsClient(); }
  engine::Entity Connection() const { return _session.GetPlayerConnection(_playerId); }

  bool Load(std::vector<items::LoadCartridgesToWeaponOperation::CartridgeInfo> cartridges) const {
    return Execute(std::make_shared<items::LoadCartridgesToWeaponOperation>(_weapon.Id(), std::move(cartridges)));
  }
  // Executes the operation and tells the player's client. Bots have no client.
  bool Execute(const items::ItemOperationPtr& operation) const {
    // With a connection, the outcome of the operation processor is returned, so a refused
    // operation makes the reload fail. Without one, the operation runs directly and success is
    // reported.
    if (const engine::Entity connection = Connection())
      return _session.ItemsOperationProcessor().Execute(operation, {}, net::RpcConnectionId::Of(connection));
    operation->ExecuteAuthoritative(_session.ItemsOperationContext(), nullptr);
    return true;
  }

  BattleSession& _session;
  const int32_t _playerId;
  const items::Equipment& _equipment;
  Item& _weapon;
  const FirearmComponent& _firearm;
  const items::IItemStatusProvider* _itemStatusProvider;
  ReloadResult& _result;
};

}  // namespace

Item* CharacterUtils::FindFullestNonEmptyMagazineFor(const items::Equipment& equipment, const Item* weapon,
                                                     const items::IItemStatusProvider* itemStatusProvider,
                                                     bool isBattleSession) {
  const auto* firearm = weapon ? weapon->GetComponent<FirearmComponent>() : nullptr;
  const items::ItemsFilterPtr filter =
      firearm ? firearm->GetFilterForSlot(items::WeaponSlotType::Magazine) : items::ItemsFilterPtr();
  // No filter means that the item isn't a firearm or has no filter for a magazine slot. Past this
  // point the firearm is not null.
  if (!filter) return nullptr;
  const Item* current = firearm->GetItemInSlot(items::WeaponSlotType::Magazine);
  // Asks whether the magazine now in the weapon could go where the candidate comes from, either to
  // the candidate's own position or elsewhere in that container. It dereferences the current
  // magazine, so the caller tests that for null first.
  const auto hasRoomAfterwards = [&](const Item& candidate) {
    const items::IItemsContainer& container = *candidate.Parent()->Container();
    return container.CanFit(container.GetItemPosition(candidate), current->Size(), candidate.Id()) ||
           container.AddItemCheck(*current).has_value();
  };
  Item* fullest = nullptr;
  // Starting at 0 with a strict comparison excludes empty magazines and keeps the first of equals:
  // of magazines with 20, 25 and 25 cartridges, the second is returned.
  int32_t most = 0;
  VisitAmmunition(equipment, itemStatusProvider, [&](Item& item) {
    const auto* magazine = item.GetComponent<MagazineComponent>();
    if (magazine && magazine->CartridgesLeft() > most && filter->IsCompatible(item) &&
        (isBattleSession || !current || hasRoomAfterwards(item))) {
      fullest = &item;
      most = magazine->CartridgesLeft();
    }
    return false;
  });
  return fullest;
}

Item* CharacterUtils::FindCompatibleCartridgeFor(const items::Equipment& equipment, const FirearmComponent& firearm,
                                                 const items::IItemStatusProvider* itemStatusProvider) {
  Item* found = nullptr;
  VisitAmmunition(equipment, itemStatusProvider, [&](Item& item) {
    if (GetLooseCartridges(item, firearm) > 0) found = &item;
    // The first match ends the search; unlike with magazines, the size of the stack plays no part.
    return found != nullptr;
  });
  return found;
}

int32_t CharacterUtils::CountLooseCartridges(const items::Equipment& equipment, const FirearmComponent& firearm,
                                             const items::IItemStatusProvider* itemStatusProvider) {
  int32_t count = 0;
  VisitAmmunition(equipment, itemStatusProvider, [&](const Item& item) {
    count += GetLooseCartridges(item, firearm);
    return false;
  });
  return count;
}

bool CharacterUtils::HasSpareAmmo(const Item* weapon, const items::Equipment& equipment,
                                  const items::IItemStatusProvider* itemStatusProvider) {
  const auto* firearm = weapon ? weapon->GetComponent<FirearmComponent>() : nullptr;
  if (!firearm) return false;
  // Looks for loose cartridges first, whatever the reload type. Magazines count only for weapons
  // that are reloaded with them, and even one with fewer cartridges than the loaded one counts as
  // spare.
  return FindCompatibleCartridgeFor(equipment, *firearm, itemStatusProvider) ||
         (firearm->ReloadType() == ReloadType::WithMagazine &&
          FindFullestNonEmptyMagazineFor(equipment, weapon, itemStatusProvider, true));
}

// Tests the reasons from the most to the least telling, so the order matters. The weapon must be a
// firearm.
ReloadRefusal CharacterUtils::GetReloadRefusal(const Item& weapon, int32_t ammoInClip,
                                               const items::Equipment& equipment,
                                               const items::IItemStatusProvider* itemStatusProvider) {
  if (FindLoadableCartridgeFor(weapon, equipment, itemStatusProvider) ||
      (weapon.GetComponent<FirearmComponent>()->ReloadType() == ReloadType::WithMagazine &&
       FindFullerMagazineFor(weapon, ammoInClip, equipment, itemStatusProvider)))
    return ReloadRefusal::None;
  const MagazineComponent* magazine = FindLoadedMagazine(weapon);
  // Comes before the search for spare ammunition, so a full weapon is reported as full even if the
  // player has nothing left to load.
  if (magazine && ammoInClip >= magazine->Capacity()) return ReloadRefusal::MagazineIsFull;
  if (!HasSpareAmmo(&weapon, equipment, itemStatusProvider)) return ReloadRefusal::NoSpareAmmo;
  // Here spare ammunition exists but doesn't help. With 20 of 30 cartridges loaded and a single
  // spare magazine of 15, HasSpareAmmo is true and the answer is NoFullerMagazine.
  return magazine ? ReloadRefusal::NoFullerMagazine : ReloadRefusal::NoMagazine;
}

bool ProcessReload(BattleSession& session, int32_t playerId, const items::Equipment& equipment, Item& weapon,
                   const WeaponPredictedState& predictedState, const WeaponInterpolatedState& interpolatedState,
                   ReloadResult& result) {
  // Cleared first, so that a refused reload doesn't leave the choice of an earlier one behind.
  result = {};
  if (!IsAllowReload(interpolatedState.Action)) return false;
  const Reload reload(session, playerId, equipment, weapon, result);
  switch (weapon.GetComponent<FirearmComponent>()->ReloadType()) {
    case ReloadType::WithMagazine:
      // A weapon that waits for another cartridge is in the middle of loading by hand, so a
      // magazine swap isn't tried then. If no fuller magazine can be put in, a loose cartridge
      // goes into the loaded one.
      return (!IsWaitingForAnotherCartridge(interpolatedState.Action) && reload.WithMagazine(predictedState)) ||
             reload.WithCartridge();
    case ReloadType::WithCartridge:
      return reload.WithCartridge();
    case ReloadType::WithCartridgePacks:
      return reload.WithCartridgePacks(predictedState);
  }
  // Reached only with a value that is none of the enumerators above, since each case returns.
  throw engine::OutOfRange("reloadType");
}

}  // namespace battle
