/*
 * Shows timed steps as bar segments that fill one after another. SetRepairSchedule stores the
 * length of each step in _segmentValues and prepares the view at the same index of _segments;
 * SetProgress then spreads the elapsed time over them. Views are created on demand and reused, so
 * _segments can be longer than _segmentValues, never shorter. Without a schedule, SetProgress does
 * nothing.
 */
#include "ui/items/screens/information/RepairProgressController.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Layout.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/ProgressBars.h"

namespace ui {

void RepairProgressController::Describe(engine::TypeBuilder<RepairProgressController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &RepairProgressController::_view);
  t.Field("_cancelButton", &RepairProgressController::_cancelButton);
  t.Field("_segmentTemplate", &RepairProgressController::_segmentTemplate);
  t.Field("_segmentsRoot", &RepairProgressController::_segmentsRoot);
}

void RepairProgressController::SetRepairSchedule(std::span<const items::RepairTask> repairSchedule,
                                                 int32_t bodyPartId) {
  // A task of 3 seconds that repeats 4 times is one segment of 12.
  const auto durationOf = [](const items::RepairTask& task) {
    return task.Duration * static_cast<float>(task.RepeatCount);
  };
  Clear();
  float total = 0;
  for (const items::RepairTask& task : repairSchedule) total += durationOf(task);
  // Steps for other body parts are added too, but hidden: SetProgress has to subtract their time
  // to reach the later ones.
  for (const items::RepairTask& task : repairSchedule)
    AddSegment(durationOf(task), total, bodyPartId < 0 || bodyPartId == task.BodyPartId);
}

void RepairProgressController::SetRepairSchedule(float maxValue) {
  Clear();
  AddSegment(maxValue, maxValue, true);
}

void RepairProgressController::AddSegment(float value, float total, bool isVisible) {
  const size_t place = _segmentValues.size();
  _segmentValues.push_back(value);
  // Only creates a view if no earlier schedule has left one at this place.
  if (_segments.size() == place) {
    const engine::SceneObject* segment = engine::Instantiate(*_segmentTemplate, _segmentsRoot.Get());
    _segments.emplace_back(segment->Find<FillProgressBarView>());
  }
  FillProgressBarView& segment = *_segments[place];
  // Steps of 10 and 30 get the shares 0.25 and 0.75. The check avoids a division by zero if all
  // steps take no time.
  segment.Find<engine::LayoutElement>()->SetFlexible(engine::Axis::X, total > 0 ? value / total : 0);
  segment.SetProgress(0);
  segment.SetVisible(isVisible);
}

void RepairProgressController::SetProgress(float progress) {
  // With steps of 10 and 30, a progress of 25 fills the first to 100 and leaves 15 for the second,
  // which shows 50. The rest then turns negative, and the clamp keeps further segments at 0. A
  // step without duration counts as done.
  for (size_t i = 0; i < _segmentValues.size(); ++i) {
    const float value = _segmentValues[i];
    const float done = std::clamp(progress, 0.0f, value);
    _segments[i]->SetProgress(value > 0 ? done / value * 100 : 100);
    progress -= value;
  }
}

void RepairProgressController::SetVisibleCancelButton(bool visible) const {
  _cancelButton->SetVisible(visible);
}

engine::EventList& RepairProgressController::OnCancel() const {
  return _cancelButton->OnClick();
}

void RepairProgressController::Clear() {
  // Hides the spare views as well and keeps them all for the next schedule.
  for (const auto& segment : _segments) segment->SetVisible(false);
  _segmentValues.clear();
}

void RepairProgressController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  // Tests the resulting state instead of the argument.
  if (!IsVisible()) Clear();
}

}  // namespace ui
