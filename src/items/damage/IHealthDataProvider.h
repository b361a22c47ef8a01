#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/damage/RepairTask.h"

namespace items {

class RepairScheduler;

// The health of a character's body: of the living one in a battle session, of the items that it is made of elsewhere.
// Parts are named by the numbers that their templates give them.
class IHealthDataProvider {
 public:
  virtual ~IHealthDataProvider() = default;

  // All parts, in the order of their slots, with the items that they are.
  virtual engine::OrderedMap<int32_t, core::UniqueId> GetBodyPartsItemsIds() const = 0;

  // Over all parts; 0 for the dead.
  virtual float GetHealth() const = 0;
  virtual float GetMaxHealth() const = 0;
  virtual bool IsFullHealth() const = 0;  // but for fractions

  // Logs an Error for a part that isn't there.
  virtual void SetBodyPartState(int32_t bodyPartId, const BodyPartState& state) = 0;
  virtual std::optional<BodyPartState> TryGetBodyPartState(int32_t bodyPartId) const = 0;
  // Its state, unless it is missing or past repair.
  virtual std::optional<BodyPartState> CanRepairBodyPart(int32_t bodyPartId) const = 0;

  // Plans the repair and does it at once, using up the kits. False when there is nothing to do, or at the first task
  // that fails; those before it stay done. Throws in a battle session, where repairs take their time.
  virtual bool ApplyRepair(const RepairScheduler& repairScheduler, const RepairStrategy& strategy) = 0;
  // All repetitions of one task. Nothing has changed when it fails.
  virtual bool ApplyRepairTask(const RepairTask& task, const core::UniqueId& bodyPartItemId) = 0;
};

}  // namespace items
