#pragma once

#include <optional>
#include <vector>

#include "core/events/NotificationData.h"
#include "items/mailbox/MailboxUtils.h"

namespace meta {

class AccountContext;

// A letter that deserves the player's attention.
class MailboxNotification final : public core::INotificationData,
                                  public core::ICompareNotificationData<core::UniqueId> {
 public:
  ENGINE_TYPE(MailboxNotification)
  core::UniqueId LetterId;

  bool Equals(const core::INotificationData& other) const override;
  bool CompareData(const core::UniqueId& letterId) const override { return LetterId == letterId; }
};

// Tells quests whether the player has his reward.
class IMailboxChecker {
 public:
  virtual ~IMailboxChecker() = default;
  // Whether nothing is left in the first letter with that quest's, purchase's or other origin's items.
  virtual bool IsRewardTakenOrRemoved(const core::UniqueId& originId) const = 0;
};

// The meta side's rules of mailboxes.
namespace MailboxManagerUtils {

// Sees the letters as they were when it was made.
class MailboxChecker final : public IMailboxChecker {
 public:
  explicit MailboxChecker(const items::Mailbox& mailbox) : _letters(mailbox.begin(), mailbox.end()) {}
  bool IsRewardTakenOrRemoved(const core::UniqueId& originId) const override;

 private:
  const std::vector<items::Letter> _letters;
};

void SendLetter(items::LetterToSendDescription letterDescription, AccountContext& accountContext);
// The time of reading; nothing for a letter that isn't there or was read before.
std::optional<engine::UtcTime> TryMarkLetterAsRead(const core::UniqueId& letterId, AccountContext& accountContext);
// What the client gets. Expired letters go first.
items::MailboxDto GetMailboxDto(AccountContext& accountContext);
MailboxChecker GetMailboxChecker(const AccountContext& accountContext);

}  // namespace MailboxManagerUtils
}  // namespace meta
