#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/damage/RepairTask.h"

namespace items {

class RepairScheduler;

// The health of a character's body: in a battle session of the living character, elsewhere of the items of its body
// parts. Body parts are identified by the ids in their templates.
class IHealthDataProvider {
 public:
  virtual ~IHealthDataProvider() = default;

  // The item of each body part, in the order of the slots.
  virtual engine::OrderedMap<int32_t, core::UniqueId> GetBodyPartsItemsIds() const = 0;

  // The sum of all body parts; 0 for a dead character.
  virtual float GetHealth() const = 0;
  virtual float GetMaxHealth() const = 0;
  virtual bool IsFullHealth() const = 0;  // ignores fractions of a point

  // Logs an error for a missing body part.
  virtual void SetBodyPartState(int32_t bodyPartId, const BodyPartState& state) = 0;
  virtual std::optional<BodyPartState> TryGetBodyPartState(int32_t bodyPartId) const = 0;
  // The body part's state; nothing when the part is missing or can't be repaired.
  virtual std::optional<BodyPartState> CanRepairBodyPart(int32_t bodyPartId) const = 0;

  // Plans the repair and does it at once, using up the kits. False when nothing can be repaired, or at the first task
  // that fails; earlier tasks stay done. Throws in a battle session, where repairs take time.
  virtual bool ApplyRepair(const RepairScheduler& repairScheduler, const RepairStrategy& strategy) = 0;
  // Does all repetitions of one task. A task that fails changes nothing.
  virtual bool ApplyRepairTask(const RepairTask& task, const core::UniqueId& bodyPartItemId) = 0;
};

}  // namespace items
