#pragma once

#include "ai/agents/AIAgentsManager.h"

namespace engine {
class ScopeBuilder;
}

namespace ai {

// Adds the agents of a server's world. The scope also needs the battle session with its scripting, an INavmeshState and
// an IInfluenceMapManager.
void AddAgents(engine::ScopeBuilder& builder, AIAgentsManager::Mode mode);

}  // namespace ai
