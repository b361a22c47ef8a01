#pragma once

#include <memory>

#include "items/dto/ItemDto.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentSettingsRepository.h"

namespace items {

class IItemsManager;

// Makes equipments, and converts them to DTOs and back. Items that can't be made or found are logged and left out.
namespace EquipmentFactory {

std::unique_ptr<Equipment> CreateEquipment(const core::UniqueId& id, const EquipmentSettingsData& settings);
// Uses the default settings when `settingsId` is unknown.
std::unique_ptr<Equipment> CreateEquipment(const core::UniqueId& id, const core::UniqueId& settingsId,
                                           const IEquipmentSettingsRepository& equipmentSettingsRepository);
// Makes the equipment with its items, and registers these in the manager. Items that a slot refuses stay outside.
std::unique_ptr<Equipment> CreateEquipment(IItemsManager& itemsManager, const EquipmentSettingsData& settings,
                                           const EquipmentDto& dto);
std::unique_ptr<Equipment> CreateEquipment(IItemsManager& itemsManager,
                                           const IEquipmentSettingsRepository& equipmentSettingsRepository,
                                           const EquipmentDto& dto);

// Has all items, with their statuses as the status provider's player knows them.
EquipmentDto CreateDtoFrom(const Equipment& equipment, const IItemStatusProvider* itemStatusProvider = nullptr);
// Has only slots that may be sent to players with that access, and no content that has to be searched first.
EquipmentDto CreateSlotsOnlyDataDtoFrom(const Equipment& equipment, ItemSlotAccess access,
                                        const IItemStatusProvider* itemStatusProvider = nullptr);

// Makes the content of the slots equal to the DTO. Containers keep their content where the DTO has none for them, but
// weapons keep only the listed modules. Items that the DTO lacks stay in the manager.
void ApplyChanges(IItemsManager& itemsManager, Equipment& target, const EquipmentDto& changes);

}  // namespace EquipmentFactory
}  // namespace items
