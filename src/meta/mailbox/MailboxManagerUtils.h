#pragma once

#include <optional>
#include <vector>

#include "core/events/NotificationData.h"
#include "items/mailbox/MailboxUtils.h"

namespace meta {

class AccountContext;

// The player has got an important letter.
class MailboxNotification final : public core::INotificationData,
                                  public core::ICompareNotificationData<core::UniqueId> {
 public:
  ENGINE_TYPE(MailboxNotification)
  core::UniqueId LetterId;

  bool Equals(const core::INotificationData& other) const override;
  bool CompareData(const core::UniqueId& letterId) const override { return LetterId == letterId; }
};

// Tells quests whether the player has taken a reward from the mailbox.
class IMailboxChecker {
 public:
  virtual ~IMailboxChecker() = default;
  // Whether the first letter with items of that origin, such as a quest or a purchase, is empty or gone.
  virtual bool IsRewardTakenOrRemoved(const core::UniqueId& originId) const = 0;
};

// The meta server's rules for mailboxes.
namespace MailboxManagerUtils {

// Has a copy of the letters from its construction.
class MailboxChecker final : public IMailboxChecker {
 public:
  explicit MailboxChecker(const items::Mailbox& mailbox) : _letters(mailbox.begin(), mailbox.end()) {}
  bool IsRewardTakenOrRemoved(const core::UniqueId& originId) const override;

 private:
  const std::vector<items::Letter> _letters;
};

void SendLetter(items::LetterToSendDescription letterDescription, AccountContext& accountContext);
// Returns the time of reading; nothing for an unknown letter, or one that was read before.
std::optional<engine::UtcTime> TryMarkLetterAsRead(const core::UniqueId& letterId, AccountContext& accountContext);
// The mailbox for the client. Removes expired letters first.
items::MailboxDto GetMailboxDto(AccountContext& accountContext);
MailboxChecker GetMailboxChecker(const AccountContext& accountContext);

}  // namespace MailboxManagerUtils
}  // namespace meta
