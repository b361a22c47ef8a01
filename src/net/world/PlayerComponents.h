#pragma once

#include <cstdint>
#include <span>

#include "engine/entity/Entity.h"
#include "engine/types/TypeInfo.h"

// Components that connect the entities of a battle with players.
namespace net {

// The id of the player. On characters, and on objects that belong to a player.
struct PlayerId {
  ENGINE_RECORD(PlayerId)
  int32_t Value = -1;
};

namespace PlayerIdExtensions {

// The index of the first PlayerId with that value; -1 when there is none.
int32_t GetIndexByPlayerId(std::span<const PlayerId> playerIds, int32_t playerId);

}  // namespace PlayerIdExtensions

// On characters of a server: the player's connection; null while the player is disconnected.
struct PlayerConnection {
  ENGINE_RECORD(PlayerConnection)
  engine::Entity Value;
};

// On the character that the client's own player controls.
struct UnderPlayerControlTag {
  ENGINE_RECORD(UnderPlayerControlTag)
};

// Singleton of clients: the id of their player, set when the server has sent it.
struct LocalPlayerId {
  int32_t Value = -1;
};

}  // namespace net
