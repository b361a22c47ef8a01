#include "app/MetaServerApi.h"

#include "core/events/EventBus.h"
#include "engine/base/Error.h"
#include "engine/scope/ScopeBuilder.h"
#include "net/NetworkConfigVars.h"
#include "net/api/SequentialHttpRequestSender.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/offline/OfflineMetaServerHttpApi.h"

namespace app {

void RegisterMetaServerApi(engine::ScopeBuilder& b, bool isSessionServer) {
  const std::string& mode = net::NetworkConfigVars::MetaServerApiMode();
  if (mode == "online") {
    b.Single<net::HttpApi>().As<net::IHttpApi>();
  } else if (net::NetworkConfigVars::IsMetaServerOffline()) {
    b.Single<net::OfflineMetaServerHttpApi, net::OfflineMetaServer, core::TypeResolver>().As<net::IHttpApi>();
  } else {
    throw engine::NotSupported("Meta server api mode '" + mode + "' is not supported!");
  }
  b.Make<net::SequentialHttpRequestSender>([isSessionServer](engine::Scope& scope) {
     return std::make_unique<net::SequentialHttpRequestSender>(
         scope.Get<net::IHttpApi>(), scope.Get<core::TypeResolver>(),
         net::SequentialHttpRequestSender::AuthServiceApiBaseUrl(), isSessionServer,
         scope.Get<core::IEventPublisher>());
   })
      .As<meta::IAuthServiceSender>()
      .As<meta::IMetaServiceSender>()
      .As<meta::IMatchmakingServiceSender>()
      .As<meta::IMarketServiceSender>()
      .EntryPoint();
}

}  // namespace app
