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

}  // namespace ai
