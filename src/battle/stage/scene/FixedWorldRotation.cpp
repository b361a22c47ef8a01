/*
 * Converts the configured angles to a rotation once, in OnStart, and sets it again in each late
 * update, so turns of the parents earlier in the frame don't last.
 */
#include "battle/stage/scene/FixedWorldRotation.h"

#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void FixedWorldRotation::Describe(engine::TypeBuilder<FixedWorldRotation>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_worldRotationEuler", &FixedWorldRotation::_worldRotationEuler);
}

void FlatHierarchyTag::Describe(engine::TypeBuilder<FlatHierarchyTag>& t) {
  t.Base<engine::Component>().Mark(engine::Requires::kOnePerObject);
}

void FixedWorldRotation::OnStart() {
  // Later changes to _worldRotationEuler have no effect, as the angles are converted only here.
  _worldRotation = engine::Quat::Euler(_worldRotationEuler);
}

void FixedWorldRotation::OnLateUpdate() {
  GetTransform().SetRotation(_worldRotation);
}

}  // namespace battle
