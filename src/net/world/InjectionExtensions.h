#pragma once

namespace engine {
class Scope;
class World;
}  // namespace engine

namespace net {

// Injects the services of a scope into the world's systems, except disabled ones.
void InjectInWorld(engine::Scope& scope, engine::World& world);

}  // namespace net
