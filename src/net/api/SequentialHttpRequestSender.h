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

// The one gate to the meta services, for a client or a battle server: an entry point of its game loop's scope. Sends
// one request at a time, in order, each as often as its service's list of time limits has entries. The first 401 has
// the login token renewed. When a service can't be reached, it finds out whether that is the service or the network,
// logs out unless the others may still work, and publishes what the player must know.
class SequentialHttpRequestSender final : public meta::IAuthServiceSender,
                                          public meta::IMetaServiceSender,
                                          public meta::IMatchmakingServiceSender,
                                          public meta::IMarketServiceSender,
                                          public engine::ITickable,
                                          public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // Where logins go by the configuration. The token tells the addresses of the other services.
  static const std::string& AuthServiceApiBaseUrl();
  // Who answers there is reached by everybody who has a network at all.
  static const std::string& EverywhereAvailableUrl();

  // A battle server never renews its token.
  SequentialHttpRequestSender(IHttpApi& httpApi, const core::TypeResolver& typeResolver, std::string authServiceBaseUrl,
                              bool isSessionServer, core::IEventPublisher& eventPublisher);
  ~SequentialHttpRequestSender() override { EndTasks(); }

  bool IsLoggedIn() const override { return !_lastToken.empty(); }
  void ResetLogin() override { SetLastToken({}); }
  const std::string& GetLastToken() const override { return _lastToken; }
  engine::UtcTime GetLastTokenUpdatedAtUtc() const override { return _lastTokenUpdatedAtUtc; }
  engine::Task<meta::LoginResponse> Login(meta::LoginRequest loginRequest) override;
  engine::Task<> LoginAsSessionServer(std::string sessionServerKey) override;

  // Hands the answer of the oldest request to who asked, at most one in a frame, and begins with the next.
  void Tick() override;

 protected:
  void Enqueue(meta::HttpCall call) override;

 private:
  using CallPtr = std::shared_ptr<const meta::HttpCall>;
  using ResponsePtr = std::shared_ptr<meta::BaseHttpResponse>;
  using CreateResponse = decltype(meta::HttpCall::CreateResponse);
  struct QueuedRequest {
    CallPtr Call;
    engine::Task<ResponsePtr> Sending;  // empty until its turn
  };
  struct Answer {
    engine::HttpResponse Http;
    ResponsePtr Response;  // null unless the status is a success
  };
  enum class CommunicationStatus { NoInternet, ServiceUnavailable, GamePartiallyAvailable };

  static void RunCallback(const QueuedRequest& request);
  void DropRequestsUntilRelogin(meta::UrlType urlType);

  // --- How one request is sent. Each gives the response for the caller.

  engine::Task<ResponsePtr> SendInternal(CallPtr call);
  engine::Task<ResponsePtr> ProcessAsError(CallPtr call, std::string error, std::optional<engine::HttpResponse> http);
  engine::Task<ResponsePtr> ProcessAsException(CallPtr call, std::string message);
  // Whose fault it is that a service of that type doesn't answer.
  engine::Task<CommunicationStatus> CheckCommunicationStatus(meta::UrlType urlType);
  // Logs out and tells the player, unless only that service is gone. Gives the code for the caller.
  meta::ErrorInfo::Code ProcessCommunicationStatus(CommunicationStatus status);
  void PublishRequestFailed(const meta::HttpCall& call);

  // Fails when there is no answer in time, or none that can be read. Without createResponse it isn't.
  engine::Task<Answer> Post(std::string url, std::string json, engine::HttpHeaders headers, engine::Duration timeout,
                            CreateResponse createResponse) const;
  std::string GetAbsoluteUrl(meta::UrlType urlType, std::string_view relativeUrl) const;

  // --- The login token

  void SetLastToken(std::string token);
  // Throws, and changes nothing, when it can't be read.
  core::JwtPayload ProcessJwtToken(const std::string& token);
  // Tells why it failed; nothing when there is a new token.
  engine::Task<std::optional<std::string>> RefreshToken();
  void PublishEventAfterRefreshToken(const meta::LoginResult& loginResult);

  IHttpApi& _httpApi;
  const core::JsonAbstractionSerializer _jsonSerializer;
  const RequestTimeouts _timeouts;
  const bool _isSessionServer;
  core::IEventPublisher& _eventPublisher;
  std::deque<QueuedRequest> _requestTaskQueue;
  std::array<std::string, 4> _baseUrls;  // by UrlType; all but that of Auth come with the token
  std::string _lastToken;
  engine::UtcTime _lastTokenUpdatedAtUtc;
};

}  // namespace net
