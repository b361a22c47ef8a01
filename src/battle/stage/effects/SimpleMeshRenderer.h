/*
 * Defines the component that holds what is needed to draw a mesh, the authoring component it is
 * made from, and the system that draws it.
 */
#pragma once

#include "engine/entity/System.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

namespace battle {

// On entities that show a mesh without a scene object.
struct SimpleMeshRenderer {
  engine::AssetRef<engine::Mesh> Mesh;
  engine::AssetRef<engine::Material> Material;
  // Copied from the layer of the authoring object, which has no field of its own for it.
  int32_t Layer = 0;
  bool CastShadows = false;
  bool ReceiveShadows = false;
};

// Its settings matter at conversion; afterwards the system reads just the entity's copy.
class SimpleMeshRendererAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(SimpleMeshRendererAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::AssetRef<engine::Mesh> _mesh;
  engine::AssetRef<engine::Material> _material;
  bool _castShadows = false;
  bool _receiveShadows = false;
};

class SimpleMeshRendererSystem final : public engine::System {
 public:
  ENGINE_TYPE(SimpleMeshRendererSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  // Built in OnCreate and reused by every update.
  engine::EntityQuery _renderers;
};

}  // namespace battle
