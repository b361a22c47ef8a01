#pragma once

#include <cstdint>

#include "battle/stage/animation/ImpactAnimationSettingsAsset.h"

namespace engine {
class LayoutRegistry;
}

// How a character flinches when it is hit: components of the character.
namespace battle {

// On characters whose figures can flinch. The figure's own settings.
struct ImpactAnimationSettings {
  engine::AssetRef<ImpactAnimationSettingsAsset> Asset;
};

struct ImpactAnimationState {
  int8_t DamageSide = 0;    // the last reaction, chosen by the settings
  uint32_t DamageTick = 0;  // when it was hit for it
  // The fields below aren't sent.
  uint32_t LastUpdateTick = 0;            // when this world last looked at a hit
  uint32_t LastAnimationStartedTick = 0;  // the DamageTick of the last reaction that this world has started
  bool DoStartAnimation = false;          // in this update

  void TriggerDamage(int8_t damageSide, uint32_t damageTick) {
    DamageSide = damageSide;
    DamageTick = damageTick;
  }
  void StartAnimation(uint32_t damageTick) {
    DoStartAnimation = true;
    LastAnimationStartedTick = damageTick;
  }
};

void RegisterImpactAnimationLayout(engine::LayoutRegistry& layouts);

}  // namespace battle
