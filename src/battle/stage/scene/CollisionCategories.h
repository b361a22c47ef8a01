#pragma once

#include <cstdint>

// What colliders and queries belong to and collide with (engine/physics/CollisionFilter.h). Content stores the bits,
// too: content/Physics has the filters of the map and of characters.
namespace battle::CollisionCategory {

constexpr uint32_t kMap = 1 << 0;           // ground, walls and everything else that stops all
constexpr uint32_t kCharacters = 1 << 1;    // the capsules with which characters walk
constexpr uint32_t kHitBoxes = 1 << 2;      // parts of characters' bodies, which shots hit
constexpr uint32_t kFallingItems = 1 << 3;  // bodies of dropped items until they lie, and of cartridge cases
constexpr uint32_t kZones = 1 << 4;
constexpr uint32_t kUsable = 1 << 5;            // what players look at and reach for: doors, boxes, dropped items
constexpr uint32_t kWalkerBlockers = 1 << 6;    // stop characters, but no shots and looks
constexpr uint32_t kQueries = 1 << 7;           // rays and zones that look for something
constexpr uint32_t kHighlightQueries = 1 << 8;  // zones in which usable things are outlined
constexpr uint32_t kCameraBlockers = 1 << 9;    // open windows, which keep the camera in its room and stop nothing else
constexpr uint32_t kRagdolls = 1 << 10;

}  // namespace battle::CollisionCategory
