/*
 * Turns an equipment DTO into a live equipment per account and keeps a copy of its initial state
 * beside it. The ids are made unique first, then the live object is built, and the copy is taken
 * from that object. At the end of a session the copy's item ids are looked up in the items manager
 * to find what still exists. Taking an equipment back removes all traces of it, after which the
 * account can be set again.
 */
#include "battle/rules/accounts/SessionAccountEquipmentRepository.h"

#include "engine/log/Log.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/IItemsManager.h"
#include "meta/api/GameSessionApi.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("SessionAccountEquipmentRepository");

void SessionAccountEquipmentRepository::SetEquipmentFor(const core::UniqueId& accountId, items::EquipmentDto equipment,
                                                        bool preserveMint) {
  // The first equipment stays in force until it is taken back; a repeated call changes nothing.
  if (_activeEquipments.Has(accountId)) return kLog.Info("Equipment already set (accountId={accountId})", accountId);
  kLog.Info("Setting equipment (accountId={accountId};equipmentId={equipmentId})", accountId, equipment.Id);
  while (_everExistedEquipmentIds.Has(equipment.Id)) equipment.Id = core::UniqueId::New();
  // Must precede the creation below, which registers items under the ids in the DTO.
  _itemIdCollisionResolver.ReassignIdsIfNecessary(equipment);

  std::unique_ptr<items::Equipment> active =
      items::EquipmentFactory::CreateEquipment(_itemsManager, _equipmentSettingsRepository, equipment);
  if (!preserveMint) items::EquipmentUtils::SetNonMint(*active);
  // Copied from the live equipment and not from the argument, so it has the final ids and mint
  // state. GetFinishedSessionEquipments relies on these ids.
  _copyOfInitialEquipments.Set(accountId, items::EquipmentFactory::CreateDtoFrom(*active));
  _everExistedEquipmentIds.Add(active->Id());
  _activeEquipments.Set(accountId, std::move(active));
}

items::Equipment* SessionAccountEquipmentRepository::GetEquipment(const core::UniqueId& accountId) {
  const auto* equipment = _activeEquipments.Find(accountId);
  return equipment ? equipment->get() : nullptr;
}

// Does nothing for an unknown account. The entry in _activeEquipments goes last, because erasing
// it destroys the equipment that the lines before still use.
void SessionAccountEquipmentRepository::TakeBackEquipmentOf(const core::UniqueId& accountId) {
  const items::Equipment* equipment = GetEquipment(accountId);
  if (!equipment) return;
  items::EquipmentUtils::Erase(*equipment, _itemsManager);
  _everExistedEquipmentIds.Erase(equipment->Id());
  _copyOfInitialEquipments.Erase(accountId);
  _activeEquipments.Erase(accountId);
}

std::vector<items::SessionEquipmentDto> SessionAccountEquipmentRepository::GetFinishedSessionEquipments(
    const std::string& sessionId, std::span<const meta::AccountFinishedSessionParameter> finishedSessions) const {
  std::vector<items::SessionEquipmentDto> left;
  for (const meta::AccountFinishedSessionParameter& finished : finishedSessions) {
    const items::EquipmentDto* before = _copyOfInitialEquipments.Find(finished.AccountId);
    // Such an account is left out of the result; the others are still handled.
    if (!before || !before->Items) {
      kLog.Error("Can't find equipment before session");
      continue;
    }
    std::vector<items::ItemDto> items;
    // If an account came with A, B and C and B no longer exists, this gives A and C, in their
    // present state and not as they were at the start.
    for (const items::ItemDto& item : *before->Items)
      if (const items::Item* existing = _itemsManager.Find(item.Id))
        items.push_back(items::ItemFactory::CreateDtoFrom(*existing));
    // Added even when no item is left, with an empty list.
    left.push_back({finished.AccountId, sessionId, std::move(items)});
  }
  return left;
}

}  // namespace battle
