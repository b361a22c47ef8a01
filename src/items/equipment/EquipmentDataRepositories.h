#pragma once

#include "core/data/MultiObjectDataRepository.h"
#include "core/data/SingleObjectDataRepository.h"
#include "items/equipment/EquipmentData.h"

// The files with the loadouts and inventories that accounts are given.
namespace items {

using IDefaultEquipmentDataRepository = core::IMultiObjectDataRepository<EquipmentCollectionData, core::UniqueId>;
// After a death, and for items that are missing.
class DefaultEquipmentDataRepository final
    : public core::MultiObjectDataRepository<EquipmentCollectionData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "default_equipment.json"; }
};

// Several files hold the same kind of record, so each has an interface of its own.
class IStartEquipmentDataRepository : public core::ISingleObjectDataRepository<EquipmentData> {};
class IOfflineEquipmentDataRepository : public core::ISingleObjectDataRepository<EquipmentData> {};
class ITutorialEquipmentDataRepository : public core::ISingleObjectDataRepository<EquipmentData> {};
class IDemoEquipmentDataRepository : public core::ISingleObjectDataRepository<EquipmentData> {};
class IDefaultInventoryDataRepository : public core::ISingleObjectDataRepository<InventoryData> {};
class IOfflineInventoryDataRepository : public core::ISingleObjectDataRepository<InventoryData> {};
class IDemoInventoryDataRepository : public core::ISingleObjectDataRepository<InventoryData> {};

// A new account's.
class StartEquipmentDataRepository final
    : public core::SingleObjectDataRepository<EquipmentData, IStartEquipmentDataRepository> {
 public:
  std::string_view FilePath() const override { return "start_account_equipment.json"; }
};
// The same while "offline.use_offline_start_equipment" is on.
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
// A new account's.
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
