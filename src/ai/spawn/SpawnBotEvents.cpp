#include "ai/spawn/SpawnBotEvents.h"

#include "engine/types/TypeBuilder.h"

namespace ai {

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

}  // namespace ai
