/*
 * Makes a bot shoot, strike, reload and knock back its enemy. Shots, strikes and ordinary reloads
 * are only flags set in agent.Inputs, so these nodes judge the effect by the weapon state of later
 * updates. Filling a magazine, knocking back and setting the fight mode act directly. The rhythm,
 * the strike delay and the tick of the last reload request stay in the nodes between updates,
 * which spaces out the attacks and requests.
 */
#include "ai/nodes/FiringNodes.h"

#include "ai/actions/FightActions.h"
#include "ai/spawn/AIItemsUtils.h"
#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/session/BattleSession.h"
#include "core/random/RandomUtils.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"

namespace ai {

using core::NodeState;

// --- OpenFireNode

void OpenFireNode::Describe(engine::TypeBuilder<OpenFireNode>& t) {
  DescribeNode(t);
}

NodeState OpenFireNode::OnUpdate() {
  const AICharacterInfo& self = Agent().CharacterInfo;
  // These conditions come before the rhythm, so _rhythm isn't asked about a shot that couldn't be
  // fired anyway.
  if (!Agent().WeaponInfo.ActiveSettings() || self.WeaponAmmoInClip == 0 || self.IsFireBlocked || self.IsWeaponChanging)
    return NodeState::Failure;
  if (!_rhythm.IsDue(Agent(), [] { return static_cast<float>(core::RandomUtils::NextDouble()); }))
    return NodeState::Failure;
  Agent().Inputs.DoAttack = true;
  return NodeState::Success;
}

// --- ReloadFirearmNode

void ReloadFirearmNodeData::Describe(engine::TypeBuilder<ReloadFirearmNodeData>& t) {
  t.Field("AmmoInMagazinePercentage", &ReloadFirearmNodeData::AmmoInMagazinePercentage);
}

void ReloadFirearmNode::Describe(engine::TypeBuilder<ReloadFirearmNode>& t) {
  DescribeNode(t);
}

bool ReloadFirearmNode::OnInitialize() {
  // OnUpdate uses the session without a null check, so the node must not start without one.
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_battleSession);
}

NodeState ReloadFirearmNode::OnUpdate() {
  AIAgent& agent = Agent();
  const AIWeaponState& weapon = agent.WeaponState;
  // Without an item in the vest slot, a bot with endless ammunition gets its rounds written
  // straight into the magazine. It therefore needs no spare ammunition in the check below.
  const bool fillsMagazine =
      !agent.Settings.AllowAmmoEnding && !agent.Equipment.GetItemFromSlot(items::EquipmentSlotType::AssaultVest);
  if (agent.Controller.IsDisarmed || weapon.IsMeleeWeaponActive ||
      (!fillsMagazine && !AIItemsUtils::HasAmmoForReload(agent, agent.Controller.ActiveEquipmentId)))
    return NodeState::Failure;
  // A weapon without capacity counts as full, which also avoids a division by zero. 10 of 30
  // rounds give 0.33 and pass a limit of 0.5; 20 of 30 give 0.67 and fail.
  const float fill = weapon.MagazineCapacity < 1
                         ? 1
                         : static_cast<float>(weapon.AmmoInClip) / static_cast<float>(weapon.MagazineCapacity);
  // This is checked before the results below, also during a reload. A full magazine thus gives
  // Success only with a limit of at least 1; with a lower limit the node ends with Failure.
  if (fill > Data().AmmoInMagazinePercentage) return NodeState::Failure;
  if (weapon.IsReloading) return NodeState::Running;
  if (weapon.AmmoInClip == weapon.MagazineCapacity) return NodeState::Success;
  if (fillsMagazine) return SuccessIf(FillMagazine());
  if (agent.CharacterInfo.IsFireBlocked) return NodeState::Failure;  // impossible with the barrel at a wall

  const uint32_t now = agent.DataSource.Tick();
  // After a request at tick 100, tick 101 sets no flag and tick 102 may set it again. The unsigned
  // difference stays right when the tick counter wraps around.
  if (now - _doReloadLastTick > 1) {  // the button has to be let go in between
    // Has to happen before WouldLoadMore, which searches the equipment and would otherwise miss
    // the ammunition that is restored here.
    agent.RestoreAndRefillEquippedItems(_battleSession->ItemsManager());
    if (!WouldLoadMore()) return NodeState::Failure;
    agent.Inputs.DoReload = true;
    _doReloadLastTick = now;
  }
  return NodeState::Running;
}

bool ReloadFirearmNode::WouldLoadMore() const {
  const items::Equipment& equipment = Agent().Equipment;
  const items::Item* weapon = equipment.FindItem(Agent().Controller.ActiveEquipmentId);
  const auto* firearm = weapon ? weapon->GetComponent<items::FirearmComponent>() : nullptr;
  if (!firearm) return false;
  // Only magazines can be compared by their content; for the other ways of reloading, the earlier
  // checks have to be enough.
  if (firearm->ReloadType() != items::ReloadType::WithMagazine) return true;
  const items::Item* spare = battle::CharacterUtils::FindFullestNonEmptyMagazineFor(equipment, weapon, nullptr, true);
  // The spare magazine must hold strictly more. With 12 rounds in the weapon and 12 in the spare,
  // changing gains nothing, and only loose cartridges can still help.
  if (spare && spare->GetComponent<items::MagazineComponent>()->CartridgesLeft() > Agent().WeaponState.AmmoInClip)
    return true;
  const items::Item* loaded = firearm->GetItemInSlot(items::WeaponSlotType::Magazine);
  const items::Item* cartridge = battle::CharacterUtils::FindCompatibleCartridgeFor(equipment, *firearm, nullptr);
  return loaded && cartridge && loaded->GetComponent<items::MagazineComponent>()->CanLoad(cartridge);
}

// Follows the chain from the held weapon to its magazine and returns false if a link is missing,
// for instance when the weapon isn't a firearm or has no magazine inserted.
bool ReloadFirearmNode::FillMagazine() {
  const items::Item* weapon = Agent().Equipment.FindItem(Agent().Controller.ActiveEquipmentId);
  const auto* firearm = weapon ? weapon->GetComponent<items::FirearmComponent>() : nullptr;
  items::Item* item = firearm ? firearm->GetItemInSlot(items::WeaponSlotType::Magazine) : nullptr;
  auto* magazine = item ? item->GetComponent<items::MagazineComponent>() : nullptr;
  if (magazine) magazine->SetCartridgesCountLeft(magazine->Capacity());
  return magazine;
}

// --- MakeStrikeNode

void MakeStrikeNode::Describe(engine::TypeBuilder<MakeStrikeNode>& t) {
  DescribeNode(t);
}

NodeState MakeStrikeNode::OnUpdate() {
  AIAgent& agent = Agent();
  const AIWeaponInfo& weapon = agent.WeaponInfo;
  if (!agent.WeaponState.IsMeleeWeaponActive || !weapon.Melee() || !weapon.ActiveSettings()) return NodeState::Failure;
  // With an attack duration of 0.8 s and a delay of 0.4 s, the next strike is possible 1.2 s after
  // the last one.
  if (agent.DataSource.DurationSinceTick(weapon.LastFireTick()) <
      weapon.Melee()->GetData().AttackDuration + _attackDelay)
    return NodeState::Failure;
  agent.Inputs.DoAttack = true;
  // A new delay is drawn after every strike, so the pauses vary. The first strike has no extra
  // delay.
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
  // OnUpdate reads through this pointer unchecked, so a missing property has to stop the node
  // here. The value itself is read at each knock, so scripts can change it in between.
  return AbstractNodeWithAgent::OnInitialize() && Find(_knockBackDirection, Data().KnockBackDirectionPropertyId);
}

NodeState KnockBackEnemyNode::OnUpdate() {
  if (!Agent().EnemyInfo) return NodeState::Failure;
  KnockBackEnemy(Agent(), core::ToVector3(_knockBackDirection->Value), 0);
  return NodeState::Success;
}

// --- SetFightModeNode

void SetFightModeNodeData::Describe(engine::TypeBuilder<SetFightModeNodeData>& t) {
  t.Field("FightMode", &SetFightModeNodeData::FightMode);
}

void SetFightModeNode::Describe(engine::TypeBuilder<SetFightModeNode>& t) {
  DescribeNode(t);
}

// The mode is stored in the agent and stays after the node has ended; this node doesn't restore
// the former one.
NodeState SetFightModeNode::OnUpdate() {
  Agent().FightMode = Data().FightMode;
  return NodeState::Success;
}

}  // namespace ai
