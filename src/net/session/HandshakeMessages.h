#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/FixedText.h"

namespace engine {
class LayoutRegistry;
}

// The remote calls by which a client joins a battle, in their order. Operations are sent in between: see
// battle/rules/session/BattleOperations.h.
namespace net {

// From the client: identifies the player. The token is a credential: never log it.
struct AccountConnectedMessage {
  engine::FixedText<512> AccountTokenPart0;
  engine::FixedText<512> AccountTokenPart1;

  // Throws when one half of the token is longer than 509 bytes.
  static AccountConnectedMessage Create(std::string_view accountToken, std::string_view sessionId = {});
  std::string MergeParts() const;
};

enum class AccountConnectedStatus : int32_t {
  Processing = 0,  // not yet decided
  Allowed = 1,
  Denied = 2
};

// From the server: whether the player is accepted. Otherwise the client leaves.
struct AccountConnectedConfirmationMessage {
  bool IsSessionAllowed = false;
};

// From the server to every new connection, without a request.
struct MapInfoResponse {
  engine::FixedText<128> MapName;
};

// From the client when it has its player id and has loaded the map.
struct ReadyForBattleRequest {};

// From the server: the character will spawn, with this view in degrees. After a reconnection, the last view.
struct ReadyForBattleResponse {
  float SpawnYaw = 0;
  float SpawnPitch = 0;
};

// From the server to all clients: the player has left through an exit.
struct EscapeFromBattleMessage {
  int32_t PlayerId = -1;
};

void RegisterHandshakeLayouts(engine::LayoutRegistry& layouts);

}  // namespace net
