/*
 * Chooses between meta services on the network and services that answer within the process, and
 * registers the matching objects in a scope. RegisterOfflineMetaServer provides the shared offline
 * server, RegisterMetaServerApi picks the IHttpApi beneath the request sender, and
 * RegisterClientMetaServices adds login, latency and matchmaking. The sender is the same in both
 * modes, because the choice is made below it. CanLogIn and CheckServerKeys tell whether the
 * settings allow online play.
 */
#include "app/MetaServerApi.h"

#include "app/OfflineGameLoopManager.h"
#include "battle/client/loading/SceneManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/services/Latency.h"
#include "engine/services/LoginBackend.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/attributes/AttributeHostRefresher.h"
#include "meta/calendars/EventCalendarManager.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "meta/shops/ServerShoppingManager.h"
#include "net/NetworkConfigVars.h"
#include "net/api/HttpApiStopwatchAnalyticDecorator.h"
#include "net/api/SequentialHttpRequestSender.h"
#include "net/login/PlayFabLoginService.h"
#include "net/login/WebLoginBackend.h"
#include "net/matchmaking/GameLiftQosService.h"
#include "net/matchmaking/MatchmakerManager.h"
#include "net/matchmaking/PlayFabQosService.h"
#include "net/matchmaking/WebLatency.h"
#include "net/offline/OfflineLoginService.h"
#include "net/offline/OfflineMetaEquipmentManager.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/offline/OfflineMetaServerHttpApi.h"
#include "net/offline/OfflineQosService.h"
#include "net/offline/handlers/OfflineAuthServiceHandler.h"
#include "net/offline/handlers/OfflineCharacterStateHandler.h"
#include "net/offline/handlers/OfflineInAppPurchaseHandler.h"
#include "net/offline/handlers/OfflineItemOperationHandler.h"
#include "net/offline/handlers/OfflineMailboxHandler.h"
#include "net/offline/handlers/OfflineMarketServiceHandler.h"
#include "net/offline/handlers/OfflineMatchmakingServiceHandler.h"
#include "net/offline/handlers/OfflineMetaServerInternalApiHandler.h"
#include "net/offline/handlers/OfflineMissionHandler.h"
#include "net/offline/handlers/OfflineQuestHandler.h"
#include "net/offline/handlers/OfflineShelterHandler.h"
#include "net/offline/handlers/OfflineShopHandler.h"

namespace app {

namespace {

const engine::Logger kLog = engine::Logger::Get("MetaServerApi");

void RegisterOfflineItemOperationManager(engine::ScopeBuilder& b) {
  b.Single<meta::ServerShoppingManager>();
  b.Single<net::OfflineMetaEquipmentManager, items::IDefaultEquipmentDataRepository>();
  // The services come from the scope when the manager is made. EventCalendarManager isn't
  // registered here: RegisterOfflineHttpApi, the caller, does that.
  b.Make<meta::ItemOperationManager>([](engine::Scope& scope) {
    const meta::ItemOperationManager::Services services{
        .LoadableRepositoryManager = scope.Get<core::ILoadableRepositoryManager>(),
        .ShoppingManager = scope.Get<meta::ServerShoppingManager>(),
        .PaymentServices = meta::MetaPaymentServiceFactory::Create,
        .CalendarManager = &scope.Get<meta::EventCalendarManager>(),
        .EquipmentManager = &scope.Get<net::OfflineMetaEquipmentManager>()};
    return std::make_unique<meta::ItemOperationManager>(meta::DevSettings(), services);
  });
}

// Registers offline services in place of the network. Battle servers and clients need different handlers.
void RegisterOfflineHttpApi(engine::ScopeBuilder& b, bool isSessionServer) {
  using net::IOfflineHandler;
  using net::OfflineMetaServer;
  // Each handler is also registered as IOfflineHandler, which is how OfflineMetaServerHttpApi gets
  // it at the end of this function. A new handler needs the same, or it receives no requests. The
  // OfflineMetaServer that many of them take comes from RegisterOfflineMetaServer.
  b.Single<net::OfflineAuthServiceHandler, OfflineMetaServer, core::TypeResolver>().As<IOfflineHandler>();
  // Stands before the branch because both sides use it: the internal API handler of a battle
  // server, and the shelter handler and item operations of a client.
  b.Single<meta::EventCalendarManager, meta::IEventCalendarTemplateRepository>();
  if (isSessionServer) {
    b.Single<net::OfflineMetaServerInternalApiHandler, OfflineMetaServer, meta::EventCalendarManager>()
        .As<IOfflineHandler>();
  } else {
    b.Single<net::OfflineCharacterStateHandler, OfflineMetaServer>().As<IOfflineHandler>();
    b.Single<net::OfflineMatchmakingServiceHandler, OfflineMetaServer, meta::IMatchmakingMapSettingsDataRepository>()
        .As<IOfflineHandler>();
    b.Single<net::OfflineMailboxHandler>().As<IOfflineHandler>();
    b.Single<net::OfflineQuestHandler>().As<IOfflineHandler>();
    b.Single<net::OfflineShelterHandler, OfflineMetaServer, meta::EventCalendarManager>().As<IOfflineHandler>();
    b.Single<net::OfflineShopHandler>().As<IOfflineHandler>();
    b.Single<net::OfflineMissionHandler, OfflineMetaServer>().As<IOfflineHandler>();
    // The item operation, purchase and market handlers below take the ItemOperationManager that
    // this call registers.
    RegisterOfflineItemOperationManager(b);
    b.Single<net::OfflineItemOperationHandler, OfflineMetaServer, meta::ItemOperationManager>().As<IOfflineHandler>();
    b.Single<net::OfflineInAppPurchaseHandler, OfflineMetaServer, meta::ItemOperationManager,
             items::IItemTemplatesRepository>()
        .As<IOfflineHandler>();
    b.Single<net::OfflineMarketServiceHandler, OfflineMetaServer, meta::ItemOperationManager,
             items::IItemTemplatesRepository, items::IGameplayConstantsDataRepository, core::TypeResolver>()
        .As<IOfflineHandler>();
  }
  // Registered under the same interface as the online HttpApi, so the request sender doesn't
  // notice which of them it uses.
  b.Make<net::OfflineMetaServerHttpApi>([](engine::Scope& scope) {
     return std::make_unique<net::OfflineMetaServerHttpApi>(
         scope.Get<OfflineMetaServer>(), scope.Get<core::TypeResolver>(), scope.GetOwn<IOfflineHandler>());
   }).As<net::IHttpApi>();
}

// Value is a reference, so the string of the setting must outlive the Address.
struct Address {
  std::string_view Setting;
  const std::string& Value;
};

// Returns the first address that gets the login id without being safe for secrets. Nothing if there is none.
std::optional<Address> FindUnsafeAddress() {
  // The login backend is tested first: if both addresses fail, the result names
  // network.login_backend_url, and the second one shows up only after the first has been changed.
  for (const Address& address :
       {Address{"network.login_backend_url", net::NetworkConfigVars::LoginBackendUrl()},
        {"network.auth_service_api_base_url", net::SequentialHttpRequestSender::AuthServiceApiBaseUrl()}})
    if (!net::WebLoginBackend::IsSafeAddress(address.Value)) return address;
  return std::nullopt;
}

}  // namespace

// The entries are positional, so their order has to match the members of Repositories. The scope
// must be able to provide each of these types.
meta::AccountContext::Repositories GetAccountRepositories(engine::Scope& scope) {
  return {scope.Get<core::ILoadableRepositoryManager>(),
          scope.Get<meta::IQuestDataRepository>(),
          scope.Get<meta::IDynamicQuestsSettingsDataRepository>(),
          scope.Get<meta::IDynamicQuestsPoolDataRepository>(),
          scope.Get<items::IItemTemplatesRepository>(),
          scope.Get<meta::ICraftRecipeDataRepository>(),
          scope.Get<items::IGameplayConstantsDataRepository>(),
          scope.Get<items::IDefaultEquipmentDataRepository>(),
          scope.Get<meta::AttributeHostRefresher>()};
}

void RegisterOfflineMetaServer(engine::ScopeBuilder& b, net::PlayType playType) {
  // In online mode nothing is registered, so code that runs in that mode can't ask the scope for
  // an OfflineMetaServer.
  if (!net::NetworkConfigVars::IsMetaServerOffline()) return;
  b.Make<net::OfflineMetaServer>([playType](engine::Scope& scope) {
     // The map's name is asked for at each call, not stored here, so the server sees the scene of
     // that moment. The lambda keeps a reference, so the scene manager must outlive the server.
     const auto getCurrentMapName = [&sceneManager = scope.Get<battle::SceneManager>()] {
       return sceneManager.CurrentSceneName();
     };
     // This is also asked at each call, because GameEntry sets and clears the server loop in the
     // manager while the meta server exists.
     const auto isServerBattleState = [&gameLoops = scope.Get<OfflineGameLoopManager>()] {
       return gameLoops.IsServerBattleState();
     };
     return std::make_unique<net::OfflineMetaServer>(net::OfflineMetaServer::Services{
         playType, scope.Get<core::TypeResolver>(), GetAccountRepositories(scope),
         scope.Get<items::IUnclassifiedGameParametersDataRepository>(),
         scope.Get<meta::market::IMarketConfigurationDataRepository>(), scope.Get<meta::IExperienceCalculator>(),
         getCurrentMapName, isServerBattleState});
   }).EntryPoint();
}

// Exactly one IHttpApi is registered here, by the mode. A mode that is neither "online" nor
// offline throws during registration, before the scope is built.
void RegisterMetaServerApi(engine::ScopeBuilder& b, bool isSessionServer) {
  const std::string& mode = net::NetworkConfigVars::MetaServerApiMode();
  if (mode == "online") {
    // The decorator owns the real HttpApi, and the scope shows just the decorator, so requests
    // through IHttpApi pass the time measurement.
    b.Make<net::HttpApiStopwatchAnalyticDecorator>([](engine::Scope& scope) {
       return std::make_unique<net::HttpApiStopwatchAnalyticDecorator>(
           std::make_unique<net::HttpApi>(), scope.Get<core::IEventPublisher>(),
           net::NetworkConfigVars::RequestTimeStatisticSamplesCount());
     }).As<net::IHttpApi>();
  } else if (net::NetworkConfigVars::IsMetaServerOffline()) {
    RegisterOfflineHttpApi(b, isSessionServer);
  } else {
    throw engine::NotSupported("Meta server api mode '" + mode + "' is not supported!");
  }
  // Registers one sender type under four interfaces, so callers depend on the service that they
  // need and not on the sender. The factory takes whichever IHttpApi was chosen above.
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

bool CanLogIn() {
  // Offline mode ignores the addresses. Online, a single address that FindUnsafeAddress reports is
  // enough to make this false.
  return net::NetworkConfigVars::IsMetaServerOffline() || !FindUnsafeAddress();
}

// Throws at the first key that is missing, and does nothing in offline mode.
void CheckServerKeys() {
  if (net::NetworkConfigVars::IsMetaServerOffline()) return;
  const auto check = [](const std::string& setting, const std::string& key) {
    // A key of blanks counts as missing, as trimming leaves nothing of it. The message names the
    // setting and not the key.
    if (engine::TrimBlanks(key).empty()) throw engine::Error("Online play isn't set up: " + setting + " is missing");
  };
  check("network.session_server_key", net::NetworkConfigVars::SessionServerKey());
  check("network.token_verification_key", net::NetworkConfigVars::TokenVerificationKey());
}

void RegisterClientMetaServices(engine::ScopeBuilder& b) {
  if (net::NetworkConfigVars::IsMetaServerOffline()) {
    b.Single<net::OfflineLoginService>().As<net::ILoginService>();
    b.Single<net::OfflineQosService>().As<net::IQosService>();
  } else {
    // A bad address doesn't throw here: it is logged, and the client goes on without a login
    // backend.
    const std::optional<Address> unsafe = FindUnsafeAddress();
    if (!unsafe) {
      b.Make<net::WebLoginBackend>([](engine::Scope&) {
         auto backend = std::make_unique<net::WebLoginBackend>(net::NetworkConfigVars::LoginBackendUrl());
         // The title is set before the backend leaves the factory, so nobody gets a backend
         // without it.
         backend->SetTitle(net::NetworkConfigVars::BackendTitleId());
         return backend;
       }).As<engine::ILoginBackend>();
      b.Single<net::WebLatency>().As<engine::ILatency>();
    } else {
      kLog.Error("Online play isn't set up: {Setting} needs an https address (Address={Address})", unsafe->Setting,
                 unsafe->Value);
      b.Single<engine::NoLoginBackend>().As<engine::ILoginBackend>();
      b.Single<engine::NoLatency>().As<engine::ILatency>();
    }
    b.Single<net::PlayFabLoginService, engine::ILoginBackend>().As<net::ILoginService>();
    // Online play registers two services as IQosService, offline play one. The factory below
    // receives them together through GetOwn, so another service needs just one more registration
    // here.
    b.Single<net::PlayFabQosService, engine::ILatency>().As<net::IQosService>();
    b.Single<net::GameLiftQosService>().As<net::IQosService>();
  }
  b.Make<net::ClientQosServiceFactory>([](engine::Scope& scope) {
     return std::make_unique<net::ClientQosServiceFactory>(scope.GetOwn<net::IQosService>());
   }).As<net::IQosServiceFactory>();
  // Takes the matchmaking sender that RegisterMetaServerApi registers, so a client's scope needs
  // that function as well as this one.
  b.Single<net::MatchmakerManager, meta::IMatchmakingServiceSender, net::IQosServiceFactory>().EntryPoint();
}

}  // namespace app
