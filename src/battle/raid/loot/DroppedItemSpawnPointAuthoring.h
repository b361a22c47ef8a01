#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Makes its object a spawn point for items. The object needs a SceneObjectAuthoring, too.
class DroppedItemSpawnPointAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DroppedItemSpawnPointAuthoring)
  enum class SpawnPointTypes : int32_t { SoloItem = 0, Container = 1, InvisibleContainer = 2 };
  friend void Describe(engine::TypeBuilder<SpawnPointTypes>& t);

  void Convert(engine::ConvertContext& context) override;

 private:
  bool _isLegacy = true;  // true for older maps, which lack the field
  SpawnPointTypes _spawnPointType = SpawnPointTypes::SoloItem;
  std::string _containerTemplateId;  // for both types with a container
  bool _overrideInteractionCollider = false;
  engine::Vec3 _overrideInteractionColliderCenter;
  engine::Vec3 _overrideInteractionColliderSize;
  bool _mainItemAutoRespawn = false;
};

}  // namespace battle
