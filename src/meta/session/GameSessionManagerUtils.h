#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/tasks/Task.h"
#include "meta/api/GameSessionApi.h"
#include "meta/state/SessionInformation.h"

namespace meta {

class AccountContext;

// The platform that hosts battle servers.
class ISessionServerPlatformManager {
 public:
  virtual ~ISessionServerPlatformManager() = default;
  virtual engine::Task<bool> IsSessionActive(std::string sessionId, std::string buildId) = 0;
};

// The meta server's data about an account's raid: AccountContext::CurrentSession. Battle servers report the beginning,
// the player's arrival and the end. The player can give up the raid, or return to it after a lost connection.
namespace GameSessionManagerUtils {

// Returns the account's data for the battle server, except for the id of its connection.
AccountStartedSessionApi::Response AccountStartedSession(const std::optional<SessionInformation>& sessionInformation,
                                                         AccountContext& accountContext);
bool AccountConnectedToSession(AccountContext& accountContext);
// Whether the player has given up the raid. Requested by the battle server.
bool CheckAccountCanceledSession(const AccountContext& accountContext);

// Gives up the raid. Returns nothing when there is no such raid, else whether it has ended or was only asked to end.
engine::Task<std::optional<SessionState>> CancelLastSession(std::shared_ptr<AccountContext> accountContext,
                                                            std::shared_ptr<ISessionServerPlatformManager> platform);
// Nothing when there is no raid to return to.
engine::Task<std::optional<SessionServerInformationDto>> GetSessionForReconnect(
    std::shared_ptr<AccountContext> accountContext, std::shared_ptr<ISessionServerPlatformManager> platform);

// Whether the account may search a raid on that map: its last raid is over, and it meets the map's requirements. The
// reason for a refusal is logged.
bool CanCreateMatchmakingTicket(AccountContext& accountContext, const std::string& mapName);

}  // namespace GameSessionManagerUtils
}  // namespace meta
