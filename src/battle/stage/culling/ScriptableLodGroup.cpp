/*
 * Places a culling sphere at its object and connects it to a component. The component builds its
 * sphere on the first request, from its described fields, and later requests return the same one.
 * Culling events reach the sphere's callback, which raises them to the component's own handlers.
 */
#include "battle/stage/culling/ScriptableLodGroup.h"

#include "battle/stage/culling/ScriptableCullingGroup.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void ScriptableLodGroup::RefreshPosition() {
  // Offset is added unrotated: an object at (10, 0, 5) with Offset (0, 2, 0) gives (10, 2, 5),
  // whichever way it faces. Without a Transform, Position keeps its value.
  if (const engine::Transform* transform = Transform.Get()) Position = transform->Position() + Offset;
}

void ScriptableLodGroup::RemoveFromScriptableCullingGroup() {
  if (_scriptableCullingGroup) _scriptableCullingGroup->RemoveLodGroup(*this);
}

void ScriptableLodGroupBehaviour::Describe(engine::TypeBuilder<ScriptableLodGroupBehaviour>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
  t.Field("_boundingSphereOffset", &ScriptableLodGroupBehaviour::_boundingSphereOffset);
  t.Field("_boundingSphereRadius", &ScriptableLodGroupBehaviour::_boundingSphereRadius);
  t.Field("_groupId", &ScriptableLodGroupBehaviour::_groupId);
}

ScriptableLodGroup& ScriptableLodGroupBehaviour::GetOrInitializeScriptableLodGroup() {
  if (_scriptableLodGroup) return *_scriptableLodGroup;
  // Built in place, since the type can't be copied.
  ScriptableLodGroup& lodGroup = _scriptableLodGroup.emplace();
  lodGroup.OnCullingStateChanged = [this](const engine::CullingEvent& event) { _onCullingStateChanged.Raise(event); };
  lodGroup.GroupId = _groupId;
  lodGroup.Transform = &GetTransform();
  lodGroup.Offset = _boundingSphereOffset;
  lodGroup.Radius = _boundingSphereRadius;
  // Must follow Transform and Offset, from which it computes the centre.
  lodGroup.RefreshPosition();
  return lodGroup;
}

}  // namespace battle
