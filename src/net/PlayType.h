#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace net {

// The game loops that the process runs: those of clients, that of a battle server, or both.
enum class PlayType : uint8_t { ClientAndServer = 0, Client = 1, Server = 2 };
void Describe(engine::TypeBuilder<PlayType>& t);

}  // namespace net
