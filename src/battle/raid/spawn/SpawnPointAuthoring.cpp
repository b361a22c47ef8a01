/*
 * Converts a spawn point placed in a scene into components of its entity. A point for players
 * becomes a SpawnPoint with its id and level limits; the other type becomes an AIPlayerSpawnPoint,
 * filled from the bot settings and from two optional scene references, plus a trigger buffer. Both
 * kinds then get a SceneObject with the same string id. A point whose mode flags don't fit the
 * running mode is still converted in full, but gets Disabled as well.
 */
#include "battle/raid/spawn/SpawnPointAuthoring.h"

#include <utility>

#include "battle/client/modes/GameModesConfiguration.h"
#include "battle/rules/world/SceneObject.h"
#include "engine/bridge/Conversion.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("SpawnPointAuthoring");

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
  t.Field("_spawnPointInfo", &SpawnPointAuthoring::_spawnPointInfo);
  t.Field("_wayPointSource", &SpawnPointAuthoring::_wayPointSource);
  t.Field("_allowPatrolWayPointsRandomly", &SpawnPointAuthoring::_allowPatrolWayPointsRandomly);
  t.Field("_guardAreaSource", &SpawnPointAuthoring::_guardAreaSource);
  t.Field("_forDemonstration", &SpawnPointAuthoring::_forDemonstration);
  t.Field("_forPerformanceTest", &SpawnPointAuthoring::_forPerformanceTest);
}

void SpawnPointAuthoring::AISpawnPointInfo::Describe(engine::TypeBuilder<AISpawnPointInfo>& t) {
  t.Field("FirstSpawnDelayInSeconds", &AISpawnPointInfo::FirstSpawnDelayInSeconds);
  t.Field("SpawnPauseInSeconds", &AISpawnPointInfo::SpawnPauseInSeconds);
  t.Field("KeepBotAlive", &AISpawnPointInfo::KeepBotAlive);
  t.Field("ApplyIdleStateForFirstSpawnOnly", &AISpawnPointInfo::ApplyIdleStateForFirstSpawnOnly);
  t.Field("OverrideAiSettings", &AISpawnPointInfo::OverrideAiSettings);
  t.Field("AiSettingsId", &AISpawnPointInfo::AiSettingsId);
  t.Field("OverrideIntroBehavior", &AISpawnPointInfo::OverrideIntroBehavior);
  t.Field("IntroBehaviorId", &AISpawnPointInfo::IntroBehaviorId);
  t.Field("SpawnIdleState", &AISpawnPointInfo::SpawnIdleState);
  t.Field("SpawnIdleItemTemplateId", &AISpawnPointInfo::SpawnIdleItemTemplateId);
}

AIPlayerSpawnPoint SpawnPointAuthoring::MakeBotSpawnPoint(const engine::ConvertContext& context) const {
  // A source that was never set is allowed and gives a null entity silently. Only a source that is
  // set but has no entity is logged, and conversion then goes on with the null entity.
  const auto entityOf = [&](const engine::SceneObject* source, std::string_view what) {
    const engine::Entity entity = context.EntityOf(source);
    if (source && !entity)
      kLog.Error(
          "The {What} of a spawn point has no entity: convert its object with the others, or remove the reference "
          "(spawnPoint={SpawnPoint})",
          what, context.Object().Name());
    return entity;
  };
  const AISpawnPointInfo& info = _spawnPointInfo;
  // An override id is passed on only while its flag is set. Otherwise a default id replaces it, so
  // an id left in the settings after the flag was cleared has no effect.
  return {.BotSpawnPointId = _sceneObjectStringId,
          .FirstSpawnDelayInSeconds = info.FirstSpawnDelayInSeconds,
          .SpawnPauseInSeconds = info.SpawnPauseInSeconds,
          .KeepBotAlive = info.KeepBotAlive,
          .GuardAreaEntity = entityOf(_guardAreaSource.Get(), "guard area"),
          .PatrolWaypointsEntity = entityOf(_wayPointSource.Get(), "patrol route"),
          .AllowPatrolWayPointsRandomly = _allowPatrolWayPointsRandomly,
          .SpawnIdleState = info.SpawnIdleState,
          .IdleItemTemplateId = info.SpawnIdleItemTemplateId,
          .OverrideAiSettingsId = info.OverrideAiSettings ? info.AiSettingsId : core::UniqueId(),
          .OverrideIntroBehaviorId = info.OverrideIntroBehavior ? info.IntroBehaviorId : core::UniqueId(),
          .ApplyIdleStateForFirstSpawnOnly = info.ApplyIdleStateForFirstSpawnOnly};
}

void SpawnPointAuthoring::Convert(engine::ConvertContext& context) {
  if (_objectType == SpawnPoint::Type::Player) {
    // -1 means no limit, and SpawnPointUpdateSystem ignores negative limits. With only a minimum
    // of 10 set, the pair is 10 and -1: level 10 and above.
    int32_t min = _setMinLevel ? _minLevel : -1, max = _setMaxLevel ? _maxLevel : -1;
    // Swaps only when both limits are set. Without that check, 10 and -1 would become -1 and 10,
    // which turns "from level 10" into "up to level 10".
    if (_setMinLevel && _setMaxLevel && min > max) std::swap(min, max);
    // Ids start at 1; the default 0 and all negative ids are stored as -1.
    context.Add(SpawnPoint{_objectType, _sceneObjectStringId, _spawnPointId < 1 ? -1 : _spawnPointId, min, max});
  } else {
    context.Add(MakeBotSpawnPoint(context));
    context.Add(TriggerByPlayerIdBuffer());
  }
  context.Add(SceneObject{_sceneObjectStringId});
  // Both flags must equal the running modes, not merely include them. A point without flags is
  // therefore disabled in a demonstration or a performance test, and a point with one flag is
  // disabled in ordinary play.
  if (GameModesConfiguration::IsDemonstration() != _forDemonstration ||
      GameModesConfiguration::IsPerformanceTest() != _forPerformanceTest)
    context.Add<engine::Disabled>();
}

}  // namespace battle
