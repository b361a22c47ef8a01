#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsFilter.h"

// The equipments and inventories that accounts receive, as design data describes them.
namespace items {

// An equipment. Its ids are placeholders: the code that gives it to an account has to assign new ids.
struct EquipmentData {
  ENGINE_RECORD(EquipmentData)
  core::UniqueId Id;
  core::UniqueId SettingsId;
  std::vector<EquipmentDto::SlotInfo> SlotsInfo;
  std::vector<ItemDto> Items;  // each container comes before its content

  // Copies everything.
  EquipmentDto CreateDto() const { return {Id, SettingsId, SlotsInfo, Items}; }
};

// A set of equipments, from which one is chosen at random.
struct EquipmentCollectionData {
  ENGINE_RECORD(EquipmentCollectionData)
  const core::UniqueId& GetId() const { return Id; }

  core::UniqueId Id;
  std::string Alias;                  // for designers
  ItemsFilterPtr UnlockRequirements;  // for any of the account's items; null for no requirement
  std::vector<EquipmentData> Equipments;
};

struct InventoryData {
  ENGINE_RECORD(InventoryData)
  items::ItemDto ItemDto;  // the item of the stash itself
  items::ItemsContainerDto ItemsContainerDto;
};

// The times of the automatic repair of an account's body. All are absent while no automatic repair is running.
struct EquipmentAutoRepairData {
  ENGINE_RECORD(EquipmentAutoRepairData)
  std::optional<engine::UtcTime> AutoRepairStartedAtUtc;
  std::optional<engine::UtcTime> AutoRepairLastUpdatedAtUtc;
  std::optional<engine::UtcTime> AutoRepairWillBeDoneAtUtc;
  std::optional<engine::UtcTime> AutoRepairInitialWillBeDoneAtUtc;

  void Clear() { *this = {}; }
  void SetFrom(const EquipmentAutoRepairData& source) { *this = source; }
};

}  // namespace items
