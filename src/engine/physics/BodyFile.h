#pragma once

namespace engine {

class WorldFileTypes;

// What static bodies are made of: Collider and InPhysics.
void AddPhysicsFileTypes(WorldFileTypes& types);

}  // namespace engine
