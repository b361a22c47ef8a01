/*
 * Strikes a near target and calls for squad members. KnockBackEnemyAction times itself across
 * turns: CanStart measures how long the target has been near, Start opens the strike, the first
 * Update queues the damage, and later ones only hold the bot's gaze on the target until the strike
 * is over. The damage is not applied here but goes out as DamageEvent entities through the command
 * buffer.
 */
#include "ai/actions/FightActions.h"

#include "ai/perception/SignalHandlers.h"
#include "battle/rules/state/DamageEvent.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

// The agent must have a target, because EnemyInfo is read without a check. Each body part gets an
// event of its own with a newly drawn seed, and an empty list of parts does no damage.
void KnockBackEnemy(AIAgent& agent, engine::Vec3 direction, float impactPower) {
  const AISettingsData::KnockBackSettingsData& settings = agent.Settings.KnockBackSettings;
  engine::Xorshift32 random = agent.GetRandom();
  engine::CommandBuffer& commands = agent.DataSource.Commands();
  for (const int32_t bodyPartId : settings.TargetBodyPartIds)
    commands.Add(commands.Create(), battle::DamageEvent{.Target = agent.EnemyInfo->CharacterEntity,
                                                        .Assaulter = agent.CharacterEntity,
                                                        .RandomSeed = random.NextUInt(),
                                                        .Tick = agent.DataSource.Tick(),
                                                        .BodyPartId = bodyPartId,
                                                        .Distance = agent.EnemyInfo->Distance,
                                                        .Direction = direction,
                                                        .DamageData = settings.DamageData,
                                                        .DamageEffectData = settings.DamageEffectData,
                                                        .ImpactPowerLeftPercentage = impactPower});
}

// --- KnockBackEnemyAction

void KnockBackEnemyAction::Describe(engine::TypeBuilder<KnockBackEnemyAction>& t) {
  DescribeNode(t);
}

// Has to be asked repeatedly, as the charge begins with the first call that finds a target near.
// With a charge of 1 second and a cooldown of 5, a target near for 2 seconds is struck only if the
// last strike ended at least 5 seconds ago.
bool KnockBackEnemyAction::CanStart(AIAgent& agent) {
  const AISettingsData::KnockBackSettingsData& settings = agent.Settings.KnockBackSettings;
  const AIEnemyInfo* target = agent.EnemyInfo.get();
  const AIDataSource& source = agent.DataSource;
  if (!agent.Settings.AllowKnockBackEnemy || !target || target->Distance > settings.AttackDistance ||
      target->CharacterInfo.IsKnockingBack) {
    // The next charge then starts from the beginning.
    _isCharging = false;
    return false;
  }
  if (!_isCharging) _chargeStartTick = source.Tick();
  _isCharging = true;
  return source.DurationSinceTick(_chargeStartTick) >= settings.AttackChargeDuration &&
         source.DurationSinceTick(_lastActionTick) >= settings.AttackCooldownDuration;
}

void KnockBackEnemyAction::Start(AIAgent& agent) {
  agent.MovementInfo.Finish();
  agent.Aiming.IsAimDownSightFromNode = false;
  _isKnockBacked = false;
  // Update measures the strike from this tick; Finish then sets it again, so that the cooldown
  // counts from the end.
  _lastActionTick = agent.DataSource.Tick();
}

bool KnockBackEnemyAction::Update(AIAgent& agent) {
  if (!agent.EnemyInfo) return false;
  const engine::Vec3 eyes = agent.EnemyInfo->EyePosition();
  agent.Aiming.LookPoint = eyes;
  if (!_isKnockBacked) KnockBackEnemy(agent, engine::Normalize(eyes - agent.CharacterInfo.EyePosition), 1);
  _isKnockBacked = true;
  return agent.DataSource.DurationSinceTick(_lastActionTick) < agent.Settings.KnockBackSettings.AttackDuration;
}

// --- RequestForSquadMemberAction

void RequestForSquadMemberAction::Describe(engine::TypeBuilder<RequestForSquadMemberAction>& t) {
  DescribeNode(t);
}

bool RequestForSquadMemberAction::Update(AIAgent& agent) {
  return RequestForSquadMember(agent);
}

bool RequestForSquadMemberAction::RequestForSquadMember(AIAgent& agent) {
  const AISettingsData::SquadSettingsData& squad = agent.Settings.SquadSettings;
  if (!squad.AllowLeadership || agent.IsFriendlyFireAllowed()) return false;
  agent.SendSignal(std::make_shared<RequestForSquadMemberHandler>(), squad.RequestDistance);
  // Set only when a call goes out, so a refusal leaves the old tick.
  agent.Blackboard.LastRequestForSquadTick = agent.DataSource.Tick();
  return true;
}

}  // namespace ai
