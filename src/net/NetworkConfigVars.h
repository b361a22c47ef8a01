#pragma once

#include <cstdint>
#include <string>

namespace core {
class ConfigVarManager;
}

// Settings of the network that several parts of the program read.
namespace net::NetworkConfigVars {

void RegisterConfigVars(core::ConfigVarManager& vars);

const std::string& MetaServerApiMode();  // "offline" or "online"
bool IsMetaServerOffline();
// With which a battle server logs in to the meta services. Never logged.
const std::string& SessionServerKey();
// With which battle servers verify the tokens that the auth service gives to players. Never logged.
const std::string& TokenVerificationKey();
const std::string& SessionServerPlatform();
uint16_t SessionServerPort();
// Where players reach a battle server that no platform has started.
const std::string& NullSessionServerAddress();
const std::string& NullSessionServerPort();
// How often each region is pinged, and for how many milliseconds an answer is waited for.
int32_t QosMeasuresCount();
int32_t QosMaxTimeout();
// Under which the backend that logs players in knows this game.
const std::string& BackendTitleId();
// For programs under development whose remote calls differ.
bool HasDynamicAssembly();

}  // namespace net::NetworkConfigVars
