#pragma once

#include <unordered_map>
#include <vector>

#include "battle/rules/items/ItemMessages.h"
#include "core/wire/IOperationHandler.h"
#include "engine/scope/EntryPoints.h"
#include "items/events/ItemEvents.h"

namespace core {
class EventManager;
class OperationProcessor;
}  // namespace core
namespace items {
class IItemStatusProvider;
}

namespace battle {

class BattleSession;

// Clients of players who search a container request its contents again and again. Answers with the changes since the
// last request, for which it keeps a version of each container and equipment of the session. Only for battle servers.
class ContainerVersionManager final : public engine::IStartable,
                                      private core::GenericOperationHandler<RefreshItemsContainerRequest> {
 public:
  ContainerVersionManager(const BattleSession& battleSession, core::EventManager& eventManager,
                          core::OperationProcessor& operationProcessor)
      : _battleSession(battleSession), _eventManager(eventManager), _operationProcessor(operationProcessor) {}
  ~ContainerVersionManager() override;

  void Start() override;

  // Whether the container has changed since the player last received it. True when the player never has.
  bool IsContainerChanged(int32_t playerId, const core::UniqueId& containerId);
  void UpdatePlayerContainerVersion(int32_t playerId, const core::UniqueId& containerId);

 private:
  // By the id of the container's item, or of the equipment. Missing ones have version 0.
  using ContainersVersion = std::unordered_map<core::UniqueId, uint32_t>;

  void HandleOperation(const RefreshItemsContainerRequest& request, const core::ConnectionIdPtr& sender) override;
  bool TryRefreshItemsContainer(const core::UniqueId& containerId, int32_t playerId,
                                RefreshItemsContainerResponse& response);
  bool TryRefreshEquipment(const core::UniqueId& equipmentId, int32_t playerId,
                           RefreshItemsContainerResponse& response);
  // Also gathers the containers inside that the player has searched.
  void GatherContainerDtos(const items::Item& container, int32_t playerId,
                           std::vector<items::ItemsContainerDto>& containers);
  void GatherChangedContainer(const items::Item& container, int32_t playerId,
                              std::vector<items::ItemsContainerDto>& containers);
  void HandleContainerChanged(const core::UniqueId& containerId);
  void HandleItemChanged(const core::UniqueId& itemId);

  const BattleSession& _battleSession;
  core::EventManager& _eventManager;
  core::OperationProcessor& _operationProcessor;
  ContainersVersion _containersVersion;
  std::unordered_map<int32_t, ContainersVersion> _playerContainersVersion;
};

}  // namespace battle
