/*
 * Returns the account's quests as they are, without changing or refreshing any list.
 */
#include "meta/quests/QuestManagerUtils.h"

#include "meta/account/AccountContext.h"

namespace meta::QuestManagerUtils {

const AccountQuests& GetAccountQuestsAndRefresh(AccountContext& accountContext) {
  return accountContext.GetAccountQuests();
}

}  // namespace meta::QuestManagerUtils
