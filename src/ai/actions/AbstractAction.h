#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"

namespace battle {
class BattleSession;
}

namespace ai {

// What a bot does for a while. It is a node of scripts, which fails once the action is over; who drives one himself
// calls the operations below in their order.
class AbstractAction : public AbstractNodeWithAgent {
 public:
  ENGINE_TYPE(AbstractAction)

  virtual bool CanStart(AIAgent& agent) = 0;
  virtual void Start(AIAgent& agent) = 0;
  virtual void Finish(AIAgent& agent) = 0;
  virtual bool Update(AIAgent& agent) = 0;  // whether it goes on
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
