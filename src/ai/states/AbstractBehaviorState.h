#pragma once

#include <memory>
#include <vector>

#include "ai/actions/AbstractAction.h"

namespace ai {

// A complete behaviour of a bot, as a script node: it is entered when its conditions allow it, and continues until it
// can be left. Scripts can add actions that interrupt the state while one of them can run.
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

  // True while an action interrupts the state. The first action that can start is used.
  bool UpdateInterruptActions(AIAgent& agent);
  void AbortInterruptActiveAction(AIAgent& agent);

  // Helps to implement Clone: `clone` is a new state of the same class, which gets clones of the actions.
  std::unique_ptr<AbstractNode> CloneInto(std::unique_ptr<AbstractBehaviorState> clone) const;

 private:
  std::vector<std::unique_ptr<AbstractAction>> _interruptActions;
  AbstractAction* _activeAction = nullptr;  // one of the actions; null: none
  bool _entered = false;
};

}  // namespace ai
