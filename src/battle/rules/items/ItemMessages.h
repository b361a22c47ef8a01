#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/wire/AbstractOperation.h"
#include "items/dto/ItemDto.h"
#include "items/events/ItemSpawnOptions.h"

// By these the clients' copies of items follow those of the server, apart from what operations on items do. Everybody
// is told about items as his player knows them: what he has searched, and their statuses.
namespace battle {

// Asks for an item that has come into the client's sight.
class ItemUpdateRequest final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(ItemUpdateRequest)
  explicit ItemUpdateRequest(const core::UniqueId& itemId = {}) : ItemId(itemId) {}

  core::UniqueId ItemId;
};

// The answer; also sent when others have changed the item.
class ItemUpdatedMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(ItemUpdatedMessage)
  items::ItemDto Item;
  items::ItemsContainerDto ContainerDto;  // without an owner when nothing is told of the contents
};

// Asks for what has changed in something that the player searches.
class RefreshItemsContainerRequest final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(RefreshItemsContainerRequest)
  explicit RefreshItemsContainerRequest(const core::UniqueId& containerId = {}) : ContainerId(containerId) {}

  core::UniqueId ContainerId;  // an item that lies in no other, or an equipment
};

class RefreshItemsContainerResponse final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(RefreshItemsContainerResponse)
  std::optional<std::vector<items::ItemsContainerDto>> ItemsContainerData;  // each without what lies deeper
  std::optional<items::EquipmentDto> EquipmentData;                         // the slots alone
};

// What another player wears.
class EquipmentUpdatedMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(EquipmentUpdatedMessage)
  int32_t OwnerId = 0;
  core::UniqueId OwnerItemId;  // of the character
  items::EquipmentDto EquipmentDto;
  bool OwnerIsDead = false;
};

// The client makes an item appear by itself.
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
