#pragma once

#include "core/values/UniqueId.h"
#include "items/components/ConditionComponent.h"

namespace items {
class Equipment;
}

namespace battle {

// Wears out what players use in a raid.
class IItemsConditionManager {
 public:
  virtual ~IItemsConditionManager() = default;

  // The quantity is in the unit of its type: metres, usages.
  virtual void DecreaseCondition(const core::UniqueId& itemId, items::ConditionDecreaseType decreaseType,
                                 float quantity) = 0;
  // The quantity is in segments of the condition.
  virtual void DecreaseCondition(const core::UniqueId& itemId, float quantity) = 0;
  virtual void IncreaseCondition(const core::UniqueId& itemId, float quantity) = 0;
  // What the raid itself does to a player's things, at its end.
  virtual void ApplyFinalConditionForEquipment(items::Equipment& equipment) = 0;
};

}  // namespace battle
