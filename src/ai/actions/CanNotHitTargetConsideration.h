#pragma once

#include "ai/actions/AbstractAction.h"

namespace ai {

// Checks every other second whether too few of the bot's aimed shots have hit. Continues while that is true.
class CanNotHitTargetConsideration final : public core::ScriptNode<CanNotHitTargetConsideration, void, AbstractAction> {
 public:
  ENGINE_TYPE(CanNotHitTargetConsideration)

  bool CanStart(AIAgent&) override { return true; }
  void Start(AIAgent&) override {}
  void Finish(AIAgent&) override {}
  bool Update(AIAgent& agent) override;

 private:
  uint32_t _lastEnemyHitCheckTick = 0;
};

}  // namespace ai
