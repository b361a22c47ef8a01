#pragma once

#include "ai/actions/AbstractAction.h"

namespace ai {

// Notices every other second when too few of the shots that were meant to hit did. Goes on while that is so.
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
