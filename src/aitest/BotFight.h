#pragma once

#include <memory>
#include <vector>

#include "ai/agents/AiComponents.h"
#include "aitest/AgentFixture.h"

namespace ai {

// A guard with the program's own behaviour, on open ground, with a rifle, a pistol, and a spare magazine for each.
class BotFight : public AgentTest {
 protected:
  BotFight();
  ~BotFight() override;

  // Runs that number of frames of 1/60 s.
  void Run(int count);

  struct Part {
    int32_t id;
    float bottom, top;  // metres above the character's feet
  };
  // Adds a character with a body that can be hit.
  Entity AddCharacter(int32_t playerId, engine::Vec3 position, Entity bot = {},
                      const std::vector<Part>& parts = {{0, 0, 2.4f}});
  // Adds a character that survives all hits of the test.
  Entity AddTarget(int32_t playerId, engine::Vec3 position, const std::vector<Part>& parts = {{0, 0, 2.4f}});
  // Without settings in the request, the bot is the first kind: a guard with a rifle.
  AIAgent& AddBot(int32_t playerId, AIAgentSpawnRequest request = {}, engine::Vec3 position = {});
  AiIdleState idleState = AiIdleState::Default;  // in which new bots begin
  engine::Vec3 PositionOf(Entity character);
  float HealthOf(Entity character);

  std::unique_ptr<engine::Scope> services;

 private:
  template <class Repository>
  void LoadOwn(Repository& repository);
};

}  // namespace ai
