#pragma once

#include "engine/tasks/TaskOwner.h"
#include "net/api/IAuthServiceSender.h"

namespace net {

class OfflineMetaServer;

// Logs in at the meta server inside this process.
class OfflineAuthServiceSender final : public IAuthServiceSender, public engine::TaskOwner {
 public:
  explicit OfflineAuthServiceSender(OfflineMetaServer& metaServer) : _metaServer(metaServer) {}

  const std::string& GetLastToken() const override { return _lastToken; }
  engine::Task<LoginResponse> Login(std::string entityToken) override;
  engine::Task<> LoginAsSessionServer(std::string sessionServerKey) override;

 private:
  OfflineMetaServer& _metaServer;
  std::string _lastToken;
};

}  // namespace net
