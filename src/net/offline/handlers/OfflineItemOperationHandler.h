#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/tasks/TaskOwner.h"
#include "items/equipment/IMetaEquipmentManager.h"
#include "meta/api/ItemOperationApi.h"
#include "meta/operations/ItemOperationManager.h"
#include "net/offline/HandlerRegistration.h"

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

// Executes the item operations of players between raids. Allows cheats, because no other players are affected.
class OfflineItemOperationHandler final : public IOfflineHandler, public engine::TaskOwner {
 public:
  OfflineItemOperationHandler(OfflineMetaServer& metaServer, meta::ItemOperationManager& itemOperationManager)
      : _metaServer(metaServer), _itemOperationManager(itemOperationManager) {}
  ~OfflineItemOperationHandler() override { EndTasks(); }

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  engine::Task<meta::ExecuteItemOperationResponse> Execute(meta::ExecuteItemOperationRequest request,
                                                           core::UniqueId accountId);

  OfflineMetaServer& _metaServer;
  meta::ItemOperationManager& _itemOperationManager;
};

}  // namespace net
