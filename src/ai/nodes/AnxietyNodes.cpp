/*
 * Raises, lowers or sets how alarmed a bot is: after hits, at the sight of a character, as time
 * passes, or by a script's command. Depending on DontUseOldAnxietyLevelMode, the two increasing
 * nodes report to AlertState or change AnxietyInfoObsolete; the other nodes only change the
 * latter. Variables are found once in OnInitialize but read in each update, so a script can change
 * a multiplier while the nodes are in use. Changes carry the current tick, and DecreaseAnxietyNode
 * waits for a time after the last increase.
 */
#include "ai/nodes/AnxietyNodes.h"

#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

void IncreaseAnxietyNodeData::Describe(engine::TypeBuilder<IncreaseAnxietyNodeData>& t) {
  t.Field("IncreaseAnxietyMultiplierPropertyId", &IncreaseAnxietyNodeData::IncreaseAnxietyMultiplierPropertyId);
}

// --- IncreaseAnxietyFromImpactNode

void IncreaseAnxietyFromImpactNode::Describe(engine::TypeBuilder<IncreaseAnxietyFromImpactNode>& t) {
  DescribeNode(t);
}

bool IncreaseAnxietyFromImpactNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_increaseMultiplier, Data().IncreaseAnxietyMultiplierPropertyId);
}

NodeState IncreaseAnxietyFromImpactNode::OnUpdate() {
  AIAgent& agent = Agent();
  const uint32_t now = agent.DataSource.Tick();
  for (const ImpactInfo& impact : agent.ImpactList) {
    // Each hit is reported separately, even with a power of 0 when no settings entry matches it.
    const float power = GetImpactPower(impact);
    if (agent.Settings.DontUseOldAnxietyLevelMode) {
      agent.AlertState.IncreaseAlertLevel(AiAlertState::AiImpactData{
          .AlertPower = power, .Tick = now, .IsIdle = agent.Controller.State == AIState::Idle});
    } else {
      agent.AnxietyInfoObsolete.ChangePowerLevel(_increaseMultiplier->Value * power, now);
    }
  }
  // Also succeeds in a turn without hits.
  return NodeState::Success;
}

float IncreaseAnxietyFromImpactNode::GetImpactPower(const ImpactInfo& impact) const {
  // The first entry that matches both damage and distance wins, so the order of the settings
  // matters when ranges overlap. The distance only helps to choose the entry; the power within it
  // depends on the damage alone.
  for (const auto& entry : Agent().CurrentStateSettings().ImpactSettings.AnxietyToImpactSettings) {
    const AiImpactSourceSettingsData& source = entry.ImpactSourceSettings;
    if (source.DamageRange.InRange(impact.HitDamageApplied) && source.DistanceRange.InRange(impact.Distance))
      return entry.IncreasePowerRange.Lerp01(source.DamageRange.GetMultiplier(impact.HitDamageApplied));
  }
  return 0;
}

// --- IncreaseAnxietyFromSightNode

void IncreaseAnxietyFromSightNode::Describe(engine::TypeBuilder<IncreaseAnxietyFromSightNode>& t) {
  DescribeNode(t);
}

bool IncreaseAnxietyFromSightNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_increaseMultiplier, Data().IncreaseAnxietyMultiplierPropertyId);
}

NodeState IncreaseAnxietyFromSightNode::OnUpdate() {
  AIAgent& agent = Agent();
  const SuspiciousEntityInfo& seen = agent.Blackboard.SuspiciousEntity;
  if (!seen.Entity) return NodeState::Failure;
  const AiVisionSettingsData& vision = agent.CurrentStateSettings().VisionSettings;
  const float range = vision.Distance * (agent.CharacterInfo.IsAimDownSight() ? vision.AdsDistanceMultiplier : 1);
  // A distant character has to be seen for longer. At distance 25 of a range of 50, the fraction
  // is 0.5, so timeouts from 1 to 3 seconds require 2. A range of 0 counts as the far end and
  // avoids a division by zero.
  if (seen.Duration < vision.EnemyDetectingTimeoutRange.Lerp01(range > 0 ? seen.Distance / range : 1))
    return NodeState::Failure;

  const float distance = engine::Distance(agent.CharacterInfo.Position, seen.Position);
  // The fraction is reversed here, so that near characters alarm more: distance 10 of a range of
  // 50 gives 0.8. Unlike for hits, the multiplier applies to both alert calculations.
  const float power =
      _increaseMultiplier->Value * vision.AnxietyIncreasePerSecondRange.Lerp01(range != 0 ? 1 - distance / range : 1);
  const AIDataSource& source = agent.DataSource;
  if (agent.Settings.DontUseOldAnxietyLevelMode) {
    // The power is a rate per second, and turns can be several ticks apart, so it is scaled by the
    // length of the turn: 10 per second adds 2 in a turn of 0.2 seconds.
    agent.AlertState.IncreaseAlertLevel(AiAlertState::AiVisionData{.AlertPower = power * agent.TurnDuration(),
                                                                   .Tick = source.Tick(),
                                                                   .IsIdle = agent.Controller.State == AIState::Idle});
  } else {
    agent.AnxietyInfoObsolete.ChangePowerLevel(power * agent.TurnDuration(), source.Tick());
  }
  return NodeState::Success;
}

// --- DecreaseAnxietyNode

void DecreaseAnxietyNodeData::Describe(engine::TypeBuilder<DecreaseAnxietyNodeData>& t) {
  using Data = DecreaseAnxietyNodeData;
  t.Field("DecreaseAnxietyMultiplierPropertyId", &Data::DecreaseAnxietyMultiplierPropertyId);
  t.Field("DecreaseAnxietyTimeoutMultiplierPropertyId", &Data::DecreaseAnxietyTimeoutMultiplierPropertyId);
}

void DecreaseAnxietyNode::Describe(engine::TypeBuilder<DecreaseAnxietyNode>& t) {
  DescribeNode(t);
}

bool DecreaseAnxietyNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() &&
         Find(_decreaseMultiplier, Data().DecreaseAnxietyMultiplierPropertyId) &&
         Find(_decreaseTimeoutMultiplier, Data().DecreaseAnxietyTimeoutMultiplierPropertyId);
}

NodeState DecreaseAnxietyNode::OnUpdate() {
  AIAgent& agent = Agent();
  const AIDataSource& source = agent.DataSource;
  const AiStateSettingsData& settings = agent.CurrentStateSettings();
  // The script can stretch or shorten the wait: a timeout of 5 seconds with a multiplier of 2
  // needs 10 seconds without an increase. A current target prevents calming however long ago that
  // was.
  if (agent.EnemyInfo || source.DurationSinceTick(agent.AnxietyInfoObsolete.LastIncreaseTick) <
                             settings.AlertLevelDecreaseTimeout * _decreaseTimeoutMultiplier->Value)
    return NodeState::Failure;
  // Negative, since the same function raises and lowers the level. A decrease of 4 per second with
  // multipliers 0.5 and 1 takes away 0.5 in a turn of 0.25 seconds.
  agent.AnxietyInfoObsolete.ChangePowerLevel(-agent.GlobalSettings.AlertLevelDecreasePerSecond *
                                                 settings.AlertLevelDecreaseMultiplier * _decreaseMultiplier->Value *
                                                 agent.TurnDuration(),
                                             source.Tick());
  return NodeState::Success;
}

// --- SetAnxietyPowerLevelNode

void Describe(engine::TypeBuilder<SetAnxietyPowerLevelNodeData::ChangeValueType>& t) {
  using Type = SetAnxietyPowerLevelNodeData::ChangeValueType;
  t.Value("Undefined", Type::Undefined).Value("Minimum", Type::Minimum).Value("Maximum", Type::Maximum);
  t.Value("Change", Type::Change).Value("Set", Type::Set);
}

void SetAnxietyPowerLevelNodeData::Describe(engine::TypeBuilder<SetAnxietyPowerLevelNodeData>& t) {
  t.Field("ChangeType", &SetAnxietyPowerLevelNodeData::ChangeType);
  t.Field("ValueParam", &SetAnxietyPowerLevelNodeData::ValueParam);
}

void SetAnxietyPowerLevelNode::Describe(engine::TypeBuilder<SetAnxietyPowerLevelNode>& t) {
  DescribeNode(t);
}

bool SetAnxietyPowerLevelNode::OnInitialize() {
  // A missing value only matters for Change and Set. For the other types _value isn't read, so the
  // node may start without it.
  const bool hasValue = Resolve(_value, Data().ValueParam);
  return AbstractNodeWithAgent::OnInitialize() && (hasValue || !Data().IsValueRequired());
}

NodeState SetAnxietyPowerLevelNode::OnUpdate() {
  using Type = ReadonlyData::ChangeValueType;
  AIAnxietyInfoObsolete& anxiety = Agent().AnxietyInfoObsolete;
  const uint32_t now = Agent().DataSource.Tick();
  switch (Data().ChangeType) {
    case Type::Minimum:
      anxiety.SetMinPowerLevel(now);
      return NodeState::Success;
    case Type::Maximum:
      anxiety.SetMaxPowerLevel(now);
      return NodeState::Success;
    case Type::Change:
      // Here and for Set, _value can be used without a check, because OnInitialize has refused to
      // start without it. Change is relative to the current level, while Set replaces it.
      anxiety.ChangePowerLevel(_value->Value, now);
      return NodeState::Success;
    case Type::Set:
      anxiety.SetPowerLevel(_value->Value, now);
      return NodeState::Success;
    // Undefined, the default type, passes OnInitialize because it requires no value, and then
    // fails here without changing the level.
    default:
      return NodeState::Failure;
  }
}

}  // namespace ai
