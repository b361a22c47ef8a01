#include "app/MetaServerApi.h"

#include "core/events/EventManager.h"
#include "engine/base/Error.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/services/Latency.h"
#include "engine/services/LoginBackend.h"
#include "meta/api/IAuthServiceSender.h"
#include "net/NetworkConfigVars.h"
#include "net/api/SequentialHttpRequestSender.h"
#include "net/login/PlayFabLoginService.h"
#include "net/matchmaking/GameLiftQosService.h"
#include "net/matchmaking/MatchmakerManager.h"
#include "net/matchmaking/PlayFabQosService.h"
#include "net/offline/OfflineLoginService.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/offline/OfflineMetaServerHttpApi.h"
#include "net/offline/OfflineQosService.h"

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

void RegisterClientMetaServices(engine::ScopeBuilder& b) {
  if (net::NetworkConfigVars::IsMetaServerOffline()) {
    b.Single<net::OfflineLoginService>().As<net::ILoginService>();
    b.Single<net::OfflineQosService>().As<net::IQosService>();
  } else {
    b.Make<engine::NoLoginBackend>([](engine::Scope&) {
       auto backend = std::make_unique<engine::NoLoginBackend>();
       backend->SetTitle(net::NetworkConfigVars::BackendTitleId());
       return backend;
     }).As<engine::ILoginBackend>();
    b.Single<net::PlayFabLoginService, engine::ILoginBackend>().As<net::ILoginService>();
    b.Single<engine::NoLatency>().As<engine::ILatency>();
    b.Single<net::PlayFabQosService, engine::ILatency>().As<net::IQosService>();
    b.Single<net::GameLiftQosService>().As<net::IQosService>();
  }
  b.Make<net::ClientQosServiceFactory>([](engine::Scope& scope) {
     return std::make_unique<net::ClientQosServiceFactory>(scope.GetOwn<net::IQosService>());
   }).As<net::IQosServiceFactory>();
  b.Single<net::MatchmakerManager, meta::IMatchmakingServiceSender, net::IQosServiceFactory>().EntryPoint();
}

}  // namespace app
