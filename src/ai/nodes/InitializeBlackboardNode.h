#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

namespace ai {

// Names the variables that are written.
struct InitializeBlackboardNodeData {
  ENGINE_RECORD(InitializeBlackboardNodeData)
  core::UniqueId SpawnPositionPropertyId;
  core::UniqueId SpawnLookDirectionPropertyId;
  core::UniqueId RangeFightModeAllowedPropertyId;
  core::UniqueId MeleeFightModeAllowedPropertyId;
  core::UniqueId PatrolPointsRandomlyAllowedPropertyId;
  core::UniqueId IntroBehaviorScriptPropertyId;
  core::UniqueId CalmBehaviorScriptPropertyId;
  core::UniqueId AlertBehaviorScriptPropertyId;
  core::UniqueId FightBehaviorScriptPropertyId;
  core::UniqueId KnockBackEnabledPropertyId;
  core::UniqueId KnockBackChargeDurationPropertyId;
  core::UniqueId KnockBackCooldownDurationPropertyId;
  core::UniqueId KnockBackAttackDistancePropertyId;
  core::UniqueId KnockBackAttackDurationPropertyId;
  core::UniqueId AlertAnxietyMaxPowerLevelPropertyId;
  core::UniqueId GuardAreaEntityPropertyId;
};

// Tells a bot's script what kind of bot it is for. All variables have to be there.
class InitializeBlackboardNode final : public AgentNode<InitializeBlackboardNode, InitializeBlackboardNodeData> {
 public:
  ENGINE_TYPE(InitializeBlackboardNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::Vector3Property* _spawnPosition = nullptr;
  core::Vector3Property* _spawnLookDirection = nullptr;
  core::BooleanProperty* _rangeFightModeAllowed = nullptr;
  core::BooleanProperty* _meleeFightModeAllowed = nullptr;
  core::BooleanProperty* _patrolPointsRandomlyAllowed = nullptr;
  core::UniqueIdProperty* _introBehaviorScript = nullptr;
  core::UniqueIdProperty* _calmBehaviorScript = nullptr;
  core::UniqueIdProperty* _alertBehaviorScript = nullptr;
  core::UniqueIdProperty* _fightBehaviorScript = nullptr;
  core::BooleanProperty* _knockBackEnabled = nullptr;
  core::FloatProperty* _knockBackChargeDuration = nullptr;
  core::FloatProperty* _knockBackCooldownDuration = nullptr;
  core::FloatProperty* _knockBackAttackDistance = nullptr;
  core::FloatProperty* _knockBackAttackDuration = nullptr;
  core::FloatProperty* _alertAnxietyMaxPowerLevel = nullptr;
  core::EntityProperty* _guardArea = nullptr;
};

}  // namespace ai
