/*
 * Creates the DTOs of new equipments from game data, and temporary equipment objects from DTOs. A
 * default equipment is drawn at random from the first collection whose requirements the account's
 * items meet, while a start equipment is given by the caller. Both then get new ids in the same
 * way.
 */
#include <algorithm>

#include "core/random/RandomUtils.h"
#include "engine/log/Log.h"
#include "items/dto/DtoIds.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/model/MetaItemsManager.h"
#include "items/model/Requirement.h"
#include "meta/account/AccountContext.h"
#include "meta/equipment/EquipmentManagerUtils.h"

namespace meta::EquipmentManagerUtils {

using items::EquipmentDto;

static const engine::Logger kLog = engine::Logger::Get("EquipmentManagerUtils");

// The same data serves many accounts, so equipment and items get new ids on each use. Otherwise
// two equipments made from it would share them.
static EquipmentDto CreateDtoWithNewIds(const items::EquipmentData& equipment) {
  EquipmentDto dto = equipment.CreateDto();
  dto.Id = core::UniqueId::New();
  items::EquipmentDtoUtils::AssignNewItemIds(dto, [](const core::UniqueId&) { return core::UniqueId::New(); });
  return dto;
}

EquipmentDto GenerateDefaultEquipmentDto(const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
                                         AccountContext& accountContext) {
  // Kept in a variable because the call below gets only a view of its items.
  const AccountContext::UnlockItems accountItems = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  return GenerateDefaultEquipmentDto(defaultEquipmentRepository, accountItems.Items);
}

EquipmentDto GenerateDefaultEquipmentDto(const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
                                         std::span<items::Item* const> accountItems) {
  const auto& collections = defaultEquipmentRepository.GetAllData();
  // The order of the collections decides: with the second and third unlocked, the second is used.
  const auto unlocked = std::ranges::find_if(
      collections, [&](const auto& collection) { return items::IsMet(collection->UnlockRequirements, accountItems); });
  if (unlocked != collections.end() && !(*unlocked)->Equipments.empty()) {
    const auto& equipments = (*unlocked)->Equipments;
    const int32_t drawn = core::RandomUtils::Next(static_cast<int32_t>(equipments.size()));
    return CreateDtoWithNewIds(equipments[static_cast<size_t>(drawn)]);
  }
  kLog.Error("Can't find default equipment template for generation");
  // Both lists exist but are empty, so callers can go through them as usual.
  return {{}, {}, std::vector<EquipmentDto::SlotInfo>(), std::vector<items::ItemDto>()};
}

EquipmentDto GenerateStartEquipmentDto(const items::EquipmentData& startEquipment) {
  return CreateDtoWithNewIds(startEquipment);
}

std::unique_ptr<items::Equipment> CreateTemporaryEquipment(
    const EquipmentDto& equipmentDto, const items::IItemTemplatesRepository& itemTemplatesRepository,
    const items::IEquipmentSettingsRepository& equipmentSettingsRepository) {
  // This manager is gone when the function returns, so the items can't be looked up in it later,
  // only through the equipment.
  items::MetaItemsManager itemsManager(itemTemplatesRepository);
  return items::EquipmentFactory::CreateEquipment(itemsManager, equipmentSettingsRepository, equipmentDto);
}

}  // namespace meta::EquipmentManagerUtils
