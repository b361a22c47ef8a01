#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/types/TypeInfo.h"
#include "items/model/Cell.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

// Items in the form in which they are sent and stored. All of these are plain values.
namespace items {

struct ItemDto {
  ENGINE_RECORD(ItemDto)
  core::UniqueId Id;
  core::UniqueId ParentId;  // empty for an item without a parent
  core::UniqueId TemplateId;
  bool IsInspected = false;  // for containers
  Cell Position;             // the cell in the parent. None without a parent, and for the first free cell
  std::optional<ItemDtoAdditionalDataContainer> AdditionalData;  // absent when no component has any state to store

  std::string ToLogText() const;
};

struct ItemsContainerDto {
  ENGINE_RECORD(ItemsContainerDto)
  core::UniqueId OwnerItemId;
  // All items in the container at any depth, each container followed by its content. Absent when the content is
  // unknown, which differs from an empty list.
  std::optional<std::vector<ItemDto>> Items;
};

struct ItemWithContainerDto {
  ENGINE_RECORD(ItemWithContainerDto)
  ItemDto Item;
  std::optional<ItemsContainerDto> Container;  // absent for items that are no containers
};

// The stash of an account.
struct InventoryDto {
  ENGINE_RECORD(InventoryDto)
  items::ItemDto ItemDto;
  items::ItemsContainerDto ItemsContainerDto;
};

struct EquipmentDto {
  ENGINE_RECORD(EquipmentDto)

  struct SlotInfo {
    ENGINE_RECORD(SlotInfo)
    int32_t Index = 0;
    core::UniqueId ItemId;  // the id of an item in Items
  };

  core::UniqueId Id;
  core::UniqueId SettingsId;
  std::optional<std::vector<SlotInfo>> SlotsInfo;
  std::optional<std::vector<ItemDto>> Items;  // the items in the slots, with all of their content
};

struct EquipmentDtoResult {
  ENGINE_RECORD(EquipmentDtoResult)
  items::EquipmentDto EquipmentDto;
  std::optional<engine::UtcTime> AutoRepairStartedAtUtc;
  std::optional<engine::UtcTime> AutoRepairLastUpdatedAtUtc;
  std::optional<engine::UtcTime> AutoRepairWillBeDoneAtUtc;
  std::optional<engine::UtcTime> AutoRepairInitialWillBeDoneAtUtc;
};

// The equipment that a player left behind in a battle session.
struct SessionEquipmentDto {
  ENGINE_RECORD(SessionEquipmentDto)
  core::UniqueId AccountId;
  std::string SessionId;
  std::optional<std::vector<ItemDto>> LeftInSessionItems;
};

}  // namespace items
