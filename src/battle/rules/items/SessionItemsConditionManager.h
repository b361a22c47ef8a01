#pragma once

#include <unordered_map>
#include <unordered_set>

#include "battle/rules/items/IItemsConditionManager.h"

namespace core {
class ConfigVarManager;
class IEventPublisher;
}  // namespace core

namespace battle {

class BattleSession;
struct IBattleSessionConfiguration;

// Adds up the wear of each item and takes whole segments off its condition, so that players don't get a message at
// every step. The rest of the wear is taken off at the end of the raid.
class SessionItemsConditionManager final : public IItemsConditionManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  SessionItemsConditionManager(const IBattleSessionConfiguration& configuration, BattleSession& battleSession,
                               core::IEventPublisher& eventPublisher)
      : _configuration(configuration), _battleSession(battleSession), _eventPublisher(eventPublisher) {}

  void DecreaseCondition(const core::UniqueId& itemId, items::ConditionDecreaseType decreaseType,
                         float quantity) override;
  void DecreaseCondition(const core::UniqueId& itemId, float quantity) override;
  void IncreaseCondition(const core::UniqueId& itemId, float quantity) override;
  void ApplyFinalConditionForEquipment(items::Equipment& equipment) override;

 private:
  // Null when the item doesn't wear, or no longer does; later calls then skip the item. Otherwise _segmentsLeft has an
  // entry for the item.
  items::ConditionComponent* FindWearing(const core::UniqueId& itemId);
  void TakeOffUsedSegment(const core::UniqueId& itemId, items::ConditionComponent& condition, float& segmentLeft);

  const IBattleSessionConfiguration& _configuration;
  BattleSession& _battleSession;
  core::IEventPublisher& _eventPublisher;
  std::unordered_map<core::UniqueId, float> _segmentsLeft;  // the unused part of each item's current segment, 0 to 1
  std::unordered_set<core::UniqueId> _destroyedItems;
};

}  // namespace battle
