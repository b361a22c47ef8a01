#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "items/dto/ItemDto.h"
#include "items/filters/IItemsFilter.h"

// The loadouts and inventories that accounts are given.
namespace items {

// A loadout. Its ids are only good within it: whoever hands it out gives new ones.
struct EquipmentData {
  ENGINE_RECORD(EquipmentData)
  core::UniqueId Id;
  core::UniqueId SettingsId;
  std::vector<EquipmentDto::SlotInfo> SlotsInfo;
  std::vector<ItemDto> Items;  // each container before what is inside it

  // Shares nothing with the data.
  EquipmentDto CreateDto() const { return {Id, SettingsId, SlotsInfo, Items}; }
};

// Loadouts of which one is drawn.
struct EquipmentCollectionData {
  ENGINE_RECORD(EquipmentCollectionData)
  const core::UniqueId& GetId() const { return Id; }

  core::UniqueId Id;
  std::string Alias;                  // for designers
  ItemsFilterPtr UnlockRequirements;  // for the account's items, any of them; everybody gets it without one
  std::vector<EquipmentData> Equipments;
};

struct InventoryData {
  ENGINE_RECORD(InventoryData)
  items::ItemDto ItemDto;  // the stash itself
  items::ItemsContainerDto ItemsContainerDto;
};

// When the body of an account repairs itself. All absent while it doesn't.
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
