#pragma once

namespace engine {
class ScopeBuilder;
}

namespace app {

// Gives the scope of a game loop its way to the meta services: over the network, or to the meta server in this process,
// as the configuration wants it.
void RegisterMetaServerApi(engine::ScopeBuilder& b, bool isSessionServer);

// What clients need beside it: who the player is, how far the regions are, and where there is a raid.
void RegisterClientMetaServices(engine::ScopeBuilder& b);

}  // namespace app
