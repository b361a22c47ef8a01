/*
 * Turns a JSON text into an HTTP POST request and returns the engine client's task as it is,
 * without retries or a look at the status.
 */
#include "net/api/IHttpApi.h"

namespace net {

engine::Task<engine::HttpResponse> HttpApi::PostJsonString(std::string jsonString, std::string url,
                                                           engine::HttpHeaders headers,
                                                           engine::CancelToken cancellationToken) {
  return _httpClient.Send(engine::HttpRequest::PostJson(std::move(url), std::move(jsonString), std::move(headers)),
                          std::move(cancellationToken));
}

}  // namespace net
