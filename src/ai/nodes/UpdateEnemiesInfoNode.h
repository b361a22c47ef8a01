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

// Updates the data of all known enemies, and whether the target is in the line of fire. Removes enemies who are dead or
// were invisible for long, and all of them when the bot is calm again.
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
