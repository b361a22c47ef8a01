/*
 * Registers the network settings as config variables and hands out their current values through
 * small getters. RegisterConfigVars has to run before any getter, because the getters go through
 * file-level pointers that are null until registration fills them in. The getters keep no copy and
 * ask the variable again on each call. They pass the value on as text, a number or a flag, except
 * that the offline check and the public port make a decision of their own.
 */
#include "net/NetworkConfigVars.h"

#include "core/config/ConfigVarManager.h"

namespace net::NetworkConfigVars {

namespace {

core::ConfigVar* _metaServerApiMode;
core::ConfigVar* _sessionServerKey;
core::ConfigVar* _tokenVerificationKey;
core::ConfigVar* _sessionServerPlatform;
core::ConfigVar* _sessionServerPort;
core::ConfigVar* _publicIpV4Address;
core::ConfigVar* _publicUdpPort;
core::ConfigVar* _qosMeasuresCount;
core::ConfigVar* _qosMaxTimeout;
core::ConfigVar* _requestTimeStatisticSamplesCount;
core::ConfigVar* _loginBackendUrl;
core::ConfigVar* _backendTitleId;
core::ConfigVar* _dynamicAssembly;

}  // namespace

// An entry holds the name, the default and a description. Defaults are text even for numbers and
// flags; the getters choose the type with IntValue or BoolValue. A new setting needs a pointer
// above, an entry here and a getter below.
void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_metaServerApiMode,
                         {"network.meta_server_api_mode", "offline", "Who answers the meta game: offline or online"});
  vars.RegisterConfigVar(_sessionServerKey, {"network.session_server_key", "",
                                             "The key with which a battle server logs in to the meta services"});
  vars.RegisterConfigVar(_tokenVerificationKey, {"network.token_verification_key", "",
                                                 "The key with which a battle server verifies the tokens of players"});
  vars.RegisterConfigVar(_sessionServerPlatform,
                         {"network.session_server_platform", "null", "Who starts the battle server's sessions"});
  vars.RegisterConfigVar(_sessionServerPort,
                         {"network.session_server_port", "7979", "The UDP port on which a battle server listens"});
  vars.RegisterConfigVar(_publicIpV4Address, {"game.null_session_server.public_ip_v4_address", "127.0.0.1",
                                              "This ip will be use for reconnecting to session"});
  // The default also serves as the mark for "not set" in NullSessionServerPort.
  vars.RegisterConfigVar(
      _publicUdpPort, {"game.null_session_server.udp_port", "7979", "This ip will be use for reconnecting to session"});
  vars.RegisterConfigVar(_qosMeasuresCount,
                         {"matchmaker.qos_measures_count", "3", "Count of ping requests per region to compute median"});
  vars.RegisterConfigVar(_qosMaxTimeout, {"matchmaker.qos_max_timeout", "750", "Max timeout for ping request"});
  vars.RegisterConfigVar(_requestTimeStatisticSamplesCount, {"network.request_time_statistic_samples_count", "20",
                                                             "Send request time statistic every N requests"});
  vars.RegisterConfigVar(_loginBackendUrl, {"network.login_backend_url", "",
                                            "Where players of online play log in: an https address, or one of this "
                                            "machine"});
  vars.RegisterConfigVar(_backendTitleId, {"game.playfab_title_id", "00000", "PlayFab Title ID"});
  vars.RegisterConfigVar(_dynamicAssembly, {"network.dev.dynamic_assembly", "false",
                                            "Let clients and servers meet whose remote calls differ"});
}

const std::string& MetaServerApiMode() {
  return _metaServerApiMode->Value();
}
bool IsMetaServerOffline() {
  // The comparison is exact and case-sensitive, so any value other than "offline" counts as not
  // offline, even a misspelt one.
  return MetaServerApiMode() == "offline";
}
const std::string& SessionServerKey() {
  return _sessionServerKey->Value();
}
const std::string& TokenVerificationKey() {
  return _tokenVerificationKey->Value();
}
const std::string& SessionServerPlatform() {
  return _sessionServerPlatform->Value();
}
uint16_t SessionServerPort() {
  // The setting must lie between 0 and 65535, since the cast keeps only the low 16 bits: 65537
  // would come out as 1.
  return static_cast<uint16_t>(_sessionServerPort->IntValue());
}
const std::string& NullSessionServerAddress() {
  return _publicIpV4Address->Value();
}
const std::string& NullSessionServerPort() {
  // Set means different from the default. With a session port of 8000, a public port of 9000 gives
  // "9000", while one left at 7979 gives "8000". Writing 7979 explicitly looks the same as leaving
  // it out, so that gives "8000" too.
  const bool isSet = _publicUdpPort->Value() != _publicUdpPort->DefaultValue();
  return (isSet ? _publicUdpPort : _sessionServerPort)->Value();
}
int32_t QosMeasuresCount() {
  return _qosMeasuresCount->IntValue();
}
int32_t QosMaxTimeout() {
  return _qosMaxTimeout->IntValue();
}
int32_t RequestTimeStatisticSamplesCount() {
  return _requestTimeStatisticSamplesCount->IntValue();
}
const std::string& LoginBackendUrl() {
  return _loginBackendUrl->Value();
}
const std::string& BackendTitleId() {
  return _backendTitleId->Value();
}
bool HasDynamicAssembly() {
  return _dynamicAssembly->BoolValue();
}

}  // namespace net::NetworkConfigVars
