#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "items/mailbox/ItemsReward.h"
#include "items/mailbox/Mailbox.h"
#include "items/operations/processing/ItemTemplateAndIdForLog.h"

namespace items {

// A letter to be written.
struct LetterToSendDescription {
  ENGINE_RECORD(LetterToSendDescription)
  std::vector<std::shared_ptr<ILetterReward>> Rewards;
  items::LetterDescription LetterDescription;
};

namespace MailboxUtils {

inline const engine::Duration kDefaultLetterExpiration = engine::Duration::FromDays(150);

// Sent now unless told otherwise.
Letter CreateLetter(LetterToSendDescription description, std::optional<engine::UtcTime> sendingTime = {});
void AddLetter(Mailbox& mailbox, LetterToSendDescription description, std::optional<engine::UtcTime> sendingTime = {});
// Neither the letter nor its rewards ever expire, and no wipe takes it.
LetterDescription CreateEternalLetter(RewardTextPtr from, RewardTextPtr message);
engine::UtcTime CalculateExpirationTimeUtc(const std::optional<LetterDescription>& description,
                                           engine::UtcTime sendingTimeUtc);
// How much there is to take.
int32_t CountRewards(std::span<const std::shared_ptr<ILetterReward>> rewards);

// Whether the letter brings the items of that quest, purchase or the like.
template <class Origin>
bool LetterHasRewardFromOrigin(const Letter& letter, const core::UniqueId& rewardOriginId) {
  const auto* reward = letter.GetReward<ItemsReward>();
  const auto* origin = reward ? engine::As<Origin>(reward->RewardOrigin.get()) : nullptr;
  return origin && origin->GetOriginId() == rewardOriginId;
}

ItemTemplateAndIdForLog CreateItemTemplateAndIdForLog(std::span<const std::shared_ptr<ILetterReward>> rewards);

}  // namespace MailboxUtils
}  // namespace items
