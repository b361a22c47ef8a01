#pragma once

namespace engine {
class ScopeBuilder;
}

namespace ai {

// How those who walk by themselves find their way through a world: its areas and its navigation mesh. The scripts of
// the session, where it has any, can ask for the areas, too.
void AddNavigation(engine::ScopeBuilder& builder);
// The influence maps of bots besides, for servers.
void AddInfluenceMaps(engine::ScopeBuilder& builder);

}  // namespace ai
