/*
 * Fills one result from the account, the repositories and several helpers. Updates are placed
 * between the reads: quests, benches and events come before the notifications, and the event
 * calendars before the quests that are returned. A requested partial wipe ends the work ahead of
 * all these updates.
 */
#include "meta/handlers/GetAllDataForShelterHandler.h"

#include "core/data/LoadableRepositoryManager.h"
#include "core/time/DateTimeUtils.h"
#include "meta/account/AccountContext.h"
#include "meta/calendars/EventCalendarManager.h"
#include "meta/crafting/CraftOperations.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shops/ShoppingManagerUtils.h"

namespace meta {

// Keep the order: each step needs the changes that earlier steps have made.
GetAllDataForShelterApi::Result GetAllDataForShelterHandler::Handle(AccountContext& accountContext,
                                                                    const EventCalendarManager& eventCalendarManager) {
  core::ILoadableRepositoryManager& repositories = accountContext.GetRepositories().LoadableRepositoryManager;
  GetAllDataForShelterApi::Result result;
  result.AccountDto = accountContext.GetAccountDto();
  // Has to stay above the first update, so that an account waiting for its wipe isn't changed by
  // the steps below.
  if (accountContext.PartialWipeRequested) return result;
  result.EquipmentDto = EquipmentManagerUtils::GetEquipmentDto(accountContext, repositories);
  result.InventoryDto = accountContext.GetInventoryDto();
  result.MoveItemsToInventoryAfterSessionIds = accountContext.GetMoveItemsToInventoryAfterSessionIds();
  // UtcTime::Min, so that the shops don't start anew: they were loaded with the present design data.
  result.Shops = ShoppingManagerUtils::GetShops(accountContext, engine::UtcTime::Min());
  result.MailboxDto = MailboxManagerUtils::GetMailboxDto(accountContext);
  // The returned quests are dropped: this call is made for the refresh. The answer gets its quests
  // from the second call below, after the events and calendars.
  QuestManagerUtils::GetAccountQuestsAndRefresh(accountContext);
  result.BenchesInProgress = GetCraftBenchesOperationRequest::ExecuteAuthoritativeInternal(accountContext);
  // The notifications are read after this, so whatever the handling of events adds to them is in
  // the answer.
  accountContext.ProcessEvents();
  result.Notifications = accountContext.GetNotifications();
  for (const auto& configuration :
       repositories.GetRepository<IPaymentServiceConfigurationDataRepository>()->GetAllData())
    result.PaymentServiceConfigurations.push_back(*configuration);
  eventCalendarManager.Refresh(accountContext, core::DateTimeUtils::UtcNow());
  result.AccountQuests = QuestManagerUtils::GetAccountQuestsAndRefresh(accountContext);
  result.ShelterDto = accountContext.GetShelterDto();
  return result;
}

}  // namespace meta
