/*
 * Declares the health provider that reads and changes equipped body parts through the account's
 * items provider. It has no health data of its own, so changes to the equipment show in the next
 * call.
 */
#pragma once

#include "items/damage/IHealthDataProvider.h"

namespace items {

class IAccountItemsProvider;
class Item;

// The health of a player's character between raids: of the body parts in the slots of the account's equipment.
class AccountHealthDataProvider final : public IHealthDataProvider {
 public:
  explicit AccountHealthDataProvider(const IAccountItemsProvider& itemsProvider) : _itemsProvider(itemsProvider) {}

  engine::OrderedMap<int32_t, core::UniqueId> GetBodyPartsItemsIds() const override;
  float GetHealth() const override;
  float GetMaxHealth() const override;
  bool IsFullHealth() const override;
  void SetBodyPartState(int32_t bodyPartId, const BodyPartState& state) override;
  std::optional<BodyPartState> TryGetBodyPartState(int32_t bodyPartId) const override;
  std::optional<BodyPartState> CanRepairBodyPart(int32_t bodyPartId) const override;
  bool ApplyRepair(const RepairScheduler& repairScheduler, const RepairStrategy& strategy) override;
  bool ApplyRepairTask(const RepairTask& task, const core::UniqueId& bodyPartItemId) override;

 private:
  // Gives a changeable item even from const methods, since the items belong to the account and not
  // to this object.
  Item* FindItem(int32_t bodyPartId) const;

  // Not owned: the provider has to outlive this object.
  const IAccountItemsProvider& _itemsProvider;
};

}  // namespace items
