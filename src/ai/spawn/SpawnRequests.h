#pragma once

#include <cstdint>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/math/Types.h"

namespace ai {

// On an entity that is to become a bot's, with its AIControllerComponent and PlayerTagsList.
struct AISpawnRequest {
  core::UniqueId BotPresetId;           // empty: one that the place has for the player who triggered it
  core::UniqueId OverrideAiSettingsId;  // empty: those of the preset
  core::UniqueId OverrideIntroBehaviorId;
  core::LocalizedTableEntry OverrideFirstName;
  core::LocalizedTableEntry OverrideLastName;
  int32_t OverrideBotAccountLevel = 0;  // below 1: that of the preset
  bool OverridePositionAndRotation = false;
  engine::Vec3 OverridePosition;
  engine::Quat OverrideRotation;
  bool IgnoreGuardAreaFromSpawnPoint = false;
  int32_t TriggeredByPlayerId = -1;  // -1: nobody
};

// What the bot's player will have.
struct PlayerTag {
  int32_t Value = 0;
};
using PlayerTagsList = engine::DynamicList<PlayerTag>;

// --- On places for bots

// What became of the last request.
struct AISpawnResultComponent {
  int32_t TriggeredByPlayerId = -1;
  bool IsSucceed = false;
};

// No bot could be made for anybody who was there.
struct AIWaitingForNewPlayerTag {};

}  // namespace ai
