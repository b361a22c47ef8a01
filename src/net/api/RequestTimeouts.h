#pragma once

#include <vector>

#include "engine/base/Time.h"
#include "meta/api/ServiceSenders.h"

namespace core {
class ConfigVarManager;
}

namespace net {

// The time limits of requests: one entry for each attempt.
class RequestTimeouts {
 public:
  using List = std::vector<engine::Duration>;

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Reads the config variables.
  RequestTimeouts();

  const List& For(meta::UrlType urlType, const meta::IAbstractHttpRequest& request) const;
  const List& Auth() const { return _auth; }

 private:
  List _auth;
  List _matchmaking;
  List _meta;
  List _market;
  List _checkContentUpdate;
};

}  // namespace net
