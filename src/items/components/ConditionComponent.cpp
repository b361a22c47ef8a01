/*
 * Tracks an item's wear as a number that falls from 5 to 0, where each whole number ends a
 * segment. Repairs raise it again up to a separate maximum, which starts at 4 and drops as repairs
 * add up. Only what differs from a new item goes into the item's saved state, and loading fills in
 * the rest.
 */
#include "items/components/ConditionComponent.h"

#include <cmath>
#include <limits>

#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static constexpr std::string_view kOwnerId = "Condition";
static constexpr float kTolerance = std::numeric_limits<float>::denorm_min();

static int32_t Ceil(float value) {
  return engine::TruncToInt32(std::ceil(value));
}

// The value starts above the repair maximum, which is how HasPerfectCondition recognises an item
// that is still in its first segment.
void ConditionComponent::OnInitialize() {
  _value = kNewValue;
  _maxValue = kMaxValue;
  _repairsCount = 0;
}

bool ConditionComponent::IsWornOut() const {
  return _value < kTolerance;
}

// A segment that has been started counts as a whole one: 2.1 gives 3, and 0 gives 0.
int32_t ConditionComponent::GetFullSegmentsCount() const {
  return Ceil(_value);
}

// Counts the segments used up: 5 and 4.2 both give 0, 4 gives 1, and a worn-out item gives 5.
std::optional<int32_t> ConditionComponent::GetConditionStateId() const {
  return static_cast<int32_t>(kNewValue) - Ceil(_value);
}

bool ConditionComponent::CanBeRepaired(float restoreAmount) const {
  if (IsBroken()) return false;
  // With a maximum of 4, a value of 3.2 lacks only 0.8 and is refused, while 3 lacks a whole
  // segment and passes.
  return restoreAmount < 0 || _maxValue - _value >= 1;
}

void ConditionComponent::Repair(float value) {
  // Rounding up completes the segment: 1.3 repaired by 1 becomes 2.3, then 3.
  const float repaired = std::ceil(_value + value);
  _value = repaired > _maxValue ? _maxValue : repaired - kTolerance;
  // With a limit of 3, the third repair resets the count and lowers the maximum. That repair
  // itself was still capped by the old maximum. A limit of 0 or 1 lowers it on every repair.
  if (++_repairsCount < _data->RepairsBeforeDegradation) return;
  _repairsCount = 0;
  _maxValue -= 1;
}

void ConditionComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (std::abs(_value - kNewValue) > kTolerance) data.TryAdd(kOwnerId, "d", _value);
  if (std::abs(_maxValue - kMaxValue) > kTolerance) data.TryAdd(kOwnerId, "m", _maxValue);
  if (_repairsCount > 0) data.TryAdd(kOwnerId, "r", _repairsCount);
}

void ConditionComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  // The keys and defaults have to match those in CreateDto, which leaves out values equal to the
  // defaults.
  _maxValue = data.RetrieveFloat(kOwnerId, "m", kMaxValue);
  // SetValue turns a negative stored number into 0.
  SetValue(data.RetrieveFloat(kOwnerId, "d", kNewValue));
  _repairsCount = data.RetrieveInt(kOwnerId, "r");
}

void Describe(engine::TypeBuilder<ConditionDecreaseType>& t) {
  using enum ConditionDecreaseType;
  t.Value("Undefined", Undefined);
  t.Value("Meters", Meters);
  t.Value("Usages", Usages);
  t.Value("Damage", Damage);
}

void Describe(engine::TypeBuilder<ConditionComponentData::OnItemBreakActionType>& t) {
  using enum ConditionComponentData::OnItemBreakActionType;
  t.Value("None", None);
  t.Value("RemoveFromEquipment", RemoveFromEquipment);
}

void ConditionComponentData::ConditionDecrease::Describe(engine::TypeBuilder<ConditionDecrease>& t) {
  t.Field("DecreaseType", &ConditionDecrease::DecreaseType);
  t.Field("QuantityPerSegment", &ConditionDecrease::QuantityPerSegment);
}

void ConditionComponentData::Describe(engine::TypeBuilder<ConditionComponentData>& t) {
  t.Field("RepairsBeforeDegradation", &ConditionComponentData::RepairsBeforeDegradation);
  t.Field("DecreaseByType", &ConditionComponentData::DecreaseByType);
  // A record that doesn't set this has RemoveFromEquipment, because the field starts at 0 and None
  // is -1.
  t.Field("OnItemBreakAction", &ConditionComponentData::OnItemBreakAction);
}

void ConditionComponent::Describe(engine::TypeBuilder<ConditionComponent>& t) {
  t.TypeId("ConditionComponent").Base<AbstractItemComponent>().Implements<IRepairableComponent>();
  t.Field("_data", &ConditionComponent::_data);
}

}  // namespace items
