#pragma once

#include <memory>

#include "engine/entity/Entity.h"
#include "items/equipment/Equipment.h"

namespace meta {
class Account;
}

namespace battle {

class BattleSession;
class GoInBattleResponse;

// Adds the client's own player to the client's session, when the server has let the player in. Replaces `equipment` by
// the player's equipment in this session, which has to stay as long as the session.
void AddLocalPlayer(BattleSession& battleSession, const meta::Account& account, const GoInBattleResponse& response,
                    engine::Entity connection, std::unique_ptr<items::Equipment>& equipment);

}  // namespace battle
