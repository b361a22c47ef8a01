#pragma once

#include <cstdint>
#include <span>

namespace engine {

// The form of the file that NavBuilder writes and NavMesh reads.
constexpr uint32_t kNavMagic = 0x56414E44;  // "DNAV"
constexpr uint32_t kNavVersion = 1;
constexpr int kMaxNavAgents = 16;

// Whether Detour can use a tile's bytes. It doesn't look itself, and would follow any number in them.
bool IsSoundTile(std::span<const uint8_t> tile);

}  // namespace engine
