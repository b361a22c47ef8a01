#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

// Nodes for bots that have nothing to do: they stand in a pose of their own until something happens.
namespace ai {

class LeaveIdleStateNode final : public AgentNode<LeaveIdleStateNode> {
 public:
  ENGINE_TYPE(LeaveIdleStateNode)
  static void LeaveIdleState(AIAgent& agent);

 protected:
  core::NodeState OnUpdate() override;
};

// Takes the pose that the bot was made with. Fails when it has none.
class StartIdleStateNode final : public AgentNode<StartIdleStateNode> {
 public:
  ENGINE_TYPE(StartIdleStateNode)

  struct InteractionType {
    int32_t AnimationType = -1;
    int32_t AnimationParam1 = -1;
    bool PlaysInteraction = false;
    bool CanChangeWeapon = true;
    bool CanLookAtThreat = true;
  };
  // False, and the defaults, for Default and what it doesn't know.
  static bool TrySetInteractionTypeFromIdleState(AiIdleState idleState, engine::Xorshift32 random,
                                                 InteractionType& result);

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::BooleanProperty* _canChangeWeaponInIdleState = nullptr;
};

struct EnterIdleStateNodeData {
  ENGINE_RECORD(EnterIdleStateNodeData)
  int32_t AnimationType = 0;          // below 1: none
  core::MinMaxRange AnimationParam1;  // drawn, and rounded down
  bool IsInteraction = false;         // the character does it until the bot leaves the pose
  core::UniqueId ActiveItemTemplateId;
};

// Takes the pose that the script says.
class EnterIdleStateNode final : public AgentNode<EnterIdleStateNode, EnterIdleStateNodeData> {
 public:
  ENGINE_TYPE(EnterIdleStateNode)

 protected:
  core::NodeState OnUpdate() override;
};

struct UpdateIdleStateNodeData {
  ENGINE_RECORD(UpdateIdleStateNodeData)
  bool HackForShelterEnabled = false;  // goes on with a pose that something else has ended
};

// Keeps the pose while the bot is calm, and leaves it when it stops.
class UpdateIdleStateNode final : public AgentNode<UpdateIdleStateNode, UpdateIdleStateNodeData> {
 public:
  ENGINE_TYPE(UpdateIdleStateNode)

 protected:
  void OnStop() override { LeaveIdleStateNode::LeaveIdleState(Agent()); }
  core::NodeState OnUpdate() override;
};

}  // namespace ai
