#pragma once

#include <cstdint>
#include <span>

namespace engine {

// The format of the files that NavBuilder writes and NavMesh reads.
constexpr uint32_t kNavMagic = 0x56414E44;  // "DNAV"
constexpr uint32_t kNavVersion = 1;
constexpr int kMaxNavAgents = 16;

// Whether a tile's data is valid. Detour doesn't check that itself, and would use any index in the data.
bool IsSoundTile(std::span<const uint8_t> tile);

}  // namespace engine
