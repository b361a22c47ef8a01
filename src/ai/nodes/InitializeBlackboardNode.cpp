/*
 * Copies a bot's spawn data, settings and behavior script ids into script variables, so that
 * scripts can read them without access to the agent. OnInitialize looks up the variables by the
 * ids in the node's data, and OnUpdate fills all of them in one run. The values are snapshots: a
 * later change in the agent reaches the scripts only when the node runs again. Nodes that read
 * these variables therefore have to come after this one.
 */
#include "ai/nodes/InitializeBlackboardNode.h"

#include "battle/raid/scripting/ScriptEntities.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

// A new variable needs a change in four places: an id with its field here, a pointer in the node,
// a Find in OnInitialize and an assignment in OnUpdate.
void InitializeBlackboardNodeData::Describe(engine::TypeBuilder<InitializeBlackboardNodeData>& t) {
  using Data = InitializeBlackboardNodeData;
  t.Field("SpawnPositionPropertyId", &Data::SpawnPositionPropertyId);
  t.Field("SpawnLookDirectionPropertyId", &Data::SpawnLookDirectionPropertyId);
  t.Field("RangeFightModeAllowedPropertyId", &Data::RangeFightModeAllowedPropertyId);
  t.Field("MeleeFightModeAllowedPropertyId", &Data::MeleeFightModeAllowedPropertyId);
  t.Field("PatrolPointsRandomlyAllowedPropertyId", &Data::PatrolPointsRandomlyAllowedPropertyId);
  t.Field("IntroBehaviorScriptPropertyId", &Data::IntroBehaviorScriptPropertyId);
  t.Field("CalmBehaviorScriptPropertyId", &Data::CalmBehaviorScriptPropertyId);
  t.Field("AlertBehaviorScriptPropertyId", &Data::AlertBehaviorScriptPropertyId);
  t.Field("FightBehaviorScriptPropertyId", &Data::FightBehaviorScriptPropertyId);
  t.Field("KnockBackEnabledPropertyId", &Data::KnockBackEnabledPropertyId);
  t.Field("KnockBackChargeDurationPropertyId", &Data::KnockBackChargeDurationPropertyId);
  t.Field("KnockBackCooldownDurationPropertyId", &Data::KnockBackCooldownDurationPropertyId);
  t.Field("KnockBackAttackDistancePropertyId", &Data::KnockBackAttackDistancePropertyId);
  t.Field("KnockBackAttackDurationPropertyId", &Data::KnockBackAttackDurationPropertyId);
  t.Field("AlertAnxietyMaxPowerLevelPropertyId", &Data::AlertAnxietyMaxPowerLevelPropertyId);
  t.Field("GuardAreaEntityPropertyId", &Data::GuardAreaEntityPropertyId);
}

void InitializeBlackboardNode::Describe(engine::TypeBuilder<InitializeBlackboardNode>& t) {
  DescribeNode(t);
}

// No variable is optional, not even those for a feature that the bot does not use. One that is
// missing makes the initialization fail, and the chain skips the lookups after it. OnUpdate relies
// on this and writes through the pointers without checking them.
bool InitializeBlackboardNode::OnInitialize() {
  const ReadonlyData& ids = Data();
  return AbstractNodeWithAgent::OnInitialize() && Find(_spawnPosition, ids.SpawnPositionPropertyId) &&
         Find(_spawnLookDirection, ids.SpawnLookDirectionPropertyId) &&
         Find(_rangeFightModeAllowed, ids.RangeFightModeAllowedPropertyId) &&
         Find(_meleeFightModeAllowed, ids.MeleeFightModeAllowedPropertyId) &&
         Find(_patrolPointsRandomlyAllowed, ids.PatrolPointsRandomlyAllowedPropertyId) &&
         Find(_introBehaviorScript, ids.IntroBehaviorScriptPropertyId) &&
         Find(_calmBehaviorScript, ids.CalmBehaviorScriptPropertyId) &&
         Find(_alertBehaviorScript, ids.AlertBehaviorScriptPropertyId) &&
         Find(_fightBehaviorScript, ids.FightBehaviorScriptPropertyId) &&
         Find(_knockBackEnabled, ids.KnockBackEnabledPropertyId) &&
         Find(_knockBackChargeDuration, ids.KnockBackChargeDurationPropertyId) &&
         Find(_knockBackCooldownDuration, ids.KnockBackCooldownDurationPropertyId) &&
         Find(_knockBackAttackDistance, ids.KnockBackAttackDistancePropertyId) &&
         Find(_knockBackAttackDuration, ids.KnockBackAttackDurationPropertyId) &&
         Find(_alertAnxietyMaxPowerLevel, ids.AlertAnxietyMaxPowerLevelPropertyId) &&
         Find(_guardArea, ids.GuardAreaEntityPropertyId);
}

// Overwrites whatever the variables held before, and does not wait for anything, so it succeeds in
// its first update.
core::NodeState InitializeBlackboardNode::OnUpdate() {
  const AIAgent& agent = Agent();
  const AISettingsData::KnockBackSettingsData& knockBack = agent.Settings.KnockBackSettings;
  _spawnPosition->Value = core::ToVector3Data(agent.Controller.SpawnPosition);
  _spawnLookDirection->Value = core::ToVector3Data(agent.Controller.SpawnLookDirection);
  _rangeFightModeAllowed->Value = agent.Settings.AllowRangeFight;
  _meleeFightModeAllowed->Value = agent.Settings.AllowMeleeFight;
  // Comes from the patrolling info, unlike the two fight modes above, which are in the settings.
  _patrolPointsRandomlyAllowed->Value = agent.PatrollingInfo.AllowPatrolWayPointsRandomly;
  // The agent's getters choose the scripts. Only the ids are stored here, and nothing is started.
  _introBehaviorScript->Value = agent.GetIntroBehaviorScriptId();
  _calmBehaviorScript->Value = agent.GetCalmBehaviorScriptId();
  _alertBehaviorScript->Value = agent.GetAlertBehaviorScriptId();
  _fightBehaviorScript->Value = agent.GetFightBehaviorScriptId();
  // The switch is separate from the values below, which are also written when knocking back is not
  // allowed. Scripts have to check the switch and can't infer it from the durations.
  _knockBackEnabled->Value = agent.Settings.AllowKnockBackEnemy;
  _knockBackChargeDuration->Value = knockBack.AttackChargeDuration;
  _knockBackCooldownDuration->Value = knockBack.AttackCooldownDuration;
  _knockBackAttackDistance->Value = knockBack.AttackDistance;
  _knockBackAttackDuration->Value = knockBack.AttackDuration;
  // This limit is read from GlobalSettings and not from the bot's own Settings.
  _alertAnxietyMaxPowerLevel->Value = agent.GlobalSettings.AlertLevelMaxValue;
  // Script variables hold entities in their own data form, so the entity is converted, as the
  // vectors above are.
  _guardArea->Value = battle::ToEntityData(agent.GuardAreaEntity);
  return core::NodeState::Success;
}

}  // namespace ai
