#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace engine {
class World;
}

// Stores a map's static collision in a file: the poses of its bodies, their colliders and surface materials.
// build_collision writes the file in advance, so that loading a map doesn't have to convert its objects.
namespace battle::CollisionSceneUtils {

std::vector<uint8_t> SerializeEntities(engine::World& staticBodies);
// Adds the bodies to the world. For broken bytes, logs a warning, adds nothing and returns false.
bool DeserializeEntities(std::span<const uint8_t> bytes, engine::World& world);

}  // namespace battle::CollisionSceneUtils
