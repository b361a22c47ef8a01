#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace engine {
class Material;
class Renderer;
}  // namespace engine

namespace battle {

class MaterialAnimationAsset;

// Belongs on the visual of an item that can be camouflaged.
class MaterialOverrideController final : public engine::Component {
 public:
  ENGINE_TYPE(MaterialOverrideController)
  // Null gives the item its own look.
  void Initialize(const MaterialAnimationAsset* materialAnimationAsset);

 private:
  std::vector<engine::Ref<engine::Renderer>> _renderers;
  engine::AssetRef<engine::Material> _overrideMaterial;
  engine::AssetRef<engine::Material> _defaultMaterial;
  std::shared_ptr<engine::Material> _overrideMaterialInstance;
  engine::Tween _animation;
};

}  // namespace battle
