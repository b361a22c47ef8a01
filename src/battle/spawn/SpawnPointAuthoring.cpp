/*
 * Turns a spawn point placed in a scene into entity components. Players' points carry a number and
 * level limits, while bots' points keep just the id of their scene object. Both kinds get a
 * SceneObject, and both are disabled when they don't fit the running mode.
 */
#include "battle/spawn/SpawnPointAuthoring.h"

#include <utility>

#include "battle/modes/GameModesConfiguration.h"
#include "battle/world/SceneObject.h"
#include "engine/bridge/Conversion.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<SpawnPoint::Type>& t) {
  t.Value("Player", SpawnPoint::Type::Player).Value("BotPlayer", SpawnPoint::Type::BotPlayer);
}

void SpawnPointAuthoring::Describe(engine::TypeBuilder<SpawnPointAuthoring>& t) {
  t.Base<Component>();
  t.Field("_objectType", &SpawnPointAuthoring::_objectType);
  t.Field("_spawnPointId", &SpawnPointAuthoring::_spawnPointId);
  t.Field("_sceneObjectStringId", &SpawnPointAuthoring::_sceneObjectStringId);
  t.Field("_setMinLevel", &SpawnPointAuthoring::_setMinLevel);
  t.Field("_minLevel", &SpawnPointAuthoring::_minLevel);
  t.Field("_setMaxLevel", &SpawnPointAuthoring::_setMaxLevel);
  t.Field("_maxLevel", &SpawnPointAuthoring::_maxLevel);
  t.Field("_forDemonstration", &SpawnPointAuthoring::_forDemonstration);
  t.Field("_forPerformanceTest", &SpawnPointAuthoring::_forPerformanceTest);
}

void SpawnPointAuthoring::Convert(engine::ConvertContext& context) {
  if (_objectType == SpawnPoint::Type::Player) {
    int32_t min = _setMinLevel ? _minLevel : -1, max = _setMaxLevel ? _maxLevel : -1;
    // Only when both limits are set. With a minimum of 5 and no maximum, max is -1, and a swap
    // would turn "from 5" into "up to 5".
    if (_setMinLevel && _setMaxLevel && min > max) std::swap(min, max);
    // Numbers below 1, the default 0 among them, become -1: no number.
    context.Add(SpawnPoint{_objectType, _sceneObjectStringId, _spawnPointId < 1 ? -1 : _spawnPointId, min, max});
  } else {
    context.Add(AIPlayerSpawnPoint{_sceneObjectStringId});
  }
  context.Add(SceneObject{_sceneObjectStringId});
  // Both flags have to equal the running mode: an ordinary point is disabled in a demonstration,
  // and a point for demonstrations is disabled everywhere else.
  if (GameModesConfiguration::IsDemonstration() != _forDemonstration ||
      GameModesConfiguration::IsPerformanceTest() != _forPerformanceTest)
    context.Add<engine::Disabled>();
}

}  // namespace battle
