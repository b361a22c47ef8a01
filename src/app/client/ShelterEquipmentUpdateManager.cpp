/*
 * Collects container changes in one flag and, at the next Tick, applies the account's equipment to
 * the equipment with the same id in both battle sessions. The event handler sets the flag only
 * once InitializeFrom has provided the account, which is why Tick uses the account and the
 * sessions without a check.
 */
#include "app/client/ShelterEquipmentUpdateManager.h"

#include <algorithm>
#include <utility>

#include "battle/rules/session/BattleSession.h"
#include "engine/log/Log.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "meta/account/Account.h"

namespace app {

static const engine::Logger kLog = engine::Logger::Get("ShelterEquipmentUpdateManager");

ShelterEquipmentUpdateManager::ShelterEquipmentUpdateManager(core::EventManager& eventManager)
    : _eventManager(eventManager) {
  _eventManager.Subscribe<items::ContainerChangedEventArgs>(
      [this](const items::ContainerChangedEventArgs& changed) {
        const items::Equipment* equipment = _account ? _account->GetEquipment() : nullptr;
        // Also set without an equipment: the next Tick then reports that.
        _needPublishEquipmentChanged |= _account && (!equipment || IsPartOf(changed.ContainerItemId, *equipment));
      },
      this);
}

ShelterEquipmentUpdateManager::~ShelterEquipmentUpdateManager() {
  _eventManager.UnsubscribeByKey(this);
}

void ShelterEquipmentUpdateManager::InitializeFrom(const meta::Account& account, battle::BattleSession& client,
                                                   battle::BattleSession& server) {
  _account = &account;
  _clientSession = &client;
  _serverSession = &server;
}

// Changes are reported by container id, so this accepts the equipment's own id, that of an
// equipped item, or that of an item from an equipped item's container.
bool ShelterEquipmentUpdateManager::IsPartOf(const core::UniqueId& containerItemId, const items::Equipment& equipment) {
  if (containerItemId == equipment.Id()) return true;
  return std::ranges::any_of(equipment.GetEquippedItems(), [&](const auto& equipped) {
    const items::Item& item = equipped.item;
    if (item.Id() == containerItemId) return true;
    if (!item.Container()) return false;
    for (const items::Item& inner : item.Container()->GetItems(true))
      if (inner.Id() == containerItemId) return true;
    return false;
  });
}

void ShelterEquipmentUpdateManager::Tick() {
  if (!_needPublishEquipmentChanged) return;
  const items::Equipment* equipment = _account->GetEquipment();
  if (!equipment) {
    // The exchange returns the old value, so a lasting lack of equipment is logged once. The
    // change flag stays set, and later Ticks look again.
    if (!std::exchange(_isMissingEquipmentReported, true)) kLog.Error("Can't find equipment account");
    return;
  }
  // Clearing the second flag lets a new loss of the equipment be logged again.
  _needPublishEquipmentChanged = _isMissingEquipmentReported = false;
  const items::EquipmentDto dto =
      items::EquipmentFactory::CreateSlotsOnlyDataDtoFrom(*equipment, items::ItemSlotAccess::ForOwner);
  for (battle::BattleSession* session : {_clientSession, _serverSession}) {
    items::Equipment* worn = session->FindEquipment(dto.Id);
    if (!worn) {
      kLog.Error("Can't find player equipment with id {Id}", dto.Id);
      // Goes on with the other session, which may well have the equipment.
      continue;
    }
    kLog.Debug("Applying changes to equipment while update equipment in battleSession (equipmentId={equipmentId})",
               dto.Id);
    items::EquipmentFactory::ApplyChanges(session->ItemsManager(), *worn, dto);
  }
}

}  // namespace app
