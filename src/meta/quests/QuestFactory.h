#pragma once

#include <memory>
#include <span>
#include <vector>

#include "meta/quests/AccountQuests.h"
#include "meta/quests/Quest.h"

namespace meta {

// Makes running quests of stored ones, and back. When the design data has changed since, so that a stored quest doesn't
// fit any more, or is gone, it becomes a quest without stages, which counts as completed.
namespace QuestFactory {

QuestPtr CreateQuestFrom(const QuestStateCompressed& questState, const IQuestDataRepository& questDataRepository);
std::vector<QuestPtr> CreateQuestsFrom(std::span<const QuestStateCompressed> questStatesCompressed,
                                       const IQuestDataRepository& questDataRepository);

QuestStateCompressed CreateStateFrom(const Quest& quest);
std::vector<QuestStateCompressed> CreateStatesFrom(std::span<const QuestPtr> quests);
std::optional<QuestStateCompressed> CreateStateIfHasOverrides(const Quest& quest);
// A quest that was just accepted, under a new id.
QuestStateCompressed CreateQuestCompressedInInitialState(const QuestData& questData,
                                                         Quest::RewardOverrides overrideRewards = {});

}  // namespace QuestFactory

// A finished quest with its data.
struct ReadyToGiveRewardQuest {
  core::UniqueId QuestId;
  QuestDataPtr Data;
  QuestCompletionType CompletionType = QuestCompletionType::None;
  std::optional<QuestStateCompressed> CompressedState;
};

// An account's quests as objects, for the client.
struct QuestInfo {
  std::vector<QuestDataPtr> AvailableQuests;
  QuestDataPtr SpoilerQuestData;  // may be null
  std::vector<QuestPtr> ActiveQuests;
  std::vector<ReadyToGiveRewardQuest> ReadyToGiveRewardQuests;
  std::vector<ReadyToGiveRewardQuest> CompletedQuests;
};

// Leaves out what has no data any more.
namespace QuestInfoFactory {

QuestInfo CreateFromDto(const AccountQuests& accountQuests, const IQuestDataRepository& questDataRepository);
std::vector<ReadyToGiveRewardQuest> ConvertFromInfo(std::span<const ReadyToGiveRewardQuestInfo> quests,
                                                    const IQuestDataRepository& questDataRepository);

}  // namespace QuestInfoFactory
}  // namespace meta
