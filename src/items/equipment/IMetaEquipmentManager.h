#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "items/dto/ItemDto.h"

namespace items {

// The stored equipments of all accounts; a service of the meta server.
class IMetaEquipmentManager {
 public:
  virtual ~IMetaEquipmentManager() = default;

  // Nothing when the account has no equipment.
  virtual engine::Task<std::optional<EquipmentDto>> GetEquipmentFromDatabase(core::UniqueId accountId) = 0;

  // A manager without any equipment.
  static IMetaEquipmentManager& Null();
};

}  // namespace items
