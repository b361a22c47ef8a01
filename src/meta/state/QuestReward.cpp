/*
 * Registers the types of a quest's reward with the type system, and picks the sender of the letter
 * that brings the reward.
 */
#include "meta/state/QuestReward.h"

#include "engine/types/TypeBuilder.h"
#include "items/data/RewardData.h"

namespace meta {

void Describe(engine::TypeBuilder<QuestCompletionType>& t) {
  t.Value("None", QuestCompletionType::None)
      .Value("Fully", QuestCompletionType::Fully)
      .Value("Partially", QuestCompletionType::Partially);
}

void QuestReward::Describe(engine::TypeBuilder<QuestReward>& t) {
  t.Field("Rewards", &QuestReward::Rewards).Key(0);
  t.Field("LetterDescription", &QuestReward::LetterDescription).Key(1);
}

items::LetterDescription QuestReward::GetLetterDescription(const items::RewardTextPtr& questGiver) const {
  // A copy, so the stored reward keeps its EmptyRewardText and can be used for another quest
  // giver. A null From stays null: only the empty text is replaced.
  items::LetterDescription description = LetterDescription;
  if (description.From && description.From->GetType().IsA<items::EmptyRewardText>()) description.From = questGiver;
  return description;
}

}  // namespace meta
