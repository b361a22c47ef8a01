/*
 * Keeps an account's list of letters and works out the state of each one. Two separate limits run
 * from the sending time: when the rewards expire, the letter counts as trash but stays in the
 * list, and DeleteExpiredLetters later removes it by the other limit. Trash is therefore computed
 * on demand and not stored.
 */
#include "items/mailbox/Mailbox.h"

#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/mailbox/MailboxUtils.h"

namespace items {

void Letter::Describe(engine::TypeBuilder<Letter>& t) {
  t.Field("Id", &Letter::Id);
  t.Field("LetterDescription", &Letter::LetterDescription);
  t.Field("SendingTimeUtc", &Letter::SendingTimeUtc);
  t.Field("ReadTimeUtc", &Letter::ReadTimeUtc);
  t.Field("InitialRewardsCount", &Letter::InitialRewardsCount);
  t.Field("Rewards", &Letter::Rewards);
}

void MailboxDto::Describe(engine::TypeBuilder<MailboxDto>& t) {
  t.Field("Id", &MailboxDto::Id);
  t.Field("Letters", &MailboxDto::Letters);
}

bool Letter::HasRewards() const {
  return std::ranges::any_of(Rewards, [](const auto& reward) { return reward && reward->HasRewards(); });
}

bool Letter::IsIntactRewards() const {
  // Compares totals: a letter sent with 5 items of which 2 were taken has 3 left and is not
  // intact. One sent without rewards compares 0 with 0 and is intact.
  return MailboxUtils::CountRewards(Rewards) == InitialRewardsCount;
}

bool Letter::IsRewardsExpires() const {
  const std::optional<engine::UtcTime> end = CalculateDeleteTimeUtc();
  // At the exact end time the rewards have not expired yet, while DeleteExpiredLetters already
  // removes a letter at its exact time.
  return end && *end < core::DateTimeUtils::UtcNow();
}

engine::UtcTime Letter::CalculateExpirationTimeUtc() const {
  return MailboxUtils::CalculateExpirationTimeUtc(LetterDescription, SendingTimeUtc);
}

std::optional<engine::UtcTime> Letter::CalculateDeleteTimeUtc() const {
  // No limit means that the rewards never expire; the letter itself gets a default limit in that
  // case.
  if (!LetterDescription || !LetterDescription->RewardsExpiresAfterSending) return std::nullopt;
  return SendingTimeUtc + engine::Duration::FromSeconds(*LetterDescription->RewardsExpiresAfterSending);
}

size_t Mailbox::TrashCount() const {
  return static_cast<size_t>(std::ranges::count_if(_dto.Letters, &Letter::IsDeleted));
}

const Letter* Mailbox::GetLetter(const core::UniqueId& letterId) const {
  const auto letter = std::ranges::find(_dto.Letters, letterId, &Letter::Id);
  // The pointer leads into the vector, so it must not be kept across adding or deleting letters.
  return letter == _dto.Letters.end() ? nullptr : &*letter;
}

void Mailbox::DeleteLetter(const core::UniqueId& letterId) {
  std::erase_if(_dto.Letters, [&](const Letter& letter) { return letter.Id == letterId; });
}

void Mailbox::MarkLetterAsRead(const core::UniqueId& letterId, engine::UtcTime readTimeUtc) {
  const auto letter = std::ranges::find(_dto.Letters, letterId, &Letter::Id);
  // Overwrites an earlier read time; an unknown id changes nothing.
  if (letter != _dto.Letters.end()) letter->ReadTimeUtc = readTimeUtc;
}

bool Mailbox::TryMarkLetterAsRead(const core::UniqueId& letterId, engine::UtcTime readTimeUtc,
                                  const engine::Logger& logger) {
  const Letter* letter = GetLetter(letterId);
  if (!letter) {
    logger.Error("Letter: \"{LetterId}\" not found in mailbox: \"{MailboxId}\"", letterId, Id());
    return false;
  }
  // This check preserves the time of the first reading, which MarkLetterAsRead would replace.
  if (letter->IsRead()) {
    logger.Warn("Letter: \"{LetterId}\" in mailbox: \"{MailboxId}\" already read", letterId, Id());
    return false;
  }
  MarkLetterAsRead(letterId, readTimeUtc);
  logger.Info("Letter: \"{LetterId}\" in mailbox: \"{MailboxId}\" marked as read", letterId, Id());
  return true;
}

bool Mailbox::DeleteExpiredLetters(engine::UtcTime utcNow) {
  // Rewards that nobody took don't hold a letter back.
  return std::erase_if(_dto.Letters,
                       [&](const Letter& letter) { return letter.CalculateExpirationTimeUtc() <= utcNow; }) > 0;
}

}  // namespace items
