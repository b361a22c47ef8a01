#pragma once

namespace engine {

class WorldFile;

// What static bodies are made of: Collider and InPhysics.
void AddPhysicsFileTypes(WorldFile& file);

}  // namespace engine
