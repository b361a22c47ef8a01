/*
 * Builds the account item, and if wanted the equipment, against which matchmaking checks its
 * requirements. Both ways of building pass the account component through PatchSessionNumber, so
 * the counter already includes the coming raid.
 */
#include "meta/matchmaking/MatchmakingManagerUtils.h"

#include "items/account/AccountComponent.h"
#include "items/equipment/Equipment.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountDto.h"
#include "meta/state/AccountQuests.h"

namespace meta::MatchmakingManagerUtils {

AccountItems CreateAccountItems(const AccountDto& accountDto, const AccountQuests& accountQuests) {
  auto component = std::make_unique<items::AccountComponent>();
  component->AccountLevel = accountDto.ExperienceDto.Level;
  component->Counters = accountDto.Counters;
  for (const auto& quest : accountQuests.ActiveQuests) component->ActiveQuestIds.push_back(quest.DataId);
  for (const auto& quest : accountQuests.CompletedQuests) component->CompletedQuestDataIds.push_back(quest.QuestDataId);
  for (const auto& quest : accountQuests.ReadyToGiveRewardQuests)
    component->ReadyToGiveRewardQuestDataIds.push_back(quest.QuestDataId);

  AccountItems result;
  // Has to happen before the component is moved into the item, as the pointer is null afterwards.
  result.BattleSessionsFinishedCount = PatchSessionNumber(component.get());
  result.AccountItem = items::Item::CreateDefault();
  result.AccountItem->AddComponent(std::move(component));
  result.Items.push_back(result.AccountItem.get());
  return result;
}

AccountItems CreateAccountItems(AccountContext& accountContext) {
  AccountItems result;
  result.AccountItem = accountContext.CreateAccountItem();
  // Without an account item the count stays 0, and the equipment is still gathered.
  if (result.AccountItem) {
    result.BattleSessionsFinishedCount =
        PatchSessionNumber(result.AccountItem->GetComponent<items::AccountComponent>());
    result.Items.push_back(result.AccountItem.get());
  }
  if (const items::Equipment* equipment = accountContext.Account().GetEquipment())
    equipment->GatherItems(result.Items, true);
  return result;
}

int32_t PatchSessionNumber(items::AccountComponent* accountComponent) {
  if (!accountComponent) return 0;
  // Changes the component, so call it once for each: with 7 sessions the first call returns 8 and
  // a second one would return 9.
  accountComponent->Counters.AddToValue(items::CounterType::SessionNumber, 1);
  return static_cast<int32_t>(accountComponent->Counters.GetValue(items::CounterType::SessionNumber));
}

}  // namespace meta::MatchmakingManagerUtils
