#pragma once

#include <string>

#include "engine/services/LoginBackend.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace net {

// The login service on a web server. Each call is a POST request with a JSON text to its own name below the service's
// address; "Online play" in the README lists the calls. The service remembers a player by the token of the last login.
//
// Login ids and tokens are secrets: they prove who somebody is, and never get into the log.
class WebLoginBackend final : public engine::ILoginBackend, public engine::TaskOwner {
 public:
  // Whether secrets can be sent to that address: over https, or to this machine.
  static bool IsSafeAddress(std::string_view address);

  explicit WebLoginBackend(std::string address);
  ~WebLoginBackend() override { EndTasks(); }

  void SetTitle(std::string_view id) override { _title = id; }
  void LoginWithCustomId(std::string_view id, bool createAccount, LoginDone done) override;
  void LoginWithSocialToken(std::string_view token, bool createAccount, LoginDone done) override;
  void LoginWithGamesCode(std::string_view code, bool createAccount, LoginDone done) override;
  void LinkSocial(std::string_view token, LinkDone done) override;
  void LinkGames(std::string_view code, LinkDone done) override;
  void AccountInfo(std::function<void(Account)> done) override;
  bool IsLoggedIn() const override { return !_token.empty(); }
  void Forget() override { _token.clear(); }

 private:
  struct Request;
  struct Answer;

  engine::Task<> SendLogin(std::string call, Request request, LoginDone done);
  engine::Task<> SendLink(std::string call, Request request, LinkDone done);
  engine::Task<> SendAccountInfo(std::function<void(Account)> done);
  // Returns failures of all kinds in the answer. The token is empty for logins.
  engine::Task<Answer> Post(std::string call, Request request, std::string token);

  const std::string _address;  // without a slash at its end
  std::string _title;
  std::string _token;
};

}  // namespace net
