/*
 * Runs a bot's weapon change as a small state machine that Update advances. Start puts it in None,
 * where the derived action's TakeWeapon selects a weapon and moves it to ChangeWeapon; from there
 * it ends in Finished or returns to None for another try. The derived actions decide when to
 * change, which weapon to take and how long to wait.
 */
#include "ai/actions/WeaponActions.h"

#include "ai/actions/BehaviorStateUtils.h"
#include "ai/actions/Considerations.h"
#include "ai/spawn/AIItemsUtils.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

// --- AbstractWeaponAction

void AbstractWeaponAction::Describe(engine::TypeBuilder<AbstractWeaponAction>& t) {
  t.Base<AbstractAction>();
}

void AbstractWeaponAction::SetStateAction(StateAction action, uint32_t tickStarted) {
  _action = action;
  _actionTickStarted = tickStarted;
}

bool AbstractWeaponAction::Update(AIAgent& agent) {
  if (_action == StateAction::None && TakeWeapon(agent)) return true;
  if (_action == StateAction::ChangeWeapon && ChangeWeaponUpdate(agent)) return true;
  // Reached when no weapon was taken or the wait is over. Finished matches neither condition
  // above, so later calls return false until Start.
  _action = StateAction::Finished;
  return false;
}

bool AbstractWeaponAction::ChangeWeaponUpdate(AIAgent& agent) {
  constexpr float kSecondsToBegin = 0.25f;
  // Until 0.25 s have passed, the requested change may not show in the controller's flags yet, and
  // the old weapon would pass for the new one.
  if (agent.DataSource.DurationSinceTick(_actionTickStarted) < kSecondsToBegin) return true;
  // A bot that is disarmed with no change under way got no weapon: the state returns to None, and
  // the next Update calls TakeWeapon again.
  if (!agent.Controller.IsDisarmed || agent.Controller.IsWeaponChanging) return WaitForWeapon(agent);
  SetStateAction(StateAction::None, agent.DataSource.Tick());
  return true;
}

// --- TakePreferredWeaponAction

void TakePreferredWeaponAction::Describe(engine::TypeBuilder<TakePreferredWeaponAction>& t) {
  DescribeNode(t);
}

bool TakePreferredWeaponAction::CanStart(AIAgent& agent) {
  const AIControllerComponent& controller = agent.Controller;
  const AiIdleState idleState = controller.CurrentIdleState;
  if (controller.IsWeaponChanging || (idleState != AiIdleState::Default && idleState != AiIdleState::DoNothing))
    return false;
  return IsAnotherWeaponNeeded(agent) && !BehaviorStateUtils::FindPreferredWeapon(agent, 0).IsEmpty();
}

bool TakePreferredWeaponAction::IsAnotherWeaponNeeded(const AIAgent& agent) {
  const bool isMelee = agent.WeaponState.IsMeleeWeaponActive;
  // A melee weapon in Range mode has to go, and so does a firearm in Melee mode. Ammunition counts
  // only for firearms.
  return agent.Controller.IsDisarmed || isMelee != (agent.FightMode == AiFightMode::Melee) ||
         (!isMelee && !CanReloadWeapon(agent));
}

bool TakePreferredWeaponAction::CanReloadWeapon(const AIAgent& agent) {
  return !agent.WeaponState.IsOutOfAmmo() || agent.WeaponState.IsReloading ||
         AIItemsUtils::HasAmmoForFirearm(agent, agent.Controller.ActiveEquipmentId);
}

bool TakePreferredWeaponAction::TakeWeapon(AIAgent& agent) {
  if (!IsAnotherWeaponNeeded(agent) || !BehaviorStateUtils::TakePreferredWeapon(agent, 0)) return false;
  SetStateAction(StateAction::ChangeWeapon, agent.DataSource.Tick());
  return true;
}

// --- TakeRangeWeaponAction

void TakeRangeWeaponAction::Describe(engine::TypeBuilder<TakeRangeWeaponAction>& t) {
  DescribeNode(t);
}

bool TakeRangeWeaponAction::CanStart(AIAgent& agent) {
  return TakeRangeWeaponConsideration::Execute(agent);
}

bool TakeRangeWeaponAction::TakeWeapon(AIAgent& agent) {
  BehaviorStateUtils::EquipWeaponSlot(agent,
                                      AIItemsUtils::GetWeaponSlotType(agent, agent.WeaponInfo.PreferredWeaponItemId()));
  SetStateAction(StateAction::ChangeWeapon, agent.DataSource.Tick());
  return true;
}

bool TakeRangeWeaponAction::WaitForWeapon(AIAgent& agent) {
  // Holds the bot in Reload during the change; Finish sets the state back to None.
  agent.Controller.State = AIState::Reload;
  return agent.Controller.IsWeaponChanging;
}

}  // namespace ai
