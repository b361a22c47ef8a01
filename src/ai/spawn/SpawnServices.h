#pragma once

namespace engine {
class ScopeBuilder;
}

namespace ai {

// What a session on a server needs for bots to come. The scope has the session and the design data besides.
void AddBotSpawning(engine::ScopeBuilder& builder);

}  // namespace ai
