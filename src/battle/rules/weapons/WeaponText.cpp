/*
 * Builds the status text for the firearm in a character's hands: it follows the WeaponLink to the
 * weapon, then joins the ammo count and one localized word.
 */
#include "battle/rules/weapons/WeaponText.h"

#include "battle/client/localization/LocalizedTexts.h"
#include "battle/rules/weapons/WeaponState.h"
#include "engine/entity/World.h"

namespace battle {

// Anything but Single and Burst, None included, gets the automatic key.
static std::string_view KeyOf(items::WeaponFireMode mode) {
  if (mode == items::WeaponFireMode::Single) return "fire-mode-single";
  return mode == items::WeaponFireMode::Burst ? "fire-mode-burst" : "fire-mode-auto";
}

std::string DescribeWeaponInHand(const engine::World& world, engine::Entity character) {
  const auto* link = world.Get<WeaponLink>(character);
  const auto* predicted = link ? world.Get<WeaponPredictedState>(link->Value) : nullptr;
  if (!predicted || !world.Has<FirearmWeaponTag>(link->Value)) return {};
  const std::string ammo = TextOf("Raid", "ammo", {predicted->AmmoInClip, predicted->MagazineCapacity});
  // Read without a check: a firearm must have this component too.
  const Weapon::Action action = world.Get<WeaponInterpolatedState>(link->Value)->Action;
  return ammo + "  " +
         TextOf("Raid", IsReloading(action) ? std::string_view("reloading") : KeyOf(predicted->SelectedFireMode));
}

}  // namespace battle
