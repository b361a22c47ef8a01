/*
 * Cuts an account token into two fixed-size fields, joins them again, and registers the handshake
 * calls with their directions and fields. Create and MergeParts mirror each other: the parts must
 * be joined in the order in which they were cut.
 */
#include "net/session/HandshakeMessages.h"

#include "engine/base/Error.h"
#include "engine/replication/LayoutRegistry.h"

namespace net {

AccountConnectedMessage AccountConnectedMessage::Create(std::string_view accountToken, std::string_view) {
  AccountConnectedMessage message;
  // Rounds down, so the second part gets the extra byte of an odd length: 5 bytes travel as 2 and
  // 3. At 509 bytes a part, a token of 1018 bytes still fits, and one of 1019 throws.
  const size_t half = accountToken.size() / 2;  // tokens are ASCII
  if (!message.AccountTokenPart0.TryAssign(accountToken.substr(0, half)) ||
      !message.AccountTokenPart1.TryAssign(accountToken.substr(half)))
    throw engine::OutOfRange("accountToken", "too long to travel");
  return message;
}

std::string AccountConnectedMessage::MergeParts() const {
  return AccountTokenPart0.ToString() + AccountTokenPart1.ToString();
}

void RegisterHandshakeLayouts(engine::LayoutRegistry& layouts) {
  using engine::Direction;
  layouts.Call<AccountConnectedMessage>("AccountConnectedMessage", Direction::ToServer)
      .Fields(&AccountConnectedMessage::AccountTokenPart0, &AccountConnectedMessage::AccountTokenPart1);
  layouts.Call<AccountConnectedConfirmationMessage>("AccountConnectedConfirmationMessage", Direction::ToClient)
      .Fields(&AccountConnectedConfirmationMessage::IsSessionAllowed);
  layouts.Call<MapInfoResponse>("MapInfoResponse", Direction::ToClient).Fields(&MapInfoResponse::MapName);
  // Has no fields: the arrival of the call is the whole message.
  layouts.Call<ReadyForBattleRequest>("ReadyForBattleRequest", Direction::ToServer);
  layouts.Call<ReadyForBattleResponse>("ReadyForBattleResponse", Direction::ToClient)
      .Fields(&ReadyForBattleResponse::SpawnYaw, &ReadyForBattleResponse::SpawnPitch);
  layouts.Call<EscapeFromBattleMessage>("EscapeFromBattleMessage", Direction::ToClient)
      .Fields(&EscapeFromBattleMessage::PlayerId);
}

}  // namespace net
