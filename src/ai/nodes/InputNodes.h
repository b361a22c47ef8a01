#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"

// Nodes that turn the decisions of this turn into inputs for the bot's character. Scripts have to run them last.
namespace ai {

// Improves the bot's aim while it aims at a visible target.
class UpdateAimingAccuracyNode final : public AgentNode<UpdateAimingAccuracyNode> {
 public:
  ENGINE_TYPE(UpdateAimingAccuracyNode)

 protected:
  void OnStart() override { Agent().Aiming.Reset(); }
  void OnStop() override { Agent().Aiming.Reset(); }
  core::NodeState OnUpdate() override;

 private:
  float GetAccuracyDistanceMultiplier() const;
  bool IsAimingBlocked() const;
  void HeatUpAccuracy();
  void CoolDownAccuracy();
};

// Turns the bot to the point at which it aims, or else to the point at which it wants to look.
class UpdateAimingInputNode final : public AgentNode<UpdateAimingInputNode> {
 public:
  ENGINE_TYPE(UpdateAimingInputNode)

 protected:
  void OnStop() override { Agent().Inputs.DoAimDownSight = false; }
  core::NodeState OnUpdate() override;

 private:
  bool IsAimDownSightPossible() const;
};

// Presses the buttons, and sets the speed that the alert state allows.
class UpdateButtonsInputNode final : public AgentNode<UpdateButtonsInputNode> {
 public:
  ENGINE_TYPE(UpdateButtonsInputNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  void PressButtons();
};

}  // namespace ai
