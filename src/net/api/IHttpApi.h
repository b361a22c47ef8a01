#pragma once

#include <string>

#include "engine/io/HttpClient.h"

namespace net {

// Sends HTTP requests to the meta services, or to their offline replacement. Main thread only.
class IHttpApi {
 public:
  virtual ~IHttpApi() = default;

  // Returns every response, whatever its status. The task fails when there is no response; the token ends it with
  // TaskCancelled.
  virtual engine::Task<engine::HttpResponse> PostJsonString(std::string jsonString, std::string url,
                                                            engine::HttpHeaders headers,
                                                            engine::CancelToken cancellationToken) = 0;
};

// Sends the requests over the network.
class HttpApi final : public IHttpApi {
 public:
  engine::Task<engine::HttpResponse> PostJsonString(std::string jsonString, std::string url,
                                                    engine::HttpHeaders headers,
                                                    engine::CancelToken cancellationToken) override;

 private:
  const engine::HttpClient _httpClient{};
};

}  // namespace net
