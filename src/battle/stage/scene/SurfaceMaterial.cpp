/*
 * Carries the surface values set on a scene component over to conversion: Describe ties the
 * private fields to their names, and Convert adds them as a single SurfaceMaterial.
 */
#include "battle/stage/scene/SurfaceMaterial.h"

#include "engine/bridge/Conversion.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void SurfaceMaterialAuthoring::Describe(engine::TypeBuilder<SurfaceMaterialAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_type", &SurfaceMaterialAuthoring::_type);
  t.Field("_piercingResistance", &SurfaceMaterialAuthoring::_piercingResistance);
  t.Field("_isTransparent", &SurfaceMaterialAuthoring::_isTransparent);
}

void SurfaceMaterialAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(Material());
}

}  // namespace battle
