#pragma once

#include <cstdint>
#include <string>

namespace core {
class ConfigVarManager;
}

// Network settings that several parts of the program use.
namespace net::NetworkConfigVars {

void RegisterConfigVars(core::ConfigVarManager& vars);

const std::string& MetaServerApiMode();  // "offline" or "online"
bool IsMetaServerOffline();
// The key for the login of a battle server at the meta services. Never logged.
const std::string& SessionServerKey();
// The key with which battle servers verify the tokens of players from the auth service. Never logged.
const std::string& TokenVerificationKey();
const std::string& SessionServerPlatform();
uint16_t SessionServerPort();
// The address of a battle server that no hosting platform has started.
const std::string& NullSessionServerAddress();
const std::string& NullSessionServerPort();  // the port on which the server listens, unless another one is set
// The number of pings to each region, and the time limit for a response in milliseconds.
int32_t QosMeasuresCount();
int32_t QosMaxTimeout();
// After how many requests their average time is reported.
int32_t RequestTimeStatisticSamplesCount();
// The address of the login backend, and the id of this game there. Without an address nobody can play online.
const std::string& LoginBackendUrl();
const std::string& BackendTitleId();
// True for development versions of the program with different remote calls.
bool HasDynamicAssembly();

}  // namespace net::NetworkConfigVars
