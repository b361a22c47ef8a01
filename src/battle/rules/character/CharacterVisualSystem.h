#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/entity/System.h"

namespace battle {

class CharacterVisualRepresentation;
class CharacterWeaponAttachPointsAsset;
class CharacterWeaponAttachPointsBlobAsset;

// Connects characters with their figures: the animators, the hit boxes and the clothes.
class CharacterVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void SetUpRepresentation(engine::Entity character, const CharacterVisualRepresentation& representation);

  engine::EntityQuery _newFigures;
  engine::EntityQuery _figures;
  // Shared by all figures with the same asset.
  std::vector<std::pair<engine::AssetRef<CharacterWeaponAttachPointsAsset>,
                        std::shared_ptr<const CharacterWeaponAttachPointsBlobAsset>>>
      _weaponAttachPoints;
};

}  // namespace battle
