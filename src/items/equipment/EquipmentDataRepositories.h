#pragma once

#include "core/data/MultiObjectDataRepository.h"
#include "core/data/SingleObjectDataRepository.h"
#include "items/equipment/EquipmentData.h"

// The repositories of the equipments and inventories that accounts receive.
namespace items {

using IDefaultEquipmentDataRepository = core::IMultiObjectDataRepository<EquipmentCollectionData, core::UniqueId>;
// Replaces the equipment after a death, and missing items.
class DefaultEquipmentDataRepository final
    : public core::MultiObjectDataRepository<EquipmentCollectionData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "default_equipment.json"; }
};

// An interface for each file, because the files have the same type of record.
class IStartEquipmentDataRepository : public core::ISingleObjectDataRepository<EquipmentData> {};
class IOfflineEquipmentDataRepository : public core::ISingleObjectDataRepository<EquipmentData> {};
class ITutorialEquipmentDataRepository : public core::ISingleObjectDataRepository<EquipmentData> {};
class IDemoEquipmentDataRepository : public core::ISingleObjectDataRepository<EquipmentData> {};
class IDefaultInventoryDataRepository : public core::ISingleObjectDataRepository<InventoryData> {};
class IOfflineInventoryDataRepository : public core::ISingleObjectDataRepository<InventoryData> {};
class IDemoInventoryDataRepository : public core::ISingleObjectDataRepository<InventoryData> {};

// The equipment of a new account.
class StartEquipmentDataRepository final
    : public core::SingleObjectDataRepository<EquipmentData, IStartEquipmentDataRepository> {
 public:
  std::string_view FilePath() const override { return "start_account_equipment.json"; }
};
// The equipment of a new account while "offline.use_offline_start_equipment" is on.
class OfflineEquipmentDataRepository final
    : public core::SingleObjectDataRepository<EquipmentData, IOfflineEquipmentDataRepository> {
 public:
  std::string_view FilePath() const override { return "offline_account_equipment.json"; }
};
class TutorialEquipmentDataRepository final
    : public core::SingleObjectDataRepository<EquipmentData, ITutorialEquipmentDataRepository> {
 public:
  std::string_view FilePath() const override { return "tutorial_account_equipment.json"; }
};
class DemoEquipmentDataRepository final
    : public core::SingleObjectDataRepository<EquipmentData, IDemoEquipmentDataRepository> {
 public:
  std::string_view FilePath() const override { return "demo_equipment.json"; }
};
// The inventory of a new account.
class DefaultInventoryDataRepository final
    : public core::SingleObjectDataRepository<InventoryData, IDefaultInventoryDataRepository> {
 public:
  std::string_view FilePath() const override { return "default_inventory.json"; }
};
class OfflineInventoryDataRepository final
    : public core::SingleObjectDataRepository<InventoryData, IOfflineInventoryDataRepository> {
 public:
  std::string_view FilePath() const override { return "offline_account_inventory.json"; }
};
class DemoInventoryDataRepository final
    : public core::SingleObjectDataRepository<InventoryData, IDemoInventoryDataRepository> {
 public:
  std::string_view FilePath() const override { return "demo_inventory.json"; }
};

}  // namespace items
