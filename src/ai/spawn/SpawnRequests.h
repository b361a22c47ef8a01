#pragma once

#include <cstdint>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/math/Types.h"

namespace ai {

// Requests a bot. On an entity that will be the bot's controller, with its AIControllerComponent and PlayerTagsList.
struct AISpawnRequest {
  core::UniqueId BotPresetId;           // empty: chosen by the spawn point for the player who has triggered it
  core::UniqueId OverrideAiSettingsId;  // empty: the settings of the preset
  core::UniqueId OverrideIntroBehaviorId;
  core::LocalizedTableEntry OverrideFirstName;
  core::LocalizedTableEntry OverrideLastName;
  int32_t OverrideBotAccountLevel = 0;  // below 1: the level of the preset
  bool OverridePositionAndRotation = false;
  engine::Vec3 OverridePosition;
  engine::Quat OverrideRotation;
  bool IgnoreGuardAreaFromSpawnPoint = false;
  int32_t TriggeredByPlayerId = -1;  // -1: none
};

// A tag for the bot's player.
struct PlayerTag {
  int32_t Value = 0;
};
using PlayerTagsList = engine::DynamicList<PlayerTag>;

// --- Components of spawn points for bots

// The result of the last request.
struct AISpawnResultComponent {
  int32_t TriggeredByPlayerId = -1;
  bool IsSucceed = false;
};

// No bot could be made for any of the present players, so the spawn point waits for a new one.
struct AIWaitingForNewPlayerTag {};

}  // namespace ai
