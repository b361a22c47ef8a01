#pragma once

#include <string>
#include <unordered_map>

#include "core/serial/JsonAbstractionSerializer.h"
#include "meta/api/LoginApi.h"

namespace net {

// The meta server of play without a network, inside this process. So far it answers logins, and forgets the accounts
// with the process.
class OfflineMetaServer {
 public:
  explicit OfflineMetaServer(const core::TypeResolver& typeResolver) : _serializer(typeResolver) {}

  // The same entity token is the same account.
  meta::LoginResponse Login(const meta::LoginRequest& request);
  meta::LoginAsSessionServerResponse LoginAsSessionServer(const meta::LoginAsSessionServerRequest& request);

 private:
  const core::JsonAbstractionSerializer _serializer;
  std::unordered_map<std::string, core::UniqueId> _entityTokenToAccountId;
};

}  // namespace net
