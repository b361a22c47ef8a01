#pragma once

#include <memory>

#include "items/dto/ItemDto.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentSettingsRepository.h"

namespace items {

class IItemsManager;

// Makes equipments, and turns them into DTOs and back. Items that can't be made or found are logged and left out.
namespace EquipmentFactory {

std::unique_ptr<Equipment> CreateEquipment(const core::UniqueId& id, const EquipmentSettingsData& settings);
// For unknown settings, with the default ones.
std::unique_ptr<Equipment> CreateEquipment(const core::UniqueId& id, const core::UniqueId& settingsId,
                                           const IEquipmentSettingsRepository& equipmentSettingsRepository);
// With its items, which the manager gets. What a slot refuses stays outside of it.
std::unique_ptr<Equipment> CreateEquipment(IItemsManager& itemsManager, const EquipmentSettingsData& settings,
                                           const EquipmentDto& dto);
std::unique_ptr<Equipment> CreateEquipment(IItemsManager& itemsManager,
                                           const IEquipmentSettingsRepository& equipmentSettingsRepository,
                                           const EquipmentDto& dto);

// Every item, as the player of the status provider knows it.
EquipmentDto CreateDtoFrom(const Equipment& equipment, const IItemStatusProvider* itemStatusProvider = nullptr);
// Only the slots that may be sent to that asker, and nothing that would have to be searched for.
EquipmentDto CreateSlotsOnlyDataDtoFrom(const Equipment& equipment, ItemSlotAccess access,
                                        const IItemStatusProvider* itemStatusProvider = nullptr);

// Makes the slots hold what the DTO says. Containers keep what the DTO doesn't tell of, but weapons have the listed
// parts only. Items that it doesn't name stay in the manager.
void ApplyChanges(IItemsManager& itemsManager, Equipment& target, const EquipmentDto& changes);

}  // namespace EquipmentFactory
}  // namespace items
