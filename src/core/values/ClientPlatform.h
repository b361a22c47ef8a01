#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace core {

// The platforms as the services count them.
enum class ClientPlatform : int32_t { Unknown, Android, Windows, Linux, OSX, IOS };
void Describe(engine::TypeBuilder<ClientPlatform>& t);

// That of this device.
ClientPlatform GetClientPlatform();

}  // namespace core
