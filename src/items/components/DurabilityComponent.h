#pragma once

#include "items/components/IRepairableComponent.h"
#include "items/model/AbstractItemComponent.h"

namespace items {

struct DurabilityComponentData {
  ENGINE_RECORD(DurabilityComponentData)
  float MaxDurability = 0;
  float MinimalRepairableDurability = 0;  // when the maximum falls below, the item can't be repaired
  float DegradationAfterRepair = 0;       // subtracted from the maximum by each repair
  bool Repairable = false;                // whether the item wears out at all
  bool InfiniteDurability = false;
  bool ZeroDurabilityOnInitialize = false;  // a new item is empty, such as a fuel can
};

// Wear without steps: the charges of a kit, the strength of an armor, the fuel in a can.
class DurabilityComponent final : public DataComponent<DurabilityComponent, DurabilityComponentData>,
                                  public IRepairableComponent {
 public:
  ENGINE_TYPE(DurabilityComponent)
  using DataComponent::DataComponent;

  static constexpr float kInfiniteDurability = 2147483648.0f;

  float Durability() const { return InfiniteDurability() ? kInfiniteDurability : _durability; }
  float MaxDurability() const { return InfiniteDurability() ? kInfiniteDurability : _maxDurability; }
  float InitialMaxDurability() const { return InfiniteDurability() ? kInfiniteDurability : _data->MaxDurability; }
  float MinimalRepairableDurability() const { return _data->MinimalRepairableDurability; }
  float DegradationAfterRepair() const { return _data->DegradationAfterRepair; }
  bool Repairable() const { return _data->Repairable; }
  bool InfiniteDurability() const { return _data->InfiniteDurability; }
  bool IsWornOut() const;
  // The remaining part of the repairable range of the maximum, 0 to 1. Doesn't depend on the current durability.
  float CalculateConditionPercent() const;

  // Limits the value to the range from 0 to the maximum.
  void SetDurability(float durability);
  // Never raises the maximum.
  void SetMaxDurability(float maxDurability);
  void Increase(float quantity) { SetDurability(Durability() + quantity); }
  void Decrease(float quantity) { SetDurability(Durability() - quantity); }

  bool IsIrreparable() const override;
  bool IsBroken() const override;
  void Repair(float value) override;
  bool CanBeRepaired(float restoreAmount) const override;
  std::optional<int32_t> GetConditionStateId() const override;

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;
  void CopyContentFrom(const AbstractItemComponent& source) override;

 protected:
  void OnInitialize() override;

 private:
  float _durability = 0;
  float _maxDurability = 0;
};

// Whether nothing is left of an item's charges, fuel or the like.
bool IsUsedUp(const Item& item);

}  // namespace items
