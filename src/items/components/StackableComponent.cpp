/*
 * Limits, saves and checks the quantity of stacked items. The capacity comes from the template,
 * the quantity belongs to the item.
 */
#include "items/components/StackableComponent.h"

#include "core/values/MathUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/Item.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("StackableComponent");
static constexpr std::string_view kOwnerId = "StackableComponent";

// With a capacity of 30, a value of 45 becomes 30 and -5 becomes 0.
void StackableComponent::SetQuantity(int32_t value) {
  Quantity = core::MathUtils::Clamp(value, 0, StackCapacity());
}

float StackableComponent::CalculateStacksCountForQuantity(int32_t quantity) const {
  // Both casts keep the fraction; integer division would turn 45 / 30 into 1.
  return static_cast<float>(quantity) / static_cast<float>(StackCapacity());
}

void StackableComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  // One unit is the default and is left out; 0 is written, because ApplyDto reads an absent key as
  // 1.
  if (Quantity != 1) data.TryAdd(kOwnerId, "quantity", Quantity);
}

void StackableComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  Quantity = data.RetrieveInt(kOwnerId, "quantity", 1);
}

bool CheckStackCapacity(const Item& item) {
  const auto* stack = item.GetComponent<StackableComponent>();
  // An item that is no stack passes too, as it has no capacity to check.
  if (!stack || stack->StackCapacity() > 0) return true;
  kLog.Error("Stack has no capacity (Item={Item})", item);
  return false;
}

void StackableComponentData::Describe(engine::TypeBuilder<StackableComponentData>& t) {
  t.Field("StackCapacity", &StackableComponentData::StackCapacity);
}

void StackableComponent::Describe(engine::TypeBuilder<StackableComponent>& t) {
  t.TypeId("StackableComponent").Base<AbstractItemComponent>();
  t.Field("_data", &StackableComponent::_data);
}

}  // namespace items
