#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace engine {
class World;
}

// A map's static collision as a file: the places of its bodies, their colliders and what their surfaces are made of.
// build_collision writes it ahead of time, so that loading a map converts none of its objects.
namespace battle::CollisionSceneUtils {

std::vector<uint8_t> SerializeEntities(engine::World& staticBodies);
// Adds the bodies to the world. False, with a Warn, and nothing added when the bytes are broken.
bool DeserializeEntities(std::span<const uint8_t> bytes, engine::World& world);

}  // namespace battle::CollisionSceneUtils
