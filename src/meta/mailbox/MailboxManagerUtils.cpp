/*
 * Works on the mailbox of an account context: adds letters, marks them as read, and gives out its
 * content or a checker for rewards.
 */
#include "meta/mailbox/MailboxManagerUtils.h"

#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/AccountContext.h"

namespace meta {

void MailboxNotification::Describe(engine::TypeBuilder<MailboxNotification>& t) {
  t.TypeId("MailboxNotification").Implements<core::INotificationData>();
  t.Field("LetterId", &MailboxNotification::LetterId);
}

// Only LetterId counts. A notification of another type gives null in the cast, and so is unequal.
bool MailboxNotification::Equals(const core::INotificationData& other) const {
  const auto* notification = engine::As<MailboxNotification>(&other);
  return notification && notification->LetterId == LetterId;
}

namespace MailboxManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("MailboxManagerUtils");

// The first match ends the search. With two letters of one origin, the first empty and the second
// full, the answer is true.
bool MailboxChecker::IsRewardTakenOrRemoved(const core::UniqueId& originId) const {
  for (const items::Letter& letter : _letters) {
    const auto* reward = letter.GetReward<items::ItemsReward>();
    if (reward && reward->RewardOrigin && reward->RewardOrigin->GetOriginId() == originId) return reward->Items.empty();
  }
  return false;
}

void SendLetter(items::LetterToSendDescription letterDescription, AccountContext& accountContext) {
  items::MailboxUtils::AddLetter(accountContext.Mailbox(), std::move(letterDescription));
}

std::optional<engine::UtcTime> TryMarkLetterAsRead(const core::UniqueId& letterId, AccountContext& accountContext) {
  // One reading of the clock serves both the mailbox and the caller, so the two can't differ.
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  if (!accountContext.Mailbox().TryMarkLetterAsRead(letterId, now, kLog)) return std::nullopt;
  return now;
}

// Not a plain getter: it changes the account's mailbox before it reads it.
items::MailboxDto GetMailboxDto(AccountContext& accountContext) {
  accountContext.Mailbox().DeleteExpiredLetters(core::DateTimeUtils::UtcNow());
  return accountContext.Mailbox().GetDto();
}

// Later changes of the mailbox don't show in the checker, so get a new one after them.
MailboxChecker GetMailboxChecker(const AccountContext& accountContext) {
  return MailboxChecker(accountContext.Mailbox());
}

}  // namespace MailboxManagerUtils
}  // namespace meta
