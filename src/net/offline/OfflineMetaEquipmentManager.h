/*
 * Answers requests for the equipment of an account from the design data instead of a database. The
 * object keeps just a reference to the repository, which therefore has to outlive it.
 */
#pragma once

#include "items/equipment/EquipmentDataRepositories.h"
#include "items/equipment/IMetaEquipmentManager.h"

namespace net {

// Gives all other accounts the first default equipment.
class OfflineMetaEquipmentManager final : public items::IMetaEquipmentManager {
 public:
  explicit OfflineMetaEquipmentManager(const items::IDefaultEquipmentDataRepository& defaultEquipment)
      : _defaultEquipment(defaultEquipment) {}
  engine::Task<std::optional<items::EquipmentDto>> GetEquipmentFromDatabase(core::UniqueId accountId) override;

 private:
  const items::IDefaultEquipmentDataRepository& _defaultEquipment;
};

}  // namespace net
