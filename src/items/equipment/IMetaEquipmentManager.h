#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "items/dto/ItemDto.h"

namespace items {

// Knows the stored equipments of all accounts; a service of the meta side.
class IMetaEquipmentManager {
 public:
  virtual ~IMetaEquipmentManager() = default;

  // Nothing when it has none.
  virtual engine::Task<std::optional<EquipmentDto>> GetEquipmentFromDatabase(core::UniqueId accountId) = 0;

  // Has none of any account.
  static IMetaEquipmentManager& Null();
};

}  // namespace items
