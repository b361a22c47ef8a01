/*
 * Declares a behaviour state that shoots at an enemy from range, driven through the base class's
 * overrides and built from movement, shooting and can't-hit helpers that it owns by value.
 */
#pragma once

#include "ai/actions/CanNotHitTargetConsideration.h"
#include "ai/actions/MakeAShot.h"
#include "ai/actions/MovementActions.h"
#include "ai/states/AbstractBehaviorState.h"

namespace ai {

// The bot fights its target with a firearm: aims, keeps its distance, and shoots.
class RangeFightBehaviorState final : public AbstractBehaviorState {
 public:
  ENGINE_TYPE(RangeFightBehaviorState)
  std::unique_ptr<AbstractNode> Clone() const override {
    // CloneInto knows only the base type, so the private fields below start at their defaults in a
    // clone.
    return CloneInto(std::make_unique<RangeFightBehaviorState>());
  }

 protected:
  bool OnInitialize() override;
  bool CanEnter(AIAgent& agent) const override;
  void OnEnter(AIAgent& agent) override;
  core::NodeState OnUpdate(AIAgent& agent) override;
  bool CanLeave(AIAgent& agent) const override;
  void OnLeave(AIAgent& agent) override;

 private:
  core::NodeState UpdateFight(AIAgent& agent);

  CanNotHitTargetConsideration _canNotHitTargetConsideration;
  KeepShootingDistanceAction _keepShootingDistanceAction;
  MakeAShot _makeAShot;
  bool _interruptActionRunning = false;
};

}  // namespace ai
