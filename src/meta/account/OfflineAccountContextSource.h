#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "items/dto/ItemDto.h"
#include "items/mailbox/Mailbox.h"
#include "meta/account/AccountDto.h"
#include "meta/account/MarketTables.h"
#include "meta/state/AccountNotifications.h"
#include "meta/state/AccountQuests.h"
#include "meta/state/AccountShop.h"
#include "meta/state/BaseMissionData.h"
#include "meta/state/CraftBench.h"

namespace meta {

// An account as the offline meta server saves it. AccountContext is made from it. A new account is empty.
struct OfflineAccountContextSource {
  ENGINE_RECORD(OfflineAccountContextSource)
  items::EquipmentDto EquipmentDto;
  meta::AccountDto AccountDto;
  items::MailboxDto MailboxDto;
  meta::AccountNotifications AccountNotifications;
  std::optional<items::ItemWithContainerDto> ShelterItemDto;
  items::InventoryDto InventoryDto;
  meta::AccountQuests AccountQuests;
  std::vector<AccountShop> AccountShops;
  std::vector<AccountPricelist> AccountPricelists;
  std::vector<std::shared_ptr<BaseMissionData>> Missions;
  std::vector<CraftBenchData> CraftBenchDataList;  // only benches that aren't idle
  std::vector<core::UniqueId> MoveItemsToInventoryAfterSessionIds;
  std::optional<engine::UtcTime> DailyCountersCheckedAtUtc;
  std::optional<PartialWipeParameter> PartialWipeRequested;  // the account starts anew at the next login
  std::vector<std::string> PurchasedSkus;                    // products that can be bought once
  // What the account sells to other players. Its goods are nowhere else. Absent for accounts that have never sold.
  std::optional<market::MarketTraderTable> MarketTrader;
  std::vector<market::MarketLotTable> MarketLots;
  // Part of AccountQuests, but not serialized with it. Old saves lack the slots.
  std::vector<QuestSlot> DynamicQuestSlots;
  meta::DynamicQuestsConfigurationData DynamicQuestsConfigurationData;
};

}  // namespace meta
