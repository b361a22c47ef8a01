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

// Counts the wear of each item and takes it off in whole segments, so that players aren't told at every step. What is
// left of a segment at the end of the raid is taken off then.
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
  // Null, and the item isn't asked for again, when it doesn't wear (any more). While it does, its part of the current
  // segment that is left is in the map.
  items::ConditionComponent* FindWearing(const core::UniqueId& itemId);
  void TakeOffUsedSegment(const core::UniqueId& itemId, items::ConditionComponent& condition, float& segmentLeft);

  const IBattleSessionConfiguration& _configuration;
  BattleSession& _battleSession;
  core::IEventPublisher& _eventPublisher;
  std::unordered_map<core::UniqueId, float> _segmentsLeft;  // 0 to 1, ahead of the item's own condition
  std::unordered_set<core::UniqueId> _destroyedItems;
};

}  // namespace battle
