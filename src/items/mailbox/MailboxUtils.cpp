/*
 * Builds letters from descriptions and provides the calculations that Letter relies on.
 * CountRewards sets the initial count on sending and gives the current count later, so
 * Letter::IsIntactRewards can compare the two.
 */
#include "items/mailbox/MailboxUtils.h"

#include <limits>
#include <utility>

#include "core/time/DateTimeUtils.h"
#include "engine/types/TypeBuilder.h"

namespace items {

void LetterToSendDescription::Describe(engine::TypeBuilder<LetterToSendDescription>& t) {
  t.Field("Rewards", &LetterToSendDescription::Rewards);
  t.Field("LetterDescription", &LetterToSendDescription::LetterDescription);
}

namespace MailboxUtils {

Letter CreateLetter(LetterToSendDescription description, std::optional<engine::UtcTime> sendingTime) {
  Letter letter;
  letter.Id = core::UniqueId::New();
  letter.LetterDescription = std::move(description.LetterDescription);
  letter.SendingTimeUtc = sendingTime ? *sendingTime : core::DateTimeUtils::UtcNow();
  // Has to come before the rewards are moved into the letter: counting the moved-from vector would
  // give 0, and WasRewards would be false.
  letter.InitialRewardsCount = CountRewards(description.Rewards);
  letter.Rewards = std::move(description.Rewards);
  return letter;
}

void AddLetter(Mailbox& mailbox, LetterToSendDescription description, std::optional<engine::UtcTime> sendingTime) {
  mailbox.AddLetter(CreateLetter(std::move(description), sendingTime));
}

LetterDescription CreateEternalLetter(RewardTextPtr from, RewardTextPtr message) {
  // About 68 years in seconds. The letter's limit needs an explicit value, because an empty one
  // would mean the default of 150 days.
  constexpr int32_t never = std::numeric_limits<int32_t>::max();
  return {std::move(from), std::move(message), never, never, true};
}

engine::UtcTime CalculateExpirationTimeUtc(const std::optional<LetterDescription>& description,
                                           engine::UtcTime sendingTimeUtc) {
  if (!description || !description->ExpiresAfterSending) return sendingTimeUtc + kDefaultLetterExpiration;
  return sendingTimeUtc + engine::Duration::FromSeconds(*description->ExpiresAfterSending);
}

int32_t CountRewards(std::span<const std::shared_ptr<ILetterReward>> rewards) {
  int32_t count = 0;
  // Adds up what is left in each reward: one with 3 items and one with 2 give 5, and null entries
  // add nothing.
  for (const auto& reward : rewards)
    if (reward) count += reward->GetCount();
  return count;
}

ItemTemplateAndIdForLog CreateItemTemplateAndIdForLog(std::span<const std::shared_ptr<ILetterReward>> rewards) {
  ItemTemplateAndIdForLog log;
  // Only items still in the letter are logged, not those in RemovedItems; rewards of other classes
  // are skipped.
  for (const auto& reward : rewards)
    if (const auto* itemsReward = engine::As<ItemsReward>(reward.get())) log.Append(itemsReward->Items);
  return log;
}

}  // namespace MailboxUtils
}  // namespace items
