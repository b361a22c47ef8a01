#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "battle/rules/accounts/ISessionAccountEquipmentRepository.h"
#include "engine/base/OrderedMap.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/model/ItemTemplatesRepository.h"

namespace core {
class ConfigVarManager;
class JsonAbstractionSerializer;
}  // namespace core
namespace items {
class IItemsManager;
}

namespace battle {

class BattleSession;

// The equipments of accounts, as read from a design data file.
struct AccountEquipmentDataList {
  ENGINE_RECORD(AccountEquipmentDataList)

  struct ItemInfo {
    ENGINE_RECORD(ItemInfo)
    ItemInfo();  // in the source: the compiler needs one before it knows the default values below
    enum class Type : int32_t { FixedId = 0, RandomInCategory = 1 };
    friend void Describe(engine::TypeBuilder<Type>& t);

    Type ItemType = Type::FixedId;
    core::UniqueId TemplateId;
    int32_t Quantity = 0;  // size of the stack; 0: the template's default
    int32_t CategoryId = 0;
    core::UniqueId CartridgeDataId;  // the cartridges that fill a magazine; may be empty
    std::vector<ItemInfo> NestedItems;
  };
  struct EquipmentInfo {
    ENGINE_RECORD(EquipmentInfo)
    items::EquipmentSlotType SlotType{};
    std::optional<AccountEquipmentDataList::ItemInfo> ItemInfo;
  };
  struct AccountEquipment {
    ENGINE_RECORD(AccountEquipment)
    core::UniqueId AccountId;
    std::vector<EquipmentInfo> Data;
  };

  std::vector<AccountEquipment> AccountEquipments;
};

// For sessions without meta services: each request for an equipment makes a new one from a file.
class OfflineSessionAccountEquipmentRepository : public ISessionAccountEquipmentRepository {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Reads the file with the equipments.
  OfflineSessionAccountEquipmentRepository(BattleSession& battleSession,
                                           const items::IItemTemplatesRepository& itemTemplatesRepository,
                                           const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                           const core::JsonAbstractionSerializer& serializer);

  void SetEquipmentFor(const core::UniqueId&, items::EquipmentDto, bool) override {}
  items::Equipment* GetEquipment(const core::UniqueId& accountId) override;
  void ForgetEquipmentFor(const core::UniqueId&) override {}
  std::vector<items::SessionEquipmentDto> GetFinishedSessionEquipments(
      const std::string&, std::span<const meta::AccountFinishedSessionParameter>) const override {
    return {};
  }
  const items::EquipmentDto& GetEquipmentBeforeSession(const core::UniqueId& accountId) const override {
    return _initialEquipments.At(accountId);
  }

 protected:
  using Entry = AccountEquipmentDataList::AccountEquipment;
  // What the file says about the account; null if it says nothing.
  const Entry* FindOwnEntry(const core::UniqueId& accountId) const;
  // What the account gets: its own entry, else that for everybody. Null for an empty equipment.
  virtual const Entry* FindEntry(const core::UniqueId& accountId) const;

 private:
  const items::EquipmentSettingsData& FindSettings(const core::UniqueId& accountId) const;
  void Equip(items::Equipment& equipment, const AccountEquipmentDataList::EquipmentInfo& info);
  items::ItemPtr CreateItem(const AccountEquipmentDataList::ItemInfo& info);
  items::ItemPtr CreateRandomItem(int32_t categoryId);
  void FillMagazine(items::Item& magazine, const core::UniqueId& cartridgeTemplateId);
  void FillDefaultModules(items::Item& weapon);

  BattleSession& _battleSession;
  items::IItemsManager& _itemsManager;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  const items::IEquipmentSettingsRepository& _equipmentSettingsRepository;
  AccountEquipmentDataList _accountEquipmentData;
  std::vector<std::unique_ptr<items::Equipment>> _equipments;  // every equipment that was handed out
  engine::OrderedMap<core::UniqueId, items::EquipmentDto> _initialEquipments;
};

// For demonstrations: accounts without an entry wear the clothes of the demonstration's account, each its own.
class DemoOfflineSessionAccountEquipmentRepository final : public OfflineSessionAccountEquipmentRepository {
 public:
  using OfflineSessionAccountEquipmentRepository::OfflineSessionAccountEquipmentRepository;

 protected:
  const Entry* FindEntry(const core::UniqueId& accountId) const override;
};

}  // namespace battle
