#pragma once

#include "ai/agents/AIUtils.h"
#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

namespace ai {

struct UpdateEnemiesInfoNodeData {
  ENGINE_RECORD(UpdateEnemiesInfoNodeData)
  core::BlackboardPropertyParam<core::BooleanProperty> CleanupEnemyWhenItsDeadOnlyParam;
};

// Keeps an eye on all enemies that the bot knows, and tells whether its target is in the line of fire. It forgets those
// who are dead or long out of sight, and all when it is calm again.
class UpdateEnemiesInfoNode final : public AgentNode<UpdateEnemiesInfoNode, UpdateEnemiesInfoNodeData> {
 public:
  ENGINE_TYPE(UpdateEnemiesInfoNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void UpdateSight(AIEnemyInfo& enemy, const AIUtils::FieldOfView& fieldOfView,
                   const AIUtils::FieldOfView& coneOfSight) const;
  void UpdatePlace(AIEnemyInfo& enemy, float fireDistance) const;
  void UpdateGunpoint(AIEnemyInfo& target, float maxDistance) const;
  void Cleanup();
  void DrawEnemies() const;

  const core::BooleanProperty* _cleanupEnemyWhenItsDeadOnly = nullptr;
};

}  // namespace ai
