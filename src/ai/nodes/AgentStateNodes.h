#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"
#include "items/equipment/EquipmentSlotType.h"

// Nodes that keep what a bot knows of itself up to date, for all that decide after them.
namespace ai {

struct UpdateAlertStateNodeData {
  ENGINE_RECORD(UpdateAlertStateNodeData)
  core::UniqueId CurrentAlertLevelPropertyId;
  core::UniqueId PreviousAlertLevelPropertyId;
  core::UniqueId AnxietyPowerPropertyId;  // as a share of the greatest
};

// Moves bots with the older kind of anxiety between the alert states, by one state a turn. Others need no node for it.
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

// Rates the enemies by what they did to the bot of late. Hits from behind an obstacle don't count.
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

// Watches for something that flies near the bot and may hurt it. It is forgotten as soon as the node stops.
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

// Remembers what a new bot carries in these slots, so that it can be filled up later.
class AiAfterInitializationNode final : public AgentNode<AiAfterInitializationNode, AiAfterInitializationNodeData> {
 public:
  ENGINE_TYPE(AiAfterInitializationNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  bool _disableEquippedItemsCache = false;
};

// Who is calm again goes its own way.
class LeaveSquadNode final : public AgentNode<LeaveSquadNode> {
 public:
  ENGINE_TYPE(LeaveSquadNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
