#pragma once

#include <vector>

#include "engine/assets/Asset.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include "items/model/BodyPartState.h"

namespace battle {

class DamagedPartsController;
class MaterialAnimationAsset;

// On a figure, or on a piece of it: shows which parts of the body are destroyed. Each part either changes its material
// or has other objects for that. A destroyed part stays so until it is exchanged.
class BodyPartVisualController final : public engine::Component {
 public:
  ENGINE_TYPE(BodyPartVisualController)

  bool ContainsBodyPartId(int32_t bodyPartId) const;
  void UpdatePartHealthAndStatus(int32_t partId, int32_t health, items::BodyPartStatus status);
  void RenewPart(int32_t partId);

  // For parts that were cut off: whether their bounds follow them, and on which layer they are.
  void SetOffscreenBoundUpdate(int32_t partId, bool value) const;
  void SetLayerRecursively(int32_t partId, int layer) const;

  void OnCreate() override;
  void OnDestroy() override;

 private:
  struct PartDescription {
    ENGINE_RECORD(PartDescription)
    int32_t Id = 0;  // of the body part
    bool EnableDamagedVisualFromShader = false;
    bool DontSupportHighlightDisableForDismemberedParts = false;  // the part keeps its layer
    std::vector<engine::Ref<engine::SceneObject>> NormalVisual;
    std::vector<engine::Ref<engine::SceneObject>> DamagedVisual;
    engine::AssetRef<MaterialAnimationAsset> DamagedVisualMaterialAnimation;
  };
  struct Part {
    engine::Tween DestructionSequence;
    bool IsDestroyed = false;
  };

  void UpdatePartHealth(int32_t partIndex, int32_t health, items::BodyPartStatus status);
  void DestroyPart(const PartDescription& description, Part& part) const;

  std::vector<PartDescription> _parts;
  bool _optimizedMeshWithoutDamageSupport = false;  // the body is one mesh
  std::vector<engine::Ref<engine::SceneObject>> _meshesThatCanBeDismembered;
  std::vector<Part> _partStates;  // one for each of _parts
  engine::Ref<DamagedPartsController> _damagedPartsController;
  bool _initialized = false;
};

}  // namespace battle
