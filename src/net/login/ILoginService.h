#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeInfo.h"

namespace net {

// The way to the outside service that knows who the player is. Its entity token is what the meta services want to see
// at a login. Main thread only.
class ILoginService {
 public:
  enum class LoginErrorCodes : int32_t { UnknownError, UserNotFound };

  struct LoginResult {
    static constexpr engine::Duration MinTokenDuration =
        engine::Duration::FromTicks(5 * 60 * engine::Duration::kTicksPerSecond);

    std::string EntityToken;  // a secret
    std::string PlayFabId;    // the service's own id of the player, for the log
    std::optional<std::string> Error;
    std::optional<LoginErrorCodes> ErrorCode;  // of every failure
    std::optional<engine::UtcTime> EntityTokenExpiration;

    bool IsSuccess() const;
    // Whether the token lives long enough to begin something with it.
    bool IsUpToDate() const;
  };

  // What a player who logged in with an id of the device is linked with.
  enum class CheckLoginLinkResult : int32_t {
    NoLink,
    UnknownError,
    UnknownExternalLoginProvider,
    LinkedWithFacebook,
    LinkedWithGooglePlayGamesServices
  };
  friend void Describe(engine::TypeBuilder<CheckLoginLinkResult>& t);

  struct LinkAccountCompleted {
    bool Success = false;
    bool FirstLink = false;  // else the identity belonged to a player already, maybe to another one
  };

  virtual ~ILoginService() = default;

  // Null before the first success and after each failure.
  virtual const LoginResult* LastLoginResult() const = 0;
  virtual bool IsClientLoggedIn() const = 0;

  virtual engine::Task<LoginResult> LoginWithCustomId(std::string customId, bool createAccount) = 0;
  // With the access token of the social network.
  virtual engine::Task<LoginResult> LoginWithFacebook(std::string tokenString, bool createAccount) = 0;
  virtual engine::Task<LinkAccountCompleted> LinkFacebookAccount(std::string tokenString) = 0;
  // With the code that the games service gives for servers.
  virtual engine::Task<LoginResult> LoginWithGooglePlayGamesServices(std::string tokenString, bool createAccount) = 0;
  virtual engine::Task<LinkAccountCompleted> LinkGooglePlayGamesServicesAccount(std::string tokenString) = 0;
  virtual void Logoff() = 0;
  virtual engine::Task<CheckLoginLinkResult> CheckLoginLink() = 0;
};

}  // namespace net
