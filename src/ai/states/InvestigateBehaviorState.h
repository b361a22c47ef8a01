#pragma once

#include "ai/states/AbstractBehaviorState.h"

namespace ai {

class NavmeshManager;

// The bot goes to its most dangerous suspect area, looks around, and then goes to the next area. Gives up after a
// while.
class InvestigateBehaviorState final : public AbstractBehaviorState {
 public:
  ENGINE_TYPE(InvestigateBehaviorState)
  std::unique_ptr<AbstractNode> Clone() const override {
    return CloneInto(std::make_unique<InvestigateBehaviorState>());
  }

 protected:
  bool OnInitialize() override;
  bool CanEnter(AIAgent& agent) const override;
  void OnEnter(AIAgent& agent) override;
  core::NodeState OnUpdate(AIAgent& agent) override;
  bool CanLeave(AIAgent& agent) const override;
  void OnLeave(AIAgent& agent) override;

 private:
  enum class StateAction { None, MoveToPosition, LookAround };

  void StartMoving(AIAgent& agent);
  void UpdateMoveToPosition(AIAgent& agent);
  void UpdateLookAround(AIAgent& agent);
  void CompleteAreaInvestigation(AIAgent& agent);
  void SetAction(const AIAgent& agent, StateAction action);

  NavmeshManager* _navmeshManager = nullptr;  // null: the bot can't investigate
  std::shared_ptr<AbstractSuspectArea> _suspectArea;
  StateAction _action = StateAction::None;
  uint32_t _tickStarted = 0;
  uint32_t _actionTickStarted = 0;
  float _lookAroundYawAnchor = 0;  // degrees
};

}  // namespace ai
