/*
 * Describes the events by which scripts ask for bots, so that the engine knows their fields by
 * name. Both events give a type id and name ScriptingGameEventArgs as their base, while the
 * request for an area is a plain record nested in its event.
 */
#include "ai/spawn/SpawnBotEvents.h"

#include "engine/types/TypeBuilder.h"

namespace ai {

// Lists only part of the members. PlayerId, OverridePosition, OverrideRotation and
// IgnoreGuardAreaFromSpawnPoint have no field here, so they keep their defaults unless C++ code
// sets them, as the spawn nodes do with PlayerId.
void SpawnBotEventArgs::Describe(engine::TypeBuilder<SpawnBotEventArgs>& t) {
  t.TypeId("SpawnBotEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("BotSpawnPointId", &SpawnBotEventArgs::BotSpawnPointId);
  t.Field("BotPresetId", &SpawnBotEventArgs::BotPresetId);
  t.Field("Tags", &SpawnBotEventArgs::Tags);
  t.Field("OverrideAiSettingsId", &SpawnBotEventArgs::OverrideAiSettingsId);
  t.Field("OverrideIntroBehavior", &SpawnBotEventArgs::OverrideIntroBehavior);
  t.Field("OverrideSpawnIdleItemTemplateId", &SpawnBotEventArgs::OverrideSpawnIdleItemTemplateId);
  t.Field("OverrideFirstName", &SpawnBotEventArgs::OverrideFirstName);
  t.Field("OverrideLastName", &SpawnBotEventArgs::OverrideLastName);
  t.Field("OverrideBotAccountLevel", &SpawnBotEventArgs::OverrideBotAccountLevel);
}

void SpawnBotsInAreaRequest::Describe(engine::TypeBuilder<SpawnBotsInAreaRequest>& t) {
  t.Field("PlayerId", &SpawnBotsInAreaRequest::PlayerId);
  t.Field("BotSpawnPointSceneObjectId", &SpawnBotsInAreaRequest::BotSpawnPointSceneObjectId);
  t.Field("BotPresetId", &SpawnBotsInAreaRequest::BotPresetId);
  t.Field("OverrideAiSettingsId", &SpawnBotsInAreaRequest::OverrideAiSettingsId);
  t.Field("Count", &SpawnBotsInAreaRequest::Count);
  t.Field("NearPlayer", &SpawnBotsInAreaRequest::NearPlayer);
  t.Field("MinDistanceToPlayer", &SpawnBotsInAreaRequest::MinDistanceToPlayer);
  t.Field("MaxDistanceToPlayer", &SpawnBotsInAreaRequest::MaxDistanceToPlayer);
  t.Field("IgnoreGuardAreaFromSpawnPoint", &SpawnBotsInAreaRequest::IgnoreGuardAreaFromSpawnPoint);
  t.Field("SpawnOnGround", &SpawnBotsInAreaRequest::SpawnOnGround);
}

// The whole request is a single field, so a new option for area spawns is added to
// SpawnBotsInAreaRequest and this description stays the same.
void SpawnBotsInAreaEventArgs::Describe(engine::TypeBuilder<SpawnBotsInAreaEventArgs>& t) {
  t.TypeId("SpawnBotsInAreaEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("Request", &SpawnBotsInAreaEventArgs::Request);
}

}  // namespace ai
