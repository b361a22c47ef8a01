/*
 * Counts down the segments of a dissect and carries the progress through the DTO container.
 * Changes to the segment count go through SetCurrentSegmentsCount, which also advances the dissect
 * number, so restoring a saved item has to set that number last.
 */
#include "items/components/DissectableComponent.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static constexpr std::string_view kOwnerId = "DissectableComponent";
static constexpr std::string_view kSegments = "csc";
static constexpr std::string_view kDissects = "cdn";

void DissectableComponent::SetCurrentSegmentsCount(int32_t value) {
  // Limits the value to 0 up to the maximum. With 3 segments, Decrease at 1 stores 0 and raises
  // the dissect number from 0 to 1. Another Decrease at 0 would count again, so reset the segments
  // first.
  _currentSegmentsCount = std::max(std::min(value, MaxSegmentsCount()), 0);
  if (_currentSegmentsCount == 0) ++_currentDissectNumber;
}

void DissectableComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  // A full count is left out, as ApplyDto falls back to MaxSegmentsCount.
  if (_currentSegmentsCount != MaxSegmentsCount()) data.TryAdd(kOwnerId, kSegments, int64_t{_currentSegmentsCount});
  if (_currentDissectNumber != 0) data.TryAdd(kOwnerId, kDissects, int64_t{_currentDissectNumber});
}

void DissectableComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  SetCurrentSegmentsCount(data.RetrieveInt(kOwnerId, kSegments, MaxSegmentsCount()));
  // Must come after the segments: a saved count of 0 raises the number above, and this line
  // overwrites it with the saved one.
  _currentDissectNumber = data.RetrieveInt(kOwnerId, kDissects);
}

void DissectableComponentData::Describe(engine::TypeBuilder<DissectableComponentData>& t) {
  t.Field("DissectsLeftMessage", &DissectableComponentData::DissectsLeftMessage);
  t.Field("LocalizedNoDissectsLeftMessage", &DissectableComponentData::LocalizedNoDissectsLeftMessage);
  t.Field("MaxDissectsCount", &DissectableComponentData::MaxDissectsCount);
  t.Field("MaxSegmentsCount", &DissectableComponentData::MaxSegmentsCount);
  t.Field("OneSegmentDissectDuration", &DissectableComponentData::OneSegmentDissectDuration);
  t.Field("ConstantDissectDuration", &DissectableComponentData::ConstantDissectDuration);
  t.Field("InspectAfterDissection", &DissectableComponentData::InspectAfterDissection);
  t.Field("DepletedVisualStateId", &DissectableComponentData::DepletedVisualStateId);
  t.Field("ProcessResult", &DissectableComponentData::ProcessResult);
}

void DissectableComponent::Describe(engine::TypeBuilder<DissectableComponent>& t) {
  t.TypeId("DissectableComponent").Base<AbstractItemComponent>();
  t.Field("_data", &DissectableComponent::_data);
}

}  // namespace items
