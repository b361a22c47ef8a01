/*
 * Supplies the scene data for hiding parts of a map: areas that can be switched on and off as a
 * whole, and boxes that name the areas visible from inside them. The box is built in local space
 * from its centre and size, then turned into world bounds that can be tested against a position.
 */
#include "battle/stage/culling/AreaVisibility.h"

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void Area::Describe(engine::TypeBuilder<Area>& t) {
  t.Base<Component>();
}

void Area::SetVisible(bool visible) {
  Object().SetActive(visible);
}

void Describe(engine::TypeBuilder<VisibilityVolumeAuthoring::CombinationType>& t) {
  using CombinationType = VisibilityVolumeAuthoring::CombinationType;
  t.Value("Merge", CombinationType::Merge).Value("Override", CombinationType::Override);
}
void VisibilityVolumeAuthoring::Describe(engine::TypeBuilder<VisibilityVolumeAuthoring>& t) {
  t.Base<Component>();
  t.Field("_boxCenter", &VisibilityVolumeAuthoring::_boxCenter);
  t.Field("_boxSize", &VisibilityVolumeAuthoring::_boxSize);
  t.Field("_visibleAreas", &VisibilityVolumeAuthoring::_visibleAreas);
  t.Field("_combination", &VisibilityVolumeAuthoring::_combination);
}

engine::Aabb VisibilityVolumeAuthoring::GetLocalAabb() const {
  // A centre of (0, 1, 0) and a size of (4, 2, 4) give the corners (-2, 0, -2) and (2, 2, 2).
  return {_boxCenter - _boxSize / 2, _boxCenter + _boxSize / 2};
}

engine::Aabb VisibilityVolumeAuthoring::GetAabb() const {
  const engine::Aabb local = GetLocalAabb();
  if (engine::Min(local.min, local.max) != local.min) return local;  // a box of negative size contains nothing
  // The result is larger than a rotated box: a cube of size 2, turned by 45 degrees about y,
  // reaches about 1.41 instead of 1 from its centre along x and z.
  return engine::TransformBounds(engine::ToMatrix(GetTransform().WorldPose()), local);
}

}  // namespace battle
