#pragma once

#include <cstdint>

#include "battle/rules/state/WeaponState.h"

namespace items {
class Equipment;
class FirearmComponent;
class IItemStatusProvider;
class Item;
}  // namespace items

namespace battle {

class BattleSession;

// Why a weapon can't be reloaded.
enum class ReloadRefusal : uint8_t { None, MagazineIsFull, NoSpareAmmo, NoFullerMagazine, NoMagazine, NoRoom };

// Finds ammunition in the containers that a character wears, if weapons can be reloaded from them. Of two equally good
// items the one in the slot that the equipment names first is taken. Null when there is none.
namespace CharacterUtils {

// In a battle, the container of the new magazine needs no room for the magazine that is in the weapon now.
items::Item* FindFullestNonEmptyMagazineFor(const items::Equipment& equipment, const items::Item* weapon,
                                            const items::IItemStatusProvider* itemStatusProvider, bool isBattleSession);
items::Item* FindCompatibleCartridgeFor(const items::Equipment& equipment, const items::FirearmComponent& firearm,
                                        const items::IItemStatusProvider* itemStatusProvider);
// Counts the loose cartridges that fit the firearm.
int32_t CountLooseCartridges(const items::Equipment& equipment, const items::FirearmComponent& firearm,
                             const items::IItemStatusProvider* itemStatusProvider);
// Whether there is ammunition for the weapon, which may be null.
bool HasSpareAmmo(const items::Item* weapon, const items::Equipment& equipment,
                  const items::IItemStatusProvider* itemStatusProvider);
// Tells why there is nothing to load into a firearm with so many cartridges in it; None when there is.
ReloadRefusal GetReloadRefusal(const items::Item& weapon, int32_t ammoInClip, const items::Equipment& equipment,
                               const items::IItemStatusProvider* itemStatusProvider);

}  // namespace CharacterUtils

// The ammunition with which a weapon is reloaded.
struct ReloadResult {
  core::UniqueId MagazineId;
  int32_t AmmoInMagazine = 0;  // with cartridge packs: after the reload
  int32_t MagazineCapacity = 0;
  core::UniqueId CartridgeToLoadId;
  float SourceReloadDurationMultiplier = 0;
};

// Begins a reload, or its next step, and chooses the ammunition. On a server the items move at once; a client only
// predicts the choice. Returns false when nothing can be loaded.
bool ProcessReload(BattleSession& session, int32_t playerId, const items::Equipment& equipment, items::Item& weapon,
                   const WeaponPredictedState& predictedState, const WeaponInterpolatedState& interpolatedState,
                   ReloadResult& result);

}  // namespace battle
