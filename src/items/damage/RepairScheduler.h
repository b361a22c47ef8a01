#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/damage/RepairTask.h"
#include "items/data/RepairSettingsData.h"

namespace items {

class IAccountItemsProvider;
class IHealthDataProvider;
class IItemsManager;
class IReadOnlyAttributeHost;

// Plans the repair of a character's body: which body parts, in which order, with which kits, and how long each step
// takes. Changes nothing: operations carry the plans out.
class RepairScheduler {
 public:
  // All arguments have to outlive the scheduler. Automatic repairs don't use `itemsProvider`.
  RepairScheduler(const RepairSettingsData& settings, const IAccountItemsProvider& itemsProvider,
                  const IHealthDataProvider& healthDataProvider, const IReadOnlyAttributeHost& attributes,
                  const IItemsManager& itemsManager)
      : _settings(settings),
        _itemsProvider(itemsProvider),
        _healthDataProvider(healthDataProvider),
        _attributes(attributes),
        _itemsManager(itemsManager) {}

  const RepairSettingsData& Settings() const { return _settings; }

  // Empty when nothing can be repaired.
  std::vector<RepairTask> BuildRepairStrategy(const RepairStrategy& strategy) const;
  bool VerifyRepairStrategy(const RepairStrategy& strategy) const;
  // The price of a full or automatic repair; nothing when nothing can be repaired. Throws for other strategies, which
  // use up a kit instead.
  std::optional<PriceDto> EstimateRepairStrategy(const RepairStrategy& strategy) const;

  // Whether the body is damaged, but none of the damaged parts can be repaired.
  bool CanNotRepairDestroyedBodyParts() const;
  // All statuses that can be repaired now on some body part.
  BodyPartStatus GetBodyPartsMaskForRepair() const;
  // Whether any of these statuses can be repaired now on the body part.
  bool CheckBodyPartToRepair(int32_t bodyPartId, BodyPartStatus statuses) const;
  BodyPartStatus GetBodyPartStatus(int32_t bodyPartId) const;

  // The statuses that prevent the repair of `statusToRepair` on a body part.
  BodyPartStatus GetRestricts(BodyPartStatus statusToRepair) const;

 private:
  class Plan;
  // Plans at most `sizeLimit` tasks.
  std::vector<RepairTask> MakePlan(const RepairStrategy& strategy, size_t sizeLimit) const;

  // Whether the status can be repaired on a body part with the current statuses.
  bool CanRemoveStatus(BodyPartStatus current, BodyPartStatus statusToRepair) const {
    return HasStatus(current, statusToRepair) && !HasStatus(current, GetRestricts(statusToRepair));
  }

  const RepairSettingsData& _settings;
  const IAccountItemsProvider& _itemsProvider;
  const IHealthDataProvider& _healthDataProvider;
  const IReadOnlyAttributeHost& _attributes;
  const IItemsManager& _itemsManager;
};

}  // namespace items
