#pragma once

#include <cstdint>
#include <span>

#include "engine/entity/Entity.h"
#include "engine/types/TypeInfo.h"

// Who is who among the entities of a battle.
namespace net {

// On characters, and on what belongs to a player.
struct PlayerId {
  ENGINE_RECORD(PlayerId)
  int32_t Value = -1;
};

namespace PlayerIdExtensions {

// Of the first one with that value, -1 when there is none.
int32_t GetIndexByPlayerId(std::span<const PlayerId> playerIds, int32_t playerId);

}  // namespace PlayerIdExtensions

// On characters of a server: the connection of the player, null while there is none.
struct PlayerConnection {
  ENGINE_RECORD(PlayerConnection)
  engine::Entity Value;
};

// On a client's own character.
struct UnderPlayerControlTag {
  ENGINE_RECORD(UnderPlayerControlTag)
};

// Singleton of clients, once the server has told it.
struct LocalPlayerId {
  int32_t Value = -1;
};

}  // namespace net
