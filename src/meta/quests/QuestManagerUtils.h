#pragma once

namespace meta {

class AccountContext;
struct AccountQuests;

namespace QuestManagerUtils {

// The account's quests as they are now. Nothing moves them on by itself yet.
const AccountQuests& GetAccountQuestsAndRefresh(AccountContext& accountContext);

}  // namespace QuestManagerUtils
}  // namespace meta
