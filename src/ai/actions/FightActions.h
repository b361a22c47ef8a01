#pragma once

#include "ai/actions/AbstractAction.h"

// Actions against a target, besides shooting it.
namespace ai {

// Hurts the parts of the target's body that the settings name, wherever it is.
void KnockBackEnemy(AIAgent& agent, engine::Vec3 direction);

// Knocks a target back that stays near for long enough, and then waits a while before the next time.
class KnockBackEnemyAction final : public core::ScriptNode<KnockBackEnemyAction, void, AbstractAction> {
 public:
  ENGINE_TYPE(KnockBackEnemyAction)

  bool CanStart(AIAgent& agent) override;
  void Start(AIAgent& agent) override;
  void Finish(AIAgent& agent) override { _lastActionTick = agent.DataSource.Tick(); }
  bool Update(AIAgent& agent) override;

 private:
  uint32_t _lastActionTick = 0;   // when the last strike began, or ended
  uint32_t _chargeStartTick = 0;  // since when the target has been near
  bool _isCharging = false;
  bool _isKnockBacked = false;
};

// Calls others into its squad, again in each turn.
class RequestForSquadMemberAction final : public core::ScriptNode<RequestForSquadMemberAction, void, AbstractAction> {
 public:
  ENGINE_TYPE(RequestForSquadMemberAction)

  bool CanStart(AIAgent&) override { return true; }
  void Start(AIAgent&) override {}
  void Finish(AIAgent&) override {}
  bool Update(AIAgent& agent) override;
  // False for bots that lead nobody.
  static bool RequestForSquadMember(AIAgent& agent);
};

}  // namespace ai
