#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"

// Nodes that turn what was decided in this turn into what the bot does with its controls. Scripts tick them last.
namespace ai {

// Makes the aim better the longer the bot aims at somebody whom it sees.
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

// Looks at the point that is aimed at, or else at that which it wants to see.
class UpdateAimingInputNode final : public AgentNode<UpdateAimingInputNode> {
 public:
  ENGINE_TYPE(UpdateAimingInputNode)

 protected:
  void OnStop() override { Agent().Inputs.DoAimDownSight = false; }
  core::NodeState OnUpdate() override;

 private:
  bool IsAimDownSightPossible() const;
};

// Presses the buttons, and moves as fast as the alert state allows.
class UpdateButtonsInputNode final : public AgentNode<UpdateButtonsInputNode> {
 public:
  ENGINE_TYPE(UpdateButtonsInputNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  void PressButtons();
};

}  // namespace ai
