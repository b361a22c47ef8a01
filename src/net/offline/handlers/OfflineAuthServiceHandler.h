#pragma once

#include <string>
#include <unordered_map>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/api/LoginApi.h"
#include "net/offline/HandlerRegistration.h"

namespace core {
class ConfigVarManager;
}

namespace net {

// Logins. Everybody may come in, unless the config variables say otherwise; the same entity token is the same account.
// The tokens that it gives out aren't signed: nobody outside of this process is to believe them.
class OfflineAuthServiceHandler final : public IOfflineHandler, public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  OfflineAuthServiceHandler(OfflineMetaServer& metaServer, const core::TypeResolver& typeResolver)
      : _metaServer(metaServer), _serializer(typeResolver) {}
  ~OfflineAuthServiceHandler() override { EndTasks(); }

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  engine::Task<meta::LoginResponse> Login(meta::LoginRequest request);
  engine::Task<meta::CheckContentUpdateApi::Response> CheckContentUpdate();
  meta::LoginAsSessionServerResponse LoginAsSessionServer(const meta::LoginAsSessionServerRequest& request) const;
  // The account of that entity token, in use; made if need be. Empty when that is impossible.
  core::UniqueId FindOrCreateAccount(const std::string& entityToken);

  OfflineMetaServer& _metaServer;
  const core::JsonAbstractionSerializer _serializer;
  std::unordered_map<std::string, core::UniqueId> _entityTokenToAccountId;
};

}  // namespace net
