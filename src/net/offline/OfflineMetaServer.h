#pragma once

#include <string>
#include <unordered_map>

#include "core/serial/JsonAbstractionSerializer.h"
#include "net/api/LoginResponse.h"

namespace net {

// The meta server of play without a network, inside this process. So far it answers logins, and forgets the accounts
// with the process.
class OfflineMetaServer {
 public:
  explicit OfflineMetaServer(const core::TypeResolver& typeResolver) : _serializer(typeResolver) {}

  // The same entity token is the same account.
  LoginResponse Login(const std::string& entityToken);
  // The token of a battle server; empty for a wrong key.
  std::string LoginAsSessionServer(const std::string& sessionServerKey) const;

 private:
  const core::JsonAbstractionSerializer _serializer;
  std::unordered_map<std::string, core::UniqueId> _entityTokenToAccountId;
};

}  // namespace net
