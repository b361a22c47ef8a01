/*
 * Looks up the lighting root once, in the constructor; a root that is loaded later isn't picked
 * up.
 */
#include "battle/stage/effects/LightingManager.h"

#include "engine/scene/Scenes.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void LightingRootTag::Describe(engine::TypeBuilder<LightingRootTag>& t) {
  t.Base<Component>();
}

LightingManager::LightingManager() : _lightingRootTag(engine::FindInScenes<LightingRootTag>()) {}

}  // namespace battle
