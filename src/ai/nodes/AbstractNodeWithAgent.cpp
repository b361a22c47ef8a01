/*
 * Looks up the bot that a script runs for: the script's blackboard holds a player id, and
 * AIAgentsManager turns it into an agent. Initialization fails when a lookup does, also for an id
 * without an agent.
 */
#include "ai/nodes/AbstractNodeWithAgent.h"

#include "ai/agents/AIAgentsManager.h"
#include "core/scripting/Properties.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

void AbstractNodeWithAgent::Describe(engine::TypeBuilder<AbstractNodeWithAgent>& t) {
  t.Base<core::AbstractNode>();
}

bool AbstractNodeWithAgent::OnInitialize() {
  const core::IntegerProperty* playerId = nullptr;
  const AIAgentsManager* agentsManager = nullptr;
  if (!Resolve(_blackboardPropertyId) || !Find(playerId, _blackboardPropertyId->AiPlayerId) || !Resolve(agentsManager))
    return false;
  _agent = agentsManager->TryGetAiAgent(playerId->Value);
  return _agent;
}

}  // namespace ai
