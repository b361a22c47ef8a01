/*
 * Passes culling events from the sibling LOD component to groups of renderers and scene objects,
 * and switches a group only when the result of its conditions changes. The subscription is made on
 * creation, and each group remembers its last result.
 */
#include "battle/stage/culling/RenderersScriptableLodGroupBehaviour.h"

#include "battle/stage/culling/ScriptableLodGroup.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using Behaviour = RenderersScriptableLodGroupBehaviour;

void Behaviour::RenderersGroup::Describe(engine::TypeBuilder<RenderersGroup>& t) {
  t.Field("VisibilityCondition", &RenderersGroup::VisibilityCondition);
  t.Field("CheckAdditionalCondition", &RenderersGroup::CheckAdditionalCondition);
  t.Field("AdditionalVisibilityCondition", &RenderersGroup::AdditionalVisibilityCondition);
  t.Field("Renderers", &RenderersGroup::Renderers);
  t.Field("SceneObjects", &RenderersGroup::SceneObjects);
  t.Field("RenderersEnabled", &RenderersGroup::RenderersEnabled);
}

void Behaviour::Describe(engine::TypeBuilder<Behaviour>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
  t.Mark(engine::Requires::kSiblings, {&ScriptableLodGroupBehaviour::StaticType()});
  t.Field("_rendererGroups", &Behaviour::_rendererGroups);
}

void Behaviour::OnCreate() {
  // The sibling is declared as required in Describe, so the result of Find is used without a test.
  Find<ScriptableLodGroupBehaviour>()->OnCullingStateChanged().Add(this, [this](const engine::CullingEvent& event) {
    for (RenderersGroup& group : _rendererGroups) group.OnCullingStateChanged(event);
  });
}

void Behaviour::RenderersGroup::OnCullingStateChanged(const engine::CullingEvent& event) {
  const bool enabled =
      VisibilityCondition.Check(event) || (CheckAdditionalCondition && AdditionalVisibilityCondition.Check(event));
  // An unchanged result touches nothing. RenderersEnabled therefore has to match the real state of
  // the objects at the start: if it is true while they are off, a first result of true leaves them
  // off.
  if (std::exchange(RenderersEnabled, enabled) == enabled) return;
  for (const auto& renderer : Renderers)
    if (renderer) renderer->SetEnabled(enabled);
  for (const auto& object : SceneObjects)
    if (object) object->SetActive(enabled);
}

}  // namespace battle
