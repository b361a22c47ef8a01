#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Time.h"

namespace engine {

// An error of the login service. The constants are the codes that the game handles.
struct BackendError {
  static constexpr int kAccountNotFound = 1001;
  static constexpr int kAccountAlreadyLinked = 1011;
  static constexpr int kLinkedAccountAlreadyClaimed = 1012;
  static constexpr int kTooManyRequests = 1199;

  int code = 0;
  std::string text;
};

// The external service that identifies players for the meta server. Main thread only; callbacks are called once, in a
// later frame, with or without an error.
class ILoginBackend {
 public:
  struct Login {
    std::string entityToken;  // a secret, which the meta server needs for the login
    std::optional<UtcTime> expiry;
    std::string playerId;
    std::optional<BackendError> error;
  };
  struct Account {
    std::string socialId;  // empty for an account without a link
    std::string gamesId;
    std::optional<BackendError> error;
  };
  using LoginDone = std::function<void(Login)>;
  using LinkDone = std::function<void(std::optional<BackendError>)>;

  virtual ~ILoginBackend() = default;

  // Sets the id of the game. Call it before the first login.
  virtual void SetTitle(std::string_view id) = 0;
  virtual void LoginWithCustomId(std::string_view id, bool createAccount, LoginDone done) = 0;
  virtual void LoginWithSocialToken(std::string_view token, bool createAccount, LoginDone done) = 0;
  virtual void LoginWithGamesCode(std::string_view code, bool createAccount, LoginDone done) = 0;
  // Link an identity to the account that is logged in.
  virtual void LinkSocial(std::string_view token, LinkDone done) = 0;
  virtual void LinkGames(std::string_view code, LinkDone done) = 0;
  virtual void AccountInfo(std::function<void(Account)> done) = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual void Forget() = 0;
};

// A login service that fails every call with error 0, "not available".
class NoLoginBackend final : public ILoginBackend {
 public:
  void SetTitle(std::string_view) override {}
  void LoginWithCustomId(std::string_view, bool, LoginDone done) override { Refuse(std::move(done)); }
  void LoginWithSocialToken(std::string_view, bool, LoginDone done) override { Refuse(std::move(done)); }
  void LoginWithGamesCode(std::string_view, bool, LoginDone done) override { Refuse(std::move(done)); }
  void LinkSocial(std::string_view token, LinkDone done) override;
  void LinkGames(std::string_view code, LinkDone done) override { LinkSocial(code, std::move(done)); }
  void AccountInfo(std::function<void(Account)> done) override;
  bool IsLoggedIn() const override { return false; }
  void Forget() override {}

 private:
  static void Refuse(LoginDone done);
};

}  // namespace engine
