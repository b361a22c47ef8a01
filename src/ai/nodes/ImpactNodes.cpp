/*
 * Turns the hits a bot has taken into knowledge about who attacked it. GatherImpactInfoNode moves
 * the hits that count from the world's AIDamageHitList to the agent's ImpactList and updates the
 * damage variables. The other two nodes only read ImpactList, so they have to run after it.
 * InstantEnemyDetectionDisabled decides which of them reacts: without it attackers become enemies
 * at once, with it a bot that has no target gets suspect areas instead.
 */
#include "ai/nodes/ImpactNodes.h"

#include <limits>

#include "ai/actions/FightActions.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

// --- GatherImpactInfoNode

void GatherImpactInfoNodeData::Describe(engine::TypeBuilder<GatherImpactInfoNodeData>& t) {
  // The names are separate string literals, so renaming a member in C++ does not rename its field.
  t.Field("HitDamageTakenAmountPropertyId", &GatherImpactInfoNodeData::HitDamageTakenAmountPropertyId);
  t.Field("LastImpactHitDamagePropertyId", &GatherImpactInfoNodeData::LastImpactHitDamagePropertyId);
  t.Field("LastImpactArmorDamagePropertyId", &GatherImpactInfoNodeData::LastImpactArmorDamagePropertyId);
  t.Field("DurationSinceLastImpactPropertyId", &GatherImpactInfoNodeData::DurationSinceLastImpactPropertyId);
}

void GatherImpactInfoNode::Describe(engine::TypeBuilder<GatherImpactInfoNode>& t) {
  DescribeNode(t);
}

// OnUpdate uses the four pointers without a null check, so each Find has to stay in this chain.
// The chain stops at the first variable that is missing.
bool GatherImpactInfoNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_hitDamageTakenAmount, Data().HitDamageTakenAmountPropertyId) &&
         Find(_lastImpactHitDamage, Data().LastImpactHitDamagePropertyId) &&
         Find(_lastImpactArmorDamage, Data().LastImpactArmorDamagePropertyId) &&
         Find(_durationSinceLastImpact, Data().DurationSinceLastImpactPropertyId);
}

// An assaulter without AICharacterInfo arrives here as null and does not count. Hits by other bots
// count only while friendly fire is allowed.
bool GatherImpactInfoNode::IsCounted(const AICharacterInfo* assaulter) const {
  return assaulter && Agent().Settings.AllowCounterAttack && (assaulter->IsHuman || Agent().IsFriendlyFireAllowed());
}

NodeState GatherImpactInfoNode::OnUpdate() {
  AIAgent& agent = Agent();
  const uint32_t now = agent.DataSource.Tick();
  // The reset comes before the early returns, so a turn without hits reports 0 and not the damage
  // of an earlier turn.
  _lastImpactHitDamage->Value = _lastImpactArmorDamage->Value = 0;
  // Tick 0 stands for "no hit yet" and gives the largest float, so a test such as "hit less than 5
  // seconds ago" is false for a bot that was never hit.
  _durationSinceLastImpact->Value =
      _lastImpactTick ? agent.DataSource.DurationSinceTick(_lastImpactTick) : std::numeric_limits<float>::max();
  if (agent.CurrentStateSettings().ImpactDisabled) return NodeState::Failure;
  engine::World& world = agent.DataSource.World();
  auto* hits = world.Get<AIDamageHitList>(agent.Entity);
  if (!hits || hits->IsEmpty()) return NodeState::Failure;

  float hitDamage = 0, armorDamage = 0;
  for (const AIDamageHit& hit : *hits) {
    const auto* assaulter = world.Get<AICharacterInfo>(hit.Assaulter);
    if (!IsCounted(assaulter)) continue;
    agent.ImpactList.push_back({.Assaulter = hit.Assaulter,
                                .AssaulterPosition = assaulter->Position,
                                .AssaulterEyePosition = assaulter->EyePosition,
                                .Distance = engine::Distance(assaulter->Position, agent.CharacterInfo.Position),
                                .HitDamageApplied = hit.HitDamageApplied,
                                .ArmorDamageApplied = hit.ArmorDamageApplied,
                                .StatusApplied = hit.StatusApplied});
    // Set for every counted hit, even one that did no damage.
    _lastImpactTick = now;
    hitDamage += hit.HitDamageApplied;
    armorDamage += hit.ArmorDamageApplied;
  }
  // Without this the next run would add the same hits to the total again. It also drops the hits
  // that were not counted.
  hits->Clear();
  // With hits of 30 and 20 and an earlier total of 100, the total becomes 150 and the damage of
  // this turn 50.
  if (hitDamage > 0) {
    _hitDamageTakenAmount->Value += hitDamage;
    _lastImpactHitDamage->Value = hitDamage;
  }
  if (armorDamage > 0) _lastImpactArmorDamage->Value = armorDamage;
  if (hitDamage > 0 || armorDamage > 0) _durationSinceLastImpact->Value = 0;
  return agent.ImpactList.empty() ? NodeState::Failure : NodeState::Success;
}

// --- GatherEnemyInfoFromImpactNode

void GatherEnemyInfoFromImpactNode::Describe(engine::TypeBuilder<GatherEnemyInfoFromImpactNode>& t) {
  DescribeNode(t);
}

NodeState GatherEnemyInfoFromImpactNode::OnUpdate() {
  AIAgent& agent = Agent();
  // The setting only holds outside a fight: in the Fight state the bot identifies its attackers
  // anyway.
  if (agent.CurrentStateSettings().ImpactSettings.InstantEnemyDetectionDisabled &&
      agent.CurrentAlertStateId != AiAlertStateId::Fight)
    return NodeState::Failure;
  const uint32_t now = agent.DataSource.Tick();
  for (const ImpactInfo& impact : agent.ImpactList) {
    // This also handles several hits by one attacker, because the first hit has already put it
    // into EnemiesList.
    if (agent.EnemiesList.Has(impact.Assaulter)) continue;
    const auto enemy = std::make_shared<AIEnemyInfo>(impact.Assaulter);
    enemy->LastVisiblePosition = impact.AssaulterPosition;
    enemy->LastVisibleTick = now;
    enemy->Distance = impact.Distance;
    agent.EnemiesList[impact.Assaulter] = enemy;
    // The list and the target share one AIEnemyInfo object. With several new attackers, the first
    // one in ImpactList becomes the target.
    if (!agent.EnemyInfo) agent.SetEnemyTarget(enemy);
  }
  // From here on it does not matter whether the attackers were new: a hit by a known enemy also
  // raises the anxiety and calls the squad.
  if (agent.ImpactList.empty()) return NodeState::Success;
  agent.AnxietyInfoObsolete.SetMaxPowerLevel(now);
  RequestForSquadMemberAction::RequestForSquadMember(agent);
  return NodeState::Success;
}

// --- GatherSuspectAreaFromImpactNode

void GatherSuspectAreaFromImpactNode::Describe(engine::TypeBuilder<GatherSuspectAreaFromImpactNode>& t) {
  DescribeNode(t);
}

NodeState GatherSuspectAreaFromImpactNode::OnUpdate() {
  AIAgent& agent = Agent();
  const AiImpactSettingsData& settings = agent.CurrentStateSettings().ImpactSettings;
  // A bot that already has a target does not investigate where shots came from.
  if (!settings.InstantEnemyDetectionDisabled || agent.EnemyInfo) return NodeState::Failure;
  for (const ImpactInfo& impact : agent.ImpactList) {
    if (agent.EnemiesList.Has(impact.Assaulter)) continue;
    // The first entry whose damage and distance ranges both fit wins, so the order of the entries
    // is their priority. If the first covers damage 50 to 100 and the second 0 to 100, a hit of 60
    // within both distance ranges takes the first. A hit that fits no entry leaves no area.
    const auto source = std::ranges::find_if(settings.ImpactSourceInvestigationPriority, [&](const auto& entry) {
      return entry.ImpactSourceSettings.DamageRange.InRange(impact.HitDamageApplied) &&
             entry.ImpactSourceSettings.DistanceRange.InRange(impact.Distance);
    });
    if (source == settings.ImpactSourceInvestigationPriority.end()) continue;
    const core::LifeTime lifeTime{agent.DataSource.Tick(), source->ImpactSourceSettings.SourceLifetime};
    const auto area = std::make_shared<ImpactSuspectArea>(SuspectAreaSettings::From(*source, impact.Distance), lifeTime,
                                                          impact.AssaulterPosition);
    area->Distance = impact.Distance;
    agent.SuspectAreasList.push_back(area);
  }
  return NodeState::Success;
}

}  // namespace ai
