#pragma once

#include "ai/agents/AiComponents.h"
#include "ai/agents/AiSystemGroups.h"
#include "engine/entity/World.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Between bots and their characters.
namespace ai {

// Gives bots the means to act, once their characters are there.
class AiInputInitializationSystem final : public net::SystemBaseWithCommandBuffer<EndAiSimulationCommandBufferSystem> {
 public:
  ENGINE_TYPE(AiInputInitializationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _bots;
};

// Tells them in each tick how their characters are, and makes their weapons hurt as their kind's do.
class AiControllerStateUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(AiControllerStateUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateWeaponState(AIWeaponState& aiWeapon, const AIControllerSettings& settings,
                         const AICharacterInfo& info) const;
  void OverrideWeapon(engine::Entity weapon, const AIControllerSettings& settings) const;

  engine::EntityQuery _bots;
};

// Makes commands of what they want, as players' clients send them: one in each tick, whether they had a turn or not.
class AiInputUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(AiInputUpdateSystem)
  static void Place(engine::SystemPlace& p);

  // What its inputs and buttons come to in this tick.
  static battle::UserCommands MakeCommand(AIControllerComponent& controller, const AIControllerInputs& inputs,
                                          const AIControllerButtonsList& buttons, uint32_t tick, float tickInterval,
                                          bool isPermanentSprint);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _bots;
};

}  // namespace ai
