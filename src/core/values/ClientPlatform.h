#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace core {

// The platforms, with the numbers that the services use.
enum class ClientPlatform : int32_t { Unknown, Android, Windows, Linux, OSX, IOS };
void Describe(engine::TypeBuilder<ClientPlatform>& t);

// The platform of this device.
ClientPlatform GetClientPlatform();

}  // namespace core
