#pragma once

#include "ai/agents/AIAgentsManager.h"

namespace engine {
class ScopeBuilder;
}

namespace ai {

// The agents of a server's world. The scope has the session with its scripting, an INavmeshState and an
// IInfluenceMapManager besides.
void AddAgents(engine::ScopeBuilder& builder, AIAgentsManager::Mode mode);

}  // namespace ai
