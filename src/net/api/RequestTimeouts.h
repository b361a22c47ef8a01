#pragma once

#include <vector>

#include "engine/base/Time.h"
#include "meta/api/ServiceSenders.h"

namespace core {
class ConfigVarManager;
}

namespace net {

// How long a request may take: one entry for each attempt.
class RequestTimeouts {
 public:
  using List = std::vector<engine::Duration>;

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // As the config variables say now.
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
