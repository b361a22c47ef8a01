#pragma once

namespace engine {
class ScopeBuilder;
}

namespace ai {

// Adds the services for finding paths in a world: areas and navigation mesh. If the session has scripts, these can
// query the areas, too.
void AddNavigation(engine::ScopeBuilder& builder);
// For servers: also adds the influence maps of bots.
void AddInfluenceMaps(engine::ScopeBuilder& builder);

}  // namespace ai
