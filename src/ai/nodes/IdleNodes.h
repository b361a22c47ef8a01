#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

// Nodes for idle bots, which stand in a special pose until something happens.
namespace ai {

class LeaveIdleStateNode final : public AgentNode<LeaveIdleStateNode> {
 public:
  ENGINE_TYPE(LeaveIdleStateNode)
  static void LeaveIdleState(AIAgent& agent);

 protected:
  core::NodeState OnUpdate() override;
};

// Takes the pose from the bot's spawn point. Fails when there is none.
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
  // False, with default values, for Default and for unknown states.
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
  int32_t AnimationType = 0;          // below 1: no animation
  core::MinMaxRange AnimationParam1;  // a random number, rounded down
  bool IsInteraction = false;         // the character interacts until the bot leaves the pose
  core::UniqueId ActiveItemTemplateId;
};

// Takes the pose that the node's data describes.
class EnterIdleStateNode final : public AgentNode<EnterIdleStateNode, EnterIdleStateNodeData> {
 public:
  ENGINE_TYPE(EnterIdleStateNode)

 protected:
  core::NodeState OnUpdate() override;
};

struct UpdateIdleStateNodeData {
  ENGINE_RECORD(UpdateIdleStateNodeData)
  bool HackForShelterEnabled = false;  // starts the pose again when something else has ended it
};

// Keeps the pose while the bot is calm. Leaves the pose when the node stops.
class UpdateIdleStateNode final : public AgentNode<UpdateIdleStateNode, UpdateIdleStateNodeData> {
 public:
  ENGINE_TYPE(UpdateIdleStateNode)

 protected:
  void OnStop() override { LeaveIdleStateNode::LeaveIdleState(Agent()); }
  core::NodeState OnUpdate() override;
};

}  // namespace ai
