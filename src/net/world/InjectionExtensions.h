#pragma once

namespace engine {
class Scope;
class World;
}  // namespace engine

namespace net {

// Gives the world's systems the services of a scope, but for those that are off.
void InjectInWorld(engine::Scope& scope, engine::World& world);

}  // namespace net
