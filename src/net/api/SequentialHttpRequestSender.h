#pragma once

#include <array>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/api/IAuthServiceSender.h"
#include "net/api/IHttpApi.h"
#include "net/api/RequestTimeouts.h"

namespace core {
class ConfigVarManager;
class IEventPublisher;
struct JwtPayload;
}  // namespace core

namespace net {

// Sends all requests of a client or a battle server to the meta services: one at a time, in order, with as many
// attempts as the service has time limits. After the first status 401 it renews the login token. When a service doesn't
// respond, it checks whether the service or the network has failed, logs out unless other services may still work, and
// publishes an event for the player. A battle server stays logged in instead: it has results to report when the
// services work again. The sender is an entry point of the game loop's scope.
class SequentialHttpRequestSender final : public meta::IAuthServiceSender,
                                          public meta::IMetaServiceSender,
                                          public meta::IMatchmakingServiceSender,
                                          public meta::IMarketServiceSender,
                                          public engine::ITickable,
                                          public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // The configured address for logins. The login token has the addresses of the other services.
  static const std::string& AuthServiceApiBaseUrl();
  // A server that is reachable whenever the network works.
  static const std::string& EverywhereAvailableUrl();

  SequentialHttpRequestSender(IHttpApi& httpApi, const core::TypeResolver& typeResolver, std::string authServiceBaseUrl,
                              bool isSessionServer, core::IEventPublisher& eventPublisher);
  ~SequentialHttpRequestSender() override { EndTasks(); }

  bool IsLoggedIn() const override { return !_lastToken.empty(); }
  void ResetLogin() override { SetLastToken({}); }
  const std::string& GetLastToken() const override { return _lastToken; }
  engine::UtcTime GetLastTokenUpdatedAtUtc() const override { return _lastTokenUpdatedAtUtc; }
  engine::Task<meta::LoginResponse> Login(meta::LoginRequest loginRequest) override;
  engine::Task<> LoginAsSessionServer(std::string sessionServerKey) override;

  // Passes the response of the oldest request to its caller, at most one in a frame, and starts the next request.
  void Tick() override;

 protected:
  void Enqueue(meta::HttpCall call) override;

 private:
  using CallPtr = std::shared_ptr<const meta::HttpCall>;
  using ResponsePtr = std::shared_ptr<meta::BaseHttpResponse>;
  using CreateResponse = decltype(meta::HttpCall::CreateResponse);
  struct QueuedRequest {
    CallPtr Call;
    engine::Task<ResponsePtr> Sending;  // empty until the request is sent
  };
  struct Answer {
    engine::HttpResponse Http;
    ResponsePtr Response;  // null unless the status means success
  };
  enum class CommunicationStatus { NoInternet, ServiceUnavailable, GamePartiallyAvailable };

  static void RunCallback(const QueuedRequest& request);
  void DropRequestsUntilRelogin(meta::UrlType urlType);

  // --- The steps of sending one request. Each returns the response for the caller.

  engine::Task<ResponsePtr> SendInternal(CallPtr call);
  engine::Task<ResponsePtr> ProcessAsError(CallPtr call, std::string error, std::optional<engine::HttpResponse> http);
  engine::Task<ResponsePtr> ProcessAsException(CallPtr call, std::string message);
  // Finds out why a service of that type doesn't respond: the service or the network.
  engine::Task<CommunicationStatus> CheckCommunicationStatus(meta::UrlType urlType);
  // Logs out and tells the player, unless only that service has failed. Returns the error code for the caller.
  meta::ErrorInfo::Code ProcessCommunicationStatus(CommunicationStatus status);
  void PublishRequestFailed(const meta::HttpCall& call);

  // Fails without a response in time, and for an unreadable one. A null `createResponse` skips the reading.
  engine::Task<Answer> Post(std::string url, std::string json, engine::HttpHeaders headers, engine::Duration timeout,
                            CreateResponse createResponse) const;
  std::string GetAbsoluteUrl(meta::UrlType urlType, std::string_view relativeUrl) const;

  // --- The login token

  void SetLastToken(std::string token);
  // Throws, without changes, when the token can't be read.
  core::JwtPayload ProcessJwtToken(const std::string& token);
  // Each returns the reason for a failure; nothing when there is a new token. Battle servers log in with their key
  // again.
  engine::Task<std::optional<std::string>> RenewToken();
  engine::Task<std::optional<std::string>> RefreshToken();
  engine::Task<std::optional<std::string>> LoginWithKeyAgain();
  void PublishEventAfterRefreshToken(const meta::LoginResult& loginResult);

  IHttpApi& _httpApi;
  const core::JsonAbstractionSerializer _jsonSerializer;
  const RequestTimeouts _timeouts;
  const bool _isSessionServer;
  core::IEventPublisher& _eventPublisher;
  std::deque<QueuedRequest> _requestTaskQueue;
  std::array<std::string, 4> _baseUrls;  // by UrlType; all except that of Auth come with the token
  std::string _lastToken;
  engine::UtcTime _lastTokenUpdatedAtUtc;
  std::string _sessionServerKey;  // empty until a battle server has logged in
};

}  // namespace net
