/*
 * Answers questions about the repair of a body: the tasks, whether there are any, what they cost
 * and which statuses can be repaired now. The first three answers rest on MakePlan, with a size
 * limit that suits the question, and the price is summed over the planned tasks. The status
 * queries don't plan; they ask the health data provider anew at each call and take no account of
 * kits or their charges.
 */
#include "items/damage/RepairScheduler.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/types/EnumInfo.h"
#include "items/attributes/IAttributeHost.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/resources/ShoppingUtils.h"

namespace items {

static constexpr size_t kMostTasks = 100;

std::vector<RepairTask> RepairScheduler::BuildRepairStrategy(const RepairStrategy& strategy) const {
  return MakePlan(strategy, kMostTasks);
}

bool RepairScheduler::VerifyRepairStrategy(const RepairStrategy& strategy) const {
  // A single task proves that something can be repaired, so the plan is limited to one.
  return !MakePlan(strategy, 1).empty();
}

std::optional<PriceDto> RepairScheduler::EstimateRepairStrategy(const RepairStrategy& strategy) const {
  using enum RepairStrategyType;
  if (strategy.StrategyType == BodyPart || strategy.StrategyType == BodyStatus)
    throw engine::NotSupported("Strategy " + engine::EnumText(strategy.StrategyType) +
                               " estimation not supported cause ItemId required");
  if (strategy.StrategyType != FullRepair && strategy.StrategyType != AutoRepair)
    throw engine::NotSupported("Strategy " + engine::EnumText(strategy.StrategyType) + " not supported");

  const std::vector<RepairTask> tasks = BuildRepairStrategy(strategy);
  if (tasks.empty()) return std::nullopt;
  float multiplier = 1;
  // Only a full repair has a price multiplier; an automatic one keeps 1. With a multiplier of 0.5
  // and a RepeatCount of 4, a task costs 0.5 * 4 = 2 times the base price of its status.
  if (strategy.StrategyType == FullRepair)
    multiplier = _attributes.TryGetFloatValue(AttributeId::RepairFullBodyPriceMultiplier).value_or(1);
  PriceDto total;
  for (const RepairTask& task : tasks) {
    const PriceDto& price = _settings.RepairStatusBasePrices.At(task.Status);
    total = ShoppingUtils::IncreaseCurrencies(
        total, ShoppingUtils::Clone(price, _itemsManager, multiplier * static_cast<float>(task.RepeatCount)));
  }
  return total;
}

bool RepairScheduler::CanNotRepairDestroyedBodyParts() const {
  bool needsRepair = false;
  for (const auto& [bodyPartId, itemId] : _healthDataProvider.GetBodyPartsItemsIds()) {
    const auto state = _healthDataProvider.TryGetBodyPartState(bodyPartId);
    // A part without a state, or with full health and no status, doesn't count as damaged. The
    // first damaged part that can be repaired settles the answer, so a healthy body and a partly
    // repairable one both give false.
    if (!state || (state->Health >= state->MaxHealth && state->Status == BodyPartStatus::Normal)) continue;
    if (_healthDataProvider.CanRepairBodyPart(bodyPartId)) return false;
    needsRepair = true;
  }
  return needsRepair;
}

BodyPartStatus RepairScheduler::GetBodyPartsMaskForRepair() const {
  BodyPartStatus mask = BodyPartStatus::Normal;
  for (const BodyPartStatus status : _settings.BodyPartsRemoveStatusOrder) {
    const BodyPartRepairOrder* order = _settings.BodyPartsRepairOrderByStatus.Find(status);
    if (order && std::ranges::any_of(order->BodyPartsIdsOrder, [&](int32_t bodyPartId) {
          const auto state = _healthDataProvider.CanRepairBodyPart(bodyPartId);
          return state && CanRemoveStatus(state->Status, status);
        }))
      mask = mask | status;
  }
  return mask;
}

bool RepairScheduler::CheckBodyPartToRepair(int32_t bodyPartId, BodyPartStatus statuses) const {
  const BodyPartStatus current = GetBodyPartStatus(bodyPartId);
  return std::ranges::any_of(_settings.BodyPartsRemoveStatusOrder, [&](BodyPartStatus status) {
    return HasStatus(status, statuses) && CanRemoveStatus(current, status);
  });
}

BodyPartStatus RepairScheduler::GetBodyPartStatus(int32_t bodyPartId) const {
  // A missing body part reads as Normal, so CheckBodyPartToRepair finds nothing to repair on it.
  const auto state = _healthDataProvider.TryGetBodyPartState(bodyPartId);
  return state ? state->Status : BodyPartStatus::Normal;
}

BodyPartStatus RepairScheduler::GetRestricts(BodyPartStatus statusToRepair) const {
  const BodyPartStatus* restricts = _settings.BodyPartsRepairStatusRestricts.Find(statusToRepair);
  return restricts ? *restricts : BodyPartStatus::Normal;
}

}  // namespace items
