#pragma once

#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"

namespace meta {
class QuestObjective;
}

// Nodes for the scripts of quests.
namespace battle {

struct CheckQuestObjectiveCompleteNodeData {
  ENGINE_RECORD(CheckQuestObjectiveCompleteNodeData)
  // Ids of IntegerProperties.
  core::UniqueId QuestStageIndexPropertyId;
  core::UniqueId QuestObjectiveIndexPropertyId;
};

// Whether an objective of the script's quest is complete. Keeps using the first objective that it finds.
class CheckQuestObjectiveCompleteNode final
    : public core::ScriptNode<CheckQuestObjectiveCompleteNode, CheckQuestObjectiveCompleteNodeData> {
 public:
  ENGINE_TYPE(CheckQuestObjectiveCompleteNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  const core::UniqueIdProperty* _questId = nullptr;
  const core::IntegerProperty* _questStageIndex = nullptr;
  const core::IntegerProperty* _questObjectiveIndex = nullptr;
  const meta::QuestObjective* _objective = nullptr;
};

}  // namespace battle
