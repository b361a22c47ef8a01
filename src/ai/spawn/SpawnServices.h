#pragma once

namespace engine {
class ScopeBuilder;
}

namespace ai {

// Adds the services for spawning bots on a server. The scope also needs the session and the design data.
void AddBotSpawning(engine::ScopeBuilder& builder);

}  // namespace ai
