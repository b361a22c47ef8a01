#pragma once

#include <cstdint>

#include "core/events/GameEventArgs.h"

// Events about the players of a session.
namespace battle {

// A player's character is complete: it is visible and can move.
class CharacterSpawnedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(CharacterSpawnedEventArgs)
  explicit CharacterSpawnedEventArgs(int32_t playerId = 0) : PlayerId(playerId) {}

  int32_t PlayerId;
};

}  // namespace battle
