#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/tasks/Task.h"
#include "meta/api/GameSessionApi.h"
#include "meta/session/SessionInformation.h"

namespace meta {

class AccountContext;

// Where battle servers run.
class ISessionServerPlatformManager {
 public:
  virtual ~ISessionServerPlatformManager() = default;
  virtual engine::Task<bool> IsSessionActive(std::string sessionId, std::string buildId) = 0;
};

// What the meta side knows of an account's raid: AccountContext::CurrentSession. Battle servers report its beginning,
// the player's arrival and its end; the player may give it up, or ask for the way back.
namespace GameSessionManagerUtils {

// Gives all that the battle server needs of the account, except for the id by which it knows the connection.
AccountStartedSessionApi::Response AccountStartedSession(const std::optional<SessionInformation>& sessionInformation,
                                                         AccountContext& accountContext);
bool AccountConnectedToSession(AccountContext& accountContext);
// Whether the player has given it up. The battle server asks this.
bool CheckAccountCanceledSession(const AccountContext& accountContext);

// Gives the raid up. Nothing when there is none to be given up; otherwise whether that is done or only requested.
engine::Task<std::optional<SessionState>> CancelLastSession(std::shared_ptr<AccountContext> accountContext,
                                                            std::shared_ptr<ISessionServerPlatformManager> platform);
// Nothing when there is no raid to go back to.
engine::Task<std::optional<SessionServerInformationDto>> GetSessionForReconnect(
    std::shared_ptr<AccountContext> accountContext, std::shared_ptr<ISessionServerPlatformManager> platform);

// Whether the account may look for a raid on that map: not before its last one is over, with what it carries, and as
// far as it has come. The log tells why not.
bool CanCreateMatchmakingTicket(AccountContext& accountContext, const std::string& mapName);

}  // namespace GameSessionManagerUtils
}  // namespace meta
