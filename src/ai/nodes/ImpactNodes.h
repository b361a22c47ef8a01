#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

// Nodes that handle the hits on a bot. The list of hits is new in every turn: GatherImpactInfoNode fills it, the other
// nodes read it.
namespace ai {

// The variables that the node sets. All of them have to exist.
struct GatherImpactInfoNodeData {
  ENGINE_RECORD(GatherImpactInfoNodeData)
  core::UniqueId HitDamageTakenAmountPropertyId;  // the sum of all hits
  core::UniqueId LastImpactHitDamagePropertyId;   // the sum of this turn
  core::UniqueId LastImpactArmorDamagePropertyId;
  core::UniqueId DurationSinceLastImpactPropertyId;  // the maximum of float before the first hit
};

// Fails when there was no relevant hit in this turn.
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
  uint32_t _lastImpactTick = 0;  // 0: no hit yet
};

// Makes the attacker an enemy of the bot, and its target if it has none. Fails for bots that can't identify attackers.
class GatherEnemyInfoFromImpactNode final : public AgentNode<GatherEnemyInfoFromImpactNode> {
 public:
  ENGINE_TYPE(GatherEnemyInfoFromImpactNode)

 protected:
  core::NodeState OnUpdate() override;
};

// For bots that can't identify attackers: makes the origin of the shots a suspect area.
class GatherSuspectAreaFromImpactNode final : public AgentNode<GatherSuspectAreaFromImpactNode> {
 public:
  ENGINE_TYPE(GatherSuspectAreaFromImpactNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
