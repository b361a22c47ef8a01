#include "net/offline/OfflineMetaServerHttpApi.h"

#include "core/serial/JwtPayload.h"
#include "engine/log/Log.h"
#include "net/offline/OfflineMetaServer.h"

namespace net {

namespace {

const engine::Logger _logger = engine::Logger::Get("OfflineMetaServerHttpApi");

}

OfflineMetaServerHttpApi::OfflineMetaServerHttpApi(OfflineMetaServer& metaServer,
                                                   const core::TypeResolver& typeResolver)
    : _metaServer(metaServer), _serializer(typeResolver) {
  Add<meta::LoginRequest>([this](const auto& request) { return _metaServer.Login(request); });
  Add<meta::LoginAsSessionServerRequest>(
      [this](const auto& request) { return _metaServer.LoginAsSessionServer(request); });
  _handlers.push_back({meta::GetAccountInfoRequest::kRelativeUrl, [this](std::string_view) {
                         return _serializer.SerializeObject(_metaServer.GetAccountInfo(_accountId));
                       }});
  Add<meta::AccountStartedSessionApi::Request>(
      [this](const auto& request) { return _metaServer.AccountStartedSession(request); });
  Add<meta::AccountConnectedToSessionApi::Request>([](const auto&) {
    meta::AccountConnectedToSessionApi::Response response;
    response.Success = true;
    return response;
  });
  Add<meta::CheckAccountCanceledSessionApi::Request>(
      [](const auto&) { return meta::CheckAccountCanceledSessionApi::Response(); });
  Add<meta::AccountFinishedSessionApi::Request>(
      [this](const auto& request) { return _metaServer.AccountFinishedSession(request); });
  Add<meta::SessionFinishedApi::Request>([](const auto&) { return meta::SessionFinishedApi::Response(); });
}

template <class TRequest>
void OfflineMetaServerHttpApi::Add(std::function<typename TRequest::Response(const TRequest&)> handle) {
  _handlers.push_back({TRequest::kRelativeUrl, [this, handle = std::move(handle)](std::string_view json) {
                         return _serializer.SerializeObject(handle(_serializer.DeserializeObject<TRequest>(json)));
                       }});
}

engine::Task<engine::HttpResponse> OfflineMetaServerHttpApi::PostJsonString(std::string jsonString, std::string url,
                                                                            engine::HttpHeaders headers,
                                                                            engine::CancelToken) {
  using namespace core::JwtPayloadUtils;
  _accountId = ParseToken(GetTokenFromHeaders(headers), _serializer).value_or(core::JwtPayload()).AccountId;
  engine::TaskSource<engine::HttpResponse> answer;
  answer.Set(Answer(jsonString, url));
  return answer.GetTask();
}

engine::HttpResponse OfflineMetaServerHttpApi::Answer(std::string_view json, const std::string& url) const {
  std::string error = "Unknown request";
  for (const Handler& handler : _handlers) {
    if (!url.ends_with(handler.Url)) continue;
    try {
      return {200, handler.Handle(json), url};
    } catch (const std::exception& exception) {
      error = "Got exception in HandleRequest";
      _logger.Error(exception, error);
    }
    break;
  }
  meta::BaseHttpResponse response;
  response.ErrorInfo = {error, meta::ErrorInfo::Code::NetworkError};
  return {400, _serializer.SerializeObject(response), url};
}

}  // namespace net
