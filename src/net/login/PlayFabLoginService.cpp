/*
 * Turns the backend's callbacks into tasks that a caller can await. The public logins differ only
 * in the backend function they hand to Login, and the public links in the function and log texts
 * they hand to Link. Login first waits for the throttler, then keeps the result of a success as
 * the last login and discards it on a failure. A refusal for too many requests enables the
 * throttler, which delays the logins that follow.
 */
#include "net/login/PlayFabLoginService.h"

#include "engine/log/Log.h"

namespace net {

using engine::BackendError;
using engine::ILoginBackend;
using engine::Task;

namespace {

const engine::Logger kLog = engine::Logger::Get("PlayFabLoginService");

// Sets `task` to a new task, and returns the callback that completes it.
template <class T>
auto Promise(Task<T>& task) {
  engine::TaskSource<T> answer;
  task = answer.GetTask();
  // The callback holds its own copy of the source, so the answer can still arrive after this
  // function has returned.
  return [answer](T value) mutable { answer.TrySet(std::move(value)); };
}

}  // namespace

// Link logs the first two texts as they are and fills the two placeholders of `Failed` with the
// error's code and text, in this order.
struct PlayFabLoginService::LinkTexts {
  std::string_view Linked;
  std::string_view AlreadyLinked;
  std::string_view Failed;

  static const LinkTexts kFacebook;
  static const LinkTexts kGooglePlay;
};

const PlayFabLoginService::LinkTexts PlayFabLoginService::LinkTexts::kFacebook{
    "Facebook account successfully linked", "Facebook account already linked",
    "Link Facebook account with PlayFab failed (Error={Error};ErrorReport={ErrorReport})"};
const PlayFabLoginService::LinkTexts PlayFabLoginService::LinkTexts::kGooglePlay{
    "GooglePlay account successfully linked", "GooglePlay account already linked",
    "Link GooglePlay account with PlayFab failed (Error={Error};ErrorReport={ErrorReport})"};

Task<ILoginService::LoginResult> PlayFabLoginService::LoginWithCustomId(std::string customId, bool createAccount) {
  return Login(&ILoginBackend::LoginWithCustomId, std::move(customId), createAccount);
}

Task<ILoginService::LoginResult> PlayFabLoginService::LoginWithFacebook(std::string tokenString, bool createAccount) {
  return Login(&ILoginBackend::LoginWithSocialToken, std::move(tokenString), createAccount);
}

Task<ILoginService::LoginResult> PlayFabLoginService::LoginWithGooglePlayGamesServices(std::string tokenString,
                                                                                       bool createAccount) {
  return Login(&ILoginBackend::LoginWithGamesCode, std::move(tokenString), createAccount);
}

Task<ILoginService::LoginResult> PlayFabLoginService::Login(LoginCall call, std::string credential,
                                                            bool createAccount) {
  // Must come before the backend call, since a login sent during the delay wouldn't be held back.
  co_await _loginThrottler.ThrottleIfNeeded();
  // Promise sets `answer` while the arguments are evaluated, before the backend function starts.
  // So there is a task to await even if the backend calls back at once.
  Task<ILoginBackend::Login> answer;
  (_backend.*call)(credential, createAccount, Promise(answer));
  ILoginBackend::Login login = co_await answer;

  LoginResult result;
  if (!login.error) {
    result.EntityToken = std::move(login.entityToken);
    result.EntityTokenExpiration = login.expiry;
    result.PlayFabId = std::move(login.playerId);
    _lastLoginResult = result;
    co_return result;
  }
  const BackendError& error = *login.error;
  // A failure also discards an earlier success, so an old token isn't offered as the current
  // login.
  _lastLoginResult.reset();
  kLog.Warn("Login failed (errorCode={errorCode};errorReport={errorReport})", error.code, error.text);
  result.Error = error.text;
  // Callers can tell only a missing account from the rest: too many requests, for example, reaches
  // them as UnknownError, with the backend's text in `Error`.
  result.ErrorCode =
      error.code == BackendError::kAccountNotFound ? LoginErrorCodes::UserNotFound : LoginErrorCodes::UnknownError;
  // Affects the next login only; this one isn't repeated and returns its failure.
  if (error.code == BackendError::kTooManyRequests) _loginThrottler.Enable();
  co_return result;
}

Task<ILoginService::LinkAccountCompleted> PlayFabLoginService::LinkFacebookAccount(std::string tokenString) {
  return Link(&ILoginBackend::LinkSocial, std::move(tokenString), LinkTexts::kFacebook);
}

Task<ILoginService::LinkAccountCompleted> PlayFabLoginService::LinkGooglePlayGamesServicesAccount(
    std::string tokenString) {
  return Link(&ILoginBackend::LinkGames, std::move(tokenString), LinkTexts::kGooglePlay);
}

// Has three outcomes: a new link sets both flags, an existing one sets only Success, and another
// error leaves both false.
Task<ILoginService::LinkAccountCompleted> PlayFabLoginService::Link(LinkCall call, std::string credential,
                                                                    const LinkTexts& texts) {
  Task<std::optional<BackendError>> answer;
  (_backend.*call)(credential, Promise(answer));
  const std::optional<BackendError> error = co_await answer;

  LinkAccountCompleted completed;
  if (!error) {
    kLog.Info(texts.Linked);
    // FirstLink is true only here, which lets the caller tell a new link from one that existed
    // before.
    completed.Success = completed.FirstLink = true;
  } else if (error->code == BackendError::kAccountAlreadyLinked ||
             error->code == BackendError::kLinkedAccountAlreadyClaimed) {
    kLog.Info(texts.AlreadyLinked);
    completed.Success = true;
  } else {
    kLog.Error(texts.Failed, error->code, error->text);
  }
  co_return completed;
}

Task<ILoginService::CheckLoginLinkResult> PlayFabLoginService::CheckLoginLink() {
  Task<ILoginBackend::Account> answer;
  _backend.AccountInfo(Promise(answer));
  const ILoginBackend::Account account = co_await answer;
  // A failed query has its own result, so that it isn't mistaken for an account without a link.
  if (account.error) {
    kLog.Error("Can't get account info (report={report})", account.error->text);
    co_return CheckLoginLinkResult::UnknownError;
  }
  // The order decides for an account with both ids: it is reported as linked with Facebook.
  if (!account.socialId.empty()) co_return CheckLoginLinkResult::LinkedWithFacebook;
  if (!account.gamesId.empty()) co_return CheckLoginLinkResult::LinkedWithGooglePlayGamesServices;
  co_return CheckLoginLinkResult::NoLink;
}

}  // namespace net
