#pragma once

#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/ConeOfFire.h"
#include "battle/rules/weapons/Recoil.h"
#include "engine/entity/World.h"

namespace engine {
class CommandBuffer;
}

namespace battle {

struct AimingState;

// Bundles the components of a firearm that can shoot: any firearm on a server, the player's own one on a client.
struct Firearm {
  Firearm(engine::World& world, engine::Entity weapon)
      : Item(*world.Get<UsableItem>(weapon)),
        Characteristics(*world.Get<WeaponCharacteristics>(weapon)),
        Override(*world.Get<WeaponCharacteristicsOverride>(weapon)),
        Attributes(*world.Get<WeaponAttributesState>(weapon)),
        Durations(*world.Get<WeaponAnimationDurations>(weapon)),
        Cartridges(*world.Get<CartridgesList>(weapon)),
        ConeSettings(*world.Get<ConeOfFireSettings>(weapon)),
        KickSettings(*world.Get<RecoilSettings>(weapon)),
        Control(*world.Get<WeaponControl>(weapon)),
        Predicted(*world.Get<WeaponPredictedState>(weapon)),
        State(*world.Get<WeaponInterpolatedState>(weapon)),
        Cone(*world.Get<ConeOfFire>(weapon)),
        Kick(*world.Get<Recoil>(weapon)),
        Glow(*world.Get<WeaponGlow>(weapon)) {}

  const UsableItem& Item;
  const WeaponCharacteristics& Characteristics;
  const WeaponCharacteristicsOverride& Override;
  const WeaponAttributesState& Attributes;
  const WeaponAnimationDurations& Durations;
  const CartridgesList& Cartridges;
  const ConeOfFireSettings& ConeSettings;
  const RecoilSettings& KickSettings;
  WeaponControl& Control;
  WeaponPredictedState& Predicted;
  WeaponInterpolatedState& State;
  ConeOfFire& Cone;
  Recoil& Kick;
  WeaponGlow& Glow;
};

namespace WeaponUtils {

struct Shot {
  uint32_t Tick = 0;
  bool IsFirst = false;  // the first shot since the trigger was pulled
  bool IsInfiniteMagazineEnabled = false;
  bool IsAuthoritative = false;
};
// Fires the next cartridge: requests its projectiles. Without a cartridge, the trigger has to be released first.
void DoShot(const Firearm& firearm, const AimingState& aiming, const Shot& shot, engine::CommandBuffer& commands);

}  // namespace WeaponUtils
}  // namespace battle
