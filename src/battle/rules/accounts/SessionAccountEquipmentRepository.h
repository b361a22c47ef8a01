/*
 * Keeps three records per account's equipment, which are filled together by SetEquipmentFor and
 * cleared together by TakeBackEquipmentOf: the live object, its initial copy and its id.
 * Forgetting an account's equipment leaves all three untouched.
 */
#pragma once

#include <memory>

#include "battle/rules/accounts/ISessionAccountEquipmentRepository.h"
#include "engine/base/OrderedMap.h"
#include "items/dto/ItemIdCollisionResolver.h"
#include "items/equipment/EquipmentSettingsRepository.h"

namespace battle {

// Makes live equipments from the DTOs that the meta services, or the shelter, send for an account.
class SessionAccountEquipmentRepository final : public ISessionAccountEquipmentRepository {
 public:
  // The items manager and the settings repository are held by reference, so they have to outlive
  // this object.
  SessionAccountEquipmentRepository(items::IItemsManager& itemsManager,
                                    const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                    items::IIdProvider& idProvider)
      : _itemsManager(itemsManager),
        _equipmentSettingsRepository(equipmentSettingsRepository),
        _itemIdCollisionResolver(itemsManager, idProvider) {}

  void SetEquipmentFor(const core::UniqueId& accountId, items::EquipmentDto equipment, bool preserveMint) override;
  // Null if nothing was set for the account. The repository keeps ownership, and the pointer
  // dangles once the equipment is taken back.
  items::Equipment* GetEquipment(const core::UniqueId& accountId) override;
  void ForgetEquipmentFor(const core::UniqueId&) override {}  // does nothing: other players may hold the items by now
  void TakeBackEquipmentOf(const core::UniqueId& accountId) override;
  std::vector<items::SessionEquipmentDto> GetFinishedSessionEquipments(
      const std::string& sessionId,
      std::span<const meta::AccountFinishedSessionParameter> finishedSessions) const override;
  // Expects an account whose equipment was set and not taken back since; the copy is erased along
  // with the live equipment.
  const items::EquipmentDto& GetEquipmentBeforeSession(const core::UniqueId& accountId) const override {
    return _copyOfInitialEquipments.At(accountId);
  }

 private:
  items::IItemsManager& _itemsManager;
  const items::IEquipmentSettingsRepository& _equipmentSettingsRepository;
  items::ItemIdCollisionResolver _itemIdCollisionResolver;
  engine::OrderedMap<core::UniqueId, std::unique_ptr<items::Equipment>> _activeEquipments;  // by account
  engine::OrderedMap<core::UniqueId, items::EquipmentDto> _copyOfInitialEquipments;
  // A new equipment whose id is in here gets another id. Taking an equipment back frees its id for
  // use again.
  engine::OrderedSet<core::UniqueId> _everExistedEquipmentIds;
};

}  // namespace battle
