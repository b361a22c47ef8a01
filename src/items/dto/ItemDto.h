#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/types/TypeInfo.h"
#include "items/dto/ItemDtoAdditionalDataContainer.h"
#include "items/model/Cell.h"

// Items as they travel and are stored. All of these are plain values.
namespace items {

struct ItemDto {
  ENGINE_RECORD(ItemDto)
  core::UniqueId Id;
  core::UniqueId ParentId;  // empty without a parent
  core::UniqueId TemplateId;
  bool IsInspected = false;  // of a container
  Cell Position;             // in the parent. None when there is no parent, or for the first free place
  std::optional<ItemDtoAdditionalDataContainer> AdditionalData;  // absent when no component has anything to tell

  std::string ToLogText() const;
};

struct ItemsContainerDto {
  ENGINE_RECORD(ItemsContainerDto)
  core::UniqueId OwnerItemId;
  // Everything inside, each container followed by its own contents. Absent when nothing is said about the contents,
  // which differs from an empty container.
  std::optional<std::vector<ItemDto>> Items;
};

struct ItemWithContainerDto {
  ENGINE_RECORD(ItemWithContainerDto)
  ItemDto Item;
  std::optional<ItemsContainerDto> Container;  // of a container
};

// The account's stash.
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
    core::UniqueId ItemId;  // one of Items
  };

  core::UniqueId Id;
  core::UniqueId SettingsId;
  std::optional<std::vector<SlotInfo>> SlotsInfo;
  std::optional<std::vector<ItemDto>> Items;  // with everything inside them
};

struct EquipmentDtoResult {
  ENGINE_RECORD(EquipmentDtoResult)
  items::EquipmentDto EquipmentDto;
  std::optional<engine::UtcTime> AutoRepairStartedAtUtc;
  std::optional<engine::UtcTime> AutoRepairLastUpdatedAtUtc;
  std::optional<engine::UtcTime> AutoRepairWillBeDoneAtUtc;
  std::optional<engine::UtcTime> AutoRepairInitialWillBeDoneAtUtc;
};

// What a player left behind in a battle session.
struct SessionEquipmentDto {
  ENGINE_RECORD(SessionEquipmentDto)
  core::UniqueId AccountId;
  std::string SessionId;
  std::optional<std::vector<ItemDto>> LeftInSessionItems;
};

}  // namespace items
