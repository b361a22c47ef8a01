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

// Plans how the body of one character is repaired: which parts, in which order, with which kits, how long each step
// takes. It changes nothing: operations carry its plans out.
class RepairScheduler {
 public:
  // All of these have to outlive it. Automatic repairs don't ask for items.
  RepairScheduler(const RepairSettingsData& settings, const IAccountItemsProvider& itemsProvider,
                  const IHealthDataProvider& healthDataProvider, const IReadOnlyAttributeHost& attributes,
                  const IItemsManager& itemsManager)
      : _settings(settings),
        _itemsProvider(itemsProvider),
        _healthDataProvider(healthDataProvider),
        _attributes(attributes),
        _itemsManager(itemsManager) {}

  const RepairSettingsData& Settings() const { return _settings; }

  // Empty when there is nothing that can be done.
  std::vector<RepairTask> BuildRepairStrategy(const RepairStrategy& strategy) const;
  bool VerifyRepairStrategy(const RepairStrategy& strategy) const;
  // What a full or automatic repair costs; nothing when there is nothing to do. Throws for all others, whose price is
  // the kit.
  std::optional<PriceDto> EstimateRepairStrategy(const RepairStrategy& strategy) const;

  // Whether the body needs repair, but all parts that do are past it.
  bool CanNotRepairDestroyedBodyParts() const;
  // Every status that some part could lose now.
  BodyPartStatus GetBodyPartsMaskForRepair() const;
  // Whether the part could lose one of these now.
  bool CheckBodyPartToRepair(int32_t bodyPartId, BodyPartStatus statuses) const;
  BodyPartStatus GetBodyPartStatus(int32_t bodyPartId) const;

  // The statuses with which a part doesn't lose that one.
  BodyPartStatus GetRestricts(BodyPartStatus statusToRepair) const;

 private:
  class Plan;
  // With so many tasks at most.
  std::vector<RepairTask> MakePlan(const RepairStrategy& strategy, size_t sizeLimit) const;

  // Whether a part in that state can lose the status now.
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
