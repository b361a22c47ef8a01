#pragma once

#include <memory>
#include <vector>

#include "aitest/AgentFixture.h"

namespace ai {

// A guard as the program has them, on open ground, with a rifle, a pistol, and another magazine for each.
class BotFight : public AgentTest {
 protected:
  BotFight();
  ~BotFight() override;

  // So many frames of 1/60 s.
  void Run(int count);

  struct Part {
    int32_t id;
    float bottom, top;  // metres above its feet
  };
  // With a body that can be hit.
  Entity AddCharacter(int32_t playerId, engine::Vec3 position, Entity bot = {},
                      const std::vector<Part>& parts = {{0, 0, 2.4f}});
  // That outlasts the test.
  Entity AddTarget(int32_t playerId, engine::Vec3 position, const std::vector<Part>& parts = {{0, 0, 2.4f}});
  AIAgent& AddBot(int32_t playerId, Entity route = {});
  engine::Vec3 PositionOf(Entity character);
  float HealthOf(Entity character);

  std::unique_ptr<engine::Scope> services;

 private:
  template <class Repository>
  void LoadOwn(Repository& repository);
};

}  // namespace ai
