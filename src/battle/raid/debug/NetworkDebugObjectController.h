#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
class Mesh;
class MeshRenderer;
class Renderer;
}  // namespace engine

namespace battle {

// Shows a NetworkDebugObject by one of its views, which are child objects.
class NetworkDebugObjectController final : public engine::Component {
 public:
  ENGINE_TYPE(NetworkDebugObjectController)

  // Does nothing for an unknown view.
  void SetView(int32_t viewIndex, const engine::Color& color, engine::Vec3 scale);

 private:
  void TransformSightMesh(engine::Vec3 sight);
  void SetAlert(float phase, float progress);

  std::vector<engine::Ref<engine::SceneObject>> _views;
  int32_t _sightIndex = 4;
  int32_t _alertIndex = 5;
  engine::Ref<engine::MeshRenderer> _sightRenderer;
  engine::AssetRef<engine::Material> _sightMaterial;
  engine::Ref<engine::SceneObject> _alert;
  engine::Ref<engine::Renderer> _alertBackground;
  engine::Ref<engine::Renderer> _alertFill;
  engine::Ref<engine::SceneObject> _alertProgress;
  engine::Ref<engine::Label> _alertText;
  engine::Color _calmColor = {0.2f, 0.7f, 0.2f, 1};
  engine::Color _alertColor = {0.9f, 0.7f, 0.1f, 1};
  engine::Color _fightColor = {0.9f, 0.1f, 0.1f, 1};
  std::vector<std::string> _phaseNames = {"C", "A", "F"};

  std::shared_ptr<engine::Mesh> _mesh;  // for the view of a Sight
  engine::Vec3 _sight;                  // the scale for which _mesh was made
};

}  // namespace battle
