#pragma once

#include <algorithm>

#include "battle/client/home/MailboxManager.h"
#include "items/mailbox/ItemsReward.h"
#include "items/mailbox/MailboxUtils.h"
#include "ui/rewards/ClaimLetterItemsController.h"

namespace ui {

// Whether there is an unread letter with the quest's items. The quest's letters of earlier days are read by now, except
// for the letter that the panel already shows.
template <class Origin>
bool HasLetterToClaim(battle::MailboxManager& mailboxManager, const core::UniqueId& questDataId,
                      const ClaimLetterItemsController* claimItems) {
  return std::ranges::any_of(mailboxManager.GetMailbox(), [&](const items::Letter& letter) {
    const bool isNew = !letter.IsRead() || (claimItems && claimItems->LetterId() == letter.Id);
    return isNew && items::MailboxUtils::LetterHasRewardFromOrigin<Origin>(letter, questDataId);
  });
}

}  // namespace ui
