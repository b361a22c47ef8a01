#pragma once

#include <span>
#include <vector>

#include "core/events/EventBus.h"
#include "items/account/AccountCounters.h"
#include "items/dto/ItemDto.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/mailbox/Mailbox.h"
#include "items/model/IItemsManager.h"

// Selects the data that an account keeps when it starts anew.
namespace meta::PartialWipeUtils {

// The letters that are marked to be kept, unchanged.
std::vector<items::Letter> ProcessLetters(const items::Mailbox& beforeWipe);

// The permanent counters. The number of wipes is increased by one.
items::AccountCounters ProcessCounters(const items::AccountCounters& beforeWipe);

struct NotWipeableItems {
  std::vector<items::ItemWithContainerDto> Rewards;
  items::ItemPtr SpecialSafeStash;  // a bought safe stash that was equipped; null without one
};
// Keeps bought items and items that can't be wiped, wherever they were, also among `goods`, which the account sells.
// Each becomes a new item without contents, each stack a single unit. Publishes an event for inventory pages that are
// kept. `itemsManager` gets the old items.
NotWipeableItems ProcessNotWipeableItems(const items::InventoryDto& inventoryDto,
                                         const items::EquipmentDto& equipmentDto, std::span<const items::ItemPtr> goods,
                                         items::IItemsManager& itemsManager, core::IEventPublisher& eventPublisher,
                                         const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                         bool equipmentIgnoresPartialWipe);

}  // namespace meta::PartialWipeUtils
