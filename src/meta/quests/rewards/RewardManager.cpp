/*
 * Pays out quest rewards to one account. The first two TryGiveRewards only pick the reward, from
 * the quest itself or from a stored state, and pass it to the third, which does the work. That one
 * applies experience and creates the items through Give, picks the letter's text, fills in missing
 * expiry times and hands everything to SendReward. Items for objectives skip the choice of a
 * reward and go straight to SendReward.
 */
#include "meta/quests/rewards/RewardManager.h"

#include <utility>

#include "core/data/LoadableRepositoryManager.h"
#include "engine/log/Log.h"
#include "items/data/GameplayConstantsData.h"
#include "items/data/RewardData.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/spawn/ItemPresets.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountManagerUtils.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/Quest.h"
#include "meta/quests/objectives/AccountObjectives.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("RewardManager");

std::optional<TakeQuestRewardResult> RewardManager::TryGiveRewards(const Quest& quest) {
  const QuestCompletionType completionType = quest.GetCompletionType();
  return TryGiveRewards(quest.GetReward(completionType), *quest.Data, completionType);
}

// A reward stored in the compressed state for this completion type wins over the one in the
// quest's data. If the state overrides only other completion types, Find gives null and the
// quest's data is used.
std::optional<TakeQuestRewardResult> RewardManager::TryGiveRewards(
    const ReadyToGiveRewardQuestInfo& readyToGiveRewardQuest, const QuestData& questData) {
  const QuestCompletionType completionType = readyToGiveRewardQuest.CompletionType;
  const std::optional<QuestStateCompressed>& state = readyToGiveRewardQuest.CompressedState;
  const QuestReward* reward = state && state->OverrideRewards ? state->OverrideRewards->Find(completionType) : nullptr;
  return TryGiveRewards(reward ? std::optional(*reward) : questData.GetReward(completionType), questData,
                        completionType);
}

std::optional<TakeQuestRewardResult> RewardManager::TryGiveRewards(std::optional<QuestReward> reward,
                                                                   const QuestData& questData,
                                                                   QuestCompletionType completionType) {
  // Returns before anything is given, so a missing reward leaves the account as it was.
  if (!reward) {
    kLog.Error(
        "There is no quest reward for completed quest (QuestDataId={QuestDataId};CompletionType={CompletionType})",
        questData.Id, completionType);
    return std::nullopt;
  }
  // The experience is on the account from here on, whatever becomes of the letter. The items are
  // still only in given.
  GivenRewards given = Give(reward->Rewards);
  // Has to come before the end of the function, where the reward is moved into the result.
  items::LetterDescription letter = ChooseLetter(*reward, questData, completionType);
  const items::QuestSettingsData& settings =
      _accountContext.GetRepositories().GameplayConstants.GetData().QuestSettings;
  // The letter's own expiry times win; the settings only fill in those that are missing.
  if (!letter.ExpiresAfterSending) letter.ExpiresAfterSending = settings.LetterExpiresAfterSending;
  if (!letter.RewardsExpiresAfterSending) letter.RewardsExpiresAfterSending = settings.LetterRewardsExpiresAfterSending;
  auto origin = std::make_shared<items::QuestCompleteRewardOrigin>();
  origin->QuestDataId = questData.Id;
  // For a reward of experience alone, given.Items is empty and no letter goes out, but the result
  // below is still returned.
  SendReward(std::move(letter), std::move(given.Items), std::move(origin));
  return TakeQuestRewardResult{std::move(given.UpdateExperienceResults), questData.Id, std::move(*reward)};
}

// Each experience reward is applied on its own and adds one result, in the order of the rewards.
// Items of all rewards are joined in one list, so that they fit in a single letter. Rewards of
// other types are passed over, and an empty span gives an empty result.
RewardManager::GivenRewards RewardManager::Give(std::span<const items::RewardDataPtr> rewards) {
  GivenRewards given;
  for (const items::RewardDataPtr& reward : rewards) {
    if (const auto* experience = engine::As<items::ExperiencePointsRewardData>(reward.get())) {
      // The empty last argument stands for no experience of skills.
      given.UpdateExperienceResults.push_back(AccountManagerUtils::UpdateExperience(
          experience->ExperiencePoints, _accountContext.Account(), _accountContext.ExperienceCalculator(), {}));
    } else if (const auto* itemsReward = engine::As<items::ItemsRewardData>(reward.get())) {
      std::ranges::move(Convert(*itemsReward), std::back_inserter(given.Items));
    }
  }
  return given;
}

// An overriding reward can come without a letter. Then the letter of the quest's data for the same
// completion type is taken, while the items remain those of the override. If the data has no such
// reward either, the error is logged and the description is built from the given reward after all.
// The sender is that of the quest's data in each case.
items::LetterDescription RewardManager::ChooseLetter(const QuestReward& reward, const QuestData& questData,
                                                     QuestCompletionType completionType) const {
  if (reward.LetterDescription.IsEmpty()) {
    if (const std::optional<QuestReward> own = questData.GetReward(completionType))
      return own->GetLetterDescription(questData.LetterSender);
    kLog.Error("Null letter description (questDataId={questDataId};completionType={completionType})", questData.Id,
               completionType);
  }
  return reward.GetLetterDescription(questData.LetterSender);
}

// The expiry times are taken from the objective as they are: the defaults of the quest settings,
// which TryGiveRewards fills in, are not applied here.
void RewardManager::GiveObjectiveItems(const QuestData& questData, const TakeItemsObjective& objective) {
  auto origin = std::make_shared<items::QuestItemsOrigin>();
  origin->QuestDataId = questData.Id;
  SendReward({.From = questData.LetterSender,
              .Message = objective.LetterMessage,
              .ExpiresAfterSending = objective.LetterExpiresOverride,
              .RewardsExpiresAfterSending = objective.LetterRewardsExpires,
              .IgnoresPartialWipe = objective.LetterIgnoresPartialWipe},
             items::ItemWithOptionalContainerUtils::CreateRewardsDto(objective.Items, _accountContext.ItemsManager()),
             std::move(origin));
}

// Puts the single items first and those from presets after them. Creating them doesn't give them
// to the player; the caller has to send the list.
std::vector<items::ItemWithContainerDto> RewardManager::Convert(const items::ItemsRewardData& itemsRewardData) {
  items::IItemsManager& itemsManager = _accountContext.ItemsManager();
  std::vector<items::ItemWithContainerDto> rewards =
      items::ItemWithOptionalContainerUtils::CreateRewardsDto(itemsRewardData.ItemRewards, itemsManager);
  // Without presets the two repositories needed below are not looked up.
  if (itemsRewardData.ItemPresetRewards.empty()) return rewards;
  const core::ILoadableRepositoryManager& repositories = _accountContext.GetRepositories().LoadableRepositoryManager;
  std::ranges::move(
      items::ItemPresetUtils::CreateRewardsDto(
          itemsRewardData.ItemPresetRewards, *repositories.GetRepository<items::IItemPresetDataRepository>(),
          *repositories.GetRepository<items::IItemTemplatesRepository>(), itemsManager),
      std::back_inserter(rewards));
  return rewards;
}

// Takes over all three arguments. The origin travels with the reward and ties it to the quest by
// QuestDataId.
void RewardManager::SendReward(items::LetterDescription letterDescription,
                               std::vector<items::ItemWithContainerDto> items,
                               std::shared_ptr<const items::IRewardOrigin> origin) {
  if (items.empty()) return;
  auto reward = std::make_shared<items::ItemsReward>();
  reward->RewardOrigin = std::move(origin);
  reward->Items = std::move(items);
  // The ids are collected before reward is moved into the letter, because the log line below can't
  // read the items through it afterwards.
  items::ItemTemplateAndIdForLog ids;
  ids.Append(reward->Items);
  MailboxManagerUtils::SendLetter({{std::move(reward)}, std::move(letterDescription)}, _accountContext);
  kLog.Info("Sent new letter with item rewards to mailbox (ids={ids})", ids);
}

}  // namespace meta
