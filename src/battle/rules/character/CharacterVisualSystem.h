#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "battle/rules/character/HeldItemVisuals.h"
#include "engine/assets/Asset.h"
#include "engine/entity/System.h"

namespace battle {

class CharacterVisualRepresentation;
class CharacterWeaponAttachPointsAsset;
class CharacterWeaponAttachPointsBlobAsset;

// Connects characters with their figures: the animators, the hit boxes, and the items in the hands.
class CharacterVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterVisualSystem)
  static void Place(engine::SystemPlace& p);

  const HeldItemVisuals& HeldItems() const { return _heldItems; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void SetUpRepresentation(engine::Entity character, const CharacterVisualRepresentation& representation);

  engine::EntityQuery _newFigures;
  engine::EntityQuery _figures;
  HeldItemVisuals _heldItems;
  // Shared by all figures with the same asset.
  std::vector<std::pair<engine::AssetRef<CharacterWeaponAttachPointsAsset>,
                        std::shared_ptr<const CharacterWeaponAttachPointsBlobAsset>>>
      _weaponAttachPoints;
};

}  // namespace battle
