/*
 * Links a bot's spawn pose, allowed fight modes, behavior scripts, knock-back values and guard
 * area to the script variables that receive them. The data record names the variables by id, while
 * the node keeps typed pointers to the variables themselves. Ids and pointers form pairs with the
 * same stem, such as GuardAreaEntityPropertyId and _guardArea, so a new variable needs a field in
 * both places.
 */
#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

namespace ai {

// The variables that the node sets.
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

// Copies data of the bot and its settings to script variables. All variables have to exist.
class InitializeBlackboardNode final : public AgentNode<InitializeBlackboardNode, InitializeBlackboardNodeData> {
 public:
  ENGINE_TYPE(InitializeBlackboardNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // These point to variables that the node doesn't own, and are null until they are set. The type
  // of each pointer has to fit the value: durations and distances are floats, behavior scripts are
  // ids, and the guard area is an entity.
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
