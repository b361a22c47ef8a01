#pragma once

#include <cstdint>

#include "core/events/GameEventArgs.h"

// What happens to the players of a session.
namespace battle {

// On the server a player has reported that he is ready; on a client its own character has appeared.
class ReadyForBattleEventArgs final : public core::GameEventArgs, public core::IEquitableGameEventArgs {
 public:
  ENGINE_TYPE(ReadyForBattleEventArgs)
  explicit ReadyForBattleEventArgs(int32_t playerId = 0, bool shelterMode = false)
      : PlayerId(playerId), ShelterMode(shelterMode) {}

  int32_t PlayerId;
  bool ShelterMode;

  // Whoever it is.
  bool IsMatched(const GameEventArgs& other) const override;
};

// A player's character is complete: it can be seen and moved.
class CharacterSpawnedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(CharacterSpawnedEventArgs)
  explicit CharacterSpawnedEventArgs(int32_t playerId = 0) : PlayerId(playerId) {}

  int32_t PlayerId;
};

}  // namespace battle
