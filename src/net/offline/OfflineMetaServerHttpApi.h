#pragma once

#include <string>
#include <vector>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/OrderedMap.h"
#include "engine/tasks/TaskOwner.h"
#include "net/api/IHttpApi.h"
#include "net/offline/HandlerRegistration.h"

namespace core {
class ConfigVarManager;
}

namespace net {

// Replaces the network: passes requests to the meta server inside this process. Config variables make it slow and
// unreliable, except for battle servers. Every game loop has one.
//
// A response has status 200, or 400 with an ErrorInfo when the emulated network failed or no handler exists. A repeated
// request isn't handled again: it gets the response that was lost.
class OfflineMetaServerHttpApi final : public IHttpApi, public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  OfflineMetaServerHttpApi(OfflineMetaServer& metaServer, const core::TypeResolver& typeResolver,
                           const std::vector<IOfflineHandler*>& handlers);
  ~OfflineMetaServerHttpApi() { EndTasks(); }

  engine::Task<engine::HttpResponse> PostJsonString(std::string jsonString, std::string url,
                                                    engine::HttpHeaders headers,
                                                    engine::CancelToken cancellationToken) override;

 private:
  engine::Task<> EmulateDelay(std::string url, engine::CancelToken cancellationToken);
  engine::Task<engine::HttpResponse> HandleRequest(std::string jsonString, std::string url,
                                                   engine::HttpHeaders headers);
  OfflineCaller ReadHeaders(const engine::HttpHeaders& headers) const;
  engine::HttpResponse CreateError(const std::string& url, std::string error) const;

  OfflineMetaServer& _metaServer;
  const core::JsonAbstractionSerializer _serializer;
  HandlerRegistration _handlerRegistration{_metaServer, _serializer};
  const std::vector<std::string> _urlExclusions;  // the emulated network doesn't fail for addresses with these parts
  const int32_t _baseDelayMs;
  engine::OrderedMap<std::string, int32_t> _delayEmulationForRetries;  // what is left of delays that timeouts have cut
};

}  // namespace net
