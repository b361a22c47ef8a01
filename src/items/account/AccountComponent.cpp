/*
 * Builds and refreshes an item that carries a snapshot of an account. Creation asks the items
 * manager for an unregistered item and then runs the same update that callers use later, so both
 * paths fill the component alike. The values are copied, but the attribute host is passed on as a
 * pointer.
 */
#include "items/account/AccountComponent.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AttributeComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/IItemsManager.h"

namespace items {

void AccountComponent::Describe(engine::TypeBuilder<AccountComponent>& t) {
  t.TypeId("AccountComponent").Base<AbstractItemComponent>();
}

namespace ItemUtils {

static const engine::Logger kLog = engine::Logger::Get("ItemUtils");

ItemPtr CreateFakeAccountItem(const AccountInfo& account, const GameplayConstantsData* gameplayConstantsData,
                              IItemsManager& itemsManager) {
  const core::UniqueId templateId =
      gameplayConstantsData ? gameplayConstantsData->ItemSettings.AccountItemTemplateId : core::UniqueId::Empty;
  ItemPtr item = itemsManager.CreateWithoutRegistration(templateId);
  // An item whose template lacks the component is dropped here; the update has already logged the
  // error.
  if (item) return UpdateFakeAccountItem(*item, account) ? item : nullptr;
  kLog.Error("Incorrect account item template (accountItemTemplateId={accountItemTemplateId})", templateId);
  return nullptr;
}

bool UpdateFakeAccountItem(Item& fakeAccountItem, const AccountInfo& account) {
  auto* component = fakeAccountItem.GetComponent<AccountComponent>();
  // This check comes before the first write, so a false result leaves the item as it was.
  if (!component) {
    kLog.Error("Incorrect account item template (accountItemTemplateId={accountItemTemplateId})",
               fakeAccountItem.TemplateId());
    return false;
  }
  component->AccountLevel = account.AccountLevel;
  if (account.Counters) component->Counters = *account.Counters;
  // Without counters these two become -1, which differs from the 0 that a counter never set gives.
  // Other counters keep their earlier values then.
  for (const CounterType type : {CounterType::SessionNumber, CounterType::SessionSurvivedCount})
    component->Counters.SetValue(type, account.Counters ? account.Counters->GetValue(type) : -1);
  component->ActiveQuestIds = account.ActiveQuestIds;
  component->CompletedQuestDataIds = account.CompletedQuestDataIds;
  component->ReadyToGiveRewardQuestDataIds = account.ReadyToGiveRewardQuestDataIds;
  if (auto* attributes = fakeAccountItem.GetComponent<AttributeHostComponent>())
    attributes->SetAttributeHost(account.AttributeHost);
  return true;
}

}  // namespace ItemUtils
}  // namespace items
