#pragma once

#include <cstdint>

#include "battle/rules/weapons/WeaponState.h"

namespace items {
class Equipment;
class FirearmComponent;
class IItemStatusProvider;
class Item;
}  // namespace items

namespace battle {

class BattleSession;

// Where characters find ammunition: in the containers that they wear, as far as reloading from those is possible. Of
// two that are as good the one that the equipment names first is taken. Null when there is none.
namespace CharacterUtils {

// In a battle the magazine that is in the weapon now needs no room where the other one comes from.
items::Item* FindFullestNonEmptyMagazineFor(const items::Equipment& equipment, const items::Item* weapon,
                                            const items::IItemStatusProvider* itemStatusProvider, bool isBattleSession);
items::Item* FindCompatibleCartridgeFor(const items::Equipment& equipment, const items::FirearmComponent& firearm,
                                        const items::IItemStatusProvider* itemStatusProvider);
// Whether the weapon (may be null) could be reloaded at all.
bool HasSpareAmmo(const items::Item* weapon, const items::Equipment& equipment,
                  const items::IItemStatusProvider* itemStatusProvider);

}  // namespace CharacterUtils

// With what a weapon is reloaded.
struct ReloadResult {
  core::UniqueId MagazineId;
  int32_t AmmoInMagazine = 0;  // with cartridge packs: afterwards
  int32_t MagazineCapacity = 0;
  core::UniqueId CartridgeToLoadId;
  float SourceReloadDurationMultiplier = 0;
};

// Begins a reload, or its next step: chooses the ammunition. On a server the items move at once; a client only foresees
// the choice. False when nothing can be loaded.
bool ProcessReload(BattleSession& session, int32_t playerId, const items::Equipment& equipment, items::Item& weapon,
                   const WeaponPredictedState& predictedState, const WeaponInterpolatedState& interpolatedState,
                   ReloadResult& result);

}  // namespace battle
