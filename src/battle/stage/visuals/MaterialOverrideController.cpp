/*
 * Switches a set of renderers between their default material and an animated copy of an override
 * material. An asset passed to Initialize turns the override on, and null brings the default back.
 */
#include "battle/stage/visuals/MaterialOverrideController.h"

#include "battle/stage/effects/MaterialAnimationAsset.h"
#include "engine/render/Renderer.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void MaterialOverrideController::Describe(engine::TypeBuilder<MaterialOverrideController>& t) {
  t.Base<Component>();
  t.Field("_renderers", &MaterialOverrideController::_renderers);
  t.Field("_overrideMaterial", &MaterialOverrideController::_overrideMaterial);
}

void MaterialOverrideController::Initialize(const MaterialAnimationAsset* materialAnimationAsset) {
  // Remembered only once, before the override is first shown; reading it on a later call could
  // pick up the override instance as the default.
  if (!_defaultMaterial && !_renderers.empty() && _renderers.front()) {
    const auto& materials = _renderers.front()->SharedMaterials();
    if (!materials.empty()) _defaultMaterial = materials.front();
  }
  if (!_defaultMaterial || !_overrideMaterial) return;
  if (!_overrideMaterialInstance) {
    // Without an instance, no override has been shown yet, so there is nothing to undo.
    if (!materialAnimationAsset) return;
    _overrideMaterialInstance = std::make_shared<engine::Material>();
  }
  // The instance is reused, so copying again clears what an earlier animation changed in it.
  _overrideMaterialInstance->CopyFrom(*_overrideMaterial);
  _animation.Kill();
  if (materialAnimationAsset)
    _animation = materialAnimationAsset->CreateSequence(*_overrideMaterialInstance, *this).Play();
  const engine::AssetRef<engine::Material> shown =
      materialAnimationAsset ? engine::AssetRef<engine::Material>(_overrideMaterialInstance) : _defaultMaterial;
  for (const auto& renderer : _renderers)
    if (renderer) renderer->SetSharedMaterial(shown);
}

}  // namespace battle
