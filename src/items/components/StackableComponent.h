#pragma once

#include <cstdint>

#include "items/model/AbstractItemComponent.h"

namespace items {

struct StackableComponentData {
  ENGINE_RECORD(StackableComponentData)
  int32_t StackCapacity = 0;
};

// Makes the item a stack of equal units. A new stack has one unit.
class StackableComponent final : public DataComponent<StackableComponent, StackableComponentData> {
 public:
  ENGINE_TYPE(StackableComponent)
  using DataComponent::DataComponent;

  int32_t StackCapacity() const { return _data->StackCapacity; }
  int32_t Quantity = 1;

  // Limits the quantity to the range from 0 to the capacity.
  void SetQuantity(int32_t value);
  bool CanBeSplitted() const { return Quantity > 1; }
  // The number of full stacks, with a fraction: 45 units are 1.5 stacks of 30. The capacity mustn't be 0.
  float CalculateStacksCountForQuantity(int32_t quantity) const;

  void CopyContentFrom(const AbstractItemComponent& source) override {
    SetQuantity(static_cast<const StackableComponent&>(source).Quantity);
  }
  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;
};

// Whether stacks of this item's template have room for any unit. False, with an error in the log, for a template with a
// capacity of 0.
bool CheckStackCapacity(const Item& item);

}  // namespace items
