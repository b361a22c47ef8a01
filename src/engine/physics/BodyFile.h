#pragma once

namespace engine {

class WorldFile;

// Adds the components of static bodies: Collider and InPhysics.
void AddPhysicsFileTypes(WorldFile& file);

}  // namespace engine
