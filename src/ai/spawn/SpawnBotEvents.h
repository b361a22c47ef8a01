#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/DataRecords.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"

namespace ai {

// A script wants a bot. What it leaves empty is as the place or the preset says.
class SpawnBotEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(SpawnBotEventArgs)
  int32_t PlayerId = -1;  // who triggered it; -1: nobody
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
