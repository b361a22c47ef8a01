#pragma once

#include <cstdint>

#include "engine/base/Flags.h"

namespace engine {

// The purpose of a world. A thin client has the systems of a client but shows nothing: it simulates a player in load
// tests.
enum class WorldKind : uint8_t { Plain = 1, Client = 2, ThinClient = 4, Server = 8 };
ENGINE_FLAGS(WorldKind);

}  // namespace engine
