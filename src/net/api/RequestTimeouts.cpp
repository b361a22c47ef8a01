/*
 * Turns config variables with texts such as "13;13;13" into lists of time limits, and picks the
 * list that fits a request. RegisterConfigVars has to run before the first RequestTimeouts is
 * constructed, because the constructor reads through the pointers that it sets. The lists are
 * parsed once, so a later change of a variable doesn't reach an existing object.
 */
#include "net/api/RequestTimeouts.h"

#include <algorithm>
#include <string_view>

#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "meta/api/LoginApi.h"

namespace net {

using engine::Duration;
using meta::UrlType;

namespace {

// The same name as the logger in SequentialHttpRequestSender.cpp, so the messages of both appear
// under one name.
const engine::Logger kLog = engine::Logger::Get("SequentialHttpRequestSender");

core::ConfigVar* _authVar;
core::ConfigVar* _checkContentUpdateVar;
core::ConfigVar* _metaVar;
core::ConfigVar* _matchmakingVar;
core::ConfigVar* _marketVar;

RequestTimeouts::List CreateMaxRequestTimeoutList(const core::ConfigVar& configVar) {
  RequestTimeouts::List list;
  std::string_view rest = configVar.Value();
  while (!rest.empty()) {
    const std::string_view entry = rest.substr(0, rest.find(';'));
    // For "40;2" the first entry is "40", and 3 characters go, the semicolon included. The last
    // entry has no semicolon, so std::min limits the cut to the 1 character left.
    rest.remove_prefix(std::min(entry.size() + 1, rest.size()));
    if (entry.empty()) continue;
    if (const auto seconds = engine::ParseFloat(entry)) {
      list.push_back(Duration::FromSeconds(*seconds));
    } else {
      // A bad entry is left out, which makes the list shorter and costs the request one attempt.
      kLog.Error("Not a number of seconds (ConfigVar={ConfigVar};Entry={Entry})", configVar.Name(), entry);
    }
  }
  return list;
}

}  // namespace

void RequestTimeouts::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_authVar, {"network.sender.request_max_timeout.auth", "40;40;40",
                                    "semicolon-separated-list with max timeout for request to Auth service"});
  vars.RegisterConfigVar(
      _checkContentUpdateVar,
      {"network.sender.request_max_timeout.auth.check_content_update", "2;2",
       "semicolon-separated-list with max timeout for request to Check Content update (Auth service)"});
  vars.RegisterConfigVar(_metaVar, {"network.sender.request_max_timeout.meta", "13;13;13",
                                    "semicolon-separated-list with max timeout for request to Meta service"});
  vars.RegisterConfigVar(_matchmakingVar,
                         {"network.sender.request_max_timeout.matchmaking", "10;10;10",
                          "semicolon-separated-list with max timeout for request to Matchmaking service"});
  vars.RegisterConfigVar(_marketVar, {"network.sender.request_max_timeout.market", "10;10;10",
                                      "semicolon-separated-list with max timeout for request to Market service"});
}

RequestTimeouts::RequestTimeouts()
    : _auth(CreateMaxRequestTimeoutList(*_authVar)),
      _matchmaking(CreateMaxRequestTimeoutList(*_matchmakingVar)),
      _meta(CreateMaxRequestTimeoutList(*_metaVar)),
      _market(CreateMaxRequestTimeoutList(*_marketVar)),
      _checkContentUpdate(CreateMaxRequestTimeoutList(*_checkContentUpdateVar)) {}

// The result refers to a member, so it must not be used after this object is gone.
const RequestTimeouts::List& RequestTimeouts::For(UrlType urlType, const meta::IAbstractHttpRequest& request) const {
  switch (urlType) {
    case UrlType::Auth:
      // Only this route of the auth service has its own list. With the defaults it gets 2 attempts
      // of 2 s, where other auth requests get 3 of 40 s.
      return request.GetRelativeUrl() == meta::Routes::Auth::kCheckContentUpdate ? _checkContentUpdate : _auth;
    case UrlType::Matchmaking:
      return _matchmaking;
    case UrlType::Meta:
      return _meta;
    case UrlType::Market:
      return _market;
  }
  throw engine::OutOfRange("UrlType");
}

}  // namespace net
