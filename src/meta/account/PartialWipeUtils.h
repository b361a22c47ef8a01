#pragma once

#include <vector>

#include "core/events/EventBus.h"
#include "items/account/AccountCounters.h"
#include "items/dto/ItemDto.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/mailbox/Mailbox.h"
#include "items/model/IItemsManager.h"

// What an account keeps when it begins anew.
namespace meta::PartialWipeUtils {

// Those that are meant to survive, as they are.
std::vector<items::Letter> ProcessLetters(const items::Mailbox& beforeWipe);

// The permanent ones, with one more wipe among them.
items::AccountCounters ProcessCounters(const items::AccountCounters& beforeWipe);

struct NotWipeableItems {
  std::vector<items::ItemWithContainerDto> Rewards;
  items::ItemPtr SpecialSafeStash;  // a bought one that was equipped; null without one
};
// What was bought, and what can't be wiped, wherever it was. Each comes back as a new item without contents, units of a
// stack as one. Pages of the inventory that survive are told of by an event. The manager gets the old items.
NotWipeableItems ProcessNotWipeableItems(const items::InventoryDto& inventoryDto,
                                         const items::EquipmentDto& equipmentDto, items::IItemsManager& itemsManager,
                                         core::IEventPublisher& eventPublisher,
                                         const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                         bool equipmentIgnoresPartialWipe);

}  // namespace meta::PartialWipeUtils
