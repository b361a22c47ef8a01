#pragma once

#include <span>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "items/damage/RepairTask.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class EventList;
}

namespace ui {

class ButtonController;
class FillProgressBarView;

// The progress of repairs: a bar with a segment for each step, as wide as the step's share of the time.
class RepairProgressController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(RepairProgressController)

  // Shows the steps for one body part, or for all if the id is negative. Widths are relative to the whole schedule.
  void SetRepairSchedule(std::span<const items::RepairTask> repairSchedule, int32_t bodyPartId);
  void SetRepairSchedule(float maxValue);  // shows a single step
  void SetProgress(float progress);        // in the unit of the steps: seconds since the start of the first step
  void SetVisibleCancelButton(bool visible) const;
  // Raised for clicks on the cancel button. The owner has to end the repairs.
  engine::EventList& OnCancel() const;
  bool IsEmpty() const { return _segmentValues.empty(); }
  void Clear();

  // Hiding the controller clears its steps.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  void AddSegment(float value, float total, bool isVisible);

  engine::Ref<ButtonController> _cancelButton;
  engine::AssetRef<engine::Template> _segmentTemplate;
  engine::Ref<engine::SceneObject> _segmentsRoot;
  std::vector<engine::Ref<FillProgressBarView>> _segments;  // also contains segments that aren't needed now
  std::vector<float> _segmentValues;
};

}  // namespace ui
