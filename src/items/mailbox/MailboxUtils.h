#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "items/mailbox/ItemsReward.h"
#include "items/mailbox/Mailbox.h"
#include "items/operations/processing/ItemTemplateAndIdForLog.h"

namespace items {

// The data for a new letter.
struct LetterToSendDescription {
  ENGINE_RECORD(LetterToSendDescription)
  std::vector<std::shared_ptr<ILetterReward>> Rewards;
  items::LetterDescription LetterDescription;
};

namespace MailboxUtils {

inline const engine::Duration kDefaultLetterExpiration = engine::Duration::FromDays(150);

// Without `sendingTime`, the letter is sent now.
Letter CreateLetter(LetterToSendDescription description, std::optional<engine::UtcTime> sendingTime = {});
void AddLetter(Mailbox& mailbox, LetterToSendDescription description, std::optional<engine::UtcTime> sendingTime = {});
// A description of a letter that never expires, nor do its rewards, and that stays after a wipe.
LetterDescription CreateEternalLetter(RewardTextPtr from, RewardTextPtr message);
engine::UtcTime CalculateExpirationTimeUtc(const std::optional<LetterDescription>& description,
                                           engine::UtcTime sendingTimeUtc);
// The number of rewards that can be taken.
int32_t CountRewards(std::span<const std::shared_ptr<ILetterReward>> rewards);

// Whether the letter has the items of that quest, purchase or other origin.
template <class Origin>
bool LetterHasRewardFromOrigin(const Letter& letter, const core::UniqueId& rewardOriginId) {
  const auto* reward = letter.GetReward<ItemsReward>();
  const auto* origin = reward ? engine::As<Origin>(reward->RewardOrigin.get()) : nullptr;
  return origin && origin->GetOriginId() == rewardOriginId;
}

ItemTemplateAndIdForLog CreateItemTemplateAndIdForLog(std::span<const std::shared_ptr<ILetterReward>> rewards);

}  // namespace MailboxUtils
}  // namespace items
