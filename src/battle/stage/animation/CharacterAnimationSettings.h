#pragma once

#include "battle/stage/animation/ImpactAnimationSettingsAsset.h"
#include "engine/scene/Component.h"

namespace battle {

// On a character's figure: settings that fit its animator.
class CharacterAnimationSettings final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterAnimationSettings)

  // Null for figures that don't react to hits.
  const engine::AssetRef<ImpactAnimationSettingsAsset>& ImpactAnimationSettings() const {
    return _impactAnimationSettings;
  }

 private:
  engine::AssetRef<ImpactAnimationSettingsAsset> _impactAnimationSettings;
};

}  // namespace battle
