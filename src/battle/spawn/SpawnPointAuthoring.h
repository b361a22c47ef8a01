#pragma once

#include <cstdint>
#include <string>

#include "battle/spawn/SpawnPoints.h"
#include "engine/scene/Component.h"

namespace battle {

// Makes its object a place where players come into the world.
class SpawnPointAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(SpawnPointAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  SpawnPoint::Type _objectType = SpawnPoint::Type::Player;
  int32_t _spawnPointId = 0;
  core::UniqueId _sceneObjectStringId;
  bool _setMinLevel = false;
  int32_t _minLevel = 0;
  bool _setMaxLevel = false;
  int32_t _maxLevel = 0;
  // It is there in this mode alone.
  bool _forDemonstration = false;
  bool _forPerformanceTest = false;
};

}  // namespace battle
