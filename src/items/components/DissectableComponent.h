#pragma once

#include <cstdint>
#include <memory>

#include "core/values/LocalizedReference.h"
#include "items/components/IProcessResult.h"
#include "items/model/AbstractItemComponent.h"

namespace items {

struct DissectableComponentData {
  ENGINE_RECORD(DissectableComponentData)
  core::LocalizedReference DissectsLeftMessage;  // with {left} and {max}
  core::LocalizedReference LocalizedNoDissectsLeftMessage;
  int32_t MaxDissectsCount = 0;
  int32_t MaxSegmentsCount = 0;                         // the segments of one dissect
  float OneSegmentDissectDuration = 0;                  // seconds
  bool ConstantDissectDuration = false;                 // neither tools nor skills change the duration
  bool InspectAfterDissection = false;                  // the item's container is opened afterwards
  int32_t DepletedVisualStateId = 0;                    // the item's look after a dissect
  std::shared_ptr<const IProcessResult> ProcessResult;  // may be null
};

// An item that players cut open with an angle grinder, one segment after the other. After the last segment the dissect
// is complete, and the next one can begin, as long as some are left.
class DissectableComponent final : public DataComponent<DissectableComponent, DissectableComponentData> {
 public:
  ENGINE_TYPE(DissectableComponent)
  using DataComponent::DataComponent;

  const core::LocalizedReference& DissectsLeftMessage() const { return _data->DissectsLeftMessage; }
  const core::LocalizedReference& LocalizedNoDissectsLeftMessage() const {
    return _data->LocalizedNoDissectsLeftMessage;
  }
  int32_t MaxDissectsCount() const { return _data->MaxDissectsCount; }
  int32_t MaxSegmentsCount() const { return _data->MaxSegmentsCount; }
  float OneSegmentDissectDuration() const { return _data->OneSegmentDissectDuration; }
  bool ConstantDissectDuration() const { return _data->ConstantDissectDuration; }
  bool InspectAfterDissection() const { return _data->InspectAfterDissection; }
  int32_t DepletedVisualStateId() const { return _data->DepletedVisualStateId; }
  const IProcessResult* ProcessResult() const { return _data->ProcessResult.get(); }
  bool IsDismemberBodyPartsResult() const { return ProcessResult() && ProcessResult()->DismembersBody(); }

  int32_t CurrentSegmentsCount() const { return _currentSegmentsCount; }  // the segments that are left to cut
  int32_t CurrentDissectNumber() const { return _currentDissectNumber; }  // the complete dissects
  int32_t CurrentDissectsLeft() const { return MaxDissectsCount() - _currentDissectNumber; }

  // Cuts one segment. The last one completes a dissect.
  void Decrease() { SetCurrentSegmentsCount(_currentSegmentsCount - 1); }
  void Increase() { SetCurrentSegmentsCount(_currentSegmentsCount + 1); }
  void ResetSegmentsCount() { SetCurrentSegmentsCount(MaxSegmentsCount()); }
  void SetDissectNumber(int32_t value) { _currentDissectNumber = value; }

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 protected:
  void OnInitialize() override { ResetSegmentsCount(); }

 private:
  // Counts a dissect whenever it stores 0.
  void SetCurrentSegmentsCount(int32_t value);

  int32_t _currentSegmentsCount = 0;
  int32_t _currentDissectNumber = 0;
};

}  // namespace items
