#pragma once

#include <memory>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/account/ILeaderboardManager.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace core {
class EventManager;
}

namespace ui {

// Loads the rankings and the equipment of other players, each once during a stay in the shelter. When a player has
// changed their name, the rankings are loaded again.
class UiLeaderboardManager final : public engine::TaskOwner {
 public:
  struct Leaderboard {
    std::vector<items::LeaderboardTopProjection> Top;  // the best player first
    items::LeaderboardTopProjection MyRating;          // the player's own row; its account is empty if there is none
  };
  struct LeaderboardAnswer {
    std::shared_ptr<const UiLeaderboardManager::Leaderboard> Leaderboard;  // null if the request failed
    items::ErrorInfo ErrorInfo;
  };
  struct EquipmentAnswer {
    bool Success = false;
    items::Equipment* Equipment = nullptr;  // valid as long as the manager; null for players without equipment
    items::ErrorInfo ErrorInfo;
  };

  // All arguments have to outlive the manager.
  UiLeaderboardManager(items::IItemsOperationProcessor& itemsOperationProcessor,
                       const items::IItemTemplatesRepository& itemTemplatesRepository,
                       const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                       core::EventManager& eventManager);
  ~UiLeaderboardManager();

  engine::Task<LeaderboardAnswer> GetLeaderboard(items::LeaderboardType leaderboardType);
  engine::Task<EquipmentAnswer> GetEquipment(core::UniqueId accountId);
  void ClearLeaderboardCache() { _leaderboardsCache.Clear(); }

 private:
  struct Outfit;

  engine::Task<items::IItemsOperationProcessor::OperationResult> Ask(items::ItemOperationPtr request);

  items::IItemsOperationProcessor& _itemsOperationProcessor;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  const items::IEquipmentSettingsRepository& _equipmentSettingsRepository;
  core::EventManager& _eventManager;
  engine::OrderedMap<items::LeaderboardType, std::shared_ptr<const Leaderboard>> _leaderboardsCache;
  engine::OrderedMap<core::UniqueId, std::unique_ptr<Outfit>> _equipmentsCache;  // by the id of the account
};

}  // namespace ui
