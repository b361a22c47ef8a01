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

// Handles logins. Accepts every player, unless the config variables say otherwise; the same entity token gives the same
// account, and a token that was linked gives the account that has linked it. Its login tokens aren't signed, because
// they are only valid in this process.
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
  // The account for that entity token, in use. Makes the account if necessary; empty when that fails.
  core::UniqueId FindOrCreateAccount(const std::string& entityToken);

  OfflineMetaServer& _metaServer;
  const core::JsonAbstractionSerializer _serializer;
  std::unordered_map<std::string, core::UniqueId> _entityTokenToAccountId;
};

}  // namespace net
