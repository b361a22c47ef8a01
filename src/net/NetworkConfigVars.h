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
const std::string& SessionServerPlatform();
uint16_t SessionServerPort();
// Where players reach a battle server that no platform has started.
const std::string& NullSessionServerAddress();
const std::string& NullSessionServerPort();
// For programs under development whose remote calls differ.
bool HasDynamicAssembly();

}  // namespace net::NetworkConfigVars
