#pragma once

#include "ai/actions/MovementActions.h"
#include "ai/states/AbstractBehaviorState.h"

// Reactions of a bot to a threat before a fight.
namespace ai {

// The bot runs from a grenade into cover.
class HideFromGrenadeBehaviorState final : public AbstractBehaviorState {
 public:
  ENGINE_TYPE(HideFromGrenadeBehaviorState)
  std::unique_ptr<AbstractNode> Clone() const override {
    return CloneInto(std::make_unique<HideFromGrenadeBehaviorState>());
  }

 protected:
  bool OnInitialize() override;
  bool CanEnter(AIAgent& agent) const override;
  void OnEnter(AIAgent& agent) override;
  core::NodeState OnUpdate(AIAgent& agent) override;
  bool CanLeave(AIAgent& agent) const override;
  void OnLeave(AIAgent& agent) override;

 private:
  NavmeshManager* _navmeshManager = nullptr;  // null: the bot can't run
  TakeCoverAction _takeCoverAction;
};

// The bot aims at the character that it watches, and treats it as an enemy. The state is entered anew in each turn.
class IdentifyBehaviorState final : public AbstractBehaviorState {
 public:
  ENGINE_TYPE(IdentifyBehaviorState)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<IdentifyBehaviorState>()); }

 protected:
  bool CanEnter(AIAgent& agent) const override { return static_cast<bool>(agent.Blackboard.SuspiciousEntity.Entity); }
  void OnEnter(AIAgent& agent) override;
  core::NodeState OnUpdate(AIAgent& agent) override;
  bool CanLeave(AIAgent& agent) const override { return !CanEnter(agent); }
  void OnLeave(AIAgent&) override {}
};

}  // namespace ai
