/*
 * Declares three bot nodes and the data records that configure two of them. A record holds only
 * ids of variables; the node turns them into typed property pointers when it initializes and uses
 * the pointers on each update. Data flows from the agent to the variables in the first node and
 * the other way in the second, while the third works without variables.
 */
#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

// Nodes that copy values between script variables and the bot.
namespace ai {

// The variables that the node sets.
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

// Copies the bot's state to variables. All variables have to exist.
class ReadCharacterInformationNode final
    : public AgentNode<ReadCharacterInformationNode, ReadCharacterInformationNodeData> {
 public:
  ENGINE_TYPE(ReadCharacterInformationNode)

 protected:
  // Returns false if any of the variables can't be found, which leaves some of the pointers below
  // unset.
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // These pointers are null until OnInitialize finds the properties. The node writes through them
  // but doesn't delete them. The property type has to suit the value, so the alert states are
  // integers here.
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

// The variables that the node reads. All of them have to exist.
struct WriteCharacterInformationNodeData {
  ENGINE_RECORD(WriteCharacterInformationNodeData)
  core::UniqueId TurnSpeedMultiplierPropertyId;
  core::UniqueId AimingIsActivePropertyId;
  core::UniqueId AimDownSightIsActivePropertyId;
  core::UniqueId DoCrouchPropertyId;
  core::UniqueId PatrollingPointIndexPropertyId;  // unused
};

// Copies script variables to the bot's aiming and input state, once per update. The bot keeps the
// last copied values until the node runs again.
class WriteCharacterInformationNode final
    : public AgentNode<WriteCharacterInformationNode, WriteCharacterInformationNodeData> {
 public:
  ENGINE_TYPE(WriteCharacterInformationNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // Pointers to const, because this node only reads the variables.
  const core::FloatProperty* _turnSpeedMultiplier = nullptr;
  const core::BooleanProperty* _aimingIsActive = nullptr;
  const core::BooleanProperty* _aimDownSightIsActive = nullptr;
  const core::BooleanProperty* _doCrouch = nullptr;
};

// Sets the bot's reaction time to grenades by its alert state.
class UpdateSettingsNode final : public AgentNode<UpdateSettingsNode> {
 public:
  ENGINE_TYPE(UpdateSettingsNode)

 protected:
  // Doesn't report an end of its own, so the settings are refreshed for as long as the node is
  // updated.
  core::NodeState OnUpdate() override;
};

}  // namespace ai
