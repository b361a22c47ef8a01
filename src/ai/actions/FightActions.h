#pragma once

#include "ai/actions/AbstractAction.h"

// Actions against a target, except shooting.
namespace ai {

// Damages the body parts of the target that the settings name, at any distance. The impact power, 0 to 1, throws the
// body of a target that dies from it.
void KnockBackEnemy(AIAgent& agent, engine::Vec3 direction, float impactPower);

// Knocks back a target that stays near for long enough, and then waits a while before the next time.
class KnockBackEnemyAction final : public core::ScriptNode<KnockBackEnemyAction, void, AbstractAction> {
 public:
  ENGINE_TYPE(KnockBackEnemyAction)

  bool CanStart(AIAgent& agent) override;
  void Start(AIAgent& agent) override;
  void Finish(AIAgent& agent) override { _lastActionTick = agent.DataSource.Tick(); }
  bool Update(AIAgent& agent) override;

 private:
  uint32_t _lastActionTick = 0;   // the start or the end of the last strike
  uint32_t _chargeStartTick = 0;  // the tick since which the target has been near
  bool _isCharging = false;
  bool _isKnockBacked = false;
};

// Calls other bots into the squad, again in each turn.
class RequestForSquadMemberAction final : public core::ScriptNode<RequestForSquadMemberAction, void, AbstractAction> {
 public:
  ENGINE_TYPE(RequestForSquadMemberAction)

  bool CanStart(AIAgent&) override { return true; }
  void Start(AIAgent&) override {}
  void Finish(AIAgent&) override {}
  bool Update(AIAgent& agent) override;
  // False for bots that lead no squad.
  static bool RequestForSquadMember(AIAgent& agent);
};

}  // namespace ai
