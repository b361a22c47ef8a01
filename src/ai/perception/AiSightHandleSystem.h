#pragma once

#include <vector>

#include "ai/agents/AIAgent.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace ai {

class AIAgentsManager;

// Chooses the character that each bot watches: the previous one, or else the nearest visible one that the bot would
// fight. The watched character becomes a known enemy of the bot.
class AiSightHandleSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(AiSightHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // A character that a bot may see.
  struct EnemyInfo {
    engine::Entity Entity;
    engine::Vec3 Position;
    engine::Vec3 EyePosition;
    float Distance = 0;
    bool InFieldOfView = false;
    bool BehindObstacle = true;

    bool IsVisible() const { return InFieldOfView && !BehindObstacle; }
  };

  void OnCreate() override;
  void OnUpdate() override;
  void DetectSuspiciousCharacter(AIAgent& agent, const AIControllerComponent& controller);
  // Null when the bot sees no such character.
  const EnemyInfo* GetSuspiciousCharacter(const AIAgent& agent, const AIControllerComponent& controller);
  void FillEnemyInfoCache(const AIAgent& agent, engine::Entity ownCharacter);
  void GatherEnemies(const AIAgent& agent, engine::Entity ownCharacter);
  const EnemyInfo* ChooseSuspiciousCharacter(engine::Entity previous) const;

  engine::EntityQuery _characters, _bots;
  std::vector<engine::Entity> _charactersNow;
  std::vector<EnemyInfo> _enemiesList;  // the enemies of the current bot
  AIAgentsManager* _agentsManager = nullptr;
};

}  // namespace ai
