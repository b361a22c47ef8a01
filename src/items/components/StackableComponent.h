#pragma once

#include <cstdint>

#include "items/model/AbstractItemComponent.h"

namespace items {

struct StackableComponentData {
  ENGINE_RECORD(StackableComponentData)
  int32_t StackCapacity = 0;
};

// Several of a kind as one item. A new stack holds one.
class StackableComponent final : public DataComponent<StackableComponent, StackableComponentData> {
 public:
  ENGINE_TYPE(StackableComponent)
  using DataComponent::DataComponent;

  int32_t StackCapacity() const { return _data->StackCapacity; }
  int32_t Quantity = 1;

  // Between 0 and the capacity.
  void SetQuantity(int32_t value);
  bool CanBeSplitted() const { return Quantity > 1; }
  // With the last one's part: 45 of 30 each are 1.5 stacks. The capacity mustn't be 0.
  float CalculateStacksCountForQuantity(int32_t quantity) const;

  void CopyContentFrom(const AbstractItemComponent& source) override {
    SetQuantity(static_cast<const StackableComponent&>(source).Quantity);
  }
  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;
};

// Whether units can be put into items like this one. False only for stacks whose template leaves them no room, which is
// logged as an Error: nothing could be made of them.
bool CheckStackCapacity(const Item& item);

}  // namespace items
