#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/wire/AbstractOperation.h"
#include "items/dto/ItemDto.h"
#include "items/events/ItemSpawnOptions.h"

// Messages that keep the clients' copies of items equal to those of the server, apart from operations on items. Each
// player receives only the contents and statuses that this player has already searched.
namespace battle {

// Asks for an item that the client sees for the first time.
class ItemUpdateRequest final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(ItemUpdateRequest)
  explicit ItemUpdateRequest(const core::UniqueId& itemId = {}) : ItemId(itemId) {}

  core::UniqueId ItemId;
};

// The answer to an ItemUpdateRequest; also sent when another player has changed the item.
class ItemUpdatedMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(ItemUpdatedMessage)
  items::ItemDto Item;
  items::ItemsContainerDto ContainerDto;  // without an owner when the contents aren't sent
};

// Asks for the changes in a container or an equipment that the player searches.
class RefreshItemsContainerRequest final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(RefreshItemsContainerRequest)
  explicit RefreshItemsContainerRequest(const core::UniqueId& containerId = {}) : ContainerId(containerId) {}

  core::UniqueId ContainerId;  // an item that lies in no other item, or an equipment
};

class RefreshItemsContainerResponse final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(RefreshItemsContainerResponse)
  std::optional<std::vector<items::ItemsContainerDto>> ItemsContainerData;  // each without the contents of nested items
  std::optional<items::EquipmentDto> EquipmentData;                         // only the slots
};

// Sends the equipment of another player.
class EquipmentUpdatedMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(EquipmentUpdatedMessage)
  int32_t OwnerId = 0;
  core::UniqueId OwnerItemId;  // of the character
  items::EquipmentDto EquipmentDto;
  bool OwnerIsDead = false;
};

// The client asks for an item that only it shows.
class RequestSpawnItemMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(RequestSpawnItemMessage)
  items::ItemDto Item;
  core::UniqueId SpawnSourceId;
  items::ItemSpawnOptions SpawnOptions = items::ItemSpawnOptions::None;
  int32_t PersonalForPlayerId = 0;
  bool IsDynamicBody = false;
  float Mass = 0;
  float Delay = 0;  // seconds
};

}  // namespace battle
