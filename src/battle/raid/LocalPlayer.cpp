/*
 * Sets up the client's own player in its session from the server's response: first the account id
 * and skills, then freshly built equipment, then the item provider, currencies and ids that refer
 * to it. It all happens in one pass, and the order counts, because the equipment is built with the
 * session's items manager and the item provider needs the finished equipment.
 */
#include "battle/raid/LocalPlayer.h"

#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/World.h"
#include "items/equipment/EquipmentFactory.h"
#include "meta/account/Account.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/PlayerComponents.h"

namespace battle {

void AddLocalPlayer(BattleSession& battleSession, const meta::Account& account, const GoInBattleResponse& response,
                    engine::Entity connection, std::unique_ptr<items::Equipment>& equipment) {
  const core::ILoadableRepositoryManager& repositories = battleSession.GetLoadableRepositoryManager();
  const int32_t playerId = response.PlayerId;
  BattleSession::Player& player = battleSession.AddPlayer(playerId);
  player.Account.SetAccountId(account.GetId());
  player.Account.MetaForceUpdateSkills(account.GetSkills());
  battleSession.EntityManager().SetSingle(net::LocalPlayerId{playerId});

  // Assigning the new equipment directly would build it while the old one still exists, because
  // the right-hand side runs before the old object is deleted.
  equipment.reset();  // the old equipment's items have the same ids as the new ones
  equipment = items::EquipmentFactory::CreateEquipment(
      battleSession.ItemsManager(), *repositories.GetRepository<items::IEquipmentSettingsRepository>(),
      response.EquipmentDto);
  auto statuses = std::make_unique<items::SessionItemStatusForAccount>(false);
  statuses->InitializeFrom(*equipment);
  // The session gets a plain pointer here, while the caller's unique_ptr stays the owner.
  battleSession.SetPlayerItemProvider(playerId, std::move(statuses), equipment.get());
  battleSession.SetPlayerConnection(playerId, connection);
  battleSession.SetSessionCurrencies(playerId, response.SessionCurrencies);
  battleSession.SetLocalPlayerId(playerId);
  battleSession.SetLocalConnectionId(net::RpcConnectionId::Of(connection));
}

}  // namespace battle
