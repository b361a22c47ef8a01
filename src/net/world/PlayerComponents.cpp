/*
 * Describes the fields of the player components to the type system and looks up a player's index
 * in a span of ids.
 */
#include "net/world/PlayerComponents.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace net {

void PlayerId::Describe(engine::TypeBuilder<PlayerId>& t) {
  t.Field("Value", &PlayerId::Value);
}
void PlayerConnection::Describe(engine::TypeBuilder<PlayerConnection>& t) {
  t.Field("Value", &PlayerConnection::Value);
}
void UnderPlayerControlTag::Describe(engine::TypeBuilder<UnderPlayerControlTag>& t) {
  t.Nothing();
}

int32_t PlayerIdExtensions::GetIndexByPlayerId(std::span<const PlayerId> playerIds, int32_t playerId) {
  // A linear search in span order: for 4 in {7, 4, 4} the result is 1.
  const auto found = std::ranges::find(playerIds, playerId, &PlayerId::Value);
  return found == playerIds.end() ? -1 : static_cast<int32_t>(found - playerIds.begin());
}

}  // namespace net
