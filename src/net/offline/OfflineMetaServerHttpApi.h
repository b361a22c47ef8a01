#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/serial/JsonAbstractionSerializer.h"
#include "core/values/UniqueId.h"
#include "net/api/IHttpApi.h"

namespace net {

class OfflineMetaServer;

// Hands requests to the meta server inside this process, by the end of their address. Its answers look like those of a
// real one: status 200, or 400 with an error for what it doesn't know.
class OfflineMetaServerHttpApi final : public IHttpApi {
 public:
  OfflineMetaServerHttpApi(OfflineMetaServer& metaServer, const core::TypeResolver& typeResolver);

  engine::Task<engine::HttpResponse> PostJsonString(std::string jsonString, std::string url,
                                                    engine::HttpHeaders headers,
                                                    engine::CancelToken cancellationToken) override;

 private:
  struct Handler {
    std::string_view Url;
    std::function<std::string(std::string_view json)> Handle;
  };

  template <class TRequest>
  void Add(std::function<typename TRequest::Response(const TRequest&)> handle);
  engine::HttpResponse Answer(std::string_view json, const std::string& url) const;

  OfflineMetaServer& _metaServer;
  const core::JsonAbstractionSerializer _serializer;
  core::UniqueId _accountId;  // of the player whose request is being answered
  std::vector<Handler> _handlers;
};

}  // namespace net
