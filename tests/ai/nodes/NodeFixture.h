#pragma once

#include "aitest/AgentFixture.h"
#include "core/scripting/Properties.h"

namespace ai {

// A bot, and functions that run nodes for it.
class NodeTest : public AgentTest {
 protected:
  NodeTest() {
    navmesh.isInitialized = true;
    agent = &AddAgent(1);
    Update(100);
    variables = std::make_unique<core::Blackboard>(agent->Behavior->Blackboard());
  }

  // The bot's own settings, for tests to change.
  AISettingsData& Settings() { return const_cast<AISettingsData&>(agent->Settings); }
  items::AIGlobalSettings& GlobalSettings() { return const_cast<items::AIGlobalSettings&>(agent->GlobalSettings); }

  // Adds a variable to the node's script.
  template <class T>
  std::pair<UniqueId, T*> Variable() {
    const UniqueId id = UniqueId::New();
    const auto property = std::make_shared<T>();
    variables->Add(id, property);
    return {id, property.get()};
  }
  template <class Node>
  std::unique_ptr<Node> Start(std::unique_ptr<Node> node) {
    node->InitializeFrom(Manager().Context(), *variables);
    return node;
  }

  AIEnemyInfo& AddEnemy(float distance) {
    const auto enemy = std::make_shared<AIEnemyInfo>(World().Create(AICharacterInfo()));
    enemy->Distance = distance;
    agent->EnemiesList[enemy->CharacterEntity] = enemy;
    return *enemy;
  }

  AIAgent* agent = nullptr;
  std::unique_ptr<core::Blackboard> variables;
};

}  // namespace ai
