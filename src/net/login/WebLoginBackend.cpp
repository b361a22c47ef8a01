/*
 * Sends login, link and account calls to a web service and hands the outcome to a callback. The
 * calls fill a Request and pass it through SendLogin, SendLink or SendAccountInfo to Post, which
 * turns HTTP errors, unreadable answers and timeouts into Answer::Error. A successful login stores
 * its token in _token, and later link and account calls send it along, so they need a login first.
 * SetTitle has to come before all of them, because Post copies the title into each request. The
 * public calls don't wait for the answer.
 */
#include "net/login/WebLoginBackend.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/base/Text.h"
#include "engine/io/HttpClient.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace net {

using engine::BackendError;
using engine::Task;

namespace {

constexpr double kTimeout = 40'000;  // milliseconds

struct EntityTokenRecord {
  ENGINE_RECORD(EntityTokenRecord)
  std::string EntityToken;
  std::optional<engine::UtcTime> TokenExpiration;
};
// The quoted names are the keys in the JSON text, so they have to match what the service sends,
// whatever the members are called.
void EntityTokenRecord::Describe(engine::TypeBuilder<EntityTokenRecord>& t) {
  t.Field("EntityToken", &EntityTokenRecord::EntityToken);
  t.Field("TokenExpiration", &EntityTokenRecord::TokenExpiration);
}

struct FacebookRecord {
  ENGINE_RECORD(FacebookRecord)
  std::string FacebookId;
};
void FacebookRecord::Describe(engine::TypeBuilder<FacebookRecord>& t) {
  t.Field("FacebookId", &FacebookRecord::FacebookId);
}

struct GooglePlayGamesRecord {
  ENGINE_RECORD(GooglePlayGamesRecord)
  std::string GooglePlayGamesPlayerId;
};
void GooglePlayGamesRecord::Describe(engine::TypeBuilder<GooglePlayGamesRecord>& t) {
  t.Field("GooglePlayGamesPlayerId", &GooglePlayGamesRecord::GooglePlayGamesPlayerId);
}

struct AccountRecord {
  ENGINE_RECORD(AccountRecord)
  FacebookRecord FacebookInfo;
  GooglePlayGamesRecord GooglePlayGamesInfo;
};
void AccountRecord::Describe(engine::TypeBuilder<AccountRecord>& t) {
  t.Field("FacebookInfo", &AccountRecord::FacebookInfo);
  t.Field("GooglePlayGamesInfo", &AccountRecord::GooglePlayGamesInfo);
}

}  // namespace

// The request for every kind of call. Fields that a call doesn't need are left out.
struct WebLoginBackend::Request {
  ENGINE_RECORD(Request)
  std::string TitleId;
  std::optional<std::string> CustomId;
  std::optional<std::string> AccessToken;
  std::optional<std::string> ServerAuthCode;
  bool CreateAccount = false;

  // Looks for each credential that is set, anywhere in the text. A credential that is set but
  // empty is found in any text, so it counts as contained.
  bool IsSecretIn(std::string_view text) const {
    return std::ranges::any_of(std::array{&CustomId, &AccessToken, &ServerAuthCode}, [text](const auto* secret) {
      return *secret && text.find(**secret) != std::string_view::npos;
    });
  }
};
// The optional fields stay unset unless a call fills them. CreateAccount is a plain bool, so link
// and account calls leave it at false.
void WebLoginBackend::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("TitleId", &Request::TitleId);
  t.Field("CustomId", &Request::CustomId);
  t.Field("AccessToken", &Request::AccessToken);
  t.Field("ServerAuthCode", &Request::ServerAuthCode);
  t.Field("CreateAccount", &Request::CreateAccount);
}

struct WebLoginBackend::Answer {
  ENGINE_RECORD(Answer)
  EntityTokenRecord EntityToken;
  std::string PlayFabId;
  AccountRecord AccountInfo;
  int32_t ErrorCode = 0;
  std::string ErrorReport;

  std::optional<BackendError> Error;  // set for every failure, with a text
};
// Error is missing here on purpose of the split: the fields listed come from the service, while
// Error is filled in by Post alone.
void WebLoginBackend::Answer::Describe(engine::TypeBuilder<Answer>& t) {
  t.Field("EntityToken", &Answer::EntityToken);
  t.Field("PlayFabId", &Answer::PlayFabId);
  t.Field("AccountInfo", &Answer::AccountInfo);
  t.Field("ErrorCode", &Answer::ErrorCode);
  t.Field("ErrorReport", &Answer::ErrorReport);
}

bool WebLoginBackend::IsSafeAddress(std::string_view address) {
  constexpr std::string_view kPlain = "http://";
  if (address.starts_with("https://")) return true;
  if (!address.starts_with(kPlain)) return false;
  address.remove_prefix(kPlain.size());
  return std::ranges::any_of(std::array{"localhost", "127.0.0.1", "[::1]"}, [address](std::string_view host) {
    if (!address.starts_with(host)) return false;
    // Only a port or a path may follow: "localhost:1@example.com" is somewhere else.
    std::string_view rest = address.substr(host.size());
    // Skips the colon and the digits after it. For "localhost:8080/api" the rest ":8080/api"
    // becomes "/api". When only digits follow, the search returns npos, which min cuts down to the
    // size, so that the rest becomes empty instead of remove_prefix going past the end.
    if (rest.starts_with(':')) rest.remove_prefix(std::min(rest.find_first_not_of("0123456789", 1), rest.size()));
    return rest.empty() || rest.starts_with('/');
  });
}

// Cuts off all slashes at the end, since Post adds its own: "host/api//" has its last other
// character at 7, so 8 characters remain. For an address of nothing but slashes, npos + 1 wraps to
// 0 and the result is empty.
WebLoginBackend::WebLoginBackend(std::string address)
    : _address(address.substr(0, address.find_last_not_of('/') + 1)) {}

void WebLoginBackend::LoginWithCustomId(std::string_view id, bool createAccount, LoginDone done) {
  Request request;
  request.CustomId = id;
  request.CreateAccount = createAccount;
  SendLogin("LoginWithCustomID", std::move(request), std::move(done));
}

void WebLoginBackend::LoginWithSocialToken(std::string_view token, bool createAccount, LoginDone done) {
  Request request;
  request.AccessToken = token;
  request.CreateAccount = createAccount;
  SendLogin("LoginWithFacebook", std::move(request), std::move(done));
}

void WebLoginBackend::LoginWithGamesCode(std::string_view code, bool createAccount, LoginDone done) {
  Request request;
  request.ServerAuthCode = code;
  request.CreateAccount = createAccount;
  SendLogin("LoginWithGooglePlayGamesServices", std::move(request), std::move(done));
}

void WebLoginBackend::LinkSocial(std::string_view token, LinkDone done) {
  Request request;
  request.AccessToken = token;
  SendLink("LinkFacebookAccount", std::move(request), std::move(done));
}

void WebLoginBackend::LinkGames(std::string_view code, LinkDone done) {
  Request request;
  request.ServerAuthCode = code;
  SendLink("LinkGooglePlayGamesServicesAccount", std::move(request), std::move(done));
}

void WebLoginBackend::AccountInfo(std::function<void(Account)> done) {
  SendAccountInfo(std::move(done));
}

// The parameters are values, not references, because the coroutine goes on after its caller has
// returned.
Task<> WebLoginBackend::SendLogin(std::string call, Request request, LoginDone done) {
  // The empty token keeps the token of an earlier login out of this request.
  const Task<Answer> posting = Post(std::move(call), std::move(request), "");
  const Answer answer = co_await posting;
  Login login;
  login.error = answer.Error;
  // IsLoggedIn takes an empty _token as logged out, so a success without a token has to count as a
  // failure.
  if (!login.error && answer.EntityToken.EntityToken.empty()) login.error = BackendError{0, "The answer has no token"};
  // A failed login leaves _token as it was, so an earlier login stays in force.
  if (!login.error) {
    login.entityToken = _token = answer.EntityToken.EntityToken;
    login.expiry = answer.EntityToken.TokenExpiration;
    login.playerId = answer.PlayFabId;
  }
  // Comes last, so that the callback already finds the new token in place.
  done(std::move(login));
}

Task<> WebLoginBackend::SendLink(std::string call, Request request, LinkDone done) {
  // Post gets its own copy of the token, so a Forget during the request doesn't change what is
  // sent or what the report is searched for.
  const Task<Answer> posting = Post(std::move(call), std::move(request), _token);
  const Answer answer = co_await posting;
  done(answer.Error);
}

Task<> WebLoginBackend::SendAccountInfo(std::function<void(Account)> done) {
  const Task<Answer> posting = Post("GetAccountInfo", Request(), _token);
  const Answer answer = co_await posting;
  Account account;
  // The ids are copied even after a failure, so the receiver has to look at the error first. An id
  // that the answer doesn't name is empty.
  account.socialId = answer.AccountInfo.FacebookInfo.FacebookId;
  account.gamesId = answer.AccountInfo.GooglePlayGamesInfo.GooglePlayGamesPlayerId;
  account.error = answer.Error;
  done(std::move(account));
}

Task<WebLoginBackend::Answer> WebLoginBackend::Post(std::string call, Request request, std::string token) {
  const engine::JsonOptions options = engine::JsonOptions::Meta();
  request.TitleId = _title;
  engine::HttpHeaders headers;
  if (!token.empty()) headers.emplace_back("Authorization", token);
  engine::CancelSource timer;
  // The timer covers the whole exchange. Its token also tells the two reasons for TaskCancelled
  // apart further down.
  timer.CancelAfter(kTimeout);
  Answer answer;
  try {
    const Task<engine::HttpResponse> posting = engine::HttpClient().Send(
        engine::HttpRequest::PostJson(_address + '/' + call, ToJson(request, options), headers), timer.Token());
    const engine::HttpResponse response = co_await posting;
    bool isReadable = true;
    try {
      // A blank body isn't an error: the answer keeps its defaults, which is enough for calls that
      // need nothing but the success.
      if (!engine::TrimBlanks(response.body).empty()) engine::MergeJson(response.body, answer, options);
    } catch (const engine::JsonError&) {  // not logged: the error may quote the answer
      // Doesn't return yet, because a failed request often has a body that isn't JSON, and then
      // the HTTP status says more than the parse error.
      isReadable = false;
    }
    if (response.IsSuccess() && isReadable) co_return answer;
    // Leaves out reports with secrets: they get into the log, and a service may repeat what it was sent.
    const std::string& report = answer.ErrorReport;
    // The service's own text is used only if it isn't blank and repeats neither a credential nor
    // the login token. Otherwise the text is built from the call and the status, such as
    // "LinkFacebookAccount: " and the status name. The error code is kept in both cases.
    const bool isFit = !engine::TrimBlanks(report).empty() && !request.IsSecretIn(report) &&
                       (token.empty() || report.find(token) == std::string::npos);
    const std::string status = response.IsSuccess() ? "The answer can't be read" : response.StatusName();
    answer.Error = BackendError{answer.ErrorCode, isFit ? report : call + ": " + status};
  } catch (const engine::HttpError& error) {
    answer.Error = BackendError{0, error.what()};
  } catch (const engine::TaskCancelled&) {
    if (!timer.Token().IsCancelled()) throw;  // the process ends
    answer.Error = BackendError{0, call + ": no answer"};
  }
  co_return answer;
}

}  // namespace net
