#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"
#include "items/model/EquipmentSlotType.h"

// Nodes that update a bot's state, for the decisions of later nodes.
namespace ai {

struct UpdateAlertStateNodeData {
  ENGINE_RECORD(UpdateAlertStateNodeData)
  core::UniqueId CurrentAlertLevelPropertyId;
  core::UniqueId PreviousAlertLevelPropertyId;
  core::UniqueId AnxietyPowerPropertyId;  // as a fraction of the maximum
};

// Moves bots with the older alert calculation between the alert states, one state in a turn. Other bots don't need it.
class UpdateAlertStateNode final : public AgentNode<UpdateAlertStateNode, UpdateAlertStateNodeData> {
 public:
  ENGINE_TYPE(UpdateAlertStateNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void OnPowerLevelIncreased();
  void OnPowerLevelDecreased();
  void SetAlertState(AiAlertStateId stateId);

  core::IntegerProperty* _currentAlertLevel = nullptr;
  core::IntegerProperty* _previousAlertLevel = nullptr;
  core::FloatProperty* _anxietyPower = nullptr;
};

// Rates enemies by the damage that they have recently done to the bot. Ignores hits from behind an obstacle.
class UpdateDamageRatingNode final : public AgentNode<UpdateDamageRatingNode> {
 public:
  ENGINE_TYPE(UpdateDamageRatingNode)

 protected:
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  void UpdateDamageInfoFromImpact();
  void UpdateDamageRating(AIEnemyInfo& enemy) const;
};

// Detects dangerous objects that fly near the bot. The detected object is forgotten when the node stops.
class UpdateDangerObjectThreatNode final : public AgentNode<UpdateDangerObjectThreatNode> {
 public:
  ENGINE_TYPE(UpdateDangerObjectThreatNode)

 protected:
  void OnStart() override { ClearDangerObject(); }
  void OnStop() override { ClearDangerObject(); }
  core::NodeState OnUpdate() override;

 private:
  void DetectDangerObject();
  void TrackDangerObject();
  void ClearDangerObject();
};

struct AiAfterInitializationNodeData {
  ENGINE_RECORD(AiAfterInitializationNodeData)
  std::vector<items::EquipmentSlotType> EquipmentSlotsCache;
};

// Stores the items of a new bot in these slots, so that they can be refilled later.
class AiAfterInitializationNode final : public AgentNode<AiAfterInitializationNode, AiAfterInitializationNodeData> {
 public:
  ENGINE_TYPE(AiAfterInitializationNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  bool _disableEquippedItemsCache = false;
};

// Makes a calm bot leave its squad.
class LeaveSquadNode final : public AgentNode<LeaveSquadNode> {
 public:
  ENGINE_TYPE(LeaveSquadNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
