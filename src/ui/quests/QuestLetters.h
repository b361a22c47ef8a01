#pragma once

#include <algorithm>

#include "battle/client/home/MailboxManager.h"
#include "items/mailbox/ItemsReward.h"
#include "items/mailbox/MailboxUtils.h"
#include "ui/rewards/ClaimLetterItemsController.h"

namespace ui {

// Whether what the quest gives is there to be taken. Letters that it has sent on other days were read by now, but for
// the one that the panel shows already.
template <class Origin>
bool HasLetterToClaim(battle::MailboxManager& mailboxManager, const core::UniqueId& questDataId,
                      const ClaimLetterItemsController* claimItems) {
  return std::ranges::any_of(mailboxManager.GetMailbox(), [&](const items::Letter& letter) {
    const bool isNew = !letter.IsRead() || (claimItems && claimItems->LetterId() == letter.Id);
    return isNew && items::MailboxUtils::LetterHasRewardFromOrigin<Origin>(letter, questDataId);
  });
}

}  // namespace ui
