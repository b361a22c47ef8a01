#include "battle/Register.h"

#include "battle/localization/LocalizationConstantsAsset.h"
#include "battle/scene/DisableAfter.h"
#include "battle/scene/FixedWorldRotation.h"
#include "battle/scenes/SceneDescription.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("battle");
  r.Add<DisableAfter, FixedWorldRotation, FlatHierarchyTag>();
  r.Add<LocalizationConstantsAsset, HudNotificationSettings, SceneDescriptionsContainer>();
}

}  // namespace battle
