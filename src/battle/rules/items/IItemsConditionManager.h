#pragma once

#include "core/values/UniqueId.h"
#include "items/components/ConditionComponent.h"

namespace items {
class Equipment;
}

namespace battle {

// Wears out the items that players use in a raid.
class IItemsConditionManager {
 public:
  virtual ~IItemsConditionManager() = default;

  // `quantity` is in the unit of the decrease type: metres or usages.
  virtual void DecreaseCondition(const core::UniqueId& itemId, items::ConditionDecreaseType decreaseType,
                                 float quantity) = 0;
  // `quantity` is in segments of the condition.
  virtual void DecreaseCondition(const core::UniqueId& itemId, float quantity) = 0;
  virtual void IncreaseCondition(const core::UniqueId& itemId, float quantity) = 0;
  // Applies the wear that each raid causes at its end, whatever the player did.
  virtual void ApplyFinalConditionForEquipment(items::Equipment& equipment) = 0;
};

}  // namespace battle
