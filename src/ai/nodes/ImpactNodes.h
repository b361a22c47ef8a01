#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

// Nodes that make something of the hits that a bot takes. The list of hits is new in every turn: the first one here
// fills it, the others read it.
namespace ai {

// Names variables; all have to be there.
struct GatherImpactInfoNodeData {
  ENGINE_RECORD(GatherImpactInfoNodeData)
  core::UniqueId HitDamageTakenAmountPropertyId;  // ever
  core::UniqueId LastImpactHitDamagePropertyId;   // in this turn
  core::UniqueId LastImpactArmorDamagePropertyId;
  core::UniqueId DurationSinceLastImpactPropertyId;  // the largest float before the first one
};

// Fails when there was no hit that the bot cares for.
class GatherImpactInfoNode final : public AgentNode<GatherImpactInfoNode, GatherImpactInfoNodeData> {
 public:
  ENGINE_TYPE(GatherImpactInfoNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override { Agent().ImpactList.clear(); }
  core::NodeState OnUpdate() override;

 private:
  bool IsCounted(const AICharacterInfo* assaulter) const;

  core::FloatProperty* _hitDamageTakenAmount = nullptr;
  core::FloatProperty* _lastImpactHitDamage = nullptr;
  core::FloatProperty* _lastImpactArmorDamage = nullptr;
  core::FloatProperty* _durationSinceLastImpact = nullptr;
  uint32_t _lastImpactTick = 0;  // 0: none
};

// Who shoots at the bot is its enemy, and its target when it has none. Fails where hits don't tell who it was.
class GatherEnemyInfoFromImpactNode final : public AgentNode<GatherEnemyInfoFromImpactNode> {
 public:
  ENGINE_TYPE(GatherEnemyInfoFromImpactNode)

 protected:
  core::NodeState OnUpdate() override;
};

// There it only suspects where the shots came from.
class GatherSuspectAreaFromImpactNode final : public AgentNode<GatherSuspectAreaFromImpactNode> {
 public:
  ENGINE_TYPE(GatherSuspectAreaFromImpactNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
