/*
 * Draws meshes for entities directly, without a scene object for each. Convert copies the
 * authoring component's settings into a SimpleMeshRenderer on the entity, and the system submits
 * one draw per matching entity on each update. The system is placed in client worlds only.
 */
#include "battle/stage/effects/SimpleMeshRenderer.h"

#include "engine/bridge/Conversion.h"
#include "engine/entity/Transforms.h"
#include "engine/render/FrameDraws.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void SimpleMeshRendererAuthoring::Describe(engine::TypeBuilder<SimpleMeshRendererAuthoring>& t) {
  t.Base<Component>();
  t.Field("_mesh", &SimpleMeshRendererAuthoring::_mesh);
  t.Field("_material", &SimpleMeshRendererAuthoring::_material);
  t.Field("_castShadows", &SimpleMeshRendererAuthoring::_castShadows);
  t.Field("_receiveShadows", &SimpleMeshRendererAuthoring::_receiveShadows);
}

void SimpleMeshRendererAuthoring::Convert(engine::ConvertContext& context) {
  // The values follow the order of the struct's fields, so reordering those means changing this
  // line too. The layer is taken from the authoring object at conversion.
  context.Add(SimpleMeshRenderer{_mesh, _material, Object().Layer(), _castShadows, _receiveShadows});
}

void SimpleMeshRendererSystem::Describe(engine::TypeBuilder<SimpleMeshRendererSystem>& t) {
  t.Base<engine::System>();
}
void SimpleMeshRendererSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client);
}

void SimpleMeshRendererSystem::OnCreate() {
  // An entity without a WorldMatrix isn't drawn.
  _renderers = NewQuery().All<engine::WorldMatrix, SimpleMeshRenderer>();
}

void SimpleMeshRendererSystem::OnUpdate() {
  Each(_renderers, [this](engine::Entity entity) {
    // The query requires both components, which is why neither lookup is checked for null.
    const auto& renderer = *GetWorld().Get<SimpleMeshRenderer>(entity);
    engine::DrawMesh(renderer.Mesh, renderer.Material, GetWorld().Get<engine::WorldMatrix>(entity)->value,
                     renderer.Layer, {renderer.CastShadows, renderer.ReceiveShadows});
  });
}

}  // namespace battle
