#pragma once

#include "ai/agents/AiComponents.h"
#include "ai/agents/AiSystemGroups.h"
#include "engine/entity/World.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Systems that connect bots with their characters.
namespace ai {

// Adds the input components to bots when their characters exist.
class AiInputInitializationSystem final : public net::SystemBaseWithCommandBuffer<EndAiSimulationCommandBufferSystem> {
 public:
  ENGINE_TYPE(AiInputInitializationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _bots;
};

// Updates the characters' state for the bots in each tick, and sets the damage of their weapons by their bot type.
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

// Makes user commands from the inputs of bots, like those of players: one in each tick, also without a turn.
class AiInputUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(AiInputUpdateSystem)
  static void Place(engine::SystemPlace& p);

  // The command for this tick, from the bot's inputs and buttons.
  static battle::UserCommands MakeCommand(AIControllerComponent& controller, const AIControllerInputs& inputs,
                                          const AIControllerButtonsList& buttons, uint32_t tick, float tickInterval,
                                          bool isPermanentSprint);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _bots;
};

}  // namespace ai
