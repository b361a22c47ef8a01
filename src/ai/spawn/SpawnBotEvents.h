#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/DataRecords.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"

namespace ai {

// A script requests a bot. Empty fields mean the values of the spawn point or the preset.
class SpawnBotEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(SpawnBotEventArgs)
  int32_t PlayerId = -1;  // the player who has triggered it; -1: none
  core::UniqueId BotSpawnPointId;
  core::UniqueId BotPresetId;
  std::vector<int32_t> Tags;
  core::UniqueId OverrideAiSettingsId;
  core::UniqueId OverrideIntroBehavior;
  core::UniqueId OverrideSpawnIdleItemTemplateId;
  core::LocalizedReference OverrideFirstName;
  core::LocalizedReference OverrideLastName;
  int32_t OverrideBotAccountLevel = 0;
  std::optional<core::Vector3Data> OverridePosition;
  std::optional<core::Vector3Data> OverrideRotation;  // degrees
  bool IgnoreGuardAreaFromSpawnPoint = false;
};

struct SpawnBotsInAreaRequest {
  ENGINE_RECORD(SpawnBotsInAreaRequest)
  int32_t PlayerId = -1;
  core::UniqueId BotSpawnPointSceneObjectId;
  core::UniqueId BotPresetId;
  core::UniqueId OverrideAiSettingsId;
  int32_t Count = 0;  // at least one bot comes
  // Around the player's character, and turned towards it.
  bool NearPlayer = false;
  float MinDistanceToPlayer = 0;
  float MaxDistanceToPlayer = 0;
  bool IgnoreGuardAreaFromSpawnPoint = false;
  bool SpawnOnGround = false;
};

// A script requests bots somewhere in the guard area of a spawn point.
class SpawnBotsInAreaEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(SpawnBotsInAreaEventArgs)
  SpawnBotsInAreaRequest Request;
};

}  // namespace ai
