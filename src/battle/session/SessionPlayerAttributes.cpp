/*
 * Works out a player's attributes from account, session, equipment and skills, and keeps them in
 * the attribute host and the load that the getters read. Refresh has to run before the getters can
 * say anything about a player.
 */
#include "battle/session/SessionPlayerAttributes.h"

#include "battle/session/BattleSession.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/log/Log.h"
#include "items/components/SessionInfoComponent.h"

namespace battle {

static const engine::Logger _logger = engine::Logger::Get("SessionPlayerAttributes");

// All of these repositories are dereferenced at once, so they must be registered before this is
// built.
SessionPlayerAttributes::SessionPlayerAttributes(const core::ILoadableRepositoryManager& repositories)
    : _repositories{*repositories.GetRepository<items::IAttributeModificationsDataRepository>(),
                    *repositories.GetRepository<meta::ISkillDataRepository>(),
                    *repositories.GetRepository<items::IGameplayConstantsDataRepository>()},
      _attributeHost(*repositories.GetRepository<items::IAttributeDataRepository>()) {}

void SessionPlayerAttributes::Refresh(const BattleSession& battleSession, int32_t playerId) {
  const BattleSession::Player* player = battleSession.FindPlayer(playerId);
  // For an unknown player the results of the last refresh stay in place.
  if (!player) return;
  // These two decide about the changes that hold for everybody.
  const items::ItemPtr sessionInfo =
      items::ItemUtils::CreateSessionInfoItem(battleSession.GetPlayersCountConfiguration());
  // Borrowed pointers; both items outlive the call below. Without an account item the list stays
  // empty, so the session's item is left out too, while equipment and skills still count.
  std::vector<items::Item*> requirementItems;
  if (player->AccountItem)
    requirementItems = {player->AccountItem.get(), sessionInfo.get()};
  else
    _logger.Error("Can't create account item while refresh attribute host (playerId={playerId})", playerId);
  _load = meta::AttributeModificationsUtils::RefreshAttributes(
      _attributeHost, _repositories, requirementItems, player->Equipment(), player->Account.GetSkills(), nullptr);
}

}  // namespace battle
