/*
 * Builds a DTO from the first default equipment, which has to exist, whatever the account.
 */
#include "net/offline/OfflineMetaEquipmentManager.h"

namespace net {

engine::Task<std::optional<items::EquipmentDto>> OfflineMetaEquipmentManager::GetEquipmentFromDatabase(core::UniqueId) {
  co_return _defaultEquipment.GetAllData().at(0)->Equipments.at(0).CreateDto();
}

}  // namespace net
