/*
 * Lets a script branch on the progress of its own quest. Initialization binds three variables, the
 * start uses their values to look up an objective, and each update only asks that objective
 * whether it is completed. The values are read at the start, so they have to be set by then.
 */
#include "battle/raid/scripting/QuestNodes.h"

#include "battle/rules/session/ServerSessionQuestManager.h"
#include "core/scripting/BlackboardData.h"
#include "engine/types/TypeBuilder.h"
#include "meta/quests/Quest.h"

namespace battle {

using core::NodeState;

void CheckQuestObjectiveCompleteNodeData::Describe(engine::TypeBuilder<CheckQuestObjectiveCompleteNodeData>& t) {
  t.Field("QuestStageIndexPropertyId", &CheckQuestObjectiveCompleteNodeData::QuestStageIndexPropertyId);
  t.Field("QuestObjectiveIndexPropertyId", &CheckQuestObjectiveCompleteNodeData::QuestObjectiveIndexPropertyId);
}

void CheckQuestObjectiveCompleteNode::Describe(engine::TypeBuilder<CheckQuestObjectiveCompleteNode>& t) {
  DescribeNode(t);
}

bool CheckQuestObjectiveCompleteNode::OnInitialize() {
  const core::BlackboardRuntimePropertyIds* ids = nullptr;
  return Resolve(ids) && Resolve(_questId, ids->QuestId) &&
         Resolve(_questStageIndex, Data().QuestStageIndexPropertyId) &&
         Resolve(_questObjectiveIndex, Data().QuestObjectiveIndexPropertyId);
}

void CheckQuestObjectiveCompleteNode::OnStart() {
  // A miss leaves the pointer null, so the next start searches again with the values of that time.
  if (_objective) return;
  const auto* questManager = Context().GetInstance<ServerSessionQuestManager>();
  const meta::Quest* quest = questManager ? questManager->GetQuest(_questId->Value) : nullptr;
  if (quest) _objective = quest->GetObjective(_questStageIndex->Value, _questObjectiveIndex->Value);
}

NodeState CheckQuestObjectiveCompleteNode::OnUpdate() {
  // Error tells an objective that was not found from one that is merely unfinished, which is a
  // Failure.
  if (!_objective) return NodeState::Error;
  return _objective->IsCompleted() ? NodeState::Success : NodeState::Failure;
}

}  // namespace battle
