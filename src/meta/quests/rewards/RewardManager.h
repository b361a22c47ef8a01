#pragma once

#include <optional>
#include <span>
#include <vector>

#include "items/mailbox/ItemsReward.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/quests/QuestData.h"
#include "meta/state/AccountQuests.h"

namespace items {
class IRewardData;
class ItemsRewardData;
}  // namespace items

namespace meta {

class AccountContext;
class Quest;
class TakeItemsObjective;

struct TakeQuestRewardResult {
  std::vector<UpdateExperienceResult> UpdateExperienceResults;  // one for each reward of experience
  core::UniqueId QuestDataId;
  QuestReward Reward;
};

// The objective that has given items to the player.
struct TakeItemsObjectiveResult {
  core::UniqueId QuestDataId;
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
};

// Gives an account the rewards of quests: experience at once, items in a letter. Make a new manager for each use.
class RewardManager {
 public:
  explicit RewardManager(AccountContext& accountContext) : _accountContext(accountContext) {}

  // These functions return nothing, with an error in the log, when there is no reward.
  std::optional<TakeQuestRewardResult> TryGiveRewards(const Quest& quest);
  std::optional<TakeQuestRewardResult> TryGiveRewards(const ReadyToGiveRewardQuestInfo& readyToGiveRewardQuest,
                                                      const QuestData& questData);
  std::optional<TakeQuestRewardResult> TryGiveRewards(std::optional<QuestReward> reward, const QuestData& questData,
                                                      QuestCompletionType completionType);
  void GiveObjectiveItems(const QuestData& questData, const TakeItemsObjective& objective);

  struct GivenRewards {
    std::vector<UpdateExperienceResult> UpdateExperienceResults;  // one for each reward of experience
    std::vector<items::ItemWithContainerDto> Items;               // the caller sends them
  };
  // Gives the experience at once, and makes the items.
  GivenRewards Give(std::span<const std::shared_ptr<const items::IRewardData>> rewards);

 private:
  // Makes the items, also those of presets.
  std::vector<items::ItemWithContainerDto> Convert(const items::ItemsRewardData& itemsRewardData);
  items::LetterDescription ChooseLetter(const QuestReward& reward, const QuestData& questData,
                                        QuestCompletionType completionType) const;
  // Without items, no letter is sent.
  void SendReward(items::LetterDescription letterDescription, std::vector<items::ItemWithContainerDto> items,
                  std::shared_ptr<const items::IRewardOrigin> origin);

  AccountContext& _accountContext;
};

}  // namespace meta
