#pragma once

#include <memory>
#include <span>
#include <vector>

#include "meta/quests/Quest.h"
#include "meta/state/AccountQuests.h"

namespace meta {

// Converts saved quests to Quest objects, and back. If the design data has changed so that a saved quest doesn't fit,
// or no longer exists, the result is a quest without stages, which counts as completed.
namespace QuestFactory {

QuestPtr CreateQuestFrom(const QuestStateCompressed& questState, const IQuestDataRepository& questDataRepository);
std::vector<QuestPtr> CreateQuestsFrom(std::span<const QuestStateCompressed> questStatesCompressed,
                                       const IQuestDataRepository& questDataRepository);

QuestStateCompressed CreateStateFrom(const Quest& quest);
std::vector<QuestStateCompressed> CreateStatesFrom(std::span<const QuestPtr> quests);
std::optional<QuestStateCompressed> CreateStateIfHasOverrides(const Quest& quest);
// The state of a quest that was just accepted, with a new id.
QuestStateCompressed CreateQuestCompressedInInitialState(const QuestData& questData,
                                                         Quest::RewardOverrides overrideRewards = {});

}  // namespace QuestFactory

// A finished quest, with its data.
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

// Leaves out quests without design data.
namespace QuestInfoFactory {

QuestInfo CreateFromDto(const AccountQuests& accountQuests, const IQuestDataRepository& questDataRepository);
std::vector<ReadyToGiveRewardQuest> ConvertFromInfo(std::span<const ReadyToGiveRewardQuestInfo> quests,
                                                    const IQuestDataRepository& questDataRepository);

}  // namespace QuestInfoFactory
}  // namespace meta
