#pragma once

#include <string>

#include "engine/io/HttpClient.h"

namespace net {

// Posts texts to the meta services, or to who stands in for them. Main thread only.
class IHttpApi {
 public:
  virtual ~IHttpApi() = default;

  // Any answer is a response, whatever its status. Without one the task fails, and the token ends it with
  // TaskCancelled.
  virtual engine::Task<engine::HttpResponse> PostJsonString(std::string jsonString, std::string url,
                                                            engine::HttpHeaders headers,
                                                            engine::CancelToken cancellationToken) = 0;
};

// Over the network.
class HttpApi final : public IHttpApi {
 public:
  engine::Task<engine::HttpResponse> PostJsonString(std::string jsonString, std::string url,
                                                    engine::HttpHeaders headers,
                                                    engine::CancelToken cancellationToken) override;

 private:
  const engine::HttpClient _httpClient{};
};

}  // namespace net
