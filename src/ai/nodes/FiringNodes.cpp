#include "ai/nodes/FiringNodes.h"

#include "ai/spawn/AIItemsUtils.h"
#include "battle/damage/DamageEvent.h"
#include "battle/session/BattleSession.h"
#include "core/random/RandomUtils.h"
#include "engine/base/Numeric.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/equipment/Equipment.h"

namespace ai {

using core::NodeState;

static float Draw(const core::MinMaxRange& range) {
  return range.Lerp01(static_cast<float>(core::RandomUtils::NextDouble()));
}

// --- OpenFireNode

void OpenFireNode::Describe(engine::TypeBuilder<OpenFireNode>& t) {
  DescribeNode(t);
}

NodeState OpenFireNode::OnUpdate() {
  const AiWeaponHandlingSettings* settings = Agent().WeaponInfo.ActiveSettings();
  const AICharacterInfo& self = Agent().CharacterInfo;
  if (!settings || self.WeaponAmmoInClip == 0 || self.IsFireBlocked || self.IsWeaponChanging) return NodeState::Failure;
  switch (settings->FiringSettings.FireMode) {
    case items::WeaponFireMode::Single:
      return FireSingle(settings->FiringSettings);
    case items::WeaponFireMode::Burst:
      return FireBurst(settings->FiringSettings);
    case items::WeaponFireMode::Auto:
      Agent().Inputs.DoAttack = true;
      return NodeState::Success;
    default:
      return NodeState::Failure;
  }
}

NodeState OpenFireNode::FireSingle(const AiFiringSettingsData& settings) {
  const AIWeaponInfo& weapon = Agent().WeaponInfo;
  if (!weapon.Firearm()) return NodeState::Failure;
  const items::FirearmComponentData& firearm = weapon.Firearm()->Firearm();
  if (Agent().DataSource.DurationSinceTick(weapon.LastFireTick()) <
      firearm.ShotDuration + firearm.ChargeDuration + _shotDelay)
    return NodeState::Failure;
  Agent().Inputs.DoAttack = true;
  _shotDelay = Draw(settings.AttackDelayRange);
  _burstDelay = 0;
  _burstLength = _burstCounter = 0;
  return NodeState::Success;
}

// Holds the trigger until the weapon has fired that often.
NodeState OpenFireNode::FireBurst(const AiFiringSettingsData& settings) {
  if (_burstDelay != 0) {
    if (Agent().DataSource.DurationSinceTick(_lastShotTick) > _burstDelay) {
      _burstDelay = 0;
      _burstCounter = 0;
    }
    return NodeState::Failure;
  }
  if (Agent().WeaponState.LastFireTick > _lastShotTick) {
    _lastShotTick = Agent().WeaponState.LastFireTick;
    ++_burstCounter;
  }
  if (_burstLength == 0) {
    _burstLength = engine::TruncToInt32(Draw(settings.BurstLengthRange));
    _burstCounter = 0;
  }
  if (_burstCounter < _burstLength) {
    Agent().Inputs.DoAttack = true;
    return NodeState::Success;
  }
  _burstDelay = Draw(settings.AttackDelayRange);
  _burstLength = engine::TruncToInt32(Draw(settings.BurstLengthRange));
  return NodeState::Failure;
}

// --- ReloadFirearmNode

void ReloadFirearmNodeData::Describe(engine::TypeBuilder<ReloadFirearmNodeData>& t) {
  t.Field("AmmoInMagazinePercentage", &ReloadFirearmNodeData::AmmoInMagazinePercentage);
}

void ReloadFirearmNode::Describe(engine::TypeBuilder<ReloadFirearmNode>& t) {
  DescribeNode(t);
  t.Implements<engine::IInjectable>();
}

void ReloadFirearmNode::InjectFrom(engine::Scope& scope) {
  _battleSession = scope.TryGet<battle::BattleSession>();
}

NodeState ReloadFirearmNode::OnUpdate() {
  AIAgent& agent = Agent();
  const AIWeaponState& weapon = agent.WeaponState;
  if (!_battleSession) return NodeState::Error;
  if (agent.Controller.IsDisarmed || weapon.IsMeleeWeaponActive ||
      !AIItemsUtils::HasAmmoForReload(agent, agent.Controller.ActiveEquipmentId))
    return NodeState::Failure;
  const float fill = weapon.MagazineCapacity < 1
                         ? 1
                         : static_cast<float>(weapon.AmmoInClip) / static_cast<float>(weapon.MagazineCapacity);
  if (fill > Data().AmmoInMagazinePercentage) return NodeState::Failure;
  if (weapon.IsReloading) return NodeState::Running;
  if (weapon.AmmoInClip == weapon.MagazineCapacity) return NodeState::Success;
  // Who wears nothing to carry magazines in gets the cartridges all the same.
  if (!agent.Settings.AllowAmmoEnding && !agent.Equipment.GetItemFromSlot(items::EquipmentSlotType::AssaultVest))
    return TryFillMagazine() ? NodeState::Success : NodeState::Failure;

  const uint32_t now = agent.DataSource.Tick();
  agent.Inputs.DoReload = now - _doReloadLastTick > 1;
  if (agent.Inputs.DoReload) {
    agent.RestoreAndRefillEquippedItems(_battleSession->ItemsManager());
    _doReloadLastTick = now;
  }
  return NodeState::Running;
}

bool ReloadFirearmNode::TryFillMagazine() const {
  const items::Item* weapon = Agent().Equipment.FindItem(Agent().Controller.ActiveEquipmentId);
  const auto* firearm = weapon ? weapon->GetComponent<items::FirearmComponent>() : nullptr;
  items::Item* item = firearm ? firearm->GetItemInSlot(items::WeaponSlotType::Magazine) : nullptr;
  auto* magazine = item ? item->GetComponent<items::MagazineComponent>() : nullptr;
  if (!magazine) return false;
  magazine->SetCartridgesCountLeft(magazine->Capacity());
  return true;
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
