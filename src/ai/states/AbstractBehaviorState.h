#pragma once

#include <memory>
#include <vector>

#include "ai/actions/AbstractAction.h"

namespace ai {

// A whole way to behave, as a node of scripts: it is entered when it may be, and goes on until it may be left. Scripts
// can give it actions that take over while one of them can run.
class AbstractBehaviorState : public AbstractNodeWithAgent {
 public:
  ENGINE_TYPE(AbstractBehaviorState)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  void OnStop() override;
  core::NodeState OnUpdate() override;

  virtual bool CanEnter(AIAgent& agent) const = 0;
  virtual void OnEnter(AIAgent& agent) = 0;
  virtual core::NodeState OnUpdate(AIAgent& agent) = 0;
  virtual bool CanLeave(AIAgent& agent) const = 0;
  virtual void OnLeave(AIAgent& agent) = 0;

  // Whether one of the actions runs. The first that can start does.
  bool UpdateInterruptActions(AIAgent& agent);
  void AbortInterruptActiveAction(AIAgent& agent);

  // What Clone gives: a new state of the same class, to which the actions' clones are added.
  std::unique_ptr<AbstractNode> CloneInto(std::unique_ptr<AbstractBehaviorState> clone) const;

 private:
  std::vector<std::unique_ptr<AbstractAction>> _interruptActions;
  AbstractAction* _activeAction = nullptr;  // one of them; null: none
  bool _entered = false;
};

}  // namespace ai
