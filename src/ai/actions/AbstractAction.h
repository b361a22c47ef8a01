#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"

namespace battle {
class BattleSession;
}

namespace ai {

// An action of a bot that takes some time. As a script node it fails when the action has ended; other code that runs an
// action has to call the functions below in their order.
class AbstractAction : public AbstractNodeWithAgent {
 public:
  ENGINE_TYPE(AbstractAction)

  virtual bool CanStart(AIAgent& agent) = 0;
  virtual void Start(AIAgent& agent) = 0;
  virtual void Finish(AIAgent& agent) = 0;
  virtual bool Update(AIAgent& agent) = 0;  // true while the action continues
  using AbstractNodeWithAgent::Update;

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  void OnStop() override;
  core::NodeState OnUpdate() override;

  battle::BattleSession& BattleSession() const { return *_battleSession; }

 private:
  battle::BattleSession* _battleSession = nullptr;
  bool _canStart = false;
  bool _started = false;
};

}  // namespace ai
