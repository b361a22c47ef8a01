/*
 * Answers two quest requests from the caller's account context. Asking for the quests also
 * refreshes them, so even this request can change the account.
 */
#include "net/offline/handlers/OfflineQuestHandler.h"

#include "meta/api/QuestApi.h"
#include "meta/quests/QuestManagerUtils.h"
#include "net/offline/OfflineAccount.h"

namespace net {

void OfflineQuestHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetQuestInfoRequest>([](auto& context, const auto&, auto& response) {
    response.AccountQuests = meta::QuestManagerUtils::GetAccountQuestsAndRefresh(context);
  });
  registration.AddForAccount<meta::AcceptQuestRequest>([](auto& context, const auto& request, auto& response) {
    auto accepted = meta::QuestManagerUtils::AcceptQuest(request.QuestDataId, context);
    // An empty result means the quest was not accepted; nothing but the error is then set in the
    // response.
    if (!accepted) return HandlerRegistration::SetError(response, "Can't accept quest");
    response.AcceptedQuestDto = std::move(accepted->AcceptedQuest);
    response.ReadyToGiveReward = accepted->ReadyToGiveReward;
  });
}

}  // namespace net
