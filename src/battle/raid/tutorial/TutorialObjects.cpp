/*
 * Describes the tutorial's scene components to the engine and turns two of them into entity data:
 * the cube's component becomes a TutorialCubeForLookingAt with the same Id, the blocking shape's
 * an empty tag.
 */
#include "battle/raid/tutorial/TutorialObjects.h"

#include "engine/bridge/Conversion.h"
#include "engine/bridge/MapFiles.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void TutorialActivatedObject::Describe(engine::TypeBuilder<TutorialActivatedObject>& t) {
  t.Base<Component>();
  // The name is a string of its own, so renaming the member does not change it here.
  t.Field("_id", &TutorialActivatedObject::_id);
}

void TutorialCubeForLookingAtAuthoring::Describe(engine::TypeBuilder<TutorialCubeForLookingAtAuthoring>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject).Mark(engine::kConvertsOnLoad);
  t.Field("Id", &TutorialCubeForLookingAtAuthoring::Id);
}
void TutorialCubeForLookingAtAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(TutorialCubeForLookingAt{Id});
}

void PistolBlockingShapeTagAuthoring::Describe(engine::TypeBuilder<PistolBlockingShapeTagAuthoring>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject).Mark(engine::kConvertsOnLoad);
}
void PistolBlockingShapeTagAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(PistolBlockingShapeTag());
}

}  // namespace battle
