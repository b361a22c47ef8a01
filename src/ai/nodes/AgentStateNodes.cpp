/*
 * Keeps a bot's alert state, enemy ratings and tracked danger object up to date, caches its
 * equipment, and takes a calm bot out of its squad. The nodes don't call each other: results go
 * into the agent, its blackboard or script variables, where later nodes can read them. Nodes that
 * keep watching return Running, and so don't end by themselves; those with nothing more to do
 * return Success. Script variables are found in OnInitialize, so the updates use them without
 * further checks.
 */
#include "ai/nodes/AgentStateNodes.h"

#include "ai/agents/AIAgentsManager.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

// --- UpdateAlertStateNode

void UpdateAlertStateNodeData::Describe(engine::TypeBuilder<UpdateAlertStateNodeData>& t) {
  t.Field("CurrentAlertLevelPropertyId", &UpdateAlertStateNodeData::CurrentAlertLevelPropertyId);
  t.Field("PreviousAlertLevelPropertyId", &UpdateAlertStateNodeData::PreviousAlertLevelPropertyId);
  t.Field("AnxietyPowerPropertyId", &UpdateAlertStateNodeData::AnxietyPowerPropertyId);
}

void UpdateAlertStateNode::Describe(engine::TypeBuilder<UpdateAlertStateNode>& t) {
  DescribeNode(t);
}

bool UpdateAlertStateNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_currentAlertLevel, Data().CurrentAlertLevelPropertyId) &&
         Find(_previousAlertLevel, Data().PreviousAlertLevelPropertyId) &&
         Find(_anxietyPower, Data().AnxietyPowerPropertyId);
}

NodeState UpdateAlertStateNode::OnUpdate() {
  AIAgent& agent = Agent();
  // Bots with the newer calculation end the node here, before any script variable is written.
  if (agent.Settings.DontUseOldAnxietyLevelMode) return NodeState::Success;
  AIAnxietyInfoObsolete& anxiety = agent.AnxietyInfoObsolete;
  // Both values are taken before the handlers run, since SetAlertState overwrites them.
  const AiAlertStateId oldState = agent.CurrentAlertStateId;
  const int32_t oldLevel = _currentAlertLevel->Value;
  if (anxiety.IsPowerLevelIncreased()) {
    OnPowerLevelIncreased();
  } else if (anxiety.IsPowerLevelDecreased()) {
    OnPowerLevelDecreased();
  }
  // Written only on a change, so that the variable keeps the last different level instead of
  // catching up with the current one in the next turn.
  if (_currentAlertLevel->Value != oldLevel) _previousAlertLevel->Value = oldLevel;
  // Only the step into Fight sets the tick; further turns in Fight keep it.
  if (oldState != AiAlertStateId::Fight && agent.CurrentAlertStateId == AiAlertStateId::Fight)
    anxiety.LastEnterFightTick = agent.DataSource.Tick();
  _anxietyPower->Value = anxiety.MaxPowerLevel() > 0 ? anxiety.PowerLevel() / anxiety.MaxPowerLevel() : 0;
  return NodeState::Running;
}

// Entering compares with the level of the state ahead, leaving with that of the state being left.
// If a state is entered at 80 and left below 60, a bot at 70 stays where it is, in either state,
// so small changes don't make it flip back and forth.
void UpdateAlertStateNode::OnPowerLevelIncreased() {
  const AIAgent& agent = Agent();
  const AiAlertStateId next = AiStateSettings::GetNextStateId(agent.CurrentAlertStateId);
  if (next != agent.CurrentAlertStateId &&
      agent.AnxietyInfoObsolete.PowerLevel() >= agent.StateSettings.GetEnterAlertLevel(next))
    SetAlertState(next);
}

void UpdateAlertStateNode::OnPowerLevelDecreased() {
  const AIAgent& agent = Agent();
  const AiAlertStateId previous = AiStateSettings::GetPreviousStateId(agent.CurrentAlertStateId);
  if (previous != agent.CurrentAlertStateId &&
      agent.AnxietyInfoObsolete.PowerLevel() < agent.StateSettings.GetLeaveAlertLevel(agent.CurrentAlertStateId))
    SetAlertState(previous);
}

// Changes the agent's state and the script variable together, so that scripts see the same state,
// as the number of its enum value.
void UpdateAlertStateNode::SetAlertState(AiAlertStateId stateId) {
  Agent().CurrentAlertStateId = stateId;
  _currentAlertLevel->Value = static_cast<int32_t>(stateId);
}

// --- UpdateDamageRatingNode

void UpdateDamageRatingNode::Describe(engine::TypeBuilder<UpdateDamageRatingNode>& t) {
  DescribeNode(t);
}

void UpdateDamageRatingNode::OnStart() {
  // The setting is copied when the node starts; OnUpdate only looks at the copy on the blackboard.
  Agent().Blackboard.DamageRatingEnabled = Agent().Settings.AllowChangeEnemyTarget;
}

NodeState UpdateDamageRatingNode::OnUpdate() {
  AIAgent& agent = Agent();
  if (!agent.Blackboard.DamageRatingEnabled) return NodeState::Running;
  // Has to come before the timeout check: the impact list holds the hits of this turn, so those of
  // the turns between two ratings would otherwise be lost.
  UpdateDamageInfoFromImpact();
  const float timeout = agent.Settings.DamageRatingCounterSettings.UpdateDamageRatingTimeout;
  if (agent.DataSource.DurationSinceTick(agent.Blackboard.LastUpdateDamageRatingTick) < timeout)
    return NodeState::Running;
  for (const auto& [entity, enemy] : agent.EnemiesList) UpdateDamageRating(*enemy);
  agent.Blackboard.LastUpdateDamageRatingTick = agent.DataSource.Tick();
  return NodeState::Running;
}

void UpdateDamageRatingNode::UpdateDamageInfoFromImpact() {
  for (const ImpactInfo& impact : Agent().ImpactList) {
    const auto* known = Agent().EnemiesList.Find(impact.Assaulter);
    // Hits by unknown characters, or by enemies now behind an obstacle, are dropped and not
    // counted later.
    if (!known || (*known)->BehindObstacle) continue;
    AIEnemyInfo& enemy = **known;
    enemy.HitDamageApplied += impact.HitDamageApplied;
    enemy.ArmorDamageApplied += impact.ArmorDamageApplied;
    enemy.StatusApplied = enemy.StatusApplied | impact.StatusApplied;
  }
}

// Rates the enemy by its damage a second, and adds something for lasting effects of its hits.
void UpdateDamageRatingNode::UpdateDamageRating(AIEnemyInfo& enemy) const {
  using items::BodyPartStatus;
  const auto& settings = Agent().Settings.DamageRatingCounterSettings;
  // With multipliers 1 and 0.5, 40 hit damage and 20 armor damage make 50; a timeout of 5 turns
  // that into a rating of 10. A timeout of 0 leaves the 50 undivided.
  const float damage = enemy.HitDamageApplied * settings.HitDamageRatingMultiplier +
                       enemy.ArmorDamageApplied * settings.ArmorDamageRatingMultiplier;
  const float timeout = settings.UpdateDamageRatingTimeout;
  enemy.DamageRating = timeout > 0 ? damage / timeout : damage;
  // Effects add fixed amounts after the division, so their weight doesn't depend on the timeout,
  // nor on how many hits caused them.
  if (HasStatus(enemy.StatusApplied, BodyPartStatus::Jammed)) enemy.DamageRating += settings.JammedEffectRating;
  if (HasStatus(enemy.StatusApplied, BodyPartStatus::Leaking)) enemy.DamageRating += settings.LeakageEffectRating;
  // Starts a new period. The rating itself stays until the next one replaces it, so old damage
  // doesn't add up.
  enemy.HitDamageApplied = enemy.ArmorDamageApplied = 0;
  enemy.StatusApplied = BodyPartStatus::Normal;
}

// --- UpdateDangerObjectThreatNode

static constexpr float kMinThreatLevel = 15;

// A level of exactly 15 is enough, but an object that isn't noticed doesn't count at any level.
static bool IsThreat(const AIKnownObject& object) {
  return object.ThreatLevel >= kMinThreatLevel && object.IsNoticed();
}

void UpdateDangerObjectThreatNode::Describe(engine::TypeBuilder<UpdateDangerObjectThreatNode>& t) {
  DescribeNode(t);
}

NodeState UpdateDangerObjectThreatNode::OnUpdate() {
  // Looks for a new object only when none is tracked, so another threat can't replace the current
  // one. Tracking follows in the same turn, which gives a newly found object its position at once.
  if (!Agent().Blackboard.DangerObjectEntity) DetectDangerObject();
  TrackDangerObject();
  return NodeState::Running;
}

void UpdateDangerObjectThreatNode::DetectDangerObject() {
  const AIAgent& agent = Agent();
  if (agent.Settings.AllowGrenadeIntrepidity || !agent.KnownObjects) return;
  // Takes the first match in the order of the list, not the nearest or the most dangerous object.
  const auto threat = std::ranges::find_if(*agent.KnownObjects, IsThreat);
  if (threat != agent.KnownObjects->end()) Agent().Blackboard.DangerObjectEntity = threat->Entity;
}

void UpdateDangerObjectThreatNode::TrackDangerObject() {
  if (!Agent().KnownObjects) return;
  const AIKnownObjectsList& objects = *Agent().KnownObjects;
  // Only the presence in the list counts here, not IsThreat: an object whose threat level has
  // dropped is still tracked. One that has left the list is cleared, and the next turn can detect
  // another.
  const auto known = std::ranges::find(objects, Agent().Blackboard.DangerObjectEntity, &AIKnownObject::Entity);
  if (known == objects.end()) {
    ClearDangerObject();
  } else {
    Agent().Blackboard.DangerObjectPosition = known->Position;
  }
}

void UpdateDangerObjectThreatNode::ClearDangerObject() {
  Agent().Blackboard.DangerObjectEntity = {};
  Agent().Blackboard.DangerObjectPosition = {};
}

// --- AiAfterInitializationNode

void AiAfterInitializationNodeData::Describe(engine::TypeBuilder<AiAfterInitializationNodeData>& t) {
  t.Field("EquipmentSlotsCache", &AiAfterInitializationNodeData::EquipmentSlotsCache);
}

void AiAfterInitializationNode::Describe(engine::TypeBuilder<AiAfterInitializationNode>& t) {
  DescribeNode(t);
}

bool AiAfterInitializationNode::OnInitialize() {
  const AIAgentsManager* agentsManager = nullptr;
  if (!AbstractNodeWithAgent::OnInitialize() || !Resolve(agentsManager)) return false;
  // The manager's mode is read once, so this node doesn't notice later changes of it.
  _disableEquippedItemsCache = agentsManager->Options() == AIAgentsManager::Mode::DisableEquippedItemsCache;
  return true;
}

NodeState AiAfterInitializationNode::OnUpdate() {
  // A disabled cache counts as success, so that it doesn't look like a failure to the script.
  if (_disableEquippedItemsCache) return NodeState::Success;
  for (const items::EquipmentSlotType slot : Data().EquipmentSlotsCache) Agent().CacheEquippedItemFromSlot(slot);
  return NodeState::Success;
}

// --- LeaveSquadNode

void LeaveSquadNode::Describe(engine::TypeBuilder<LeaveSquadNode>& t) {
  DescribeNode(t);
}

// Keeps running while the bot is alarmed or has no squad, because either can change in a later
// turn.
NodeState LeaveSquadNode::OnUpdate() {
  // Keeps the squad alive meanwhile: only its members hold it.
  const std::shared_ptr<AISquad> squad = Agent().Squad;
  if (squad && Agent().CurrentAlertStateId == AiAlertStateId::Calm) squad->LeaveSquad(Agent());
  return NodeState::Running;
}

}  // namespace ai
