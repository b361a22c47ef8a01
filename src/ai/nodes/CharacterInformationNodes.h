#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

// Nodes that carry what a bot's script knows and wants between its variables and the bot.
namespace ai {

// Names the variables that are written.
struct ReadCharacterInformationNodeData {
  ENGINE_RECORD(ReadCharacterInformationNodeData)
  core::UniqueId CurrentAlertStatePropertyId;
  core::UniqueId PreviousAlertStatePropertyId;
  core::UniqueId AmmoInClipPropertyId;
  core::UniqueId CurrentPositionPropertyId;
  core::UniqueId CurrentDirectionPropertyId;
  core::UniqueId CurrentEyePositionPropertyId;
  core::UniqueId PreferredAttackDistancePropertyId;
  core::UniqueId RangeFightZeroingDistancePropertyId;
  core::UniqueId RangeFightMinDistancePropertyId;
  core::UniqueId RangeFightMaxDistancePropertyId;
  core::UniqueId AttackMaxDistancePropertyId;
  core::UniqueId CurrentAnxietyPowerLevelPropertyId;
};

// All variables have to be there.
class ReadCharacterInformationNode final
    : public AgentNode<ReadCharacterInformationNode, ReadCharacterInformationNodeData> {
 public:
  ENGINE_TYPE(ReadCharacterInformationNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::IntegerProperty* _currentAlertState = nullptr;
  core::IntegerProperty* _previousAlertState = nullptr;
  core::IntegerProperty* _ammoInClip = nullptr;
  core::Vector3Property* _currentPosition = nullptr;
  core::Vector3Property* _currentDirection = nullptr;
  core::Vector3Property* _currentEyePosition = nullptr;
  core::FloatProperty* _preferredAttackDistance = nullptr;
  core::FloatProperty* _rangeFightZeroingDistance = nullptr;
  core::FloatProperty* _rangeFightMinDistance = nullptr;
  core::FloatProperty* _rangeFightMaxDistance = nullptr;
  core::FloatProperty* _attackMaxDistance = nullptr;
  core::FloatProperty* _currentAnxietyPowerLevel = nullptr;
};

// Names the variables that are read. All of them have to be there.
struct WriteCharacterInformationNodeData {
  ENGINE_RECORD(WriteCharacterInformationNodeData)
  core::UniqueId TurnSpeedMultiplierPropertyId;
  core::UniqueId AimingIsActivePropertyId;
  core::UniqueId AimDownSightIsActivePropertyId;
  core::UniqueId DoCrouchPropertyId;
  core::UniqueId PatrollingPointIndexPropertyId;  // isn't used
};

class WriteCharacterInformationNode final
    : public AgentNode<WriteCharacterInformationNode, WriteCharacterInformationNodeData> {
 public:
  ENGINE_TYPE(WriteCharacterInformationNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::FloatProperty* _turnSpeedMultiplier = nullptr;
  const core::BooleanProperty* _aimingIsActive = nullptr;
  const core::BooleanProperty* _aimDownSightIsActive = nullptr;
  const core::BooleanProperty* _doCrouch = nullptr;
};

// Has the bot react to grenades as fast as its alert state allows.
class UpdateSettingsNode final : public AgentNode<UpdateSettingsNode> {
 public:
  ENGINE_TYPE(UpdateSettingsNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
