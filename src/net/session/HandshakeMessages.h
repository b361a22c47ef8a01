#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/FixedText.h"

namespace engine {
class LayoutRegistry;
}

// The remote calls with which a client comes into a battle, in their order. Operations fill the gaps: see
// battle/rules/session/BattleOperations.h.
namespace net {

// From the client: who it is. The token is a credential: never logged.
struct AccountConnectedMessage {
  engine::FixedText<512> AccountTokenPart0;
  engine::FixedText<512> AccountTokenPart1;

  // Throws when half of the token is longer than 509 bytes.
  static AccountConnectedMessage Create(std::string_view accountToken, std::string_view sessionId = {});
  std::string MergeParts() const;
};

enum class AccountConnectedStatus : int32_t {
  Processing = 0,  // not decided yet
  Allowed = 1,
  Denied = 2
};

// The server's answer. A client that isn't allowed leaves.
struct AccountConnectedConfirmationMessage {
  bool IsSessionAllowed = false;
};

// From the server, unasked, to everybody who connects.
struct MapInfoResponse {
  engine::FixedText<128> MapName;
};

// From the client when it knows its player and has loaded the map.
struct ReadyForBattleRequest {};

// The character is on its way. Where it looks, in degrees from 0 up to 360; 0 after a reconnection.
struct ReadyForBattleResponse {
  float SpawnYaw = 0;
  float SpawnPitch = 0;
};

// From the server to everybody: that player has left through an exit.
struct EscapeFromBattleMessage {
  int32_t PlayerId = -1;
};

void RegisterHandshakeLayouts(engine::LayoutRegistry& layouts);

}  // namespace net
