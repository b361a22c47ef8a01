/*
 * Registers the fields of the offline server's saved account with the engine's type system. Each
 * line ties a name to a member, so a member added to the struct stays out of the description until
 * it gets a line here. The text is separate from the member: renaming one doesn't rename the
 * other.
 */
#include "meta/account/OfflineAccountContextSource.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void OfflineAccountContextSource::Describe(engine::TypeBuilder<OfflineAccountContextSource>& t) {
  t.Field("EquipmentDto", &OfflineAccountContextSource::EquipmentDto);
  t.Field("AccountDto", &OfflineAccountContextSource::AccountDto);
  t.Field("MailboxDto", &OfflineAccountContextSource::MailboxDto);
  t.Field("AccountNotifications", &OfflineAccountContextSource::AccountNotifications);
  t.Field("ShelterItemDto", &OfflineAccountContextSource::ShelterItemDto);
  t.Field("InventoryDto", &OfflineAccountContextSource::InventoryDto);
  t.Field("AccountQuests", &OfflineAccountContextSource::AccountQuests);
  t.Field("AccountShops", &OfflineAccountContextSource::AccountShops);
  t.Field("AccountPricelists", &OfflineAccountContextSource::AccountPricelists);
  t.Field("Missions", &OfflineAccountContextSource::Missions);
  t.Field("CraftBenchDataList", &OfflineAccountContextSource::CraftBenchDataList);
  t.Field("MoveItemsToInventoryAfterSessionIds", &OfflineAccountContextSource::MoveItemsToInventoryAfterSessionIds);
  t.Field("DailyCountersCheckedAtUtc", &OfflineAccountContextSource::DailyCountersCheckedAtUtc);
  t.Field("PartialWipeRequested", &OfflineAccountContextSource::PartialWipeRequested);
  t.Field("PurchasedSkus", &OfflineAccountContextSource::PurchasedSkus);
  t.Field("MarketTrader", &OfflineAccountContextSource::MarketTrader);
  // The lots need a field of their own because MarketTraderTable's description leaves its Lots
  // out; with MarketTrader alone they would be missing.
  t.Field("MarketLots", &OfflineAccountContextSource::MarketLots);
  // These two belong to AccountQuests but aren't serialized with it, so they are listed beside it.
  t.Field("DynamicQuestSlots", &OfflineAccountContextSource::DynamicQuestSlots);
  t.Field("DynamicQuestsConfigurationData", &OfflineAccountContextSource::DynamicQuestsConfigurationData);
}

}  // namespace meta
