#pragma once

#include <cstdint>
#include <vector>

#include "items/components/IRepairableComponent.h"
#include "items/model/AbstractItemComponent.h"

namespace items {

enum class ConditionDecreaseType : int32_t { Undefined = 0, Meters = 1, Usages = 2, Damage = 3 };
void Describe(engine::TypeBuilder<ConditionDecreaseType>& t);

struct ConditionComponentData {
  ENGINE_RECORD(ConditionComponentData)

  struct ConditionDecrease {
    ENGINE_RECORD(ConditionDecrease)
    ConditionDecreaseType DecreaseType = ConditionDecreaseType::Undefined;
    float QuantityPerSegment = 0;
  };

  enum class OnItemBreakActionType : int32_t { None = -1, RemoveFromEquipment = 0 };

  int32_t RepairsBeforeDegradation = 0;  // after so many repairs, the item can be repaired to one segment less
  std::vector<ConditionDecrease> DecreaseByType;
  OnItemBreakActionType OnItemBreakAction{};
};
void Describe(engine::TypeBuilder<ConditionComponentData::OnItemBreakActionType>& t);

// The item's wear, in five segments. Only a new item has all five; repairs restore four at most.
class ConditionComponent final : public DataComponent<ConditionComponent, ConditionComponentData>,
                                 public IRepairableComponent {
 public:
  ENGINE_TYPE(ConditionComponent)
  using DataComponent::DataComponent;

  float Value() const { return _value; }
  float MaxValue() const { return _maxValue; }  // the maximum for a repair
  int32_t RepairsCount() const { return _repairsCount; }
  bool IsWornOut() const;
  bool HasPerfectCondition() const { return _value > kMaxValue; }
  int32_t GetFullSegmentsCount() const;

  void Decrease(float quantity) { SetValue(_value - quantity); }
  void SetValue(float value) { _value = value > 0 ? value : 0; }
  void SetRepairsCount(int32_t count) { _repairsCount = count; }

  bool IsIrreparable() const override { return IsWornOut(); }
  bool IsBroken() const override { return IsWornOut(); }
  // Restores the condition up to the end of a segment.
  void Repair(float value) override;
  // False while less than a whole segment is missing. A negative amount is always possible.
  bool CanBeRepaired(float restoreAmount) const override;
  std::optional<int32_t> GetConditionStateId() const override;

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 protected:
  void OnInitialize() override;

 private:
  static constexpr float kNewValue = 5;
  static constexpr float kMaxValue = 4;

  float _value = kNewValue;
  float _maxValue = kMaxValue;
  int32_t _repairsCount = 0;
};

}  // namespace items
