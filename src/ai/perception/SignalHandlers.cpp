/*
 * Answers two requests between bots: to share enemies, and to join a squad. Each handler checks
 * both bots first and returns false when it refuses. Only after that does it copy enemies to the
 * owner or change the squad's members.
 */
#include "ai/perception/SignalHandlers.h"

#include "ai/agents/AIAgent.h"
#include "engine/math/Vector.h"

namespace ai {

bool RequestEnemyTargetSignalHandler::Handle(AIAgent& owner, AIAgent& receiver) const {
  // Also refuses a bot's signal to itself, since one bot cannot both have and lack a target.
  // Otherwise Clear would empty the list that is about to be copied.
  if (!receiver.EnemyInfo || owner.EnemyInfo) return false;
  owner.EnemiesList.Clear();
  for (const auto& [character, enemy] : receiver.EnemiesList) {
    if (character == owner.CharacterEntity) continue;  // bots may fight each other
    // The owner gets its own copy, so later changes by one bot do not reach the other. The target
    // is the same object as the list entry.
    const auto known = std::make_shared<AIEnemyInfo>(enemy->Clone());
    owner.EnemiesList.Set(character, known);
    if (character == receiver.EnemyInfo->CharacterEntity) owner.SetEnemyTarget(known);
  }
  return true;
}

bool RequestForSquadMemberHandler::IsAbleForSquadMembership(const AIAgent& agent) {
  const AIControllerComponent& controller = agent.Controller;
  return !agent.IsFriendlyFireAllowed() && !agent.IsSquadMember() && agent.Settings.SquadSettings.AllowMembership &&
         agent.Blackboard.LastRequestForSquadTick != agent.DataSource.Tick() &&  // not while it asks others
         controller.CurrentIdleState != AiIdleState::HeadHit && controller.CurrentIdleState != AiIdleState::MindStuck &&
         (controller.State == AIState::None || controller.State == AIState::HideoutsCheck);
}

bool RequestForSquadMemberHandler::Handle(AIAgent& owner, AIAgent& receiver) const {
  // The owner receives its own signal, too.
  if (&owner == &receiver || !IsAbleForSquadMembership(receiver) || owner.Controller.IsDead) return false;
  const uint32_t tick = owner.DataSource.Tick();
  const std::shared_ptr<AISquad> squad = owner.Squad ? owner.Squad : AISquad::Create(owner);
  if (squad->SquadSize() >= squad->Settings().MembersLimit) {
    float farthestDistance = 0;
    AIAgent* farthest = squad->GetFarthestMember(farthestDistance);
    // The receiver must be strictly nearer: with the farthest member at 30, a bot at 25 replaces
    // it and a bot at 30 is refused.
    if (!farthest || farthestDistance <= engine::Distance(owner.Controller.Position, receiver.Controller.Position))
      return false;
    // One member leaves before the other joins, so the exchange does not enlarge the squad.
    squad->LeaveSquad(*farthest);
    farthest->AnxietyInfoObsolete.SetMinPowerLevel(tick);
  }
  squad->AddMember(receiver);
  receiver.AnxietyInfoObsolete.SetMaxPowerLevel(tick);
  return true;
}

}  // namespace ai
