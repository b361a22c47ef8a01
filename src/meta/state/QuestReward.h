#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "items/data/LetterDescription.h"

namespace items {
class IRewardData;
}

namespace meta {

// How completely a quest or a stage was done.
enum class QuestCompletionType : int32_t { None = 0, Fully = 1, Partially = 2 };
void Describe(engine::TypeBuilder<QuestCompletionType>& t);

// The reward of a quest.
struct QuestReward {
  ENGINE_RECORD(QuestReward)
  std::vector<std::shared_ptr<const items::IRewardData>> Rewards;
  items::LetterDescription LetterDescription;  // of the letter that contains the items

  // Uses the quest giver as the sender, unless the description has a sender.
  items::LetterDescription GetLetterDescription(const items::RewardTextPtr& questGiver) const;
};
using QuestRewardByCompletionType = engine::OrderedMap<QuestCompletionType, QuestReward>;

}  // namespace meta
