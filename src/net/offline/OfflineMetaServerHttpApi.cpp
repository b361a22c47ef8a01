/*
 * Answers the game's HTTP posts inside the process by calling registered handlers, with the delays
 * and losses of a network emulated around them. A post waits out its delay, may be lost on the way
 * out, is handled under the meta server's lock, and its answer may then be lost on the way back.
 * Answers are stored by account and request id, so a retry after a lost response doesn't run its
 * handler twice. The config variables are shared by all instances and have to be registered before
 * the first one is constructed.
 */
#include "net/offline/OfflineMetaServerHttpApi.h"

#include <algorithm>

#include "core/config/ConfigVarManager.h"
#include "core/serial/JwtPayload.h"
#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "net/api/SequentialHttpRequestSender.h"
#include "net/offline/OfflineUtils.h"

namespace net {

using engine::HttpResponse;
using engine::Task;

namespace {

const engine::Logger kLog = engine::Logger::Get("OfflineMetaServerHttpApi");

core::ConfigVar* _noInternet;
core::ConfigVar* _baseApiDelay;
core::ConfigVar* _requestPackagesDropRate;
core::ConfigVar* _responsePackagesDropRate;

// The comparison is strict, so at a rate of 0 even a random number of exactly 0 drops nothing.
bool IsDropped(const core::ConfigVar& dropRate) {
  return core::RandomUtils::NextDouble() < dropRate.FloatValue();
}

}  // namespace

void OfflineMetaServerHttpApi::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_noInternet, {"offline.meta_server.no_internet", "false", "All requests to meta will fail"});
  vars.RegisterConfigVar(_baseApiDelay,
                         {"offline.meta_server.base_api_delay", "0.05", "Api delay to test slow internet"});
  vars.RegisterConfigVar(_requestPackagesDropRate, {"offline.meta_server.request_packages_drop_rate", "0",
                                                    "How often outgoing requests will fail (1.0 = drop all)"});
  vars.RegisterConfigVar(_responsePackagesDropRate, {"offline.meta_server.response_packages_drop_rate", "0",
                                                     "How often incoming responses will fail  (1.0 = drop all)"});
}

// The base delay is read once, here: 0.05 seconds become 50 ms, and later changes of the variable
// only reach new instances. The other variables are read for each request. The handler
// registration is built from the server and the serializer, so both have to stay declared before
// it.
OfflineMetaServerHttpApi::OfflineMetaServerHttpApi(OfflineMetaServer& metaServer,
                                                   const core::TypeResolver& typeResolver,
                                                   const std::vector<IOfflineHandler*>& handlers)
    : _metaServer(metaServer),
      _serializer(typeResolver),
      _urlExclusions{"/internal/", "login-as-session-server", SequentialHttpRequestSender::EverywhereAvailableUrl()},
      _baseDelayMs(engine::TruncToInt32(_baseApiDelay->FloatValue() * 1000)) {
  for (IOfflineHandler* handler : handlers) handler->RegisterHandlers(_handlerRegistration);
  _handlerRegistration.Add(SequentialHttpRequestSender::EverywhereAvailableUrl(), [](const auto&, std::string_view) {
    return HandlerRegistration::ToAnswer(meta::BaseHttpResponse());
  });
}

Task<HttpResponse> OfflineMetaServerHttpApi::PostJsonString(std::string jsonString, std::string url,
                                                            engine::HttpHeaders headers,
                                                            engine::CancelToken cancellationToken) {
  if (cancellationToken.IsCancelled()) throw engine::Error("Task was canceled");
  co_await EmulateDelay(url, cancellationToken);
  const bool isReliable =
      std::ranges::any_of(_urlExclusions, [&](const std::string& part) { return url.find(part) != std::string::npos; });
  // The failures before HandleRequest leave the account untouched, so a retry is handled as a new
  // request.
  if (!isReliable && _noInternet->BoolValue()) co_return CreateError(url, "No internet");
  if (!isReliable && IsDropped(*_requestPackagesDropRate)) co_return CreateError(url, "Can't send request");
  // The cancel token isn't passed on: once handling begins, a cancellation doesn't stop it
  // halfway.
  HttpResponse response = co_await HandleRequest(std::move(jsonString), url, std::move(headers));
  // By now the handler has run and its answer is stored, so only the delivery fails.
  if (!isReliable && IsDropped(*_responsePackagesDropRate)) co_return CreateError(url, "Can't receive response");
  co_return response;
}

Task<> OfflineMetaServerHttpApi::EmulateDelay(std::string url, engine::CancelToken cancellationToken) {
  const int32_t* left = _delayEmulationForRetries.Find(url);
  // Copied before the wait, because other requests can change the map meanwhile.
  const int32_t delay = left ? *left : _baseDelayMs;
  if (delay >= 1) {
    const engine::Stopwatch waited;
    try {
      co_await OfflineUtils::RandomDelay(delay, cancellationToken);
    } catch (...) {
      // Keeps the rest for the next request to this address, so that retries get through even if
      // the delay is longer than the caller's timeout. Of 50 ms, 20 are left after a cancellation
      // at 30; with a rest of 0 or less, the next request doesn't wait.
      _delayEmulationForRetries.Set(url, delay - static_cast<int32_t>(waited.WholeMilliseconds()));
      throw;
    }
  }
  _delayEmulationForRetries.Erase(url);
}

Task<HttpResponse> OfflineMetaServerHttpApi::HandleRequest(std::string jsonString, std::string url,
                                                           engine::HttpHeaders headers) {
  const OfflineCaller caller = ReadHeaders(headers);
  const HandlerRegistration::Handler* handler = _handlerRegistration.FindHandler(url);
  if (!handler) {
    kLog.Error("Unknown request url (url={url})", url);
    co_return CreateError(url, "Unknown request");
  }
  try {
    // Held until the answer is stored. It is taken inside the try block, so a timeout of the lock
    // becomes an error response, too.
    const engine::Semaphore::Guard lock = co_await _metaServer.LockContext();
    // Checked after the wait, in which an earlier attempt of the same request may have been answered.
    if (const std::string* stored = _metaServer.GetLastProcessedResponse(caller.AccountId, caller.RequestId))
      co_return HttpResponse{200, *stored, url};
    const HandlerRegistration::ResponsePtr response = co_await handler->Handle(caller, jsonString);
    HttpResponse answer{200, _serializer.SerializeObject(*response), url};
    // Not reached when the handler or the serializer throws, so a retry then runs the handler
    // again.
    _metaServer.SetLastProcessedResponse(caller.AccountId, caller.RequestId, answer.body);
    _metaServer.RequestSaveSoon(caller.AccountId);
    co_return answer;
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Got exception in HandleRequest (url={url})", url);
  }
  co_return CreateError(url, "Got exception in HandleRequest");
}

OfflineCaller OfflineMetaServerHttpApi::ReadHeaders(const engine::HttpHeaders& headers) const {
  using namespace core::JwtPayloadUtils;
  OfflineCaller caller;
  if (const auto payload = ParseToken(GetTokenFromHeaders(headers), _serializer)) caller.AccountId = payload->AccountId;
  const auto requestId = std::ranges::find(headers, "REQ-ID", &engine::HttpHeaders::value_type::first);
  if (requestId != headers.end()) caller.RequestId = requestId->second;
  return caller;
}

HttpResponse OfflineMetaServerHttpApi::CreateError(const std::string& url, std::string error) const {
  meta::BaseHttpResponse response;
  response.ErrorInfo = {std::move(error), meta::ErrorInfo::Code::NetworkError};
  return {400, _serializer.SerializeObject(response), url};
}

}  // namespace net
