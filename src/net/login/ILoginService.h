#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeInfo.h"

namespace net {

// The login at an external service that identifies the player. The meta services need its entity token for their own
// login. Main thread only.
class ILoginService {
 public:
  enum class LoginErrorCodes : int32_t { UnknownError, UserNotFound };

  struct LoginResult {
    static constexpr engine::Duration MinTokenDuration =
        engine::Duration::FromTicks(5 * 60 * engine::Duration::kTicksPerSecond);

    std::string EntityToken;  // a secret
    std::string PlayFabId;    // the player's id at the service, for the log
    std::optional<std::string> Error;
    std::optional<LoginErrorCodes> ErrorCode;  // set for every failure
    std::optional<engine::UtcTime> EntityTokenExpiration;

    bool IsSuccess() const;
    // Whether the token is valid for long enough to use it.
    bool IsUpToDate() const;
  };

  // The link of a player who has logged in with a device id.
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
    bool FirstLink = false;  // false: the identity was already linked to a player, perhaps another one
  };

  virtual ~ILoginService() = default;

  // Null before the first successful login and after each failed one.
  virtual const LoginResult* LastLoginResult() const = 0;
  virtual bool IsClientLoggedIn() const = 0;

  virtual engine::Task<LoginResult> LoginWithCustomId(std::string customId, bool createAccount) = 0;
  // `tokenString` is the access token of the social network.
  virtual engine::Task<LoginResult> LoginWithFacebook(std::string tokenString, bool createAccount) = 0;
  virtual engine::Task<LinkAccountCompleted> LinkFacebookAccount(std::string tokenString) = 0;
  // `tokenString` is the server auth code of the games service.
  virtual engine::Task<LoginResult> LoginWithGooglePlayGamesServices(std::string tokenString, bool createAccount) = 0;
  virtual engine::Task<LinkAccountCompleted> LinkGooglePlayGamesServicesAccount(std::string tokenString) = 0;
  virtual void Logoff() = 0;
  virtual engine::Task<CheckLoginLinkResult> CheckLoginLink() = 0;
};

}  // namespace net
