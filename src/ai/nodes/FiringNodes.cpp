#include "ai/nodes/FiringNodes.h"

#include "battle/damage/DamageEvent.h"
#include "core/random/RandomUtils.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/WeaponComponents.h"

namespace ai {

using core::NodeState;

// --- OpenFireNode

void OpenFireNode::Describe(engine::TypeBuilder<OpenFireNode>& t) {
  DescribeNode(t);
}

NodeState OpenFireNode::OnUpdate() {
  const AICharacterInfo& self = Agent().CharacterInfo;
  if (!Agent().WeaponInfo.ActiveSettings() || self.WeaponAmmoInClip == 0 || self.IsFireBlocked || self.IsWeaponChanging)
    return NodeState::Failure;
  if (!_rhythm.IsDue(Agent(), [] { return static_cast<float>(core::RandomUtils::NextDouble()); }))
    return NodeState::Failure;
  Agent().Inputs.DoAttack = true;
  return NodeState::Success;
}

// --- MakeStrikeNode

void MakeStrikeNode::Describe(engine::TypeBuilder<MakeStrikeNode>& t) {
  DescribeNode(t);
}

NodeState MakeStrikeNode::OnUpdate() {
  AIAgent& agent = Agent();
  const AIWeaponInfo& weapon = agent.WeaponInfo;
  if (!agent.WeaponState.IsMeleeWeaponActive || !weapon.Melee() || !weapon.ActiveSettings()) return NodeState::Failure;
  if (agent.DataSource.DurationSinceTick(weapon.LastFireTick()) <
      weapon.Melee()->GetData().AttackDuration + _attackDelay)
    return NodeState::Failure;
  agent.Inputs.DoAttack = true;
  _attackDelay = weapon.ActiveSettings()->FiringSettings.AttackDelayRange.Lerp01(agent.GetRandom().NextFloat());
  return NodeState::Success;
}

// --- KnockBackEnemyNode

void KnockBackEnemyNodeData::Describe(engine::TypeBuilder<KnockBackEnemyNodeData>& t) {
  t.Field("KnockBackDirectionPropertyId", &KnockBackEnemyNodeData::KnockBackDirectionPropertyId);
}

void KnockBackEnemyNode::Describe(engine::TypeBuilder<KnockBackEnemyNode>& t) {
  DescribeNode(t);
}

bool KnockBackEnemyNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_knockBackDirection, Data().KnockBackDirectionPropertyId);
}

NodeState KnockBackEnemyNode::OnUpdate() {
  AIAgent& agent = Agent();
  if (!agent.EnemyInfo) return NodeState::Failure;
  const AISettingsData::KnockBackSettingsData& settings = agent.Settings.KnockBackSettings;
  engine::Xorshift32 random = agent.GetRandom();
  for (const int32_t bodyPartId : settings.TargetBodyPartIds) {
    engine::CommandBuffer& commands = agent.DataSource.Commands();
    commands.Add(commands.Create(), battle::DamageEvent{.Target = agent.EnemyInfo->CharacterEntity,
                                                        .Assaulter = agent.CharacterEntity,
                                                        .RandomSeed = random.NextUInt(),
                                                        .Tick = agent.DataSource.Tick(),
                                                        .BodyPartId = bodyPartId,
                                                        .Distance = agent.EnemyInfo->Distance,
                                                        .Direction = core::ToVector3(_knockBackDirection->Value),
                                                        .DamageData = settings.DamageData,
                                                        .DamageEffectData = settings.DamageEffectData});
  }
  return NodeState::Success;
}

// --- SetFightModeNode

void Describe(engine::TypeBuilder<AiFightMode>& t) {
  t.Value("Range", AiFightMode::Range).Value("Melee", AiFightMode::Melee);
}

void SetFightModeNodeData::Describe(engine::TypeBuilder<SetFightModeNodeData>& t) {
  t.Field("FightMode", &SetFightModeNodeData::FightMode);
}

void SetFightModeNode::Describe(engine::TypeBuilder<SetFightModeNode>& t) {
  DescribeNode(t);
}

NodeState SetFightModeNode::OnUpdate() {
  Agent().FightMode = Data().FightMode;
  return NodeState::Success;
}

}  // namespace ai
