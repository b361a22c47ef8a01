/*
 * Converts quests between their compressed saved state and the objects that run them. Saved state
 * holds only progress; texts, objectives and modifiers come from the design data, and the two are
 * matched by stage and objective index. If they no longer fit, the error is logged and the quest
 * is built without stages, so that callers still get an object. The second namespace uses this to
 * build the full quest information of an account.
 */
#include "meta/quests/QuestFactory.h"

#include <utility>

#include "engine/log/Log.h"

namespace meta {

namespace QuestFactory {

namespace {

const engine::Logger kLog = engine::Logger::Get("QuestFactory");

// Whether the parents of the stage lead to a top stage, without a loop or a missing parent.
bool HasSoundParents(const QuestData& data, size_t stage) {
  // A sound chain visits each stage at most once, so as many steps as there are stages are enough.
  // With 3 stages linked 2, 1, 0, -1, the third step finds the top. Two stages that name each
  // other use up both steps and fail.
  for (size_t depth = 0; depth < data.Stages.size(); ++depth) {
    const int32_t parent = data.Stages[stage].ParentStageIndex;
    if (parent == -1) return true;
    if (parent < 0 || static_cast<size_t>(parent) >= data.Stages.size()) return false;
    stage = static_cast<size_t>(parent);
  }
  return false;
}

std::vector<std::shared_ptr<QuestObjective>> CreateObjectivesFrom(const QuestStageData& stageData,
                                                                  const QuestStageCompressed& questStageCompressed) {
  std::vector<std::shared_ptr<QuestObjective>> objectives;
  for (size_t i = 0; i < stageData.Objectives.size(); ++i) {
    const QuestObjective& objectiveTemplate = *stageData.Objectives[i];
    const auto& objective = objectives.emplace_back(objectiveTemplate.CloneStaticData());
    // The template is shared by all quests with this data, so its modifiers are cloned too. The
    // stored list must be as long as the template's, which CreateQuestFrom checks first.
    objective->InitializeFrom(static_cast<int32_t>(i), ModifiersHandler::Clone(objectiveTemplate.Modifiers),
                              questStageCompressed.Objectives[i]);
  }
  return objectives;
}

}  // namespace

QuestPtr CreateQuestFrom(const QuestStateCompressed& questState, const IQuestDataRepository& questDataRepository) {
  const QuestDataPtr data = questDataRepository.FindData(questState.DataId);
  if (!data) {
    kLog.Error("Quest data doesn't exist (questDataId={QuestDataId})", questState.DataId);
    // Never returns null, even without data: the quest keeps both ids, so callers can use the
    // result unchecked.
    return std::make_shared<Quest>(questState.Id, QuestData::CreateEmpty(questState.DataId));
  }
  if (questState.Stages.size() != data->Stages.size()) {
    kLog.Error(
        "Quest data stages length was changed. (questDataId={QuestDataId};questId={QuestId};"
        "persistedLength={PersistedLength};dataLength={DataLength})",
        data->Id, questState.Id, questState.Stages.size(), data->Stages.size());
    return std::make_shared<Quest>(questState.Id, data);
  }

  std::vector<bool> isGroup(data->Stages.size());
  // A parent of -1 becomes a huge unsigned number and fails the bounds check, so top stages mark
  // no group.
  for (const QuestStageData& stage : data->Stages)
    if (const auto parent = static_cast<size_t>(stage.ParentStageIndex); parent < isGroup.size())
      isGroup[parent] = true;

  std::vector<std::unique_ptr<AbstractQuestStage>> stages;
  for (size_t i = 0; i < data->Stages.size(); ++i) {
    const QuestStageData& stageData = data->Stages[i];
    const auto index = static_cast<int32_t>(i);
    if (isGroup[i]) {
      stages.push_back(std::make_unique<QuestStageGroup>(questState.Id, data->Id, index, stageData,
                                                         ModifiersHandler::Clone(stageData.Modifiers)));
      continue;
    }
    const QuestStageCompressed& stored = questState.Stages[i];
    // Checked for plain stages only: a group is built without objectives, so what is stored for it
    // is not read.
    if (stored.Objectives.size() != stageData.Objectives.size()) {
      kLog.Error(
          "Quest stage data objectives length was changed. (questDataId={QuestDataId};questId={QuestId};"
          "stageIndex={StageIndex};persistedLength={PersistedLength};dataLength={DataLength})",
          data->Id, questState.Id, index, stored.Objectives.size(), stageData.Objectives.size());
      return std::make_shared<Quest>(questState.Id, data);
    }
    stages.push_back(std::make_unique<QuestStage>(questState.Id, data->Id, index, stageData,
                                                  ModifiersHandler::Clone(stageData.Modifiers),
                                                  CreateObjectivesFrom(stageData, stored)));
  }

  // A second pass, because a parent may come later in the list than its children.
  for (size_t i = 0; i < stages.size(); ++i) {
    const int32_t parent = stages[i]->ParentStageIndex();
    if (parent == -1) continue;
    if (HasSoundParents(*data, i)) {
      // The cast holds because every index named as a parent was built as a group above. Groups
      // get plain pointers; the stages list owns the objects, and moving that list into the quest
      // leaves their addresses unchanged.
      static_cast<QuestStageGroup&>(*stages[static_cast<size_t>(parent)]).Stages.push_back(stages[i].get());
    } else {
      // The stage stays in the quest but joins no group.
      kLog.Error(
          "Can't find parent stage by index. (questDataId={QuestDataId};questId={QuestId};stageIndex={StageIndex};"
          "stagesCount={StagesCount})",
          data->Id, questState.Id, parent, stages.size());
    }
  }
  return std::make_shared<Quest>(questState.Id, data, std::move(stages), questState.OverrideRewards);
}

std::vector<QuestPtr> CreateQuestsFrom(std::span<const QuestStateCompressed> questStatesCompressed,
                                       const IQuestDataRepository& questDataRepository) {
  std::vector<QuestPtr> quests;
  for (const QuestStateCompressed& state : questStatesCompressed)
    quests.push_back(CreateQuestFrom(state, questDataRepository));
  return quests;
}

QuestStateCompressed CreateStateFrom(const Quest& quest) {
  QuestStateCompressed state{quest.Id, quest.DataId(), {}, quest.GetRewardOverride()};
  for (const auto& stage : quest.Stages) {
    // Adds an entry for every stage, groups included, so that the count and the indices match the
    // data when the quest is loaded again.
    QuestStageCompressed& stored = state.Stages.emplace_back();
    for (int32_t i = 0; i < stage->GetObjectivesCount(); ++i)
      stored.Objectives.push_back(stage->GetObjective(i)->GetCompressed());
    // CreateQuestFrom doesn't read this flag; it restores progress from the objectives.
    stored.IsCompleted = stage->IsCompleted();
  }
  return state;
}

std::vector<QuestStateCompressed> CreateStatesFrom(std::span<const QuestPtr> quests) {
  std::vector<QuestStateCompressed> states;
  for (const QuestPtr& quest : quests) states.push_back(CreateStateFrom(*quest));
  return states;
}

std::optional<QuestStateCompressed> CreateStateIfHasOverrides(const Quest& quest) {
  return quest.HasOverrides() ? std::optional(CreateStateFrom(quest)) : std::nullopt;
}

QuestStateCompressed CreateQuestCompressedInInitialState(const QuestData& questData,
                                                         Quest::RewardOverrides overrideRewards) {
  QuestStateCompressed state{core::UniqueId::New(), questData.Id, {}, std::move(overrideRewards)};
  // Gives each stage as many default objectives as its data has, for example 2 for a stage with 2.
  // This is the shape that CreateQuestFrom requires.
  for (const QuestStageData& stage : questData.Stages)
    state.Stages.emplace_back().Objectives.resize(stage.Objectives.size());
  return state;
}

}  // namespace QuestFactory

namespace QuestInfoFactory {

static const engine::Logger kLog = engine::Logger::Get("QuestInfoFactory");

QuestInfo CreateFromDto(const AccountQuests& accountQuests, const IQuestDataRepository& questDataRepository) {
  QuestInfo info;
  info.AvailableQuests = questDataRepository.GetDataByIds(accountQuests.AvailableQuestsDataId);
  // An empty id means that there is no spoiler quest, which is not an error; the pointer then
  // stays unset.
  if (!accountQuests.SpoilerQuestDataId.IsEmpty()) {
    info.SpoilerQuestData = questDataRepository.FindData(accountQuests.SpoilerQuestDataId);
    if (!info.SpoilerQuestData) {
      kLog.Error("Can't find quest data for spoiler (SpoilerQuestDataId={SpoilerQuestDataId})",
                 accountQuests.SpoilerQuestDataId);
    }
  }
  info.ActiveQuests = QuestFactory::CreateQuestsFrom(accountQuests.ActiveQuests, questDataRepository);
  info.ReadyToGiveRewardQuests = ConvertFromInfo(accountQuests.ReadyToGiveRewardQuests, questDataRepository);
  info.CompletedQuests = ConvertFromInfo(accountQuests.CompletedQuests, questDataRepository);
  return info;
}

std::vector<ReadyToGiveRewardQuest> ConvertFromInfo(std::span<const ReadyToGiveRewardQuestInfo> quests,
                                                    const IQuestDataRepository& questDataRepository) {
  std::vector<ReadyToGiveRewardQuest> converted;
  for (const ReadyToGiveRewardQuestInfo& quest : quests) {
    // Unlike active quests, entries without data are logged and left out, so the result can be
    // shorter than the input and indices may not correspond.
    if (QuestDataPtr data = questDataRepository.FindData(quest.QuestDataId)) {
      converted.push_back({quest.QuestId, std::move(data), quest.CompletionType, quest.CompressedState});
    } else {
      kLog.Error("Quest data is not found in repository (QuestDataId={QuestDataId})", quest.QuestDataId);
    }
  }
  return converted;
}

}  // namespace QuestInfoFactory
}  // namespace meta
